/*
 * Makes a character model react to a click with an animation and a voice line. OnFrame finds the
 * collider under the pointer on press and on release, unless the interface covers it, and calls
 * OnClickCharacter when both match. Selection takes the same path through React.
 */
#include "LobbyCharacterController.h"

#include "Client/Game/Combat/UnitModelResource.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Managers/SoundManager.h"
#include "Engine/Rendering/BoxCollider.h"
#include "Engine/Rendering/StageBody.h"
#include "Engine/Rendering/StageCamera.h"
#include "Engine/UI/Input.h"
#include "Engine/UI/Interface.h"

namespace Tavro {

DESCRIBE(LobbyCharacterController, Component, OnClickCharacter, OnSelectCharacter)

Ref<StageCamera> LobbyCharacterController::GetTargetCamera() const
{
	const auto isOwnLayer = [this](const std::string &layer) { return Object::FindLayer(layer) == Owner().Layer; };
	// The first camera that is enabled, shares the owner's space and sees its layer is taken. An
	// empty `Sees` counts as seeing every layer.
	for(const Ref<StageCamera> &camera : World::FindAll<StageCamera>())
		if(camera->IsEnabled() && StageBody::SpaceOf(camera->Owner()) == StageBody::SpaceOf(Owner()) &&
		   (camera->Sees.empty() || std::ranges::any_of(camera->Sees, isOwnLayer)))
			return camera;
	return {};
}

bool LobbyCharacterController::IsPointerOverUi() const
{
	// Hits of [button, view, background], with the model in `view`, shrink to [button]. If the
	// view was not hit, the list stays whole.
	std::vector<Ref<Object>> hits = Interface::Hits(Input::Get().PointerPosition());
	// In a popup, the view that shows the model and all below that view lie behind it.
	hits.erase(std::ranges::find(hits, StageBody::SpaceOf(Owner()), [](const Ref<Object> &hit) { return hit.Get(); }),
	           hits.end());
	// A lone hit on an exit button does not count as covering the model.
	return hits.size() > 1 || (hits.size() == 1 && hits[0]->Name.find("ExitButton") == std::string::npos);
}

void LobbyCharacterController::OnFrame(float)
{
	const Input &input = Input::Get();
	if(!input.DidPointerGoDown() && !input.DidPointerGoUp())
		return;
	// The search is repeated only while no camera is held.
	if(!_targetCamera)
		_targetCamera = GetTargetCamera();
	const Ref<BoxCollider> hit = _targetCamera && !IsPointerOverUi() ? _targetCamera->Pick(input.PointerPosition()) : nullptr;
	// The press is remembered and forgotten again on release, so a drag from one collider to
	// another is no click. The owner is compared because the ray may hit another character.
	if(input.DidPointerGoDown())
		_clickedCollider = hit;
	else if(std::exchange(_clickedCollider, nullptr) == hit && hit && &hit->Owner() == &Owner())
		OnClickCharacter();
}

void LobbyCharacterController::OnClickCharacter()
{
	React(ActionType::Touch);
}

void LobbyCharacterController::OnSelectCharacter()
{
	React(ActionType::CharacterSelect);
}

void LobbyCharacterController::React(ActionType actionType)
{
	// By class.
	static constexpr int VoiceLines[] = {0, 5, 19, 20, 5};
	const Ref<UnitModelResource> model = Owner().Get<UnitModelResource>();
	// `EnableTouch` also blocks the reaction to a selection.
	if(!EnableTouch || !model)
		return;
	model->PlayActionAnimation(actionType);
	// A model without a unit takes the class set on this component.
	const GameData::ClassType classType = model->UnitId == ObjectId() ? ClassType : UnitReference::GetClassType(model->UnitId);
	if(classType > GameData::CT_None && size_t(classType) < std::size(VoiceLines))
		SoundManager::Instance().PlayVoice(classType, VoiceLines[classType], 0, true);
}

} // namespace Tavro
