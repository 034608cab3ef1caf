#include "EndToEnd/Visits/Workshops.h"
#include "EndToEnd/VisitTest.h"

#include "Client/Managers/ShortCutManager.h"
#include "Client/UI/Binding/BindingCubeSection.h"
#include "Client/UI/Binding/HallOfBindingPopup.h"
#include "Client/UI/Draws/BlackSmithPopup.h"
#include "Client/UI/Draws/LaboratoryPopup.h"
#include "Client/UI/Forge/EnhanceAnvil.h"
#include "Client/UI/Forge/RefineryPopup.h"
#include "Client/UI/Grids/BindingStoneGridView.h"
#include "Client/UI/Grids/EquipGridView.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/Slots/EquipItemSlot.h"
#include "Client/UI/Tooltip/ItemTooltip.h"
#include "Client/UI/Warehouse/WarehousePopup.h"
#include "Rules/Growth.h"
#include "Rules/Possessions.h"

namespace Tavro {
namespace {

using namespace GameData;
using Protocol::ResponseInfo;
using testing::HasSubstr;

struct Workshops : VisitTest {
	template <class T> Ref<T> Enter(auto... what)
	{
		const Ref<T> popup = Open<T, UILayer::LowerLayer>(what...);
		Player.Run(.5f);
		return popup;
	}
	void Refuse(const char *path) { Player.Refusals[path] = ResponseInfo::ER_ITEM_NOT_ENOUGH; }
	/// The server has said no, and the player has read it.
	void HearRefusal()
	{
		Player.Run(3);
		if(Player.CanTap("BtnDone"))
			Player.Tap("BtnDone");
		Player.Refusals.clear();
		Player.Run(.5f);
	}
	std::string TapFreshEpic()
	{
		return TapPiece(Player, [](const DBEquip &equip) { return equip.Grade() == EGT_Epic && equip.Level() == 1; });
	}
	static uint64_t Owned(const char *key) { return User().GetItemCount(UidOf(key)); }
};

TEST_F(Workshops, AHoldRaisesAsFarAsTheNailsReachInOneRequest)
{
	Player.Arrive([](StandIn::Hero &hero) {
		for(DBItem &item : *hero.State.MutableItems())
			if(item.Uid() == "item.stone.iron"_uid) {
				item.SetCount(1);
				for(uint32_t level = 1; level <= 3; ++level)
					item.SetCount(item.Count() + GetEquipEnhancement(EGT_Epic, level)->MaterialCounts()[0]);
			}
	});
	bool hasChanged = false;
	Enter<RefineryPopup>(RefineryType::Enhance, "", Callback<bool>(&User(), [&](bool changed) { hasChanged = changed; }));
	const std::string id = TapFreshEpic();
	Player.Hold("OkButton", 4);
	Player.Run(1);
	EXPECT_EQ(User().GetEquip(id)->Level(), 4u);
	EXPECT_EQ(Player.Asked["/equip/enhance"], 1);

	Player.Tap("OkButton");
	Player.Run(.3f);
	EXPECT_THAT(Player.Words(), HasSubstr("Not enough iron nails."));
	Player.PressBackKey();
	EXPECT_TRUE(hasChanged);
}

TEST_F(Workshops, AHoldThatSlidesOffOrIsRefusedLeavesTheTrueLevel)
{
	Player.Arrive();
	const Ref<EquipSlot> shown = Enter<RefineryPopup>()->EnhanceAnvilController->TargetItem;
	const std::string id = TapFreshEpic();
	const Vec2 button = Player.Find("OkButton")->ScreenArea().Center();
	Player.Drag(button, button + Vec2{0, 120}, 4);
	Player.Run(.5f);
	EXPECT_EQ(shown->EnhanceText->ChildText->Text(), "1");
	EXPECT_EQ(Player.Asked["/equip/enhance"], 0);

	Refuse("/equip/enhance");
	Player.Hold("OkButton", 1.2f);
	HearRefusal();
	EXPECT_EQ(shown->EnhanceText->ChildText->Text(), "1");
	Player.Tap("OkButton");
	Player.Run(1);
	EXPECT_EQ(User().GetEquip(id)->Level(), 2u);
}

TEST_F(Workshops, WhatWasPressedForIsWhatIsJoined)
{
	Player.Arrive(FinishSpares);
	Enter<RefineryPopup>(RefineryType::Synthesis);
	const auto [target, material] = TapPair(Player);
	const DBEquip before = *User().GetEquip(target);
	const size_t count = User().Equips.size();
	Refuse("/equip/compose");
	Player.Tap("OkButton");
	HearRefusal();

	Player.Tap("OkButton");
	const std::string third = TapPiece(Player, [&, target = target, material = material](const DBEquip &equip) {
		return equip.Uid() == before.Uid() && equip.Dbid() != target && equip.Dbid() != material;
	});
	Player.Tap("ConfirmButton");
	EXPECT_EQ(User().GetEquip(target)->Grade(), before.Grade() + 1);
	EXPECT_FALSE(User().GetEquip(material));
	EXPECT_TRUE(User().GetEquip(third));
	EXPECT_EQ(User().Equips.size(), count - 1);
}

TEST_F(Workshops, TheAutomaticChoiceSparesWhatIsWornRaisedOrBetter)
{
	Player.Arrive(FinishSpares);
	Enter<RefineryPopup>(RefineryType::Decompose);
	const auto isScrap = [](const Record<DBEquip> &equip) {
		return equip->Grade() == EGT_Uncommon && equip->Level() == 1 && !User().IsEquipped(equip->Dbid());
	};
	const size_t count = User().Equips.size(), scrap = size_t(std::ranges::count_if(User().Equips, isScrap));
	const uint64_t nails = Owned("item.stone.iron");
	ASSERT_GT(scrap, 0u);
	Player.Tap("AutoSelectButton");
	Player.Run(.5f);
	UIManager::Instance()->ModalStack()->back()->Owner().Send("OnOk");
	Refuse("/equip/fuse");
	Player.Run(.5f);
	Player.Tap("OkButton");
	HearRefusal();

	Player.Tap("OkButton");
	Player.Tap("ConfirmButton");
	EXPECT_EQ(User().Equips.size(), count - scrap);
	EXPECT_EQ(Owned("item.stone.iron"), nails + scrap * GetDecomposition(EGT_Uncommon, 1)->Item.Count);
}

TEST_F(Workshops, CellsKeepNothingOfTheEntriesTheyShowedBefore)
{
	Player.Arrive();
	EquipGridView &grid = *Enter<RefineryPopup>()->GridView;
	const auto tagged = [] { return ShortCutManager::Instance()->GetShortCut("refinery_enhance_slot0"); };
	EXPECT_EQ(&tagged()->Owner(), grid.RowOf(0).Get());

	grid.JumpTo(grid.DataCount() - 1);
	Player.Run(.2f);
	grid.GetData(0)->SetChecked(true);
	EXPECT_FALSE(tagged());
	for(const Ref<EquipItemSlot> &slot : grid.Owner().AllBelow<EquipItemSlot>())
		EXPECT_FALSE(slot->IsChecked());

	grid.ScrollToTop();
	Player.Run(.2f);
	EXPECT_EQ(&tagged()->Owner(), grid.RowOf(0).Get());
	EXPECT_TRUE(grid.RowOf(0)->Below<EquipItemSlot>()->IsChecked());
}

TEST_F(Workshops, HoweverADrawEndsTheButtonsAndTheUpperBarComeBack)
{
	Player.Arrive(TakeTickets);
	const int64_t gems = User().CurrentBlueGem();
	const size_t count = User().Equips.size();
	Enter<BlackSmithPopup>();
	Player.Tap("TenTimes");
	Player.Run(1);
	EXPECT_FALSE(Player.CanTap("GemSection"));
	Player.PressBackKey();
	Player.Run(3);
	EXPECT_TRUE(Player.CanTap("GemSection") && Player.CanTap("CombatButton"));
	EXPECT_EQ(Player.Asked["/equip/gacha2"], 0);

	Enter<BlackSmithPopup>();
	Refuse("/equip/gacha2");
	Player.Tap("TenTimes");
	HearRefusal();
	EXPECT_TRUE(Player.CanTap("GemSection"));

	Player.DoubleTap("TenTimes");
	Player.Tap("ConfirmButton");
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr("For Coming Back"));
	Player.PressBackKey();
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr("Pieces forged: 10"));
	EXPECT_TRUE(Player.CanTap("GemSection") && Player.CanTap("OneTime"));
	EXPECT_EQ(User().CurrentBlueGem(), gems - 2700);
	EXPECT_EQ(User().Equips.size(), count + 10);
}

