#include "EndToEnd/Keys.h"
#include "EndToEnd/VisitTest.h"
#include "Players/BarePlayer.h"
#include "Players/FirstSteps.h"
#include "Players/Visits/Town.h"

#include "Client/Managers/UIManager.h"
#include "Client/UI/Chat/ChatView.h"
#include "Engine/UI/TextInput.h"

namespace Tavro {
namespace {

struct EnterKeyTest : VisitTest {
	void Type(const std::string &field, const std::string &text)
	{
		Player.Tap(field);
		Player.Write(field, text);
	}
	void Enter()
	{
		PressKey(Player, SDLK_RETURN);
		Player.Run(.5f);
	}
};

TEST_F(EnterKeyTest, SignsInAndMakesAHero)
{
	Protocol::ReqUserSignUp signUp;
	signUp.SetNickname("Hilde");
	BarePlayer{Player.Server}.Ask(signUp);
	Player.Start();
	for(const char *button : {"SurimakCI", "BtnDualYes", "TouchToStartSection"})
		Player.Tap(button);
	Type("Nickname", "Hilde");
	Enter();
	Player.WaitForScene(SceneType::CharacterCreate);
	Player.Run(1);
	Player.TapAt(StandsAt(1));
	Player.Run(1.5f);
	Type("NickNameInput", "Bramwell");
	const auto button = Player.Find("CharacterCreateButton")->Get<Button>();
	button->Interactable = false;
	Enter();
	EXPECT_EQ(Player.Asked["/character/new"], 0);
	button->Interactable = true;
	Player.Tap("NickNameInput");
	Enter();
	EXPECT_EQ(Player.Asked["/character/new"], 1);
}

TEST_F(EnterKeyTest, PressesOnlyWhatAFingerCouldPress)
{
	Player.Arrive();
	Type("ChatInput", "hello");
	Enter();
	EXPECT_EQ(ChatView::Instance->ChatInput->Text(), "");
	EXPECT_TRUE(ChatView::Instance->ChatInput->IsFocused());

	Player.Tap("PartyButton");
	Player.Tap("SetupTab");
	Type("PartyName", "Lanterns");
	// Leaving the field is no enter key.
	Player.Tap("PartyDescription");
	UIManager::Instance()->ShowWaitIndicator(true);
	Enter();
	UIManager::Instance()->ShowWaitIndicator(false);
	UIManager::Instance()->ShowDialogPopup("A", "dialog");
	Player.Run(.5f);
	Enter();
	EXPECT_EQ(Player.Asked["/party/edit"], 0);
	Player.Tap("BtnDone");
	Player.Tap("PartyName");
	Enter();
	EXPECT_EQ(User().Party->Name(), "Lanterns");

	Player.ClosePopups();
	EnterFacility(Player, "FriendButton");
	Player.Tap("SearchTab");
	Type("FriendNickInput", "Yarrow");
	Enter();
	EXPECT_EQ(Player.Asked["/friend/search"], 1);
}

} // namespace
} // namespace Tavro
