/*
 * Works out the uncovered part of the screen each frame and writes it to the object only when it
 * has changed.
 */
#include "SafeAreaController.h"

#include "Engine/Device/Device.h"
#include "Engine/UI/Canvas.h"

namespace Tavro {

DESCRIBE(SafeAreaController, Component)

Rect SafeAreaController::GetSafeArea()
{
	const Device::Edges &covered = Device::Get().SafeArea;
	Rect screen = Layout::Screen;
	// On a screen of 1000 by 2000 with 100 covered at the top and 50 at the bottom, y is 50 and
	// the height 1850.
	return {covered.Left, covered.Bottom, screen.w - covered.Left - covered.Right, screen.h - covered.Bottom - covered.Top};
}

void SafeAreaController::Refresh()
{
	Rect safe = GetSafeArea();
	if(safe == _lastSafeArea)
		return;
	_lastSafeArea = safe;
	Vec2 screen = Layout::Screen.Size();
	const Ref<Object> parent = Owner().Parent();
	// Padding takes distances from the edges, anchors take fractions of the screen: 50 of 2000
	// becomes 0.025.
	if(Owner().Get<Canvas>() && !(parent && parent->Above<Canvas>()))
		Owner().Padding = {screen.y - safe.Top(), screen.x - safe.Right(), safe.y, safe.x};
	else
		Owner().At = Anchors({safe.x / screen.x, safe.y / screen.y}, {safe.Right() / screen.x, safe.Top() / screen.y});
}

} // namespace Tavro