TEST_F(Workshops, TheWaysBetweenTheHousesLeaveNothingBehind)
{
	Player.Arrive();
	Enter<RefineryPopup>();
	Player.Tap("ToBlacksmithButton");
	Player.Run(.5f);
	EXPECT_TRUE(Player.CanTap("EquipTicketSection"));
	Player.Tap("ToRefineryButton");
	Player.Run(.5f);
	EXPECT_TRUE(Player.CanTap("IronStoneSection"));
	Player.Tap("CloseButton");
	Player.Run(.5f);
	EXPECT_FALSE(UIManager::Instance()->ModalOpened());

	Enter<HallOfBindingPopup>();
	Player.Tap("ToSkillLabButton");
	Player.Run(.5f);
	Player.PressBackKey();
	Player.Run(.5f);
	EXPECT_TRUE(Player.CanTap("BindingStoneTicketSection") && Player.CanTap("OneTimeItem"));
	Player.PressBackKey();
	Player.Run(1);
	EXPECT_TRUE(Player.CanTap("GoldSection") && Player.CanTap("PortraitSection") && Player.CanTap("CombatButton"));
}

TEST_F(Workshops, TheTowerTakesTicketsFirstAndTheBackKeyOpensItsBooks)
{
	Player.Arrive([](StandIn::Hero &hero) {
		for(DBItem &item : *hero.State.MutableItems())
			if(item.Uid() == "item.ticket.ancient_book"_uid)
				item.SetCount(10);
	});
	const Ref<LaboratoryPopup> tower = Enter<LaboratoryPopup>();
	Refuse("/skill/gacha");
	Player.Tap("ResearchButtonByItem");
	HearRefusal();
	Player.DoubleTap("ResearchButtonByItem");
	Player.Run(1);
	EXPECT_EQ(Owned("item.ticket.ancient_book"), 9u);
	EXPECT_FALSE(Player.CanTap("OkButton"));
	Player.PressBackKey();
	Player.Run(1);
	Player.Tap("ResearchedSingleSkill");
	Player.Run(.5f);
	EXPECT_TRUE(UIManager::Instance()->IsPopupOpened("SkillTooltip"));
	for(int press = 0; press < 2; ++press)
		Player.PressBackKey(), Player.Run(.5f);
	EXPECT_TRUE(Player.CanTap("ResearchButtonByItem") && Player.CanTap("Research10Button"));
	Player.PressBackKey();
	Player.Run(.5f);
	EXPECT_FALSE(tower);
}

