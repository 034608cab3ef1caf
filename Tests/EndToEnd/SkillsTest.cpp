/*
 * Checks how skills and relics are chosen, ordered, saved and practised, partly by calling the
 * rules in TavroSkillHelper and partly by playing through the loadout screens. Shown() gives the
 * loadout as the client displays it, while Saved() reads the one the server holds, and many tests
 * turn on the difference between them. A test usually remembers the names from before, edits by
 * dragging and tapping, and compares both sides again. Where a refusal is set for a path, it has
 * to be cleared before the action is tried again.
 */
#include "Players/Visits/Skills.h"
#include "EndToEnd/StudyTest.h"

#include "Client/Game/User/Skills/SkillDescType.h"
#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Managers/ShortCutManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/Lab/SkillComposeGridView.h"
#include "Client/UI/Skills/Lab/TrainingCampComposePage.h"
#include "Client/UI/Skills/Lab/TrainingCampPopup.h"
#include "Client/UI/Skills/Loadout/ActiveSkillSection.h"
#include "Client/UI/Skills/Loadout/CharacterActiveSkillPopup.h"
#include "Client/UI/Skills/Loadout/LoadoutChangeSection.h"
#include "Client/UI/Skills/Loadout/SkillChangePopup.h"
#include "Client/UI/Skills/SkillTooltip.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Engine/UI/ReorderableList.h"

