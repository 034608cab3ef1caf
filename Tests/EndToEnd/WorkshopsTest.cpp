#include "Players/Visits/Workshops.h"
#include "EndToEnd/CraftTest.h"
#include "Players/Visits/Town.h"
#include "Players/Wanderer.h"

#include "Client/Managers/GuideManager.h"
#include "Client/Managers/ShortCutManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Binding/BindingCubeSection.h"
#include "Client/UI/Binding/HallOfBindingPopup.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Draws/BlackSmithPopup.h"
#include "Client/UI/Forge/DecomposeAnvil.h"
#include "Client/UI/Forge/EnhanceAnvil.h"
#include "Client/UI/Forge/ForgeButton.h"
#include "Client/UI/Forge/RefineryPopup.h"
#include "Client/UI/Forge/RefineryResultPopup.h"
#include "Client/UI/Forge/SynthesisAnvil.h"
#include "Client/UI/Grids/BindingStoneGridView.h"
#include "Client/UI/Grids/EquipGridView.h"
#include "Client/UI/Grids/ItemGridView.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/Slots/EquipItemSlot.h"
#include "Client/UI/Slots/EquipSlot.h"
#include "Client/UI/Slots/TavroEquipHelper.h"
#include "Client/UI/Tooltip/ItemTooltip.h"
#include "Client/UI/Warehouse/WarehousePopup.h"
#include "DevServer/Requests/Requests.h"
#include "Engine/UI/DropDown.h"
#include "HttpConnection/WebText.h"
#include "Rules/Growth.h"
#include "Rules/Possessions.h"
#include "Utils/TavroTime.h"

