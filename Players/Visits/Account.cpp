/*
 * Visits two parts of the client that an ordinary game seldom shows together: the character
 * selection with several heroes, and popups that are called up through the managers instead of by
 * a tap.
 */
#include "Players/Visits/Visit.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/TopBar/EventBuffSection.h"
#include "Players/BarePlayer.h"
#include "Utils/TavroTime.h"

namespace Tavro {

/// An account with a hero of every class.
VISIT(FullHouse)
{
	// Runs as the preparation, before the client starts. A second, bare player signs in under the
	// same nickname and keeps the token, which its later requests need to create heroes for that
	// account.
	player.Arrive([&](StandIn::Hero &) {
		BarePlayer account{player.Server};
		Protocol::ReqUserSignIn signIn;
		signIn.SetNickname("Hilde");
		account.Token = account.Ask(signIn).Token();
		for(const auto &[classNumber, name, level] :
		    {std::tuple{2, "Theodosius", 8}, {3, "Wrenna", 100}, {4, "Hildegundis", 31}}) {
			Protocol::ReqCharacterNew birth;
			birth.SetUid(UidOf("character.pc.", classNumber));
			birth.SetNickname(name);
			// The request carries only class and name, so the level is written into the server's
			// ledger afterwards, under the id from the answer.
			const std::string id = account.Ask(birth).Character().Dbid();
			player.Server.Game.Ledger.Heroes.at(id).State.MutableCharacter()->SetLevel(level);
		}
	});
	SettingManager::ChangeCharacter();
	player.WaitForScene(SceneType::CharacterSelect);
	player.Look("heroes", 2);
	player.TapAt({680, 300});
	player.Look("another", 2);
	player.Tap("DeleteButton");
	player.Look("farewell");
}

/// Boxes that may appear above any screen.
VISIT(Alerts)
{
	player.Arrive();
	player.GoTo(SceneType::Lobby);
	// The blessing is set to end half an hour from now, so it is still running in the pictures.
	UserManager::Instance()->OnPartyBuffChanged({TavroTime::UtcNowULong() + Hour / 2, UidOf("skill.common.haste.1")});
	player.Look("blessed", 1);
	World::Find<EventBuffSection>()->OnClickPartyBuff();
	player.Look("blessing", 1);
	player.ClosePopups();
	ShowHelp("lang.skill.desc.info");
	player.Look("help");
	player.ClosePopups();
	UIManager::Instance()->OnTavroError({}, Protocol::ResponseInfo::ER_NO_AUTH);
	player.Look("stranger");
}

} // namespace Tavro
