/*
 * Spawns a unit's floating combat texts and keeps the running ones in _movingMessage. A text
 * leaves that list either when its own end callback reaches RemoveSct or when it is cut short
 * through End. The second part places UI objects over 3D points: FindBarAnchor finds the anchor,
 * PlaceOver projects its position, and UnitHudFollow repeats both on each frame while
 * FollowingModel is set and its unit is valid.
 */
#include "UnitHud.h"

#include "Client/Game/Combat/UnitModelResource.h"
#include "Client/Game/Combat/UnitModelView.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Managers/ResourceManager.h"

namespace Tavro {

DESCRIBE(UnitHud, Component, _offset)
DESCRIBE(UnitHudFollow, UnitHud, FollowingModel, FollowOffset)

void UnitHud::Dispose()
{
	// The list is emptied before the messages end, so nothing that runs meanwhile finds an ended
	// text in it.
	for(const Ref<SctUiMessage> &message : std::exchange(_movingMessage, {}))
		End(message);
}

void UnitHud::End(const Ref<SctUiMessage> &message)
{
	message.If([](SctUiMessage &present) {
		// Its pending end would release it a second time.
		present.Clear();
		ResourceManager::Destroy(present.Owner());
	});
}

void UnitHud::AddSct(const SctMessageInfo &messageInfo)
{
	AddSct(messageInfo, ResourceManager::Instance()->Instantiate(SctUiMessage::ResourcePath, true, Owner()));
}

void UnitHud::AddSct(const SctMessageInfo &messageInfo, Ref<Object> object)
{
	const Ref<SctUiMessage> message = object ? object->Get<SctUiMessage>() : nullptr;
	if(!message)
		return;
	// Two names of skills over one head can't be read.
	if(messageInfo.SctMessageType == SctMessageType::ActiveSkill)
		std::erase_if(_movingMessage, [](const Ref<SctUiMessage> &earlier) {
			// End must not lead back to RemoveSct here, which would erase from the list during
			// this pass.
			const bool isName = earlier && earlier->Type() == SctMessageType::ActiveSkill;
			if(isName)
				End(earlier);
			return isName;
		});
	message->Init();
	object->Offset = _offset.Flat();
	object->SetActive(true);
	message->SetMessage(messageInfo, {this, [this](SctUiMessage &over) { RemoveSct(over); }});
	_movingMessage.push_back(message);
}

void UnitHud::RemoveSct(SctUiMessage &message)
{
	// Entries whose message has gone are swept out along with this one.
	std::erase_if(_movingMessage, [&](const auto &one) { return !one || one.Get() == &message; });
	ResourceManager::Destroy(message.Owner());
}

// ---- Over the model

Ref<Object> FindBarAnchor(const ObjectId &unitId, Ref<Object> &known)
{
	if(known)
		return known;
	const Ref<UnitModelView> view = UnitReference::GetUnitModelView(unitId);
	if(!view)
		return nullptr;
	const Ref<Object> anchor = view->GetAnchorTransform(VfxAnchorType::Buff);
	// Cached only once the model's resource is there; an earlier anchor is provisional and is
	// looked up again next time.
	if(view->Resource())
		known = anchor;
	return anchor;
}

void PlaceOver(Object &part, const StageCamera &camera, Vec3 point, Vec3 offset)
{
	part.SetPosition(camera.View().ToScreen(point));
	part.Offset += offset.Flat();
}

bool UnitHudFollow::BindUnit(const ObjectId &unitId)
{
	if(!unitId)
		return false;
	_unitId = unitId;
	// Taken once per binding: with no main camera now, Follow places nothing until the unit is
	// bound again.
	_mainCamera = StageCamera::Main();
	_targetTransform = nullptr;
	Follow(TargetTransform());
	return true;
}

bool UnitHudFollow::UnbindUnit()
{
	Clear();
	_unitId = {};
	return true;
}

void UnitHudFollow::Clear()
{
	// The id stays, but without a camera Follow does nothing.
	_mainCamera = nullptr;
	_targetTransform = nullptr;
}

bool UnitHudFollow::IsValid() const
{
	return UnitReference::IsValid(_unitId);
}

Ref<Object> UnitHudFollow::TargetTransform()
{
	return FindBarAnchor(_unitId, _targetTransform);
}

void UnitHudFollow::Follow(Ref<Object> targetTransform)
{
	if(targetTransform && _mainCamera)
		PlaceOver(Owner(), *_mainCamera, targetTransform->Position(), FollowOffset);
}

void UnitHudFollow::OnFrame(float)
{
	if(FollowingModel && IsValid())
		Follow(TargetTransform());
}

} // namespace Tavro
