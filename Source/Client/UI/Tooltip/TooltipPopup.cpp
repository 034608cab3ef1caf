#include "TooltipPopup.h"

#include "Client/Managers/UIManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Time/GameTime.h"

namespace Tavro {

DESCRIBE(TooltipContext, Component, Caption, OnTouch)
DESCRIBE(TooltipPopup, Component, ContextBottomLeft, ContextBottomRight, ContextTopLeft, ContextTopRight, Duration)

void TooltipContext::SetCaption(Vec3 pos, const std::string &text, TavroType::FunctionNoParam callback)
{
	Caption.If([&](FitToChildText &caption) {
		// A long text breaks at the full width, whatever was there before.
		if(caption.MaxWidth > 0)
			caption.Owner().Width = caption.MaxWidth;
		caption.SetText(text);
	});
	Layout::Now(Owner());
	Owner().SetPosition(pos);
	// Keep the tooltip inside the screen.
	const Rect area = Owner().ScreenArea();
	Owner().Offset.x += std::max(-area.x, 0.f) - std::max(area.x + area.w - Layout::Screen.w, 0.f);
	_callback = std::move(callback);
}

void TooltipPopup::Invalidate(TooltipLocation location, Vec3 pickPos, const std::string &caption)
{
	const Ref<TooltipContext> bubbles[] = {ContextBottomLeft, ContextBottomRight, ContextTopLeft, ContextTopRight};
	for(const Ref<TooltipContext> &bubble : bubbles)
		SetActive(bubble, false);
	bubbles[size_t(location) < std::size(bubbles) ? size_t(location) : 0].If([&](TooltipContext &bubble) {
		bubble.Owner().SetActive(true);
		bubble.SetCaption(pickPos, caption, {this, [this] { OnTouch(); }});
	});
	_showTooltip = true;
	_elapse = 0;
}

void TooltipPopup::OnFixedStep()
{
	if(_showTooltip && (_elapse += GameTime::RealFixedStep()) >= Duration)
		OnTouch();
}

void TooltipPopup::OnTouch()
{
	_showTooltip = false;
	UIManager::Instance()->HideTooltip();
}

} // namespace Tavro
