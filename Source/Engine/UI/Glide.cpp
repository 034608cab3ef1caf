#include "Glide.h"

#include <algorithm>
#include <cmath>

namespace Tavro {

// Shares of the speed that are left after a second, within the range and beyond it.
static const float FRICTION = 0.08f, FRICTION_OUTSIDE = 1e-7f;
// The spring-back rate, and the speed below which it stops.
static const float RETURN = 11, STILL = 12;
static const float TOP_SPEED = 9000;

void Glide::SetRange(float content, float view)
{
	_length = std::max(0.f, content - view);
	_view = std::max(1.f, view);
	// The content has shrunk past the position: clamp at once, unless it is being dragged.
	if(!_held && !IsEndless && _speed == 0 && _position > _length)
		SetPosition(_length);
}

void Glide::SetPosition(float position)
{
	_position = _pulled = IsEndless ? position : std::clamp(position, 0.f, _length);
	_speed = _moved = 0;
}

void Glide::Grab()
{
	_held = true;
	_pulled = _position;
	_speed = _moved = 0;
}

void Glide::Drag(float by)
{
	_pulled += by;
	float edge = IsEndless ? _pulled : std::clamp(_pulled, 0.f, _length);
	float past = _pulled - edge;
	// Rubber-banding: the further it is pulled, the less it follows; it never leaves the view.
	float position = edge + std::copysign(_view * (1 - 1 / (std::abs(past) * .55f / _view + 1)), past);
	_moved += position - _position;
	_position = position;
}

void Glide::Release()
{
	_held = false;
	if(std::abs(_speed) < 60)
		_speed = 0;
}

void Glide::Frame(float seconds)
{
	if(seconds <= 0)
		return;
	if(_held) {
		// Smooth the speed over several frames, since single frames are noisy.
		float speed = std::clamp(_moved / seconds, -TOP_SPEED, TOP_SPEED);
		_speed += (speed - _speed) * (1 - std::exp(-seconds * 18));
		_moved = 0;
		return;
	}
	_position += _speed * seconds;
	_speed *= std::pow(IsPastEnd() ? FRICTION_OUTSIDE : FRICTION, seconds);
	if(std::abs(_speed) < STILL)
		_speed = 0;
	if(IsPastEnd() && std::abs(_speed) < 300) {
		float edge = std::clamp(_position, 0.f, _length);
		_position += (edge - _position) * (1 - std::exp(-seconds * RETURN));
		if(std::abs(edge - _position) < .5f)
			SetPosition(edge);
	}
}

} // namespace Tavro
