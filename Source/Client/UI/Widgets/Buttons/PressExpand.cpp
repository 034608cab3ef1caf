#include "PressExpand.h"

#include <utility>

namespace Tavro {

void PressExpand::Init(Ref<Object> object)
{
	_object = object;
	_rootScale = object->Scale;
}

void PressExpand::Press(float scale, float seconds)
{
	if(!_object || std::exchange(_pressed, true))
		return;
	_prevPivot = _object->Pivot;
	MovePivot({.5f, .5f});
	_expandTween = Tween::Scale(*_object, {_rootScale.x * scale, _rootScale.y * scale, 1}, seconds);
}

void PressExpand::Release()
{
	if(!_object || !std::exchange(_pressed, false))
		return;
	_expandTween.Cancel();
	_object->Scale = _rootScale;
	MovePivot(_prevPivot);
}

/// Without moving the picture.
void PressExpand::MovePivot(Vec2 to)
{
	if(_object->At.kind == Anchors::Free && _object->At.min == _object->At.max)
		_object->Offset += (to - _object->Pivot) * _object->Area.Size();
	_object->Pivot = to;
}

} // namespace Tavro
