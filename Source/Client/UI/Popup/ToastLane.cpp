#include "ToastLane.h"

#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/SceneRoot.h"
#include "Client/UI/Popup/ToastPopup.h"
#include "Engine/UI/Layout.h"

namespace Tavro {

DESCRIBE(ToastPlace, Component)
DESCRIBE(ToastLane, Component, Overlaps)

constexpr float LaneGap = 6, LaneSlideSpeed = 700;

static Ref<Object> MessageGroupOf(ToastLane &lane)
{
	const Ref<ToastPopup> toast = lane.Owner().Get<ToastPopup>();
	return toast ? toast->MessageGroupTrans : nullptr;
}

void ToastLane::OnCreate()
{
	static uint64_t opened = 0;
	_serial = ++opened;
}

void ToastLane::OnStart()
{
	UIManager &ui = *UIManager::Instance();
	const UIManager::Stack *popups = ui.ModalStack();
	const auto isOpen = [](const Ref<ModalPopup> &popup) { return popup && !popup->IsHiding(); };
	const bool isCovered = !popups || std::ranges::any_of(*popups, isOpen) || ui.IsGuideViewPopupOpened();
	const Ref<SceneRoot> scene = Owner().Above<SceneRoot>();
	Ref<Object> place;
	for(const Ref<ToastPlace> &one : World::FindAll<ToastPlace>()) {
		const Ref<SceneRoot> itsScene = one->Owner().Above<SceneRoot>();
		if(itsScene == scene ? !isCovered : !place && itsScene && itsScene->IsAssistanceScene())
			place = &one->Owner();
	}
	if(!place)
		return;
	Layout::Need(*place);
	const Object &parent = *Owner().Parent();
	Layout::Need(parent);
	// The layer's padding leaves out the part of the screen that a phone's camera covers.
	const Rect layer = parent.ScreenArea(), area = place->ScreenArea();
	const Edges &padding = parent.Padding;
	Owner().Margin = {layer.Top() - padding.top - area.Top(), layer.Right() - padding.right - area.Right(), 0,
	                  area.x - layer.x - padding.left};
	// Whoever moved the toast away from something didn't know of this place, where it hides nothing.
	MessageGroupOf(*this).If([](Object &group) { group.Offset.y = 0; });
}

void ToastLane::OnFrame(float elapsed)
{
	const Ref<Object> own = MessageGroupOf(*this);
	if(!own)
		return;
	// The root is moved: the offset of the message group belongs to whoever shows the toast.
	float offset = std::min(0.f, Owner().Offset.y + LaneSlideSpeed * elapsed);
	for(const Ref<ToastLane> &other : World::FindAll<ToastLane>()) {
		const Ref<Object> above = MessageGroupOf(*other);
		const bool isInSamePlace = other->Owner().Margin == Owner().Margin;
		if(!above || other->_serial >= _serial || !isInSamePlace || (Overlaps && other->Overlaps))
			continue;
		Layout::Need(*above);
		const float lowerEdge = other->Owner().Offset.y + above->Offset.y - above->Area.h;
		offset = std::min(offset, lowerEdge - LaneGap - own->Offset.y);
	}
	Owner().Offset.y = offset;
}

} // namespace Tavro
