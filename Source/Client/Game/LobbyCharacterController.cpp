#include "LobbyCharacterController.h"

#include "Client/Game/Combat/ActionType.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Character/CharacterBackground.h"

namespace Tavro {

DESCRIBE(LobbyCharacterController, Component, OnClickCharacter, OnSelectCharacter)
DESCRIBE(LobbyCharacterTouch, Component, Stage, OnTouch)

void LobbyCharacterController::OnClickCharacter()
{
	React(int(ActionType::Touch));
}

void LobbyCharacterController::OnSelectCharacter()
{
	React(int(ActionType::CharacterSelect));
}

void LobbyCharacterController::React(int actionType)
{
	static constexpr int LINES[] = {0, 5, 19, 20, 5};
	const Ref<Animator> animator = Owner().Get<Animator>();
	if(!EnableTouch || !animator)
		return;
	animator->SetInteger("ActionType", actionType);
	animator->SetTrigger("action");
	if(ClassType > GameData::CT_None && size_t(ClassType) < std::size(LINES))
		SoundManager::Instance().PlayVoice(ClassType, LINES[ClassType], 0, true);
}

void LobbyCharacterTouch::OnTouch()
{
	if(Stage)
		Stage->Owner().Below<LobbyCharacterController>().If([](LobbyCharacterController &hero) { hero.OnClickCharacter(); });
}

} // namespace Tavro