namespace Tavro {
namespace {

using Protocol::ResponseInfo;
using testing::ElementsAre, testing::HasSubstr, testing::Not;
using Helper = TavroSkillHelper;

// Adds a view of the server's side to the study fixture.
struct SkillsTest : StudyTest {
	// Reads the hero's setting on the server anew at each call, so an edit that has not been saved
	// doesn't show up in it.
	LoadoutNames Saved() { return GetNames(Player.Hero().State.CharacterSetting()); }
};

// ---- Rules

TEST_F(SkillsTest, OnlySpareCopiesAreOfferedAndTheHighestLesserOneHandsOn)
{
	std::string best, spare, raised, fresh, epic, peer, otherBest, otherSpare, legendary;
	Arrive([&](StandIn::Hero &hero) {
		KeepOnlyThoseInUse(hero);
		hero.State.MutableItems()->Clear();
		best = Give(hero, "cleave.ice.1", 9);
		spare = Give(hero, "cleave.ice.1");
		raised = Give(hero, "cleave.ice.1", 2);
		Give(hero, "cleave.ice.3", 7);
		fresh = Give(hero, "cleave.ice.4");
		epic = Give(hero, "cleave.holy.5", 3);
		peer = Give(hero, "cleave.holy.5");
		otherBest = Give(hero, "bash.holy.5");
		otherSpare = Give(hero, "bash.holy.5");
		legendary = Give(hero, "cleave.earth.7");
		Give(hero, "cleave.earth.7");
	});
	using Ids = std::vector<std::string>;
	// The copy at level 2 isn't offered, because a copy that has been raised doesn't count as
	// spare. With the only spare one excluded, or with the spare one itself as the target, nothing
	// is left.
	EXPECT_EQ(Helper::GetComposeMaterials(Own(best)), Ids{spare});
	EXPECT_EQ(Helper::GetComposeMaterials(Own(best), {spare}), std::nullopt);
	EXPECT_EQ(Helper::GetComposeMaterials(Own(spare)), std::nullopt);
	// At this grade a merge takes two materials, and a different skill of the same grade will do.
	// One copy of that other skill is kept back.
	EXPECT_EQ(Helper::GetComposeMaterials(Own(epic)), (Ids{peer, otherSpare}));
	// There is a second copy, but the highest grade has nothing to be merged into.
	EXPECT_EQ(Helper::GetComposeMaterials(Own(legendary)), std::nullopt);
	EXPECT_EQ(Helper::GetComposeMaterials(nullptr), std::nullopt);
	// The red dot needs one more copy than the merge itself.
	EXPECT_FALSE(Helper::CanComposeNow(Own(best), true));
	EXPECT_FALSE(Helper::CanComposeNow(Own(epic), true));

	// Both the copy of grade 1 at level 9 and the one of grade 3 at level 7 are lesser copies; the
	// level decides, not the grade.
	EXPECT_EQ(Helper::GetSuccessionMaterial(Own(fresh)).get(), Own(best));
	// The first two have no copy of a lower grade, the third has only one of its own grade beside
	// it, and the last id belongs to no skill.
	for(const std::string &id : {spare, raised, peer, std::string("nobody's")})
		EXPECT_FALSE(Helper::IsSuccessionAvailable(id)) << id;

	std::vector<uint32_t> levels;
	for(const auto &skill : Helper::GetOwnSkills(Helper::SortingRuleSkillEnhance))
		levels.push_back(skill->Level());
	// The hero has 15 skills, 4 equipped and 11 given. The seven cut off here are all at level 1,
	// so their order doesn't matter.
	levels.resize(8);
	// Equipped skills first, with the fully levelled one at their end; then the others.
	EXPECT_THAT(levels, ElementsAre(7, 4, 2, 10, 9, 7, 3, 2));
}

TEST_F(SkillsTest, AMissingValueLeavesItsPlaceToTheNextAndWithoutACharacterTheStoredTextStays)
{
	Arrive();
	EXPECT_THAT(Helper::GetRelicDesc(Player.Hero().State.Relics()[0].Uid()), testing::AllOf(Not(""), Not(HasSubstr("{"))));
	const auto &skill = *Helper::GetSkillInfo(&Skill(0));
	// This changes the text table that the whole process shares. The copy below is what puts it
	// back at the end, and the checks in between use EXPECT so that a failure doesn't skip that
	// step.
	auto &text = const_cast<GameDataLang &>(*GameDataManager::GetGameDataLang(skill.Uid()));
	const GameDataLang original = text;
	text.Result1 = "<{0}><{1}>";
	// The first entry yields no value, so the value of the second moves into {0} and {1} is left
	// empty.
	text.ParamInfos = {{"", 99, int(SkillDescType::Active_ApFactor)}, {"", 0, int(SkillDescType::Stat_Defence)}};
	EXPECT_THAT(Helper::GetSkillDesc(skill.Uid(), 1), testing::MatchesRegex("<[0-9,]+><>"));
	// Without an id there is no current character to calculate from, and the stored description
	// comes back as it is.
	const std::string id = std::exchange(User().CharacterId, "");
	EXPECT_EQ(Helper::GetSkillDesc(skill.Uid(), 1), skill.Desc());
	User().CharacterId = id;
	text = original;
}

// ---- Loadouts

TEST_F(SkillsTest, ALoadoutChangesOnTheServerOnlyWhenItIsSaved)
{
	Arrive();
	const LoadoutNames before = Saved();
	// With the places numbered 0 to 3, the drag turns 0, 1, 2, 3 into 1, 2, 0, 3. The two steps to
	// the right go from the third place over the fourth to the first, where skill 1 is then
	// replaced by a new one.
	const auto edit = [&] {
		Player.Drag(PlaceOf("SkillPrefab", 0), PlaceOf("SkillPrefab", 2) - Vec2{0, 40});
		// The dragged row is the third now; two steps to the right lead around to the first.
		Player.TapAt(PlaceOf("SkillPrefab", 2));
		EXPECT_THAT(Player.Words(), HasSubstr("Skill 3"));
		Player.TapAt(PlaceOf("RightButton"));
		Player.TapAt(PlaceOf("RightButton"));
		Player.Tap("SkillSlot");
		Player.Tap("TooltipButtons");
		Player.Tap("LeaveSkillChange");
	};
	OpenLoadout(Player);
	edit();
	// Leaving with the back key drops the edit on both sides: the server never heard of it, and
	// the client shows the old order again.
	Player.PressBackKey();
	Player.Run(.5f);
	EXPECT_EQ(Saved(), before);
	EXPECT_EQ(Shown().GetSkill(0)->BaseUid(), before.SkillUids[0]);

	Player.Tap("ActiveSkillsButton");
	edit();
	// The edit has to survive a refused save, since the second press of the button saves it
	// without any further change.
	Player.Refusals["/character/setting"] = ResponseInfo::ER_ITEM_NOT_ENOUGH;
	Player.Tap("SaveLoadoutButton");
	Player.Tap("BtnDone");
	Player.Refusals.clear();
	Player.Tap("SaveLoadoutButton");
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), HasSubstr("Saved for the road."));
	const auto &skills = before.SkillUids;
	const auto &slots = before.SlotIds;
	// The new skill stands first, and skill 1, which it replaced, is gone from the loadout.
	EXPECT_THAT(Saved().SkillUids, ElementsAre(Not(testing::AnyOfArray(skills)), skills[2], skills[0], skills[3]));
	// The slots move with the drag just as the skills do, but replacing a skill leaves its slot
	// where it is.
	EXPECT_THAT(Saved().SlotIds, ElementsAre(slots[1], slots[2], slots[0], slots[3]));
	EXPECT_EQ(Saved().RelicUids, before.RelicUids);
}

