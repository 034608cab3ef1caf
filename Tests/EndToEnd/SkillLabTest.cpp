#include "EndToEnd/StudyTest.h"
#include "Players/Visits/Skills.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Managers/ShortCutManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Archeology/ArcheologyLabPopup.h"
#include "Client/UI/Archeology/EnhanceSection.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/Lab/SkillComposeGridView.h"
#include "Client/UI/Skills/Lab/TrainingCampComposePage.h"
#include "Client/UI/Skills/Lab/TrainingCampEnhancePage.h"
#include "Client/UI/Skills/Lab/TrainingCampResetPage.h"
#include "Client/UI/Slots/GenericItemSlot.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "DevServer/Requests/Requests.h"

namespace Tavro {
namespace {

using Protocol::ResponseInfo;
using testing::HasSubstr, testing::Not;

using SkillLabTest = StudyTest;

TEST_F(SkillLabTest, ASkillAtItsHighestLevelIsCoveredAndSaysWhy)
{
	Player.Arrive([&](StandIn::Hero &hero) { Study(Player, hero); });
	OpenSkillLab(Player);
	Player.Run(1);
	const auto slots = World::FindAll<UI::SkillSlot>();
	const auto covered = std::ranges::find_if(slots, [](const auto &slot) { return slot->IsCovered(); });
	ASSERT_NE(covered, slots.end());
	// The tap goes to the middle of the covered slot itself, because a cover that merely swallowed
	// the tap would leave the player without a reason.
	Player.TapAt((*covered)->Owner().Area.Center());
	Player.Run(.3f);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.toast.enhance.skill.level.grade.max")));
}

TEST_F(SkillLabTest, AStepThatCantBeTakenSaysWhy)
{
	Arrive();
	OpenSkillLab(Player);
	// Selects a skill, presses the button, looks for the reason and taps the slot again, so that
	// the next call starts from the same state.
	const auto expectRefusal = [&](Key reason) {
		Player.Tap("SkillSlot");
		Player.TapAt(PlaceOf("EnhanceButton"));
		Player.Run(.3f);
		EXPECT_THAT(Player.Words(), HasSubstr(Lang(reason)));
		Player.Tap("SkillSlot");
		Player.Run(3);
	};
	// The first skill is at level 7, so a character of level 7 leaves it no room to rise.
	User().CurrentCharacter()->SetLevel(7);
	expectRefusal("lang.toast.level.enhance.max");
	// The character's level is not put back first, so here the lack of scrolls has to be named
	// even though the level limit was reached as well.
	User().GetItem("item.scroll.normal"_uid)->SetCount(0);
	expectRefusal("lang.toast.enhance.scroll.lack");
	// Both refusals come from the client alone; no request may go out for a step that is known to
	// fail.
	EXPECT_EQ(Player.Asked["/skill/enhance"], 0);
}

TEST_F(SkillLabTest, WhatTheRoadHasJustBroughtPaysForAnUpgrade)
{
	Arrive([](StandIn::Hero &hero) {
		// The whole record is removed, not just its count set to zero, so the later report has to
		// bring the client an item it has no record of.
		StandIn::RemoveIf(*hero.State.MutableItems(), [](const DBItem &item) { return item.Uid() == "item.scroll.normal"_uid; });
	});
	OpenSkillLab(Player);
	Player.Tap("SkillSlot");
	Player.TapAt(PlaceOf("EnhanceButton"));
	Player.Run(.3f);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.toast.enhance.scroll.lack")));

	// The next report pays for a long time.
	Player.Hero().State.MutableAdventure()->SetIdleStartTimestamp(TavroTime::UtcNowULong() - 12 * StandIn::Hour);
	Player.WaitUntil("pages", [] { return User().GetItemCount("item.scroll.normal"_uid) > 0; });
	// The skill is still on the bench from the refused attempt. One press now takes it from level
	// 7 to 8 without selecting it again.
	Player.Tap("EnhanceButton");
	Player.Run(.5f);
	EXPECT_EQ(Skill(0).Level(), 8u);
}

TEST_F(SkillLabTest, TheFirstRaiseOfASkillAndOfARelicBesideAGuideIsFree)
{
	Arrive(ForgetTheSkillLesson);
	const int64_t gold = User().CurrentGold();
	OpenSkillLab(Player);
	Player.Run(2);
	TrainingCampEnhancePage &page = *World::FindAll<TrainingCampEnhancePage>().at(0);
	// The page is driven by its own methods here, because the guide is on the screen during this
	// first raise.
	page.ClickCell(0);
	page.OnRepeatButton();
	Player.Run(1);
	EXPECT_EQ(Skill(0).Level(), 8u);
	PopUp<ArcheologyLabPopup>();
	Player.Run(1);
	EXPECT_TRUE(ShortCutManager::Instance()->GetShortCut("archeologylabpopup_exploreelem0"));
	const RecordList<DBRelic> relics{Shown().GetRelic(0)};
	PopUp<RelicAutoEnhancePopup>(relics, nullptr)->OnEnhance(true);
	Player.Run(1);
	// Compared with the gold from before the lab was opened, so it covers both raises, the skill's
	// and the relic's.
	EXPECT_GE(User().CurrentGold(), gold);
	// A superset is enough, since the character may have recorded other first actions too.
	EXPECT_THAT(User().CurrentCharacter()->FirstActions(), testing::IsSupersetOf({"skillEnhance", "relicPromote"}));
}

TEST_F(SkillLabTest, AScrollStandsInOnlyForCopiesOfItsGrade)
{
	std::string rare, legendary;
	Arrive([&](StandIn::Hero &hero) {
		KeepOnlyThoseInUse(hero);
		// The items are cleared before the scrolls are added, so these two kinds are the only ones
		// that can appear among the materials.
		hero.State.MutableItems()->Clear();
		for(const uint64_t scroll : {"item.scroll.chromatic.uncommon"_uid, "item.scroll.chromatic.rare"_uid})
			Player.Server.Game.Gifts.AddItem(hero, scroll, 5);
		rare = Give(hero, "cleave.ice.3");
		legendary = Give(hero, "bash.ice.7");
	});
	OpenSkillLab(Player);
	Player.Tap("ComposeTab");
	Player.Run(.5f);
	TrainingCampComposePage &page = *World::FindAll<TrainingCampComposePage>().at(0);
	page.ClickCellByDbid(legendary);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.toast.compose.skill.grade.max")));
	page.ClickCellByDbid(rare);
	// The first slot holds the uncommon scroll, which can't replace a copy of a rare skill. The
	// second slot, tapped below, holds the rare scroll that can.
	Player.TapAt(PlaceOf("Slot", 0));
	Player.Run(.3f);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.toast.cannot.select.chromatic.scroll")));
	Player.Tap("Slot", 1);
	Player.Tap("ComposeButton");
	Player.Run(.5f);
	Player.Tap("ComposeButton");
	Player.Run(1);
	EXPECT_EQ(Own(rare)->Grade(), 4u);
	// One of the five rare scrolls took the place of the missing copy, which leaves 4.
	EXPECT_EQ(User().GetItemCount("item.scroll.chromatic.rare"_uid), 4u);
}

TEST_F(SkillLabTest, AHeldButtonAsksOnceForTheLevelsThatCanBePaid)
{
	// The steps from level 4 cost 640, 894 and 1175.
	Arrive([](StandIn::Hero &hero) {
		hero.State.MutableSkills()->at(0).SetLevel(4);
		hero.State.MutableSkills()->at(2).SetLevel(1);
	});
	// A reference, so each check below reads the current count and not the one from the start.
	const int &asked = Player.Asked["/skill/enhance"];
	OpenSkillLab(Player);
	Player.Tap("SkillSlot");
	// Sliding off the button drops the levels gathered during the hold: nothing is asked and the
	// bench shows level 4 again.
	SlideOff("EnhanceButton", 1.2f);
	EXPECT_EQ(asked, 0);
	EXPECT_EQ(LevelOnTheBench(), 4u);

	// A hold shows levels before the server has agreed to them, so a refusal has to bring the
	// bench back to 4.
	Player.Refusals["/skill/enhance"] = ResponseInfo::ER_ITEM_NOT_ENOUGH;
	Player.Hold("EnhanceButton", 1.2f);
	Player.Tap("BtnDone");
	Player.Run(.5f);
	EXPECT_EQ(LevelOnTheBench(), 4u);
	Player.Refusals.clear();

	// The single tap costs 640 and leaves 2200. The hold can then pay 894 + 1175 = 2069, and the
	// remaining 131 doesn't buy a third step, so the skill ends at level 7.
	Player.Hero().State.MutableCharacter()->SetGold(640 + 2200);
	Player.Tap("EnhanceButton");
	Player.Run(.5f);
	EXPECT_EQ(Skill(0).Level(), 5u);
	// There is enough money for each of the next three steps, but not for all of them.
	Player.Hold("EnhanceButton", 3);
	Player.Run(.5f);
	// The refused hold, the single tap and the last hold make one request each, although the last
	// hold raised two levels.
	EXPECT_EQ(asked, 3);
	EXPECT_EQ(Skill(0).Level(), 7u);
	EXPECT_EQ(LevelOnTheBench(), 7u);
}

TEST_F(SkillLabTest, AHoldStopsAtTheHighestLevelAndAResetReturnsThePages)
{
	Arrive();
	OpenSkillLab(Player);
	Player.Tap("SkillSlot");
	Player.Hold("EnhanceButton", 3);
	EXPECT_EQ(Skill(0).Level(), 10u);
	EXPECT_THAT(Player.Words(), HasSubstr("Fully Upgraded"));
	Player.PressBackKey();

	// Counted after the hold has spent its pages, so that only the reset can make the number grow.
	const uint64_t pages = User().GetItemCount("item.scroll.normal"_uid);
	Player.Tap("ResetTab");
	Player.Tap("SkillSlot");
	const UI::SkillSlot &preview = *World::FindAll<TrainingCampResetPage>().at(0)->ResetSkill;
	// The preview shows the skill as it will be after the reset, while it is still equipped and
	// before anything is asked of the server.
	EXPECT_EQ(preview.Level, 1u);
	EXPECT_TRUE(preview.EquipStateIcon->IsEnabled());
	EXPECT_TRUE(preview.IsBaseSkill());
	Player.Tap("OkButton");
	Player.Tap("BtnDualYes");
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr("Pages Returned"));
	EXPECT_GT(User().GetItemCount("item.scroll.normal"_uid), pages);
	// The first slot of this tab holds another skill than the one raised above, hence Skill(2).
	EXPECT_EQ(Skill(2).Level(), 1u);
}

TEST_F(SkillLabTest, JoiningUsesUpWhatWasChosenAndNeverTheBestCopy)
{
	std::string best, first, second;
	Arrive([&](StandIn::Hero &hero) {
		KeepOnlyThoseInUse(hero);
		hero.State.MutableItems()->Clear();
		best = Give(hero, "cleave.ice.3", 5);
		first = Give(hero, "cleave.ice.3");
		second = Give(hero, "cleave.ice.3");
	});
	OpenSkillLab(Player);
	Player.Tap("ComposeTab");
	// Skills that can be merged come first.
	Player.Tap("Slot", 1);
	Player.Tap("Slot", 0);
	Player.Run(.3f);
	EXPECT_THAT(Player.Words(), HasSubstr("your copy with the highest level"));
	EXPECT_FALSE(Player.CanTap("ComposeButton"));
	Player.Tap("Slot", 1);

	// There is one slot, and a later choice replaces the earlier one.
	for(const int place : {0, 1, 2})
		Player.Tap("Slot", place);
	Player.Tap("ComposeButton");
	Player.Run(.5f);
	// The second tap of the pair must not send another request, or the last copy could be used up
	// too.
	Player.DoubleTap("ComposeButton");
	Player.Run(1);
	EXPECT_EQ(Player.Asked["/skill/compose"], 1);
	EXPECT_EQ(Own(best)->Grade(), 4u);
	// Exactly one of the two lesser copies is gone; the test leaves open which one.
	EXPECT_NE(bool(Own(first)), bool(Own(second)));
	EXPECT_EQ(Player.Find("OnlyOneSlot")->Get<GenericItemSlot>()->Shown().Uid, Own(best)->Uid());
}

TEST_F(SkillLabTest, APlanIsPaidWithoutWhatWasStruck)
{
	std::string rare, uncommon;
	Arrive([&](StandIn::Hero &hero) {
		KeepOnlyThoseInUse(hero);
		for(int copy = 0; copy < 3; ++copy) {
			// The ids are overwritten in each round, so after the loop they name the last copies,
			// which are the ones at level 5.
			rare = Give(hero, "cleave.ice.3", copy == 2 ? 5 : 1);
			uncommon = Give(hero, "cleave.holy.1", copy == 2 ? 5 : 1);
		}
	});
	OpenSkillLab(Player);
	Player.Tap("ComposeTab");
	Player.Tap("AutoComposeButton");
	// The plan has two entries, the rare skill first and the uncommon one second. Striking both
	// leaves nothing to pay for.
	Player.Tap("ActiveToggleButton", 0);
	Player.Tap("ActiveToggleButton", 1);
	Player.Tap("ComposeButton");
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), HasSubstr("Nothing is chosen."));
	Player.Tap("ActiveToggleButton", 1);
	Player.Tap("ComposeButton");
	Player.Run(1);
	EXPECT_EQ(Player.Asked["/skill/compose"], 1);
	EXPECT_EQ(Own(rare)->Grade(), 3u);
	EXPECT_EQ(Own(uncommon)->Grade(), 2u);
	// Four equipped skills and six given copies make 10, and the one merge uses up a single copy.
	EXPECT_EQ(Player.Hero().State.Skills().size(), 9);
}

