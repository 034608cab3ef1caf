#include "EndToEnd/SocialTest.h"
#include "Players/BarePlayer.h"
#include "Players/Visits/Town.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Mail/MailBoxUser.h"
#include "Client/UI/Social/UserInfoPopup.h"
#include "DevServer/Requests/Company.h"
#include "Engine/Objects/World.h"
#include "Engine/UI/RecyclingList.h"
#include "Engine/UI/TextInput.h"
#include "Utils/TavroTime.h"

namespace Tavro {
namespace {

using Protocol::ResponseInfo;
using testing::HasSubstr;

using FriendsAndMailTest = SocialTest;

TEST_F(FriendsAndMailTest, ADeletedFriendLeavesTheListAndGetsNoNotes)
{
	Player.Arrive();
	BarePlayer other{Player.Server};
	StandIn::Hero &corvin = other.Begin("Corvin", "Corvin");
	StandIn::Ledger &ledger = Player.Server.Game.Ledger;
	const std::string id = corvin.Id();
	StandIn::SetFriend(ledger, Player.Hero(), corvin, "friend");
	StandIn::SetFriend(ledger, corvin, Player.Hero(), "friend");
	EnterFacility(Player, "FriendButton");
	EXPECT_TRUE(User().IsFriend(id));
	other.Ask(Protocol::ReqUserDelete());
	UIManager::Instance()->ShowNoteWritePopup(id);
	Player.Write("TextInput", "Hello");
	Press("SendButton");
	EXPECT_THAT(Player.Words(), HasSubstr("There is no player with this name."));
	Press("BtnDone");
	Player.ClosePopups();
	EnterFacility(Player, "FriendButton");
	EXPECT_FALSE(User().IsFriend(id));
}

TEST_F(FriendsAndMailTest, WhoEndsTheFriendshipLeavesTheList)
{
	Player.Arrive();
	BarePlayer other{Player.Server};
	StandIn::Hero &corvin = other.Begin("Corvin", "Corvin");
	StandIn::Ledger &ledger = Player.Server.Game.Ledger;
	Protocol::ReqFriendDelete parting;
	parting.SetCharacterId(corvin.Id());
	parting.SetDeleteCharacterId(Player.Hero().Id());
	// The answer to a denial has a list of its own.
	for(const bool isDenying : {false, true}) {
		StandIn::SetFriend(ledger, Player.Hero(), corvin, "friend");
		StandIn::SetFriend(ledger, corvin, Player.Hero(), "friend");
		User().RequestFriendList();
		Player.Run(1);
		EXPECT_TRUE(User().IsFriend(corvin.Id()));
		other.Ask(parting);
		if(isDenying)
			User().RequestFriendDeny({Other("Wren").Id()});
		else
			User().RequestFriendList();
		Player.Run(1);
		EXPECT_FALSE(User().IsFriend(corvin.Id())) << isDenying;
	}
}

TEST_F(FriendsAndMailTest, WhoAsksSomebodyThatHasAskedHimAccepts)
{
	Player.Arrive();
	const std::string id = Other("Wren").Id();
	User().RequestCharacterInfo(id);
	Player.Run(1);
	Press("FriendButton");
	EXPECT_TRUE(User().IsFriend(id));
}

TEST_F(FriendsAndMailTest, FriendsAreMadeAndGivenPresents)
{
	Player.Arrive();
	EnterFacility(Player, "FriendButton");
	const uint64_t pages = User().GetItemCount(UidOf("item.scroll.normal"));
	Press("BatchProcessButton");
	Press("BatchProcessButton");
	EXPECT_EQ(Player.Asked["/friend/present"], 1);
	EXPECT_EQ(User().GetItemCount(UidOf("item.scroll.normal")), pages + 2);
	EXPECT_THAT(Player.Words(), HasSubstr("Received today: 2/30"));

	Press("RequestTab");
	Press("RejectButton", 1);
	Press("AcceptAllButton");
	EXPECT_TRUE(User().IsFriend(Other("Wren").Id()));
	EXPECT_FALSE(User().IsFriend(Other("Dunstan").Id()));
	EXPECT_THAT(Player.Words(), HasSubstr("4/50"));

	Press("SearchTab");
	Player.Write("FriendNickInput", "yaRRow");
	Press("SearchButton");
	Press("AcceptButton");
	Press("AcceptButton");
	EXPECT_EQ(Player.Asked["/friend/request"], 1);

	// Each further profile replaces the last one.
	for(const char *name : {"Maren", "Isolde", "Pimm"}) {
		User().RequestCharacterInfo(Other(name).Id());
		Player.Run(.5f);
	}
	EXPECT_EQ(Count<UserInfoPopup>(), 1u);
	Press("FriendButton");
	Press("BtnDualYes");
	EXPECT_FALSE(User().IsFriend(Other("Pimm").Id()));
}

TEST_F(FriendsAndMailTest, TapsUntilTheAnswerTurnAwayOnlyOne)
{
	Player.Arrive();
	const auto rejectImpatiently = [this] {
		Player.Net.Delay = 1;
		TapImpatiently(Player.Find("RejectButton")->ScreenArea().Center());
		EXPECT_TRUE(Player.CanTap("RejectButton")) << "the next one";
		Player.ClosePopups();
	};
	Press({"PartyButton", "InviteElem", "ApplicantTab"});
	rejectImpatiently();
	EXPECT_EQ(Player.Asked["/party/joinrequestaccept"], 1);

	EnterFacility(Player, "FriendButton");
	Press("RequestTab");
	rejectImpatiently();
	EXPECT_EQ(Player.Asked["/friend/deny"], 1);
}

TEST_F(FriendsAndMailTest, TapsUntilAListComesAnswerNobodyInIt)
{
	Player.Arrive();
	const auto placeOf = [this](const char *button) {
		Player.WaitUntil(button, [&] { return Player.CanTap(button); });
		return Player.Find(button)->ScreenArea().Center();
	};
	const auto renewImpatiently = [this](const char *control, Vec2 place) {
		Player.Net.Delay = 1;
		Player.Tap(control);
		TapImpatiently(place);
	};
	Press({"PartyButton", "InvitationButton"});
	const Vec2 rejection = placeOf("RejectButton");
	Player.PressBackKey();
	renewImpatiently("InvitationButton", rejection);
	EXPECT_TRUE(Player.CanTap("RejectButton"));
	EXPECT_EQ(Player.Asked["/party/joininviteaccept"], 0);
	Player.ClosePopups();

	Press({"PartyButton", "InviteElem"});
	renewImpatiently("OptionHealer", placeOf("InviteButton"));
	EXPECT_TRUE(Player.CanTap("InviteButton"));
	EXPECT_EQ(Player.Asked["/party/joininvite"], 0);

	EnterFacility(Player, "FriendButton");
	Press("SearchTab");
	renewImpatiently("RefreshButton", placeOf("AcceptButton"));
	EXPECT_TRUE(Player.CanTap("AcceptButton"));
	EXPECT_EQ(Player.Asked["/friend/request"], 0);
}

TEST_F(FriendsAndMailTest, TheWelcomeLetterAndItsPrizesAreNamedInThePlayersLanguage)
{
	SettingManager::Instance().SetCurrentLanguage("de");
	Player.Arrive();
	EnterFacility(Player, "MailBoxButton");
	Press("Letter");
	EXPECT_THAT(Player.Words(), HasSubstr("Ein Licht für den Weg"));
	Press("ReceiveButton");
	Player.Run(2);
	EXPECT_THAT(Player.Words(), HasSubstr("Eisennagel"));
}

TEST_F(FriendsAndMailTest, ALetterPaysOnceAndStaysEmptied)
{
	Player.Arrive([](StandIn::Hero &hero) {
		for(int i = 0; i < 30; ++i) {
			DBSchema::DBMail &mail = *hero.Mail.AddMails();
			mail.SetDbid("letter" + std::to_string(i));
			mail.SetTitle("Gems");
			mail.SetReceiveTimestamp(TavroTime::FromDateTime(DateTime(2026, 1, 15, 12)));
			mail.AddRewardItems()->SetRewardItemUid(UidOf("reward.redgem.50"));
		}
	});
	EnterFacility(Player, "MailBoxButton");
	const int64_t gems = User().CurrentRedGem();
	// It came in winter, before the three others, and is read in summer.
	setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
	tzset();
	Press("Letter", 3);
	unsetenv("TZ");
	tzset();
	EXPECT_THAT(Player.Words(), HasSubstr("2026-01-15 13:00:00"));
	BeRefused("/mail/reward", "ReceiveButton");
	Player.DoubleTap("ReceiveButton");
	Player.Run(2);
	EXPECT_EQ(User().CurrentRedGem(), gems + 50);
	EXPECT_EQ(Player.Asked["/mail/reward"], 2);
	for(int i = 0; i < 2; ++i) {
		Player.PressBackKey();
		Player.Run(1);
	}
	const auto list = Player.Find("Letter")->Above<RecyclingList>();
	for(const int index : {29, 0}) {
		list->JumpTo(index);
		Player.Run(.2f);
	}
	Press("Letter", 3);
	EXPECT_FALSE(Player.CanTap("ReceiveButton"));
	Press("DeleteButton");
	EXPECT_EQ(list->Count(), 32);

	Press("ReceiveAll");
	Player.Run(2);
	EXPECT_EQ(User().CurrentRedGem(), gems + 30 * 50);
	Player.PressBackKey();
	Press("DeleteAll");
	// One letter was never opened, so it stays.
	EXPECT_EQ(list->Count(), 1);
}

TEST_F(FriendsAndMailTest, NotesAreWrittenAndThrownAway)
{
	Player.Arrive();
	EnterFacility(Player, "MailBoxButton");
	Press("NotesTab");
	const auto countUnread = [] {
		return std::ranges::count_if(World::FindAll<PrivateMailElem>(),
		                             [](const auto &partner) { return partner->RedDot->IsActive(); });
	};
	const auto unread = countUnread();
	Player.TapWords("Isolde");
	Player.Write("TextInput", "Hello");
	BeRefused("/mail/sendnote", "SendButton");
	Press("SendButton");
	const NoteFriend conversation = **User().NoteMap.Find(Other("Isolde").Id());
	EXPECT_EQ(conversation.LastMessage, "Hello");
	EXPECT_EQ(conversation.Notes.size(), 2u);
	EXPECT_EQ(conversation.UnreadCount, 0u);
	EXPECT_EQ(countUnread(), unread - 1);
	Player.PressBackKey();
	Press("DeleteNote");
	Press("ButtonSection");
	Press("OkButton");
	EXPECT_EQ(Count<PrivateMailElem>(), 1u);
	EXPECT_EQ(Player.Hero().Mail.Notes().size(), 2);
}

TEST_F(FriendsAndMailTest, AConversationBeginsFromTheListOfTargetsOrFromAProfile)
{
	Player.Arrive();
	EnterFacility(Player, "MailBoxButton");
	Press("NotesTab");
	Press("NewNoteButton");
	Press("NoteButton");
	Player.Write("TextInput", "Hello");
	Press("SendButton");
	EXPECT_EQ(Player.Asked["/mail/sendnote"], 1);
	Player.ClosePopups();

	User().RequestCharacterInfo(Other("Pimm").Id());
	Press("NoteButton");
	EXPECT_TRUE(Player.CanTap("TextInput"));
}

TEST_F(FriendsAndMailTest, TheBackKeyLosesNoLettersReward)
{
	Player.Arrive([](StandIn::Hero &hero) {
		hero.Mail.MutableMails()->Clear();
		DBSchema::DBMail &mail = *hero.Mail.AddMails();
		mail.SetDbid("letter");
		mail.AddRewardItems()->SetRewardItemUid(UidOf("reward.redgem.50"));
	});
	EnterFacility(Player, "MailBoxButton");
	Press("Letter");
	Player.Net.Delay = 2;
	Player.Tap("ReceiveButton");
	Player.PressBackKey();
	Player.Run(3);
	EXPECT_TRUE(UIManager::Instance()->IsPopupOpened("ItemAcquirementPopup"));
}

} // namespace
} // namespace Tavro