TEST_F(Workshops, TheCubeRaisesStonesAndRewardsDomination)
{
	Player.Arrive();
	BindingCubeSection &cube = *Enter<HallOfBindingPopup>()->CubeSection;
	Player.Tap("CubeToggle");
	const auto domination = [] { return GetDomination(User().BindingStones, *User().CurrentCharacter()); };
	int64_t gain = 0;
	for(const auto &stone : cube.GridView->Entries())
		gain += stone->Upgradable ? stone->Domination() : 0;
	const int64_t before = domination().Total, gems = User().CurrentBlueGem();
	Player.DoubleTap("UpgradeAll");
	Player.Run(1);
	EXPECT_EQ(domination().Total, before + gain);
	EXPECT_EQ(cube.DominationValue->Text(), std::to_string(before + gain));

	const int64_t rewards = domination().Total / 100;
	for(int64_t i = 0; i < rewards; ++i) {
		Player.Tap("DominationReward");
		Player.Tap("ConfirmButton");
		Player.Run(1);
	}
	Player.Tap("DominationReward");
	Player.Run(1);
	EXPECT_EQ(Player.Asked["/bindingstone/reward"], rewards);
	EXPECT_EQ(User().CurrentBlueGem(), gems + 100 * rewards);
}

TEST_F(Workshops, TheTooltipOffersWhatAStackIsEnoughFor)
{
	Player.Arrive();
	const struct {
		const char *item;
		int64_t count;
		bool canOne, canAll;
	} CASES[] = {{"item.fragment.equip", 29, false, false}, {"item.fragment.equip", 59, true, false},
	             {"item.fragment.equip", 60, true, true},   {"item.hunt.1", 1, true, true},
	             {"item.purse.small", 1, true, false},      {"item.choice.equip.rare", 9, true, false},
	             {"item.stone.iron", 9, false, false}};
	for(const auto &[key, count, canOne, canAll] : CASES) {
		const auto item = std::make_shared<DBItem>();
		item->SetUid(UidOf(key));
		item->SetCount(count);
		const Ref<ItemTooltip> tooltip = Open<ItemTooltip>(item, true);
		EXPECT_EQ(tooltip->TooltipButtons[0]->CanBeUsed(), canOne) << key << " " << count;
		EXPECT_EQ(tooltip->TooltipButtons[1]->CanBeUsed(), canAll) << key << " " << count;
		Player.ClosePopups();
	}
	EXPECT_FALSE(ItemTooltip::Open({SlotDataType::Item, "no.such.thing"_uid, 1}));
	EXPECT_FALSE(UIManager::Instance()->ModalOpened());
}

TEST_F(Workshops, TheWarehouseOpensAParcelForTheChosenPlace)
{
	Player.Arrive();
	Open<WarehousePopup>();
	const size_t helmets = User().EquipInventory[ET_Helmet].size();
	TapItem(Player, "item.choice.equip.epic");
	Player.Tap("TooltipButtons");
	Player.Tap("EquipSlots", 2);
	Player.Tap("ReceiveButton");
	Player.Tap("ConfirmButton");
	EXPECT_EQ(User().EquipInventory[ET_Helmet].size(), helmets + 1);
	EXPECT_EQ(Owned("item.choice.equip.epic"), 39u);
}

} // namespace
} // namespace Tavro