TEST_F(SkillsTest, EachKindOfFightKeepsItsOwnLoadoutAndAStrangersIsOnlyLookedAt)
{
	Arrive();
	const auto &state = Player.Hero().State;
	const LoadoutNames own = Saved();
	ActiveSkillSection &section = *PopUp<CharacterActiveSkillPopup>()->SkillSection;
	// The pairs hold pointers into the server's state, so each look at a formation shows what the
	// latest save has made of it.
	const std::pair<CombatSettingType, const google::protobuf::Message *> kinds[] = {
	    {CombatSettingType::CoParty, &state.CharacterCoPartySetting()},
	    {CombatSettingType::SoloParty, &state.CharacterSoloPartySetting()},
	    {CombatSettingType::SoloArenaAttack, &state.CharacterSoloOffenceSetting()},
	    {CombatSettingType::SoloArenaDefence, &state.CharacterSoloDefenceSetting()}};
	for(const auto &[type, formation] : kinds) {
		section.InvalidateSkill(type, User().CharacterId);
		// Every kind starts out with the hero's own skills. This one is an ASSERT because the drag
		// below is only meaningful from that order.
		ASSERT_EQ(GetNames(*formation, User().CharacterId)->SkillUids, own.SkillUids);
		Player.Drag(PlaceOf("SkillPrefab", 3), PlaceOf("SkillPrefab", 0) + Vec2{0, 40});
		Player.Tap("SaveLoadoutButton");
		Player.Run(.5f);
		EXPECT_EQ(GetNames(*formation, User().CharacterId)->SkillUids[0], own.SkillUids[3]);
	}
	// Four saves for other kinds of fight have not touched the loadout of the road.
	EXPECT_EQ(Saved(), own);

	const auto stranger = std::make_shared<Protocol::UserCharacterInfo>();
	*stranger->AddSkills() = Skill(1);
	// An id that the player doesn't own, so the skill can't be taken for one of the player's.
	stranger->MutableSkills()->at(0).SetDbid("his");
	section.InvalidateSkill(stranger);
	// A copy of all the counts, not a reference. Comparing it at the end shows that no request of
	// any path went out.
	const auto asked = Player.Asked;
	Player.Drag(PlaceOf("SkillPrefab", 0), PlaceOf("SkillPrefab", 2));
	EXPECT_TRUE(section.CurrentCombatSetting->GetSkill(0));
	// Called directly, so that even a save that reaches the section sends nothing for a stranger.
	section.OnSave();
	Player.Tap("SkillPrefab");
	Player.Tap("CloseCard");
	EXPECT_EQ(Player.Asked, asked);
}

