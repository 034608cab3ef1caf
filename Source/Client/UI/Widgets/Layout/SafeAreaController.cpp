#include "SafeAreaController.h"

#include "Engine/Device/Device.h"

namespace Tavro {

DESCRIBE(SafeAreaController, Component)

Rect SafeAreaController::GetSafeArea()
{
	const Device::Edges &covered = Device::Get().SafeArea;
	Rect screen = Layout::Screen;
	return {covered.Left, covered.Bottom, screen.w - covered.Left - covered.Right, screen.h - covered.Bottom - covered.Top};
}

void SafeAreaController::Refresh()
{
	Rect safe = GetSafeArea();
	if(safe == _lastSafeArea)
		return;
	_lastSafeArea = safe;
	Vec2 screen = Layout::Screen.Size();
	Owner().At = Anchors({safe.x / screen.x, safe.y / screen.y}, {safe.Right() / screen.x, safe.Top() / screen.y});
}

} // namespace Tavro
