/*
 * Turns touches into a value within the range and mirrors it in the fill and the handle. A press
 * or drag goes through `Follow` to `SetValue`, which leaves rounding, clamping and display to
 * `SetValueWithoutNotify` and then raises the event.
 */
#include "Slider.h"

#include <algorithm>
#include <cmath>

namespace Tavro {

static const Registered<Slider> registeredSlider("Slider");

void Slider::Describe(Description &d)
{
	using Self = Slider;
	Selectable::Describe(d);
	d.Add("Value", *this, &Self::_value);
	d.Add("Lowest", *this, &Self::_lowest);
	d.Add("Highest", *this, &Self::_highest);
	FOR_EACH(DESCRIBE_MEMBER, Changed, IsWhole, Fill, Handle)
}

void Slider::Prepare(Painter::Scope &scope)
{
	// A progress bar has no handle and so never turns grey or lighter.
	if(Handle)
		Selectable::Prepare(scope);
}

void Slider::OnPointerDown(const PointerEvent &event)
{
	Selectable::OnPointerDown(event);
	Follow(event);
}

bool Slider::WantsDrag(const PointerEvent &event)
{
	Vec2 way = event.Position - event.Start;
	return Handle && CanBeUsed() && std::abs(way.x) > std::abs(way.y);
}

void Slider::Follow(const PointerEvent &event)
{
	if(!Handle || !CanBeUsed())
		return;
	Rect track = (Fill ? Fill->Owner() : Owner()).Area;
	// The touch is brought into the slider's own coordinates first. On a track at 100 that is 200
	// wide, x = 150 is a quarter: 2.5 in a range of 0 to 10.
	float x = (Owner().ScreenTransform().Inverse() * event.Position).x;
	SetValue(_lowest + (_highest - _lowest) * (track.w > 0 ? (x - track.x) / track.w : 0));
}

void Slider::SetValue(float value)
{
	float old = _value;
	SetValueWithoutNotify(value);
	if(_value != old)
		Changed.Fire(*this, _value);
}

void Slider::SetValueWithoutNotify(float value)
{
	// NaN would pass through the clamp unchanged.
	if(std::isnan(value))
		value = _lowest;
	_value = std::clamp(IsWhole ? std::round(value) : value, _lowest, std::max(_lowest, _highest));
	Show();
}

void Slider::SetRange(float lowest, float highest)
{
	_lowest = lowest;
	_highest = highest;
	SetValueWithoutNotify(_value);
}

float Slider::Share() const
{
	return _highest > _lowest ? Clamp((_value - _lowest) / (_highest - _lowest)) : 0;
}

void Slider::Show()
{
	Fill.If([this](Image &fill) { fill.Amount = Share(); });
	Handle.If([this](Object &handle) { handle.At = Vec2{Share(), .5f}; });
}

} // namespace Tavro