TEST_F(SkillsTest, APlaceTakesTheBestCopyAfterAVisitToTheLab)
{
	Arrive();
	OpenLoadout(Player);
	Player.Tap("SkillPrefab");
	// Open it from the card of a skill that isn't equipped, and return.
	Player.Tap("SkillSlot");
	Player.Tap("TooltipButtons", 1);
	Player.Run(.5f);
	// The lab opens with the skill of the card, which is at level 1, and not with the equipped one
	// at level 7.
	EXPECT_EQ(LevelOnTheBench(), 1u);
	Player.PressBackKey();
	Player.WaitUntil("the loadout", [&] { return Player.CanTap("CurrentSkill"); });

	Player.Tap("EnhanceButton");
	Player.Run(.5f);
	EXPECT_EQ(LevelOnTheBench(), 7u);
	Player.Tap("SuccessionTab");
	Player.Tap("SkillSlot");
	// The equipped skill hands its level 7 to a copy of a higher grade. The place must then show
	// that copy without being chosen anew.
	Player.Tap("SuccessionButton");
	Player.Run(2);
	Player.PressBackKey();
	Player.Run(1);
	Player.PressBackKey();
	Player.WaitUntil("the loadout", [&] { return Player.CanTap("CurrentSkill"); });
	const UI::SkillSlot &place = *Player.Find("CurrentSkill")->Get<UI::SkillSlot>();
	EXPECT_EQ(place.Level, 7u);
	EXPECT_EQ(place.GradeType, GameData::EGT_UncommonPlus);
	EXPECT_TRUE(Shown().GetSkill(0)->Check());
	EXPECT_FALSE(UIManager::Instance()->IsModalOpened<TrainingCampPopup>());
}

TEST_F(SkillsTest, APlaceOffersWhatWasDrawnAfterAVisitToTheLab)
{
	// With only the equipped skills kept, there is no other skill to offer until some are drawn.
	Arrive(KeepOnlyThoseInUse);
	OpenLoadout(Player);
	Player.Tap("SkillPrefab");
	Player.Tap("EnhanceButton");
	Player.Tap("ResearchButton");
	Player.Tap("Research10ButtonByItem");
	Player.Run(1);
	// Goes back one popup at a time until the loadout can be reached again, however many the draw
	// has opened.
	while(!Player.CanTap("CurrentSkill")) {
		Player.PressBackKey();
		Player.Run(1);
	}
	EXPECT_TRUE(Player.CanTap("SkillSlot"));
}

TEST_F(SkillsTest, RelicsAreDraggedRaisedAndSavedAndTheMasteryButtonOnlyLeadsBack)
{
	Arrive();
	const LoadoutNames before = Saved();
	OpenLoadout(Player);
	Player.Tap("LoadoutHelpButton");
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), HasSubstr("Four skills take turns"));
	Player.TapAt({20, 200});
	Player.Tap("RelicSectionButton");
	Player.Drag(PlaceOf("RelicPrefab", 0), PlaceOf("RelicPrefab", 2) - Vec2{0, 40});
	Player.TapAt(PlaceOf("RelicPrefab", 2));
	Player.Tap("EnhanceButton");
	Player.Tap("TabEnhance");
	Player.Tap("AUtoEnhanceButton");
	Player.Tap("EnhanceButton");
	Player.Tap("ConfirmButton");
	Player.Run(1);
	Player.PressBackKey();
	Player.WaitUntil("the loadout", [&] { return Player.CanTap("CurrentRelic"); });
	const RelicChangeSection &change = *World::FindAll<RelicChangeSection>().at(0);
	// The relic was moved to the third place before the lab was opened, and the section has to
	// come back to that relic.
	EXPECT_EQ(change.CurrentRelic->Dbid, change.GetRelicId(before.RelicUids[0]));
	Player.Tap("LeaveRelicChange");
	Player.Tap("SaveLoadoutButton");
	Player.Run(.5f);
	// An empty place is stored as 0. Taking the first relic out of r0, r1, 0, 0 and putting it in
	// third gives r1, 0, r0, 0.
	EXPECT_THAT(Saved().RelicUids, ElementsAre(before.RelicUids[1], 0, before.RelicUids[0], 0));

	Player.TapWords(TextDataManager::GetText("lang.instance.dungeon.skill.setting"));
	Player.Run(.5f);
	EXPECT_TRUE(Player.CanTap("SkillPrefab"));
	EXPECT_FALSE(Player.CanTap("EnhanceButton"));
}

