/*
 * Frames the interface element that a guide command names by its short-cut tag, with a finger and
 * a hint. `Invalidate` reads the tag, size, operation and finger from the command's parameters.
 * `OnLateFrame` looks the element up anew each time, so the frame follows it when it moves and
 * hides while it is gone.
 */
#include "GuideHighlightSection.h"

#include "Client/Game/Guide/GuideCommand.h"
#include "Client/Managers/ShortCutManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/ShortCut/TavroShortCut.h"

#include <cstdio>

namespace Tavro {

DESCRIBE(GuideHighlightSection, TavroView, HighlightSectionTrans, FingerTrans, FingerAnimator, TouchTextGo)

constexpr float HintClearance = 120;

static float ReadAngle(const std::string &finger)
{
	constexpr std::pair<std::string_view, float> angles[] = {
	    {"FingerDown", 0}, {"FingerRight", 90}, {"FingerUp", 180}, {"FingerLeft", 270}};
	for(const auto &[name, angle] : angles)
		if(finger == name)
			return angle;
	// Negative for an unknown or empty name, which hides both the finger and the hint.
	return -1;
}

void GuideHighlightSection::Invalidate(const GuideCommand &command)
{
	_shortCutTag = command.Param(0);
	// Reset first, because `sscanf` leaves what it cannot read untouched. "300,80" gives 300 by
	// 80; "300" leaves the height at 0, so the element's own size is used.
	_size = {};
	std::sscanf(command.Param(1).c_str(), "%f ,%f", &_size.x, &_size.y);
	_hasOperation = !command.Param(2).empty();
	_fingerAngle = ReadAngle(command.Param(3));
	Show();
	// Placed at once, so that the frame does not show the former command's place until the next
	// late frame.
	OnLateFrame();
}

void GuideHighlightSection::OnLateFrame()
{
	// Must come first: the finger and the hint below take their measures from the frame that it
	// sizes.
	const bool isThere = UpdatePosition();
	SetActive(HighlightSectionTrans, isThere);
	if(!isThere)
		return;
	FingerTrans.If([this](Object &finger) {
		finger.SetActive(_fingerAngle >= 0);
		finger.Turn = std::max(_fingerAngle, 0.f);
		// The finger's object is as long as the frame in the direction in which it points, so that the hand stays outside.
		const bool isSideways = _fingerAngle == 90 || _fingerAngle == 270;
		finger.Height = isSideways ? HighlightSectionTrans->Width : HighlightSectionTrans->Height;
	});
	FingerAnimator.If([this](Animator &animator) { animator.SetInteger("State", _hasOperation ? 1 : 2); });
	TouchTextGo.If([this](Object &hint) {
		hint.SetActive(_hasOperation && _fingerAngle >= 0);
		// A finger from below would cover the hint.
		hint.Offset.y = _fingerAngle == 180 ? HighlightSectionTrans->Area.h + HintClearance : 0;
	});
}

bool GuideHighlightSection::UpdatePosition()
{
	Ref<TavroShortCut> target;
	if(!_shortCutTag.empty())
		ShortCutManager::Instance().If([&](ShortCutManager &manager) { target = manager.GetShortCut(_shortCutTag); });
	if(!target || !HighlightSectionTrans)
		return false;
	const Rect area = target->Owner().ScreenArea();
	const Vec2 middle = area.Center();
	// Only the middle has to be on the screen, so an element that is partly cut off is still
	// framed.
	if(area.w <= 0 || !Layout::Screen.Contains(middle))
		return false;
	// Without a usable size, an element of 100 by 60 gets a frame of 120 by 80, before its own
	// scales are applied.
	const Vec2 size = _size.x * _size.y > 0 ? _size : Vec2{area.w + 20, area.h + 20};
	HighlightSectionTrans->Width = size.x * target->HighlightWidthScale;
	HighlightSectionTrans->Height = size.y * target->HighlightHeightScale;
	HighlightSectionTrans->SetPosition({middle.x, middle.y, 0});
	return true;
}

} // namespace Tavro
