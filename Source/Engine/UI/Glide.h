#pragma once

namespace Tavro {

/// How far a list has been pushed along one axis, and how that feels: it follows the finger, rolls on after it,
/// slows down, resists when pulled past an end, and comes back from there.
class Glide {
public:
	/// What is left of the content when this much of it is in view. Nothing left: the content stays where it is.
	void SetRange(float content, float view);
	float Length() const { return _length; }

	float Position() const { return _position; }
	void SetPosition(float position);
	bool IsPastEnd() const { return !IsEndless && (_position < 0 || _position > _length); }
	bool IsRolling() const { return _speed != 0 || (!_held && IsPastEnd()); }

	void Stop() { _speed = _moved = 0; }
	void Grab();
	void Drag(float by);
	void Release();
	void Frame(float seconds);

	/// Free to be pushed anywhere.
	bool IsEndless = false;

private:
	float _length = 0, _view = 1;
	/// Where it shows, and where the finger would have it if nothing resisted.
	float _position = 0, _pulled = 0;
	float _speed = 0, _moved = 0;
	bool _held = false;
};

} // namespace Tavro
