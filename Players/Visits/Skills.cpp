/*
 * Prepares a hero's skills and plays the visits to the loadout, the skill lab, its lesson and a
 * chosen skill book. The preparations change the hero's server state inside Arrive, so the client
 * already starts with them. After that the visits act through taps, and each picture depends on
 * the taps before it, so steps can't be reordered freely.
 */
#include "Players/Visits/Skills.h"

#include "Players/Visits/Town.h"
#include "Players/Visits/Workshops.h"

#include "DevServer/Requests/Requests.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"

namespace Tavro {

// Works by position, so the state must already hold at least four skills, four skill slots and
// four relics.
void Study(Veteran &player, StandIn::Hero &hero)
{
	Protocol::ResCharacterSelect &state = hero.State;
	constexpr struct {
		uint32_t Level, Mastery, Grade;
	} places[] = {{7, 640, 2}, {10, 2900, 4}, {4, 310, 1}, {2, 40, 1}};
	// Skill i and slot i are set as a pair. For i = 0 the skill gets level 7, and its slot gets
	// mastery 640 and grade 2.
	for(int i = 0; i < 4; ++i) {
		state.MutableSkills()->at(i).SetLevel(places[i].Level);
		state.MutableSkillSlots()->at(i).SetMastery(places[i].Mastery);
		state.MutableSkillSlots()->at(i).SetGrade(places[i].Grade);
	}
	for(DBSchema::DBSkill &skill : *state.MutableSkills())
		skill.SetCheck(true);
	state.MutableCharacterSetting()->SetRelic0Uid(state.Relics()[0].BaseUid());
	state.MutableCharacterSetting()->SetRelic1Uid(state.Relics()[3].BaseUid());
	// Comes after the loop that sets Check, so a skill added here is not marked by it.
	player.Server.Game.Gifts.AddSkill(hero, TavroSkillHelper::GetNextGradeSkillUid(state.Skills()[0].Uid()));
}

// Removes the guide's entry altogether, whereas ForgetTheAnvilLesson keeps its entry and clears
// the uid.
void ForgetTheSkillLesson(StandIn::Hero &hero)
{
	StandIn::RemoveIf(*hero.State.MutableTutorialProcesses(),
	                  [](const auto &guide) { return guide.Uid() == UidOf("guide_tutorial.lobby.skilllab.real.compose"); });
}

// Goes to the character scene first, because that is where the button for the skills is tapped.
void OpenLoadout(Veteran &player)
{
	player.GoTo(SceneType::Character);
	player.Tap("ActiveSkillsButton");
}

void OpenSkillLab(Veteran &player)
{
	EnterFacility(player, "SkillLabButton");
}

VISIT(Loadout)
{
	player.Arrive([&](StandIn::Hero &hero) { Study(player, hero); });
	OpenLoadout(player);
	player.Look("skills", 1);
	player.Tap("SkillPrefab", 1);
	player.Look("a-place");
	player.Tap("FilterButton");
	player.Look("elements-to-choose", .1f);
	player.Tap("IceElement");
	player.Tap("SkillSlot");
	player.Look("card");
	player.Tap("TooltipButtons");
	player.Tap("LeaveSkillChange");

	player.Tap("MasteryButton");
	player.Tap("EnhanceButton");
	player.Look("mastery", .3f);
	player.Tap("RelicSectionButton");
	player.Look("relics", 1);
	player.Tap("RelicPrefab");
	player.Look("a-relic's-place");
	player.Tap("RelicSlot");
	player.Look("a-relic's-card");
	player.Tap("TooltipButtons");
	player.Tap("LeaveRelicChange");

	player.Tap("ElementsButton");
	player.Look("elements");
	player.PressBackKey();
	player.Tap("PresetButton");
	player.Look("no-preset");
	player.Tap("PresetPlace");
	player.Tap("BtnDualYes");
	player.Look("a-preset");
}

VISIT(SkillLab)
{
	player.Arrive([&](StandIn::Hero &hero) { Study(player, hero); });
	OpenSkillLab(player);
	player.Look("shelves");
	player.Tap("SkillSlot");
	player.Look("raising");
	player.Tap("ResetTab");
	player.Tap("SkillSlot");
	player.Look("reset");
	player.Tap("OkButton");
	player.Look("reset-asked");
	// Declines the reset, so the visit goes on to the next tab with the levels that Study gave.
	player.Tap("BtnDualNo");

	player.Tap("SuccessionTab");
	player.Tap("SkillSlot");
	player.Look("handing-on");
	player.Tap("SuccessionButton");
	player.Look("handed-on", 1.5f);
	player.PressBackKey();
	player.Look("nothing-to-hand-on", 1);

	player.Tap("ComposeTab");
	player.Look("joining");
	// The target is picked before the material, and both before the button that joins them.
	player.Tap("Slot", 6);
	player.Look("a-target");
	player.Tap("Slot", 0);
	player.Look("its-material");
	player.Tap("ComposeButton");
	player.Look("before-and-after");
	player.Tap("CloseCard");
	player.Tap("AutoComposeButton");
	player.Look("a-plan");
}

// Follows the lesson by tapping whatever it highlights. The names in the loop serve both as the
// message of the wait and as the name of the picture, so their number and order must match the
// lesson's steps.
VISIT(SkillLesson)
{
	player.Arrive(ForgetTheSkillLesson);
	OpenSkillLab(player);
	player.Run(2);
	player.TapAt({540, 960});
	for(const char *step : {"the tab", "the target", "the material", "the button", "the comparison", "the last look"}) {
		player.WaitUntil(step, [&] { return player.CanTap("HighlightSectionTrans"); });
		player.Look(step, 1.5f);
		player.Tap("HighlightSectionTrans");
		// Gives the lesson time to move on, so that the next wait does not find the highlight that
		// was just tapped.
		player.Run(.3f);
	}
	player.Look("a-better-book", 2);
}

// Uses TapItem to find the book in the warehouse by its key, wherever it lies in the list.
VISIT(UntitledBook)
{
	player.Arrive();
	EnterFacility(player, "WarehouseButton");
	TapItem(player, "item.choice.skill.epic");
	player.Tap("TooltipButtons");
	player.Tap("Choice", 2);
	player.Look("an-element");
	player.Tap("ReceiveButton");
	player.Look("the-book", 1.5f);
}

} // namespace Tavro
