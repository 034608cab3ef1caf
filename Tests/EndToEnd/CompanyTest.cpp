#include "EndToEnd/VisitTest.h"
#include "Players/Neighbour.h"
#include "Players/Visits/Contests.h"
#include "Players/Visits/Town.h"
#include "Players/Visits/World.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Chat/ChatView.h"
#include "Client/UI/Mail/MailBoxUser.h"
#include "Client/UI/Party/PartyDetailPopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Social/UserInfoPopup.h"
#include "DevServer/Requests/Company.h"
#include "Engine/Objects/World.h"
#include "Engine/UI/Toggle.h"
#include "Utils/TavroTime.h"

namespace Tavro {
namespace {

using Protocol::ResponseInfo;
using testing::HasSubstr, testing::Not;

struct CompanyTest : VisitTest {
	StandIn::Hero &Other(const char *name) { return *Player.Server.Neighbours.Find(name); }
	/// Taps a control, and waits for the server's answer.
	void Press(const std::string &name, int place = 0)
	{
		Player.Tap(name, place);
		Player.Run(.5f);
	}
	void Say(const std::string &text)
	{
		Player.Write("ChatInput", text);
		Press("SendButton");
	}
	/// Has the server refuse the next request to this path, and expects the message that says why.
	void BeRefused(const std::string &path, const std::string &button)
	{
		Player.Refusals[path] = ResponseInfo::ER_PARTY_LOCKS;
		Press(button);
		Player.Refusals.clear();
		if(Player.CanTap("BtnDone"))
			Press("BtnDone");
	}
	void WaitForPartyOf(size_t count)
	{
		Player.WaitUntil("the party", [=] { return User().MemberInfos.size() == count; });
		Player.Run(3);
	}
	template <class T> static size_t Count() { return World::FindAll<T>().size(); }
};

TEST_F(CompanyTest, ACaptainFillsAndCommandsTheParty)
{
	Player.Arrive();
	const auto isRelieved = std::make_shared<bool>();
	User().OnPartyUnitUpdate.Add({&User(), [=](const std::string &, const std::string &) { *isRelieved = true; }});
	Press("PartyButton");
	Press("InviteElem");
	Player.DoubleTap("InviteButton");
	Player.Run(.5f);
	Press("InviteButton");
	EXPECT_EQ(Player.Asked["/party/joininvite"], 1);
	// An applicant from an earlier chapter is accepted only after a confirmation.
	Press("ApplicantTab");
	Press("AcceptButton");
	EXPECT_EQ(Player.Asked["/party/joinrequestaccept"], 0);
	Press("BtnDualYes");
	WaitForPartyOf(3);
	Player.WaitUntil(
	    "a member in the place of a companion", [=] { return *isRelieved; }, 120);
	Player.PressBackKey();

	Press("ExitButton");
	EXPECT_FALSE(Player.CanTap("BtnDualYes"));
	Press("MemberInfo", 1);
	// The menu stays open when the members are updated, which happens after every stage.
	User().OnUpdatePartyMember();
	Player.Run(.5f);
	Press("ManagerButton");
	Press("BtnDualYes");
	EXPECT_THAT(User().Party->ManagerIds(), testing::ElementsAre(Other("Fennick").Id()));
	Press("MemberInfo", 2);
	Press("ExileButton");
	Press("BtnDualYes");
	EXPECT_THAT(Player.Words(), HasSubstr("Wren was sent away."));
	EXPECT_EQ(Count<PartyMemberCard>(), 2u);

	Press("MemberInfo", 1);
	Press("LeaderButton");
	Press("BtnDualYes");
	EXPECT_FALSE(Player.CanTap("InviteElem"));
	Press("ExitButton");
	EXPECT_THAT(Player.Words(), HasSubstr("You have only just joined"));
	Press("BtnDualYes");
	WaitForPartyOf(1);
	EXPECT_EQ(User().RoomId(), Player.Hero().PartyId());
	EXPECT_THAT(Player.Words(), HasSubstr("You walk alone again."));
}

TEST_F(CompanyTest, WhoIsSentAwayDuringADungeonIsTold)
{
	Player.Arrive();
	Neighbour captain{Player.Server};
	StandIn::Hero &corvin = captain.Begin("Corvin", "Corvin");
	StandIn::Admit(Player.Server.Game, Player.Hero(), corvin.PartyId());
	Player.WaitUntil("the party", [&] { return User().RoomId() == corvin.PartyId(); });
	Player.Run(3);
	GoToPlace(Player, "LabyrinthDungeon");
	EnterDungeon(Player);
	Protocol::ReqPartyExile exile;
	exile.SetCharacterId(corvin.Id());
	exile.SetExileCharacterId(User().CharacterId);
	captain.Ask(exile);
	Player.WaitUntil("the news", [&] { return Player.Words().find(Lang("lang.party.desc.exiled")) != std::string::npos; });
	Press("BtnDone");
	Player.WaitUntil("the road", [&] { return Player.CanTap("ChallengeButton"); });
}

TEST_F(CompanyTest, ADeletedFriendLeavesTheListAndGetsNoNotes)
{
	Player.Arrive();
	Neighbour other{Player.Server};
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

TEST_F(CompanyTest, ACaptainWhoIsDeletedLeavesThePartyToTheOthers)
{
	Player.Arrive();
	Neighbour captain{Player.Server};
	StandIn::Admit(Player.Server.Game, Player.Hero(), captain.Begin("Corvin", "Corvin").PartyId());
	WaitForPartyOf(2);
	captain.Ask(Protocol::ReqUserDelete());
	WaitForPartyOf(1);
	EXPECT_TRUE(User().IsPartyLeader && User().IsSoloParty);
}

TEST_F(CompanyTest, OneDeletedApplicantDoesNotKeepOutTheOthers)
{
	Player.Arrive();
	StandIn::Ledger &ledger = Player.Server.Game.Ledger;
	const std::string gone = Other("Pimm").Id(), id = Other("Wren").Id();
	for(const char *name : {"Pimm", "Wren"})
		StandIn::SetFriend(ledger, Player.Hero(), Other(name), "requested");
	ledger.Heroes.erase(gone);
	Protocol::ReqFriendAccept accept;
	accept.SetCharacterId(User().CharacterId);
	accept.AddAcceptCharacterIds(id);
	accept.AddAcceptCharacterIds(gone);
	NetworkManager::Instance().SendRequest(accept);
	Player.Run(1);
	EXPECT_TRUE(User().IsFriend(id));
	EXPECT_FALSE(User().FriendDict.Contains(gone));
}

TEST_F(CompanyTest, OnlyWhatWasChangedAndFitsIsSaved)
{
	Player.Arrive([](StandIn::Hero &hero) { hero.State.MutableParty()->SetDesc("As it was"); });
	Press("PartyButton");
	Press("SetupTab");
	Press("SaveButton");
	Player.Write("PartyName", "abc");
	Press("SaveButton");
	Player.Write("PartyName", "등불");
	Player.Write("PartyName", std::string(31, 'x'));
	Press("PrivateParty");
	for(const char *password : {"", "abc", "123456789"}) {
		Player.Write("Password", password);
		Press("SaveButton");
	}
	EXPECT_EQ(Player.Asked["/party/edit"], 0);
	Player.Write("Password", "12345678");
	Press("SaveButton");
	EXPECT_EQ(User().Party->Name(), "등불");
	EXPECT_EQ(User().Party->Desc(), "As it was");
	EXPECT_EQ(User().Party->ExposeType(), "PET_Private");
	EXPECT_EQ(User().Party->PrivatePassword(), "12345678");
	EXPECT_TRUE(Player.CanTap("InviteElem"));
}

TEST_F(CompanyTest, AnApplicantIsLetInAndTakesOverFromAnAbsentCaptain)
{
	Player.Arrive();
	Press("PartyButton");
	BeRefused("/party/suggest", "PartyListTab");
	Press("RefreshButton");
	EXPECT_THAT(Player.Words(), HasSubstr("Ember Watch"));
	Press("RefreshButton");
	EXPECT_EQ(Player.Asked["/party/suggest"], 2);

	Player.Write("SearchInput", std::to_string(Other("Osric").State.Party().Id()));
	Press("SearchButton");
	EXPECT_THAT(Player.Words(), Not(HasSubstr("Ember Watch")));
	Press("PartyElem");
	Player.DoubleTap("ApplyButton");
	WaitForPartyOf(3);
	EXPECT_EQ(Player.Asked["/party/joinrequest"], 1);
	EXPECT_EQ(User().RoomId(), Other("Osric").PartyId());

	Press("PartyButton");
	Press("ButtonSucceedLeader");
	Press("BtnDualYes");
	EXPECT_TRUE(User().IsPartyLeader);
	EXPECT_FALSE(Player.CanTap("ButtonSucceedLeader"));
}

TEST_F(CompanyTest, AnInvitingPartyIsNotYetThePlayersOwn)
{
	Player.Arrive();
	Other("Maren").State.MutableCharacter()->SetActive(false);
	Press("PartyButton");
	Press("InvitationButton");
	for(const auto &card : World::FindAll<PartyMemberCard>())
		EXPECT_FALSE(card->ButtonSucceedLeader && card->ButtonSucceedLeader->IsActive());
	const auto details = UIManager::Instance()->OpenPopup<PartyDetailPopup>();
	details->Invalidate(Other("Maren").State.Party());
	EXPECT_THAT(details->Owner().AllBelow<PartyMemberCard>(), testing::IsEmpty());
	Protocol::PartySuggest suggest;
	for(const bool hasRoom : {true, true, true, false}) {
		*suggest.AddMembers() = Other("Maren").State.Character();
		details->Invalidate(suggest);
		EXPECT_EQ(details->ApplyButton->Owner().IsActive(), hasRoom) << suggest.Members().size();
	}
	details->Close();
	Player.Run(.5f);

	Press("AcceptButton");
	Press("BtnDualYes");
	WaitForPartyOf(4);
	EXPECT_EQ(User().RoomId(), Other("Maren").PartyId());
	EXPECT_THAT(Player.Words(), HasSubstr("You walk with"));
}

TEST_F(CompanyTest, WhatPlayersWriteIsNeverMarkup)
{
	const std::string trick = "<size=300>x";
	Player.Arrive();
	StandIn::Hero &rogue = Other("Bryony");
	rogue.State.MutableCharacter()->SetNickname(trick);
	rogue.State.MutableParty()->SetName(trick);
	rogue.State.MutableParty()->SetDesc(trick);
	StandIn::SendNote(Player.Server.Game.Ledger, rogue, Player.Hero(), trick);
	const auto isShownAsWritten = [&] {
		int count = 0;
		for(const auto &label : World::FindAll<Label>()) {
			EXPECT_FALSE(label->Rich && label->Text().find(trick) != std::string::npos) << label->Owner().Name;
			count += label->Text().find("size=300") != std::string::npos;
		}
		return count;
	};
	Player.Server.Game.Combat->Say(rogue, trick);
	Player.Run(.5f);
	Player.TapWords(trick);
	Press("BlockButton");
	EXPECT_EQ(isShownAsWritten(), 4);
	Press("BtnDualNo");
	Press("InfoButton");
	EXPECT_GT(isShownAsWritten(), 2);
	Player.ClosePopups();

	Player.Server.Game.Combat->Log(Player.Hero().PartyId(), {PartyLogType::PartyJoin, trick});
	Press("PartyButton");
	EXPECT_EQ(isShownAsWritten(), 3);
	Press("PartyListTab");
	EXPECT_EQ(isShownAsWritten(), 4);
	EnterFacility(Player, "MailBoxButton");
	Press("NotesTab");
	Player.TapWords(trick);
	Player.Run(.5f);
	EXPECT_GE(isShownAsWritten(), 5);
	// A stranger's notes can be read, but not answered.
	EXPECT_FALSE(Player.CanTap("TextInput"));
}

TEST_F(CompanyTest, TheChatKeepsItsManners)
{
	Player.Arrive();
	const auto said = [&] { return User().GetReportContent(User().CharacterId, ChattingType::General).value_or(""); };
	Say("one");
	Say("too fast");
	Player.Run(1);
	Say("//command");
	Say("two");
	User().IsBanned = true;
	User().BanEndTimestamp = TavroTime::UtcNowULong() + 3 * 3'600'000;
	Player.Run(1);
	Say("banned");
	EXPECT_EQ(said(), "two\n\none\n\n");
	EXPECT_THAT(Player.Words(), HasSubstr("again in 1 day"));

	Player.Server.Game.Combat->Say(Other("Pimm"), "rude");
	Player.TapWords("rude");
	Press("BlockButton");
	Press("BtnDualYes");
	Player.TapAt({900, 1500});
	Player.Server.Game.Combat->Say(Other("Pimm"), "ruder");
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), Not(HasSubstr("ruder")));
	Press("ChannelsButton");
	Press("BlockListButton");
	Press("UnblockButton");
	Press("BtnDualYes");
	EXPECT_FALSE(Player.CanTap("UnblockButton"));
	Player.PressBackKey();
	Press("Channel", 1);
	Press("OkButton");
	EXPECT_EQ(User().ChannelIndex(), 1);

