#include "EndToEnd/Overhear.h"
#include "EndToEnd/SocialTest.h"
#include "Players/BarePlayer.h"
#include "Players/Visits/Contests.h"
#include "Players/Visits/World.h"

#include "Client/Managers/UIManager.h"
#include "Client/UI/Party/PartyDetailPopup.h"
#include "Client/UI/Party/PartySetupSection.h"
#include "Client/UI/Screens/Fill.h"
#include "DevServer/Requests/Company.h"
#include "Engine/Objects/World.h"
#include "Engine/UI/DropDown.h"
#include "Engine/UI/Toggle.h"
#include "Rules/Loadouts.h"

namespace Tavro {
namespace {

using namespace Protocol;
using testing::ContainsRegex, testing::ElementsAre, testing::HasSubstr, testing::Not;

struct PartyTest : SocialTest {
	void Choose(const char *list, int place)
	{
		Player.Find(list)->Get<DropDown>()->SetValue(place);
		Player.Run(.5f);
	}
	void WaitForPartyOf(size_t count)
	{
		Player.WaitUntil("the party", [=] { return User().MemberInfos.size() == count; });
		Player.Run(3);
	}
};

TEST_F(PartyTest, ThePartyListIsFilteredAndAsksForMoreWhenPulled)
{
	Player.Arrive();
	const auto asked = Overhear<ReqPartySuggest>(Player);
	Press({"PartyButton", "PartyListTab"});
	Choose("SearchFilter", 2);
	ASSERT_EQ(asked->size(), 2u);
	EXPECT_EQ(asked->back().Filter(), GameData::PPAT_Manual);

	Choose("SearchFilter", 0);
	const size_t before = asked->size();
	for(int pull = 0; pull < 4 && asked->size() == before; ++pull)
		Player.Drag({540, 600}, {540, 1400});
	Player.Run(1.5f);
	EXPECT_GT(asked->size(), before);
	EXPECT_THAT(Player.Words(), Not(ContainsRegex("Ember Watch.*Ember Watch")));
}

TEST_F(PartyTest, TheSearchForMembersSendsTheFreeRolesAndTheCondition)
{
	Player.Arrive();
	const auto asked = Overhear<ReqPartyCharacterSuggest>(Player);
	Press({"PartyButton", "InviteElem"});
	EXPECT_THAT(asked->back().FilterRole(), ElementsAre(GameData::RT_Dealer, GameData::RT_Healer));
	EXPECT_EQ(asked->back().FilterAuto(), GameData::PPATA_Anybody);
	Press({"OptionDealer"});
	Choose("PublicOption", 1);
	EXPECT_THAT(asked->back().FilterRole(), ElementsAre(GameData::RT_Healer));
	EXPECT_EQ(asked->back().FilterAuto(), GameData::PPATA_SameChapter);
	Player.ClosePopups();

	const auto invited = Overhear<ReqPartyJoinInvite>(Player);
	const std::string id = Player.Server.Neighbours.Find("Yarrow")->Id();
	User().RequestCharacterInfo(id);
	Player.Run(1);
	Press({"PartyButton"});
	ASSERT_EQ(invited->size(), 1u);
	EXPECT_EQ(invited->back().InviteCharacterId(), id);
}

TEST_F(PartyTest, OnlyTheCaptainSetsTheConditionAndDismissesAManager)
{
	Player.Arrive();
	GatherParty(Player);
	Press({"PartyButton", "SetupTab"});
	if(World::Find<PartySetupSection>()->NeedAccept->IsOn())
		Press({"NeedAccept"});
	Choose("PublicCondition", 1);
	Press({"SaveButton"});
	EXPECT_EQ(User().Party->AcceptAutoType(), "PPATA_SameChapter");

	for(const char *command : {"ManagerButton", "RedrawManagerButton", "LeaderButton"}) {
		Player.Run(2);
		Player.Tap("MemberInfo", 1);
		Press({command, "BtnDualYes"});
		EXPECT_EQ(User().Party->ManagerIds().size(), command == std::string("ManagerButton")) << command;
	}
	Press({"SetupTab"});
	const PartySetupSection &form = *World::Find<PartySetupSection>();
	EXPECT_EQ(form.PublicCondition->Value(), 1);
	EXPECT_FALSE(form.PublicCondition->Interactable || form.SaveButton->Interactable || form.PartyName->Interactable);
}

TEST_F(PartyTest, ACaptainFillsAndCommandsTheParty)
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

TEST_F(PartyTest, WhoIsSentAwayDuringADungeonIsTold)
{
	Player.Arrive();
	BarePlayer captain{Player.Server};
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

TEST_F(PartyTest, AnotherPartyEndsTheCreditsWithAllBarsInPlace)
{
	Player.Arrive();
	TavroSceneManager::Instance().LoadCreditScene();
	Player.WaitForScene(SceneType::StaffRoll);
	Player.Run(1);
	StandIn::Admit(Player.Server.Game, Player.Hero(), BarePlayer{Player.Server}.Begin("Corvin", "Corvin").PartyId());
	Player.WaitForScene(SceneType::Combat);
	Player.WaitUntil("the way to town", [&] { return Player.CanTap("TerritoryButton"); });
}

/// The hero takes only this skill along to bosses.
void ChooseForBosses(BarePlayer &player, const StandIn::Hero &hero, const DBSchema::DBSkill &skill)
{
	ReqCharacterCoPartySetting request;
	request.SetCharacterId(hero.Id());
	CharacterSkillRelicSet &own = *request.AddCharacterSkillRelicSets();
	own.SetCharacterId(hero.Id());
	own.SetSkill0Uid(skill.BaseUid());
	player.Ask(request);
}

TEST_F(PartyTest, ASavedLoadoutForBossesKeepsWhatAnotherMemberHasSaved)
{
	Player.Arrive();
	BarePlayer companion{Player.Server};
	StandIn::Hero &corvin = companion.Begin("Corvin", "Corvin");
	StandIn::Admit(Player.Server.Game, corvin, Player.Hero().PartyId());
	WaitForPartyOf(2);
	const auto choose = [&](const DBSchema::DBSkill &skill) { ChooseForBosses(companion, corvin, skill); };
	const auto &skills = corvin.State.Skills();
	const auto expectFirst = [&](const DBSchema::DBSkill &skill) {
		EXPECT_EQ(GetNames(corvin.State.CharacterCoPartySetting(), corvin.Id())->SkillUids[0], skill.BaseUid());
	};

	// The companion has learned it since the player's client was told of his skills.
	Player.Server.Game.Gifts.AddSkill(corvin, UidOf("skill_item.warrior.bill.ice.1"));
	choose(*skills.rbegin());
	Press({"SkillInfoButton", "SaveLoadoutButton"});
	expectFirst(*skills.rbegin());

	// The player sees it as it was between two changes.
	choose(skills[0]);
	Player.Run(1);
	Press("HeroTab", 1);
	choose(skills[1]);
	Press("SaveLoadoutButton");
	expectFirst(skills[1]);
}

TEST_F(PartyTest, ASkillThatACompanionMovesKeepsItsPractice)
{
	BarePlayer player{Player.Server}, companion{Player.Server};
	StandIn::Hero &maud = player.Begin("Maud", "Maud"), &corvin = companion.Begin("Corvin", "Corvin");
	StandIn::Admit(Player.Server.Game, corvin, maud.PartyId());
	const auto names = [&] { return *GetNames(maud.State.CharacterCoPartySetting(), maud.Id()); };
	const LoadoutNames before = names();
	ReqCharacterCoPartySetting request;
	request.SetCharacterId(corvin.Id());
	CharacterSkillRelicSet &set = *request.AddCharacterSkillRelicSets();
	set.SetCharacterId(maud.Id());
	set.SetSkill0Uid(before.SkillUids[1]);
	set.SetSkill1Uid(before.SkillUids[0]);
	companion.Ask(request);
	EXPECT_THAT(names().SlotIds, ElementsAre(before.SlotIds[1], before.SlotIds[0], before.SlotIds[2], before.SlotIds[3]));
}

TEST_F(PartyTest, WhoeverJoinsBringsTheLoadoutForBossesThatHeHasThen)
{
	BarePlayer player{Player.Server}, companion{Player.Server};
	StandIn::Hero &maud = player.Begin("Maud", "Maud"), &corvin = companion.Begin("Corvin", "Corvin");
	for(const int chosen : {1, 0}) {
		const DBSchema::DBSkill skill = corvin.State.Skills()[chosen];
		ChooseForBosses(companion, corvin, skill);
		StandIn::Admit(Player.Server.Game, corvin, maud.PartyId());
		EXPECT_EQ(GetNames(maud.State.CharacterCoPartySetting(), corvin.Id())->SkillUids[0], skill.BaseUid());
		StandIn::Leave(Player.Server.Game, corvin);
	}
}

TEST_F(PartyTest, ACaptainWhoIsDeletedLeavesThePartyToTheOthers)
{
	Player.Arrive();
	BarePlayer captain{Player.Server};
	StandIn::Admit(Player.Server.Game, Player.Hero(), captain.Begin("Corvin", "Corvin").PartyId());
	WaitForPartyOf(2);
	captain.Ask(Protocol::ReqUserDelete());
	WaitForPartyOf(1);
	EXPECT_TRUE(User().IsPartyLeader && User().IsSoloParty);
}

TEST_F(PartyTest, WhoHasFoundCompanyIsNotTakenToAPartyThatHeAskedBefore)
{
	Player.Arrive();
	BarePlayer captain{Player.Server};
	const StandIn::Hero &corvin = captain.Begin("Corvin", "Corvin");
	Protocol::ReqPartyJoinRequest application;
	application.SetCharacterId(Player.Hero().Id());
	application.SetPartyId(corvin.PartyId());
	const auto apply = [&] {
		NetworkManager::Instance().SendRequest(application);
		Player.Run(1);
		return Player.Hero().Applications.size();
	};
	ASSERT_EQ(apply(), 1u);
	StandIn::Admit(Player.Server.Game, Other("Wren"), Player.Hero().PartyId());
	EXPECT_EQ(apply(), 0u);
}

/// Returns the rift that the hero sees then.
std::string OpenRift(BarePlayer &player, StandIn::Hero &hero)
{
	GiveRiftStones(hero);
	ReqInstanceRiftOpen request;
	request.SetCharacterId(hero.Id());
	request.SetRiftStoneUid(hero.State.RiftStones()[0].Uid());
	player.Ask(request);
	return hero.State.InstanceRifts()[0].Dbid();
}

TEST_F(PartyTest, ANewcomersOwnRiftStaysOpenBesideThatOfTheOthers)
{
	BarePlayer captain{Player.Server}, newcomer{Player.Server}, latecomer{Player.Server};
	StandIn::Hero &maud = captain.Begin("Maud", "Maud"), &corvin = newcomer.Begin("Corvin", "Corvin"),
	              &dora = latecomer.Begin("Dora", "Dora");
	const std::string own = OpenRift(newcomer, corvin), late = OpenRift(latecomer, dora);
	StandIn::Admit(Player.Server.Game, corvin, maud.PartyId());
	EXPECT_NE(OpenRift(captain, maud), own);
	EXPECT_EQ(corvin.State.InstanceRifts()[0].Dbid(), own);
	StandIn::Admit(Player.Server.Game, dora, maud.PartyId());
	EXPECT_EQ(dora.State.InstanceRifts()[0].Dbid(), late);
}

TEST_F(PartyTest, WhoIsLeftBehindIsNotKeptWaitingByTheRiftOfTheOthers)
{
	BarePlayer captain{Player.Server}, newcomer{Player.Server};
	StandIn::Hero &maud = captain.Begin("Maud", "Maud"), &corvin = newcomer.Begin("Corvin", "Corvin");
	const std::string theirs = OpenRift(captain, maud);
	StandIn::Admit(Player.Server.Game, corvin, maud.PartyId());
	EXPECT_EQ(OpenRift(newcomer, corvin), theirs);
	StandIn::Leave(Player.Server.Game, maud);
	EXPECT_NE(OpenRift(newcomer, corvin), theirs);
}

TEST_F(PartyTest, OneDeletedApplicantDoesNotKeepOutTheOthers)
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

TEST_F(PartyTest, OnlyWhatWasChangedAndFitsIsSaved)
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
	BarePlayer stranger{Player.Server};
	ReqPartyInfo look;
	look.SetCharacterId(stranger.Begin("Otto", "Otto").Id());
	look.SetPartyId(User().Party->Dbid());
	EXPECT_EQ(stranger.Ask(look).Party().PrivatePassword(), "");
	EXPECT_TRUE(Player.CanTap("InviteElem"));
}

TEST_F(PartyTest, TheConditionDecidesWhoJoinsWithoutAsking)
{
	Player.Arrive();
	BarePlayer newcomer{Player.Server};
	const StandIn::Hero &weakling = newcomer.Begin("Otto", "Otto");
	Press("PartyButton");
	for(const int condition : {0, 1, 2}) {
		Press("SetupTab");
		Choose("PublicCondition", condition);
		Press("SaveButton");
		// A party that doesn't let him in at once says that he may ask.
		ReqPartySearch search;
		search.SetCharacterId(weakling.Id());
		search.SetQuery(uint64_t(User().Party->Id()));
		EXPECT_EQ(newcomer.Ask(search).PartySuggests().at(0).Party().AcceptType(), condition == 2 ? "PPAT_Auto" : "PPAT_Manual");
		ReqPartyJoin request;
		request.SetCharacterId(weakling.Id());
		request.SetPartyId(User().Party->Dbid());
		newcomer.Ask(request);
		EXPECT_EQ(weakling.PartyId() == User().Party->Dbid(), condition == 2) << condition;
	}
}

TEST_F(PartyTest, AnApplicantIsLetInAndTakesOverFromAnAbsentCaptain)
{
	Player.Arrive();
	Press("PartyButton");
	BeRefused("/party/suggest", "PartyListTab");
	BeRefused("/party/suggest", "RefreshButton");
	Press("RefreshButton");
	EXPECT_THAT(Player.Words(), HasSubstr("Ember Watch"));
	Press("RefreshButton");
	EXPECT_EQ(Player.Asked["/party/suggest"], 3);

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

TEST_F(PartyTest, AnInvitingPartyIsNotYetThePlayersOwn)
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

TEST_F(PartyTest, WhatLiesAheadOfTheClockIsNew)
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

TEST_F(PartyTest, AskingTheCaptainIsASwitchBesideTheChoiceOfAPublicParty)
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

TEST_F(PartyTest, StrangersAreTurnedAwayAndTurnThePlayerAway)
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

} // namespace
} // namespace Tavro
