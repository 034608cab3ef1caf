#pragma once

namespace Tavro {

/// Scroll physics along one axis: follows the finger, flings with inertia, and springs back when pulled past an end.
class Glide {
public:
	/// Sets the sizes of content and viewport. Content that fits does not scroll.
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

	/// Scrolls without bounds.
	bool IsEndless = false;

private:
	float _length = 0, _view = 1;
	/// The shown position, and the dragged position before the elastic resistance.
	float _position = 0, _pulled = 0;
	float _speed = 0, _moved = 0;
	bool _held = false;
};

} // namespace Tavro
