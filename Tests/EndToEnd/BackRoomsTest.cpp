#include "EndToEnd/VisitTest.h"
#include "EndToEnd/Visits/Town.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/UI/AutoHunting/AutoHuntingRewardPopup.h"
#include "Client/UI/Draws/BlackSmithPopup.h"
#include "Client/UI/Equipment/EquipChangePopup.h"
#include "Client/UI/Equipment/EquipSynthesisPopup.h"
#include "Client/UI/Forge/ForgeButton.h"
#include "Client/UI/Forge/RefineryResultPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/Lab/AutoComposePopup.h"
#include "Client/UI/Skills/Loadout/SkillChangePopup.h"
#include "Client/UI/Skills/SkillInfoPopup.h"
#include "Client/UI/Skills/SkillTooltip.h"
#include "Engine/Templates/Template.h"
#include "GameLogic/Log/Snapshots.h"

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

TEST_F(BackRooms, PopupsThatNothingOpensCanBeFilled)
{
	Player.Arrive();
	const Record<DBEquip> weapon = User().GetEquip(User().GetCurrentEquipIdForSlot(ET_Weapon));
	const auto *grade = GameDataManager::GetData<EquipGradeSpec>(UidOf("equip_grade.", weapon->Grade()));
	ASSERT_TRUE(grade);
	Protocol::ResEquipGacha drawn;
	*drawn.AddEquips() = *weapon;

	Make<EquipChangePopup>([](auto &popup) { popup.Invalidate(ET_Weapon, {}); });
	Make<EquipSynthesisPopup>([&](auto &popup) {
		popup.InvalidateSet(weapon, grade, {});
		popup.InvalidateNonSet(weapon, grade, {});
	});
	Make<ForgeConfirmPopup>([](auto &popup) { popup.Invalidate(GameDataManager::GetDataList<EquipCraftingSpec>()[0], {}); });
	Make<RefineryResultPopup>([&](auto &popup) { popup.Invalidate("Joined", "A grade higher", weapon); });
	Make<SmeltPopup>([](auto &popup) { popup.Invalidate(); });
	Make<BlackSmithResultPopup>([&](auto &popup) { popup.Invalidate(drawn, {}); });
	Make<SkillInfoPopup>([](auto &popup) { popup.Init({&DungeonManager::Instance().SharedCharList()->at(0)}); });
	Make<SkillChangePopup>([](auto &popup) { popup.Invalidate(0, {}); });
	Make<AutoComposeSuccessPopup>([](auto &popup) { popup.Invalidate(CombatSettingManager::Instance().GetAllPartySkills()); });
	Make<SkillTooltipSmall>([](auto &popup) { popup.Invalidate("icon_mining", "Strikes twice"); });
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
