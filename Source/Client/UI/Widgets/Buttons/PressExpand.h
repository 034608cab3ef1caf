#pragma once

#include "Engine/Time/Tween.h"

namespace Tavro {

/// Lets a control grow about its middle while a finger is on it.
class PressExpand {
public:
	/// The object returns to its present scale after each press.
	void Init(Ref<Object> object);
	void Press(float scale, float seconds);
	/// Restores scale and pivot exactly.
	void Release();

private:
	void MovePivot(Vec2 to);

	Ref<Object> _object;
	Vec2 _rootScale{1, 1}, _prevPivot;
	bool _pressed = false;
	Tween _expandTween;
};

} // namespace Tavro
