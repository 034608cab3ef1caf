#include "EndToEnd/VisitTest.h"
#include "Players/Visits/Town.h"

#include "Client/UI/AutoHunting/AutoHuntingRewardPopup.h"
#include "Client/UI/Character/UserInfoSection.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Equipment/EquipChangePopup.h"
#include "Client/UI/Forge/ForgeButton.h"
#include "Client/UI/Forge/RefineryPopup.h"
#include "Client/UI/Forge/RefineryResultPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SkillTooltip.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/DropDown.h"

#include <protocol.pb.h>

// What a player seldom meets, or never.

namespace Tavro {
namespace {

using namespace GameData;
using testing::HasSubstr;

struct BackRooms : VisitTest {
	/// From its plain template, and left open for some frames.
	template <class T> void Make(const std::function<void(T &)> &fill)
	{
		SCOPED_TRACE(typeid(T).name());
		const Ref<T> popup = UIManager::Instance()->OpenPopup<T>();
		ASSERT_TRUE(popup);
		EXPECT_NO_THROW(fill(*popup));
		Player.Run(.3f);
		ASSERT_TRUE(popup);
		ClosePopupOf(*popup);
		Player.Run(.5f);
		EXPECT_FALSE(popup);
		Template::plain.clear();
	}
	static bool IsOpen(const char *popup) { return UIManager::Instance()->IsPopupOpened(popup); }
};

TEST_F(BackRooms, ASmallTooltipCanBeFilled)
{
	Player.Arrive();
	Make<SkillTooltipSmall>([](auto &popup) { popup.Invalidate("icon_mining", "Strikes twice"); });
}

TEST_F(BackRooms, TheForgeOffersTheWeeksNextPieceUntilAllAreMade)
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

TEST_F(BackRooms, TheSmartChoiceTellsItsGradeAndSwitches)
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

TEST_F(BackRooms, ThePlayerIsDressedFromAListAndFromHisOwnCard)
{
	Player.Arrive();
	const auto weapon = [] { return User().GetCurrentEquipIdForSlot(ET_Weapon); };
	const std::string first = weapon();
	PopUp<EquipChangePopup>(ET_Weapon, nullptr);
	Player.Tap("InventoryElem", 1);
	Player.Tap("OkButton");
	Player.Run(3);
	const std::string second = weapon();
	EXPECT_NE(second, first);

	User().RequestCharacterInfo(User().CharacterId);
	Player.Run(1);
	World::FindAll<UserInfoSection>().at(0)->Invalidate();
	Player.Tap("EquipSlot", 1);
	Player.Tap("Equip");
	Player.Look("own-card");
	Player.Tap("EquipButton");
	Player.Tap("ExitButton");
	Player.Run(3);
	EXPECT_NE(weapon(), second);
	EXPECT_TRUE(Player.CanTap("DetailButton"));
}

TEST_F(BackRooms, WithAFullBagTheWaysToTheBlacksmithLeadToBreakingUp)
{
	Player.Arrive([this](StandIn::Hero &hero) {
		while(hero.State.Equips().size() < 1000)
			Player.Server.Game.Gifts.AddEquip(hero, "equip.warrior.road.boots.1"_uid);
	});
	const auto isBreakingUp = [this] {
		Player.Run(1);
		return !IsOpen("BlackSmithPopup") && Player.CanTap("AutoSelectButton");
	};
	EnterFacility(Player, "BlackSmithButton");
	Player.Tap("BtnDualYes");
	EXPECT_TRUE(isBreakingUp());
	EXPECT_THAT(Player.Words(), HasSubstr("<color=#E03F44>100"));
	Player.ClosePopups();

	EnterFacility(Player, "RefineryButton");
	Player.Tap("BtnDone");
	Player.Tap("EnhancementButton");
	Player.Tap("ToBlacksmithButton");
	Player.Tap("BtnDualNo");
	EXPECT_FALSE(isBreakingUp());
	Player.Tap("ToBlacksmithButton");
	Player.Tap("BtnDualYes");
	EXPECT_TRUE(isBreakingUp());
}

TEST_F(BackRooms, WithFullShelvesTheTowerLeadsToJoining)
{
	Player.Arrive([this](StandIn::Hero &hero) {
		for(DBSkill copy = hero.State.Skills()[0]; hero.State.Skills().size() < 500; *hero.State.AddSkills() = copy)
			copy.SetDbid(Player.Server.Game.Ledger.NewId("S"));
	});
	EnterFacility(Player, "TowerButton");
	Player.Tap("BtnDualYes");
	Player.WaitUntil(
	    "the joining", [&] { return Player.CanTap("AutoComposeButton"); }, 10);
	EXPECT_FALSE(IsOpen("LaboratoryPopup"));
}

TEST_F(BackRooms, TheSpoilsOfAHuntAreCounted)
{
	Player.Arrive();
	const size_t pieces = User().Equips.size();
	const uint64_t nails = User().GetItemCount("item.stone.iron"_uid);
	Player.Tap("AutoHuntingButton");
	Player.Run(.5f);
	Player.Tap("AutoHuntingButton");
	Player.WaitUntil("the spoils", [&] { return Player.CanTap("CollectButton"); });
	const auto spoils = UIManager::Instance()->GetModalOpened<AutoHuntingRewardPopup>();
	EXPECT_GT(User().Equips.size(), pieces);
	EXPECT_EQ(spoils->EquipText->Text(), std::to_string(User().Equips.size() - pieces));
	EXPECT_EQ(spoils->StoneIronText->Text(), std::to_string(User().GetItemCount("item.stone.iron"_uid) - nails));
}

} // namespace
} // namespace Tavro