	// A collapsed chat counts new messages, and stays collapsed in this scene.
	Press("ChatButton");
	for(int i = 0; i < 120; ++i)
		Player.Server.Game.Combat->Say(Other("Maren"), "la");
	Player.GoTo(SceneType::Lobby);
	Player.GoTo(SceneType::Combat);
	EXPECT_FALSE(ChatView::Instance->IsOpened());
	EXPECT_EQ(User().GetChannelChattingMessageCount(ChattingType::General), 99u);
	Press("ChatButton");
	EXPECT_EQ(Count<ChatCell>(), 100u);
	EXPECT_EQ(User().GetChannelChattingMessageCount(ChattingType::General), 0u);
}

TEST_F(CompanyTest, ALeagueHeroCanReadWhatTheNeighboursSay)
{
	Player.Arrive([](StandIn::Hero &hero) { JoinLeague(hero, 2); });
	Player.Server.Game.Combat->Say(Other("Maren"), "Warm enough?");
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), HasSubstr("Warm enough?"));
	EXPECT_EQ(User().GetChannelChattingMessageCount(ChattingType::General), 0u);
}

TEST_F(CompanyTest, WhatLiesAheadOfTheClockIsNew)
{
	Player.Arrive();
	PartyLogMessage early(PartyLogType::PartyJoin, "Early"), old(PartyLogType::PartyJoin, "Forgotten");
	early.Timestamp += 60'000;
	old.Timestamp -= 8 * 24 * 3'600'000;
	Press("PartyButton");
	// A boss's entrance covers the screen for a while.
	const auto show = [](bool isShown) {
		UIManager::Instance()->EnableRootCanvasLowerThan(isShown, UILayer::TopModalLayer, SceneType::Combat);
	};
	show(false);
	User().OnUpdatePartyLog(early);
	User().OnUpdatePartyLog(old);
	show(true);
	EXPECT_THAT(Player.Words(), testing::AllOf(HasSubstr("Early"), Not(HasSubstr("Forgotten"))));
}

