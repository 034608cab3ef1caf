/*
 * Prepares heroes for the workshops, finds pieces and items in scrolling lists, and plays a visit
 * to each workshop. TapPiece and TapItem fetch the grid of the popup that is open and leave the
 * search, the scrolling and the tap to TapCell, so their popup must be open before they are
 * called. The preparations edit the server's hero and are passed to Arrive. A search that finds
 * nothing throws AutoPlayer::Stuck with a list of what was there.
 */
#include "Players/Visits/Workshops.h"

#include "Players/Visits/Town.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Forge/RefineryPopup.h"
#include "Client/UI/Grids/EquipGridView.h"
#include "Client/UI/Grids/ItemGridView.h"
#include "Client/UI/Slots/TavroEquipHelper.h"
#include "Client/UI/Warehouse/WarehousePopup.h"

namespace Tavro {

// Three pieces with the same uid are all raised to the highest level of their grade, while a pair
// is left alone. Changing levels inside the loop is harmless to the count, which looks at uids.
void FinishSpares(StandIn::Hero &hero)
{
	auto &equips = *hero.State.MutableEquips();
	for(DBEquip &equip : equips)
		if(std::ranges::count(equips, equip.Uid(), &DBEquip::Uid) > 2)
			equip.SetLevel(TavroEquipHelper::GetMaxLevel(equip.Grade()));
}

// The items stay in the list with a count of zero. Each item's uid must have an ItemSpec, because
// the lookup is used directly.
void TakeTickets(StandIn::Hero &hero)
{
	for(DBItem &item : *hero.State.MutableItems())
		if(GameDataManager::GetData<GameData::ItemSpec>(item.Uid())->ItemType() == GameData::Item_Ticket)
			item.SetCount(0);
}

void ForgetTheAnvilLesson(StandIn::Hero &hero)
{
	// With its uid at zero the entry no longer matches the guide, though it stays in the list.
	for(auto &process : *hero.State.MutableTutorialProcesses())
		if(process.Uid() == "guide_tutorial.lobby.refinery.real.enhance"_uid)
			process.SetUid(0);
}

// The overloads let TapCell describe the entries of either grid in its message.
static std::string NameOf(const EquipCellData &entry)
{
	return TavroString::Format("{0} at level {1}", GameDataManager::GetStrByUid(entry.Uid()), entry.Level());
}

static std::string NameOf(const ItemData &entry)
{
	return GameDataManager::GetStrByUid(entry.Item()->Uid());
}

// Searches all entries of the grid, not just the visible ones, and returns the first match after
// tapping it.
template <class Grid> static auto TapCell(Veteran &player, const std::string &what, Grid &grid, const auto &isWanted)
{
	const auto found = std::ranges::find_if(grid.Entries(), isWanted);
	if(found == grid.Entries().end()) {
		std::string names;
		for(const auto &entry : grid.Entries())
			names += NameOf(*entry) + " | ";
		// The picture comes before the exception, so the screen that had no match can be seen.
		player.Picture("stuck");
		throw AutoPlayer::Stuck("looked for " + what + "; there is: " + names);
	}
	// Takes its own copy of the entry before time passes, because the tap may change the list that
	// the iterator points into.
	const auto entry = *found;
	const int index = int(found - grid.Entries().begin());
	// The cell may be out of view. The grid has to scroll and the player has to run briefly before
	// the row's place on the screen can be read and tapped.
	grid.JumpTo(index);
	player.Run(.2f);
	player.TapAt(grid.RowOf(index)->ScreenArea().Center());
	player.Run(.2f);
	return entry;
}

// The predicate sees the equipment behind the cell, so callers need not know the grid's own entry
// type.
std::string TapPiece(Veteran &player, const std::string &what, const std::function<bool(const DBEquip &)> &isWanted)
{
	EquipGridView &grid = *UIManager::Instance()->GetModalOpened<RefineryPopup>()->GridView;
	return TapCell(player, what + " in the refinery", grid, [&](const auto &entry) { return isWanted(*entry->Equip); })->Dbid();
}

// The first spare piece decides the uid, and the second must share it, have another id and not be
// worn. If the first has no such twin, the second search throws. The braces fix the order, so the
// returned pair is in the order of the taps.
std::pair<std::string, std::string> TapPair(Veteran &player)
{
	const UserManager &user = *UserManager::Instance();
	const auto first =
	    user.GetEquip(TapPiece(player, "a spare piece", [&](const DBEquip &equip) { return !user.IsEquipped(equip.Dbid()); }));
	return {first->Dbid(), TapPiece(player, "a spare piece like the first", [&](const DBEquip &equip) {
		        return equip.Uid() == first->Uid() && equip.Dbid() != first->Dbid() && !user.IsEquipped(equip.Dbid());
	        })};
}

void TapItem(Veteran &player, const char *key)
{
	ItemGridView &grid = *UIManager::Instance()->GetModalOpened<WarehousePopup>()->ItemPage->GridView;
	// The popup can be open before its grid has data, and a search in an empty grid would throw.
	player.WaitUntil("the items", [&] { return grid.DataCount() > 0; });
	TapCell(player, std::string(key) + " in the warehouse", grid,
	        [=](const auto &entry) { return entry->Item()->Uid() == UidOf(key); });
}

// Passes through the refinery's three tabs in one go: enhancing, merging and taking apart. What is
// done in one tab changes the pieces left for the next.
VISIT(Refinery)
{
	player.Arrive(FinishSpares);
	EnterFacility(player, "RefineryButton");
	player.Look("empty-anvil");
	TapPiece(player, "a legendary piece at level 1",
	         [](const DBEquip &equip) { return equip.Grade() == GameData::EGT_Legendary && equip.Level() == 1; });
	// Holds the button first, then taps it once more for a picture of a single blow.
	player.Hold("OkButton", 5.9f);
	player.Run(5);
	player.Tap("OkButton");
	player.Look("a-blow", .13f);
	player.Tap("SortButton");
	player.Look("filter");
	player.Tap("SynthesisButton");
	TapPair(player);
	player.Look("two-of-a-kind");
	player.Tap("OkButton");
	player.Look("melting", .8f);
	player.Look("joined", 1.2f);
	player.Tap("ConfirmButton");
	player.Tap("DecomposeButton");
	player.Tap("AutoSelectButton");
	player.Look("automatic-choice");
	player.PressBackKey();
	player.Run(.3f);
	// Picks one unworn piece each of grades 3, 4 and 5. The grades differ, so no piece is tapped
	// twice.
	for(int i = 0; i < 3; ++i)
		TapPiece(player, "a spare piece of grade " + std::to_string(3 + i), [=](const DBEquip &equip) {
			return equip.Grade() == uint32_t(3 + i) && !UserManager::Instance()->IsEquipped(equip.Dbid());
		});
	player.Look("to-be-taken-apart");
	player.Tap("OkButton");
	player.Look("warning");
	player.Tap("BtnDualYes");
	player.Look("what-is-left", 1.5f);
}

// Clears the uid of the guide to merging, so that the refinery plays that lesson, then follows its
// highlights.
VISIT(RefineryLesson)
{
	player.Arrive([](StandIn::Hero &hero) {
		for(auto &process : *hero.State.MutableTutorialProcesses())
			if(process.Uid() == "guide_tutorial.lobby.refinery.real.compose"_uid)
				process.SetUid(0);
	});
	EnterFacility(player, "RefineryButton");
	player.Look("smith", 1);
	player.TapAt({540, 960});
	for(int step = 0; step < 3; ++step) {
		player.Tap("HighlightSectionTrans");
		player.Run(.5f);
	}
	player.Look("for-nothing");
	player.Tap("HighlightSectionTrans");
	// The lesson's last tap starts the merging, and its result is ready once it can be confirmed.
	player.WaitUntil("the first piece", [&] { return player.CanTap("ConfirmButton"); });
	player.Look("first-piece");
}

// Same course as RefineryLesson, but for the guide to enhancing, with a picture before each
// highlighted tap.
VISIT(AnvilLesson)
{
	player.Arrive(ForgetTheAnvilLesson);
	EnterFacility(player, "RefineryButton");
	player.Look("smith", 1);
	player.TapAt({540, 960});
	for(const char *step : {"the-tab", "a-piece", "for-nothing"}) {
		player.Look(step, 1);
		player.Tap("HighlightSectionTrans");
	}
	player.Look("raised", 2);
}

VISIT(BlackSmith)
{
	// The tickets are at zero before the smith is visited, so the draws below do not use any.
	player.Arrive(TakeTickets);
	EnterFacility(player, "BlackSmithButton");
	player.Look("forge");
	player.Tap("TenTimes");
	player.Look("a-blow", .78f);
	player.Look("the-last-blow", 1.1f);
	player.Look("ten-pieces", 3.4f);
	player.Tap("ConfirmButton");
	player.Look("mileage", 1.2f);
	player.Tap("ConfirmButton");
	player.Look("first-milestone", 3);
	player.Tap("OneTime");
	player.Look("one-piece", 3.2f);
}

VISIT(HallOfBinding)
{
	player.Arrive();
	EnterFacility(player, "HallOfBindingButton");
	player.Look("hall");
	player.Tap("TenTimesItem");
	player.Look("calling", .9f);
	player.Look("called", .9f);
	player.Look("ten-stones", 3.4f);
	player.Tap("ConfirmButton");
	// A second popup follows the results. The pause lets it open before the next tap on a button
	// with the same name.
	player.Run(1);
	player.Tap("ConfirmButton");
	player.Tap("CubeToggle");
	player.Look("cube");
	player.Tap("Slot");
	player.Look("stone");
	player.Tap("EnhanceButton");
	player.Tap("AllEffectsButton");
	player.Look("all-effects", 4);
}

VISIT(Tower)
{
	player.Arrive();
	EnterFacility(player, "TowerButton");
	player.Look("reading-room");
	player.Tap("Research10ButtonByItem");
	player.Run(1.2f);
	// One book is opened by hand before the rest are opened together, so both states get a
	// picture.
	player.Tap("Back", 4);
	player.Look("one-is-open", .9f);
	player.Tap("AllOpenButton");
	player.Look("all-are-open", 2.4f);
	player.Tap("OkButton");
	player.Look("mileage");
	player.Tap("ConfirmButton");
	player.Tap("ResearchButtonByItem");
	player.Look("a-closed-book", 1);
	player.Tap("Back");
	player.Look("one-book", 1);
}

VISIT(Warehouse)
{
	player.Arrive();
	EnterFacility(player, "WarehouseButton");
	player.Look("items");
	TapItem(player, "item.purse.small");
	player.Look("purse");
	player.Tap("TooltipButtons", 1);
	player.Look("opened", 1);
	player.Tap("ConfirmButton");
	player.Run(1);
	TapItem(player, "item.fragment.equip");
	player.Look("fragments");
	player.PressBackKey();
	// Lets the closed popup go away before the list behind it is tapped.
	player.Run(.3f);
	TapItem(player, "item.choice.skill.epic");
	player.Tap("TooltipButtons");
	player.Look("choice");
}

} // namespace Tavro