TEST_F(SkillLabTest, TheLabAndTheTowerLeadToEachOtherUnlessTheShelvesAreFull)
{
	Arrive();
	OpenSkillLab(Player);
	Player.Tap("ResearchButton");
	Player.Run(1);
	EXPECT_TRUE(UIManager::Instance()->IsPopupOpened("LaboratoryPopup"));
	// The tower takes the lab's place and isn't stacked on it, so one press of the back key leads
	// out of both.
	EXPECT_EQ(UIManager::Instance()->ModalCount(), 1);
	Player.PressBackKey();
	Player.Run(1);
	EXPECT_TRUE(Player.CanTap("CharacterButton"));

	DBSkill copy = Skill(4);
	while(CombatSettingManager::Instance().MyPartyMemberInfo()->SkillCount() < 500) {
		// Each copy needs an id of its own to count as another skill; otherwise the loop might
		// never reach 500.
		copy.SetDbid(Player.Server.Game.Ledger.NewId("S"));
		CombatSettingManager::Instance().UpdateSkill(copy);
	}
	OpenSkillLab(Player);
	Player.Tap("BtnDone");
	Player.Tap("ResearchButton");
	Player.Tap("BtnDualYes");
	Player.WaitUntil("the joining", [&] { return Player.CanTap("AutoComposeButton"); });
	EXPECT_THAT(Player.Words(), HasSubstr("<color=#E03F44>500 / 500"));
}

TEST_F(SkillLabTest, ASkippedLessonLeavesThePlayersOwnSkills)
{
	Arrive(ForgetTheSkillLesson);
	OpenSkillLab(Player);
	Player.Run(2);
	Player.TapAt({540, 960});
	Player.Tap("HighlightSectionTrans");
	Player.Run(1);
	EXPECT_THAT(Player.Words(), Not(HasSubstr("46 / 500")));
	// Only the guide reaches the two skills of the lesson.
	const auto cells = World::FindAll<SkillComposeGridCell>();
	// Covered means out of the player's reach here, so exactly the two skills of the lesson are
	// counted.
	EXPECT_EQ(std::ranges::count_if(cells, [](const auto &cell) { return cell->Slot->IsCovered(); }), 2);
	Player.Tap("SkipButton");
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr("46 / 500"));
	EXPECT_TRUE(Player.CanTap("Slot", 2));
}

} // namespace
} // namespace Tavro