namespace Tavro {
namespace {

using namespace GameData;
using Protocol::ResponseInfo;
using testing::ElementsAre, testing::HasSubstr;

struct Workshops : CraftTest {
	std::string TapFreshEpic()
	{
		return TapPiece(Player, "an epic piece at level 1",
		                [](const DBEquip &equip) { return equip.Grade() == EGT_Epic && equip.Level() == 1; });
	}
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
	Player.DoubleTap("OkButton");
	Player.Run(1);
	EXPECT_EQ(User().GetEquip(id)->Level(), 2u);
}

TEST_F(Workshops, TheSmithsFirstBlowIsFree)
{
	Player.Arrive(ForgetTheAnvilLesson);
	const uint64_t nails = Owned("item.stone.iron");
	Player.GoTo(Tavro::SceneType::Lobby);
	const Record<DBEquip> first = Enter<RefineryPopup>()->GridView->GetData(0)->Equip;
	const std::string id = first->Dbid();
	Player.Run(1);
	Player.TapAt({540, 960});
	for(int step = 0; step < 3; ++step) {
		Player.Tap("HighlightSectionTrans");
		Player.Run(1);
	}
	EXPECT_EQ(User().GetEquip(id)->Level(), 2u);
	EXPECT_EQ(Owned("item.stone.iron"), nails);
	EXPECT_THAT(User().CurrentCharacter()->FirstActions(), testing::Contains("equipEnhance"));
}

TEST_F(Workshops, ALessonThatHasGivenWhatIsFreeIsOver)
{
	struct Lesson {
		std::string Door, Guide, Gift;
	};
	const Lesson lessons[] = {{"SkillLabButton", "guide_tutorial.lobby.skilllab.real.compose", "/skill/compose"},
	                          {"RefineryButton", "guide_tutorial.lobby.refinery.real.enhance", "/equip/enhance"},
	                          {"RefineryButton", "guide_tutorial.lobby.refinery.real.compose", "/equip/compose"}};
	Player.Arrive([&](StandIn::Hero &hero) {
		for(const Lesson &lesson : lessons)
			StandIn::RemoveIf(*hero.State.MutableTutorialProcesses(),
			                  [&](const auto &guide) { return guide.Uid() == UidOf(lesson.Guide); });
		// Whatever he wears is finished.
		for(int i = 0; i < 6; ++i) {
			DBEquip &worn = hero.State.MutableEquips()->at(i);
			worn.SetLevel(TavroEquipHelper::GetMaxLevel(worn.Grade()));
		}
	});
	Wanderer pupil(Player);
	for(const auto &[door, guide, gift] : lessons) {
		EnterFacility(Player, door);
		// Who presses the back key all the time isn't out before he has got it.
		pupil.PlayUntil(
		    gift,
		    [&, path = gift] {
			    Player.PutBackKey();
			    return Player.Asked[path] > 0;
		    },
		    30);
		const auto &processes = Player.Hero().State.TutorialProcesses();
		EXPECT_TRUE(std::ranges::count(processes, UidOf(guide), &Protocol::TutorialProcess::Uid))
		    << "before the end of " << guide;
		pupil.PlayUntil("the end", [] { return !GuideManager::Instance().IsPlayingGuide(); });
	}
}

TEST_F(Workshops, ASkippedAnvilLessonPutsThePriceBack)
{
	Player.Arrive(ForgetTheAnvilLesson);
	Player.GoTo(Tavro::SceneType::Lobby);
	Enter<RefineryPopup>();
	Player.Run(1);
	Player.TapAt({540, 960});
	for(int step = 0; step < 2; ++step) {
		Player.Tap("HighlightSectionTrans");
		Player.Run(1);
	}
	const auto isFree = testing::HasSubstr(Lang("lang.character.talent.free"));
	EXPECT_THAT(Player.Words(), isFree);
	Player.Tap("SkipButton");
	Player.Run(1);
	EXPECT_TRUE(Player.CanTap("OkButton"));
	EXPECT_THAT(Player.Words(), testing::Not(isFree));
}

TEST_F(Workshops, TheListsAreOrderedFilteredAndSpareSouls)
{
	std::map<std::string, char> letters;
	Player.Arrive([&](StandIn::Hero &hero) {
		hero.State.MutableEquips()->DeleteSubrange(6, hero.State.Equips().size() - 6);
		letters[hero.State.Character().CloakId()] = 'w';
		const std::tuple<char, const char *, uint32_t> cloaks[] = {{'a', "road.cloak.1", 2}, {'b', "road.cloak.1", 5},
		                                                           {'r', "road.cloak.3", 1}, {'m', "road.cloak.3", 20},
		                                                           {'t', "road.cloak.5", 1}, {'s', "forged.cloak.8", 1}};
		for(const auto &[letter, key, level] : cloaks) {
			DBEquip &cloak = *Player.Server.Game.Gifts.AddEquip(hero, UidOf("equip.warrior.", key));
			cloak.SetLevel(level);
			cloak.SetInTransaction(letter == 't');
			letters[cloak.Dbid()] = letter;
		}
	});
	const Ref<EquipGridView> grid = Enter<RefineryPopup>()->GridView;
	const auto listed = [&] {
		std::string order;
		for(const auto &entry : grid->Entries())
			order += letters[entry->Dbid()];
		return order;
	};
	Player.Tap("SortButton");
	Player.Tap("SortCloak");
	EXPECT_EQ(listed(), "wsrbamt");
	Player.Tap("DecomposeButton");
	EXPECT_EQ(listed(), "abrmwt");
	TapPiece(Player, "a piece that is traded", [](const DBEquip &equip) { return equip.InTransaction(); });
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.toast.forge.unable")));

	// The sums change with each piece that is selected or deselected.
	const auto toggle = [&](char letter) {
		TapPiece(Player, std::string("piece ") + letter, [&](const DBEquip &equip) { return letters[equip.Dbid()] == letter; });
		const auto &button = UIManager::Instance()->GetModalOpened<RefineryPopup>()->DecomposeAnvilController->OkButton;
		return button->Owner().IsActive() ? button->Currencies()->at(0).Value() : 0;
	};
	const uint64_t one = toggle('a'), both = toggle('b');
	EXPECT_GT(both, one);
	EXPECT_EQ(toggle('a'), both - one);
	EXPECT_EQ(toggle('b'), 0u);
}

TEST_F(Workshops, ASecondTapTellsOfHoldingAndTheLastLevelIsCelebrated)
{
	std::string id;
	Player.Arrive([&](StandIn::Hero &hero) {
		DBEquip &boots = *Player.Server.Game.Gifts.AddEquip(hero, "equip.warrior.road.boots.1"_uid);
		boots.SetLevel(7);
		id = boots.Dbid();
	});
	Enter<RefineryPopup>(RefineryType::Enhance, id);
	for(int tap = 0; tap < 2; ++tap) {
		Player.Tap("OkButton");
		Player.Run(.3f);
	}
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.toast.enhance.continuous")));
	Player.Tap("OkButton");
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.common.max.enhance")));
}

TEST_F(Workshops, OnlyASpareOfTheSameTypeIsMaterialAndUnlikeOnesGiveASurprise)
{
	std::vector<std::string> ids;
	Player.Arrive([&](StandIn::Hero &hero) {
		for(const char *key : {"road.boots.1", "gate.boots.1", "road.cloak.1", "abbey.boots.1"}) {
			DBEquip &equip = *Player.Server.Game.Gifts.AddEquip(hero, UidOf("equip.warrior.", key));
			equip.SetLevel(TavroEquipHelper::GetMaxLevel(equip.Grade()));
			ids.push_back(equip.Dbid());
		}
		hero.State.MutableCharacter()->SetBootsId(ids[3]);
	});
	const SynthesisAnvil &anvil = *Enter<RefineryPopup>(RefineryType::Synthesis)->SynthesisAnvilController;
	const struct {
		size_t tapped;
		bool hasTarget, isReady;
	} STEPS[] = {{0, true, false}, {2, true, false}, {3, true, false}, {1, true, true},
	             {1, true, false}, {1, true, true},  {0, false, false}};
	for(const auto &step : STEPS) {
		TapPiece(Player, "piece " + ids[step.tapped], [&](const DBEquip &equip) { return equip.Dbid() == ids[step.tapped]; });
		EXPECT_EQ(anvil.TargetItem1->Owner().IsActive(), step.hasTarget) << &step - STEPS;
		EXPECT_EQ(anvil.OkButton->Owner().IsActive(), step.isReady) << &step - STEPS;
		EXPECT_EQ(anvil.Unknown->IsActive(), step.isReady) << &step - STEPS;
	}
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

	// Something covers the refinery before the pieces have melted.
	Player.Tap("OkButton");
	const Ref<BlackSmithPopup> cover = PopUp<BlackSmithPopup>();
	Player.Run(2);
	cover->OnClose();
	EXPECT_EQ(Player.Asked["/equip/compose"], 1);

	Player.Tap("OkButton");
	const std::string third = TapPiece(Player, "a third piece", [&, target = target, material = material](const DBEquip &equip) {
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
		const Ref<ItemTooltip> tooltip = PopUp<ItemTooltip>(item, true);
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
	PopUp<WarehousePopup>();
	const size_t helmets = User().EquipInventory[ET_Helmet].size();
	TapItem(Player, "item.choice.equip.epic");
	Player.Tap("TooltipButtons");
	Player.Tap("EquipSlots", 2);
	Player.Tap("ReceiveButton");
	Player.Tap("ConfirmButton");
	EXPECT_EQ(User().EquipInventory[ET_Helmet].size(), helmets + 1);
	EXPECT_EQ(Owned("item.choice.equip.epic"), 39u);
}

TEST_F(Workshops, TheWarehouseListsWhatCanBeOpenedFirst)
{
	Player.Arrive();
	const auto grid = PopUp<WarehousePopup>()->ItemPage->GridView;
	Player.Run(1);
	using GameData::Item_RewardItems, GameData::Item_Ticket, GameData::Item_Fragment, GameData::Item_Scroll;
	std::vector<ItemType> types;
	for(int i = 0; const auto entry = grid->GetItemData(i); ++i)
		if(const ItemType type = GameDataManager::GetData<ItemSpec>(entry->Item()->Uid())->ItemType();
		   (type == Item_RewardItems || type == Item_Ticket || type == Item_Fragment || type == Item_Scroll) &&
		   (types.empty() || types.back() != type))
			types.push_back(type);
	EXPECT_THAT(types, ElementsAre(Item_RewardItems, Item_Ticket, Item_Fragment, Item_Scroll));
}

TEST_F(Workshops, ADominationRewardOfMithrilAloneIsShown)
{
	Player.Arrive();
	Player.Net.Serve(Player.Server.Address() + "/api/bindingstone/reward", [](const WebRequest &) {
		Protocol::ResMultiItems envelope;
		envelope.MutableResInfo()->SetResTimestamp(TavroTime::UtcNowULong());
		auto &mithril = *envelope.AddResponses()->MutableBindingstoneReward()->MutableResourceChange()->MutableMithril();
		mithril.SetDelta(4321);
		return WebAnswer{200, ToWebText(envelope.SerializeAsString())};
	});
	const auto hall = PopUp<HallOfBindingPopup>();
	Player.Tap("CubeToggle");
	hall->CubeSection->OnDominationReward();
	Player.Run(2);
	EXPECT_THAT(Player.Words(), HasSubstr("4,321"));
}

TEST_F(Workshops, TheForgeOffersTheWeeksNextPieceUntilAllAreMade)
{
	Player.Arrive();
	const auto offers = PopUp<SmeltPopup>()->Owner().AllBelow<ForgeButton>();
	std::vector<uint64_t> ordered;
	for(const auto &[place, grade] : {std::pair(0, EGT_Rare), std::pair(1, EGT_Epic)}) {
		CraftingWeeklyCount &made = *User().CurrentCharacter()->AddCraftingWeeklyCounts();
		made.SetGrade(grade);
		made.SetIndex(3);
		offers[place]->Invalidate(grade, {&User(), [&](const EquipCraftingSpec &spec) { ordered.push_back(spec.Uid()); }});
	}
	Player.Run(.5f);
	for(const int place : {0, 1})
		Player.TapAt(offers[place]->Forge->Owner().ScreenArea().Center());
	Player.Run(.3f);
	EXPECT_THAT(ordered, testing::ElementsAre("equip_crafting.3.4"_uid));
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.toast.crafting.lack")));
}

TEST_F(Workshops, TheSmartChoiceTellsItsGradeAndSwitches)
{
	Player.Arrive();
	PopUp<RefineryPopup, UILayer::LowerLayer>();
	const Ref<SmartChoiceSection> section =
	    UIManager::Instance()->GetModalOpened<RefineryPopup>()->Owner().Below<SmartChoiceSection>(true);
	std::tuple<EquipGradeType, bool, bool> heard;
	section->Show({&User(), [&](auto... choice) { heard = {choice...}; }});
	section->GradeOption->SetTexts({"Uncommon", "Uncommon+", "Rare"});
	section->GradeOption->SetValue(2);
	Player.Tap("MaxLevel");
	Player.Look("smart-choice");
	Player.Tap("ChooseButton");
	EXPECT_EQ(heard, std::tuple(EGT_Rare, false, true));
	EXPECT_FALSE(section->Owner().IsActive());
}

TEST_F(Workshops, ASkippedSynthesisLessonTakesItsPiecesOffTheList)
{
	Player.Arrive([](StandIn::Hero &hero) {
		for(auto &guide : *hero.State.MutableTutorialProcesses())
			guide.SetDone(guide.Uid() != UidOf("guide_tutorial.lobby.refinery.real.compose"));
	});
	EnterFacility(Player, "RefineryButton");
	Player.Run(1);
	Player.TapAt({540, 960});
	Player.Tap("HighlightSectionTrans");
	Player.Run(.5f);
	const auto pieces = [] {
		return std::ranges::count_if(World::Find<RefineryPopup>()->GridView->Entries(), &EquipCellData::IsTutorialEquip);
	};
	EXPECT_EQ(pieces(), 2);
	Player.Tap("SkipButton");
	Player.Run(1);
	EXPECT_EQ(pieces(), 0);
}

} // namespace
} // namespace Tavro