TEST_F(SkillsTest, AFinishedSkillLeadsToItsJoiningAndAListChangesAPlaceAtOnce)
{
	Arrive();
	const LoadoutNames before = Saved();
	OpenLoadout(Player);
	Player.Tap("SkillPrefab", 1);
	EXPECT_EQ(World::FindAll<SkillChangeSection>().at(0)->GetLearnedBaseUid(1), before.SkillUids[1]);
	Player.Tap("EnhanceButton");
	Player.Run(.5f);
	// This skill is at its highest level, so the button leads to the joining page with the skill
	// already chosen as its target.
	EXPECT_EQ(World::FindAll<TrainingCampComposePage>().at(0)->GridView->Shared.TargetId(), Skill(1).Dbid());
	Player.ClosePopups();

	// Unlike the loadout screen, this popup sends the change to the server with its OK button; no
	// separate save follows.
	PopUp<SkillChangePopup>(2, nullptr);
	Player.Tap("InventoryElem", 5);
	Player.Tap("OkButton");
	Player.Run(1);
	EXPECT_NE(Saved().SkillUids[2], before.SkillUids[2]);
}

TEST_F(SkillsTest, PresetsAreMadeNamedLoadedAndDeletedAndARefusalIsNoSuccess)
{
	Arrive();
	const auto &presets = Player.Hero().State.CharacterPresets();
	const auto confirm = [&](const char *button, int place = 0) {
		Player.Tap(button, place);
		Player.Tap("BtnDualYes");
		Player.Run(.5f);
	};
	OpenLoadout(Player);
	Player.Tap("PresetButton");
	Player.Tap("PresetPlace");
	// The answer No must create nothing, or there would be three presets after the two confirmed
	// ones.
	Player.Tap("BtnDualNo");
	confirm("PresetPlace");
	confirm("PresetPlace", 1);
	ASSERT_EQ(presets.size(), 2);
	Player.Tap("RenameButton");
	Player.Write("NameInputField", "Ogres");
	// A tap on the first preset ends the naming of the second and also selects the first, which is
	// the one deleted later.
	Player.Tap("PresetPlace");
	Player.Run(.5f);
	EXPECT_EQ(presets[0].PresetName(), "Setup 1");
	EXPECT_EQ(presets[1].PresetName(), "Ogres");

	Player.Refusals["/preset/delete"] = Player.Refusals["/preset/edit"] = ResponseInfo::ER_ITEM_NOT_ENOUGH;
	for(const char *button : {"DeleteButton", "SaveButton"}) {
		confirm(button);
		EXPECT_THAT(Player.Words(), Not(testing::AnyOf(HasSubstr("is deleted"), HasSubstr("Saved."))));
		Player.Tap("BtnDone");
	}
	Player.Refusals.clear();
	confirm("DeleteButton");
	ASSERT_EQ(presets.size(), 1);
	EXPECT_EQ(presets[0].PresetName(), "Ogres");

	// Moves the first skill away so that loading the preset has something to restore.
	Shown().SkillDropped(0, 3);
	confirm("LoadButton");
	EXPECT_EQ(Shown().GetSkill(0)->Dbid(), Skill(0).Dbid());
	// A loaded preset is only an edit of the loadout until it is saved.
	EXPECT_TRUE(Player.CanTap("SaveLoadoutButton"));
}

