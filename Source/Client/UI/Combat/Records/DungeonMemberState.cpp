#include "DungeonMemberState.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Party/PartyMemberPortrait.h"
#include "Client/UI/Screens/Fill.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(DungeonMemberState, Component, Portrait, Todo, Cleared, OnClick)

void DungeonMemberState::Invalidate(const std::string &characterId, bool cleared)
{
	_characterId = characterId;
	const auto member = UserManager::Instance()->GetMember(characterId);
	if(!member || !member->HasCharacter())
		return Owner().SetActive(false);
	Fill(Portrait, &member->Character());
	SetActive(Todo, !cleared);
	SetActive(Cleared, cleared);
}

void DungeonMemberState::OnClick()
{
	// No `Errand`: the request only reads, and `UserManager` itself shows the answer.
	UserManager::Instance()->RequestCharacterInfo(_characterId);
}

} // namespace Tavro
