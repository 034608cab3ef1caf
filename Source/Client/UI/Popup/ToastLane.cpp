#include "ToastLane.h"

#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/SceneRoot.h"
#include "Client/UI/Popup/ToastPopup.h"
#include "Engine/UI/Layout.h"

namespace Tavro {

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
	// Popups and guides have buttons below the top bar.
	if(!popups || std::ranges::any_of(*popups, isOpen) || ui.IsGuideViewPopupOpened())
		return;
	Owner().Above<SceneRoot>().If([this](const SceneRoot &scene) { _highest = -scene.ToastTop; });
}

void ToastLane::OnFrame(float elapsed)
{
	const Ref<Object> own = MessageGroupOf(*this);
	if(!own)
		return;
	// The root is moved: the offset of the message group belongs to whoever shows the toast.
	float offset = std::min(_highest, Owner().Offset.y + LaneSlideSpeed * elapsed);
	for(const Ref<ToastLane> &other : World::FindAll<ToastLane>()) {
		const Ref<Object> above = MessageGroupOf(*other);
		if(!above || other->_serial >= _serial || (Overlaps && other->Overlaps))
			continue;
		Layout::Need(*above);
		const float lowerEdge = other->Owner().Offset.y + above->Offset.y - above->Area.h;
		offset = std::min(offset, lowerEdge - LaneGap - own->Offset.y);
	}
	Owner().Offset.y = offset;
}

} // namespace Tavro