TEST_F(CompanyTest, FriendsAreMadeAndGivenPresents)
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

TEST_F(CompanyTest, TheWelcomeLetterAndItsPrizesAreNamedInThePlayersLanguage)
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

TEST_F(CompanyTest, ALetterPaysOnceAndStaysEmptied)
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
	// It came in winter, and is read in summer.
	setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
	tzset();
	Press("Letter");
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
	Press("Letter");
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

TEST_F(CompanyTest, NotesAreWrittenAndThrownAway)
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

TEST_F(CompanyTest, AskingTheCaptainIsASwitchBesideTheChoiceOfAPublicParty)
{
	Player.Arrive();
	Press("PartyButton");
	for(const char *acceptType : {"PPAT_Manual", "PPAT_Auto", "PPAT_Manual"}) {
		Press("SetupTab");
		const auto isOn = [&](const char *name) { return Player.Find(name)->Get<Toggle>()->IsOn(); };
		if(User().Party->AcceptType() == acceptType)
			Press("NeedAccept");
		EXPECT_TRUE(isOn("PublicParty"));
		Press("NeedAccept");
		EXPECT_TRUE(isOn("PublicParty"));
		Press("SaveButton");
		EXPECT_EQ(User().Party->AcceptType(), acceptType);
	}
}

TEST_F(CompanyTest, StrangersAreTurnedAwayAndTurnThePlayerAway)
{
	Player.Arrive();
	Press("PartyButton");
	Press("InvitationButton");
	Press("RejectButton");
	Press("BtnDone");
	Player.ClosePopups();
	Press("PartyButton");
	Press("InviteElem");
	Press("ApplicantTab");
	Press("RejectButton");
	EXPECT_EQ(Player.Asked["/party/joininviteaccept"] + Player.Asked["/party/joinrequestaccept"], 2);
	Player.ClosePopups();

	Press("PartyButton");
	Press("PartyListTab");
	Player.Write("SearchInput", "987654321");
	Press("SearchButton");
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.party.desc.search.result.none")));
	Press("BtnDone");
	Player.TapWords("Night Shift");
	Press("ApplyButton");
	Player.Write("Password", "wrong");
	Press("OkButton");
	Press("BtnDone");
	EXPECT_EQ(User().MemberInfos.size(), 1u);
}

TEST_F(CompanyTest, TheChatMenuAndTheFriendPagesReachTheServer)
{
	Player.Arrive();
	Player.Server.Game.Combat->Say(Other("Yarrow"), "psst");
	for(const auto &[button, path] : {std::pair("RequestFriendButton", "/friend/request"), {"ReportButton", "/friend/report"}}) {
		if(!Player.CanTap(button))
			Player.TapWords("psst");
		Press(button);
		Press("BtnDualYes");
		EXPECT_EQ(Player.Asked[path], 1) << path;
	}
	Player.TapAt({900, 1500});

	EnterFacility(Player, "FriendButton");
	Press("NoteButton");
	EXPECT_TRUE(Player.CanTap("TextInput"));
	Player.PressBackKey();
	Press("RequestTab");
	Press("RejectAllButton");
	EXPECT_THAT(User().FriendRequestList(), testing::IsEmpty());
	Press("SearchTab");
	Press("RefreshButton");
	Press("RefreshButton");
	EXPECT_EQ(Player.Asked["/friend/suggest"], 2);
}

TEST_F(CompanyTest, AConversationBeginsFromTheListOfTargetsOrFromAProfile)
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

TEST_F(CompanyTest, TheBackKeyLosesNoLettersReward)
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