TEST_F(SkillsTest, HoweverAHeldPracticeEndsTheGameWaitsAndDragsAgain)
{
	constexpr int price = 4;
	// Enough for two practices at 4 each. The hold lasts longer than that and has to stop by
	// itself when the money is gone.
	Arrive([](StandIn::Hero &hero) { hero.State.MutableCharacter()->SetMithril(2 * price); });
	// A held practice blocks input and dragging for a while, and both have to be free again after
	// every way of ending it.
	const auto isRestored = [&] {
		return !UIManager::Instance()->BlockWaitIndicator && Player.Find("SkillPrefab")->Above<ReorderableList>()->IsDraggable;
	};
	const int &asked = Player.Asked["/skill/enhanceslot"];
	OpenLoadout(Player);
	Player.Tap("MasteryButton");
	Player.Run(.3f);
	Player.Hold("EnhanceButton", 4);
	EXPECT_EQ(asked, 2);
	EXPECT_EQ(User().CurrentCharacter()->Mithril(), 0);
	EXPECT_TRUE(isRestored());

	Player.Tap("GoldToggle");
	SlideOff("EnhanceButton", .8f);
	EXPECT_EQ(asked, 3);
	EXPECT_TRUE(isRestored());

	Player.Refusals["/skill/enhanceslot"] = ResponseInfo::ER_ITEM_NOT_ENOUGH;
	Player.Tap("EnhanceButton");
	Player.Tap("BtnDone");
	Player.Refusals.clear();
	Player.TapAt(PlaceOf("EnhanceButton"));
	Player.Run(.5f);
	// The refused request counts too: two from the hold, one from sliding off, the refused one and
	// the last tap.
	EXPECT_EQ(asked, 5);
	EXPECT_THAT(Player.Words(), HasSubstr(std::to_string(Player.Hero().State.SkillSlots()[0].Mastery()) + " / 6000"));
}

TEST_F(SkillsTest, AShortCutPressesAButtonThatCanBeHeld)
{
	Arrive();
	OpenLoadout(Player);
	Player.Tap("MasteryButton");
	Player.Run(.3f);
	// The shortcut has to count as one short press, although the button also answers to being
	// held.
	ShortCutManager::Instance()->MoveTo("skill_mastery_02");
	Player.Run(1);
	EXPECT_EQ(Player.Asked["/skill/enhanceslot"], 1);
}

TEST_F(SkillsTest, APracticeThatReachesTheMaximumIsTheLast)
{
	// One point below the maximum of 6000, so the first press reaches it and the second must not
	// ask the server.
	Arrive([](StandIn::Hero &hero) { hero.State.MutableSkillSlots()->at(0).SetMastery(5999); });
	OpenLoadout(Player);
	Player.Tap("MasteryButton");
	for(int press = 0; press < 2; ++press) {
		Player.TapAt(PlaceOf("EnhanceButton"));
		Player.Run(1.2f);
	}
	EXPECT_EQ(Player.Asked["/skill/enhanceslot"], 1);
	EXPECT_THAT(Player.Words(), HasSubstr("Practice is at its maximum"));

	// A higher level raises the maximum, also of the slots that are shown.
	const int level = User().CurrentCharacterLevel();
	Player.Server.Game.Gifts.AddExp(Player.Hero(), 1'000'000'000'000);
	// The experience is added on the server, so the client learns of the new level only with a
	// later answer.
	Player.WaitUntil("a higher level", [&] { return User().CurrentCharacterLevel() > level; });
	Player.TapAt(PlaceOf("EnhanceButton"));
	Player.Run(.5f);
	EXPECT_EQ(Player.Asked["/skill/enhanceslot"], 2);
}

// ---- Cards

TEST_F(SkillsTest, ACardAboutNothingLeavesNoPopupBehind)
{
	Arrive();
	const int before = UIManager::Instance()->ModalCount();
	// An empty record gives the card nothing to show, so it has to close itself again.
	PopUp<SkillTooltip>(Record<DBSkill>());
	Player.Run(.5f);
	EXPECT_EQ(UIManager::Instance()->ModalCount(), before);

	std::string heard;
	const auto card = PopUp<SkillTooltip>("skill_item.warrior.cleave.ice.3"_uid, 1);
	// The card has no button with this index, and the call must do no harm to the one set next.
	card->SetButtonEvent(5, {}, "");
	card->SetButtonEvent(0, {card.Get(), [&](const std::string &id) { heard = id; }}, "Take");
	card->ShowButtonSection(true);
	Player.Tap("TooltipButtons");
	Player.Run(.5f);
	EXPECT_EQ(heard, "skill_item.warrior.cleave.ice.3");
	// The handle turns false once the popup is gone, which shows that pressing the button also
	// closed the card.
	EXPECT_FALSE(card);
}

} // namespace
} // namespace Tavro
