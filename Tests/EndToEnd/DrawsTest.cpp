#include "EndToEnd/CraftTest.h"
#include "Players/Visits/Town.h"
#include "Players/Visits/Workshops.h"

#include "Client/UI/Draws/BlackSmithPopup.h"
#include "Client/UI/Draws/LaboratoryPopup.h"
#include "Client/UI/Rewards/ItemAcquirementPage.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SkillTooltip.h"
#include "Client/UI/Slots/RiftStoneSlot.h"

namespace Tavro {
namespace {

using namespace GameData;
using Protocol::ResponseInfo;
using testing::HasSubstr;

struct DrawsTest : CraftTest {
	static bool IsOpen(const char *popup) { return UIManager::Instance()->IsPopupOpened(popup); }
};

TEST_F(DrawsTest, TheTowersMileagePageShowsTenKindsOfReward)
{
	Player.Arrive();
	ItemAcquirementPage &page = *PopUp<LaboratoryPopup>()->MileageRewardPage;
	Protocol::ResArenaFinishBattle answer;
	for(int i = 0; i < 10; ++i) {
		auto &stone = *answer.AddRiftStones();
		stone.SetUid(UidOf("rift_stone.fire.", 1 + i % 5));
		stone.SetCountDelta(1);
	}
	page.Show();
	page.Invalidate(answer);
	Player.Look("ten", 3);
	EXPECT_EQ(
	    std::ranges::count_if(page.Owner().AllBelow<RiftStoneSlot>(), [](const auto &slot) { return slot->Owner().IsActive(); }),
	    10);
}

TEST_F(DrawsTest, WithAFullBagTheWaysToTheBlacksmithLeadToBreakingUp)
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

TEST_F(DrawsTest, WithFullShelvesTheTowerLeadsToJoining)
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

TEST_F(DrawsTest, HoweverADrawEndsTheButtonsAndTheUpperBarComeBack)
{
	Player.Arrive(TakeTickets);
	const int64_t gems = User().CurrentBlueGem();
	const size_t count = User().Equips.size();
	Enter<BlackSmithPopup>();
	Player.Tap("TenTimes");
	// The forge still fades while the request would be due.
	Player.Run(2.2f);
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
	Player.WaitUntil("the result", [] { return IsOpen("ItemAcquirementPopup"); });
	Player.PressBackKey();
	Player.Tap("ConfirmButton");
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr("Milestone Reward"));
	Player.PressBackKey();
	Player.Run(1);
	EXPECT_THAT(Player.Words(), HasSubstr("Forged this round: 10"));
	EXPECT_TRUE(Player.CanTap("GemSection") && Player.CanTap("OneTime"));
	EXPECT_EQ(User().CurrentBlueGem(), gems - 2700);
	EXPECT_EQ(User().Equips.size(), count + 10);
}

TEST_F(DrawsTest, TheSmithTakesATicketAndTheTowerGemsWhenThereIsNone)
{
	Player.Arrive([&](StandIn::Hero &hero) {
		TakeTickets(hero);
		Player.Server.Game.Gifts.AddItem(hero, "item.ticket.ancient_equip"_uid, 1);
	});
	const int64_t gems = User().CurrentBlueGem();
	Enter<BlackSmithPopup>();
	Player.Tap("OneTimeItem");
	Player.Tap("ConfirmButton");
	EXPECT_EQ(Owned("item.ticket.ancient_equip"), 0u);
	EXPECT_EQ(User().CurrentBlueGem(), gems);
	Player.Run(1);
	Player.ClosePopups();

	Enter<LaboratoryPopup>();
	Player.Tap("Research10Button");
	Player.Run(1);
	EXPECT_LT(User().CurrentBlueGem(), gems);
	// The back key opens the books, closes them, and then closes the mileage's reward.
	for(const char *next : {"OkButton", "ConfirmButton", "Research10Button"}) {
		Player.PressBackKey();
		Player.Run(1);
		EXPECT_TRUE(Player.CanTap(next)) << next;
	}
}

TEST_F(DrawsTest, TheTowerTakesTicketsFirstAndTheBackKeyOpensItsBooks)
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
	// An open book is still open after a visit to the gem shop.
	UIManager::Instance()->OpenGemShop();
	Player.Run(1);
	Player.PressBackKey();
	Player.Run(1);
	Player.Tap("ResearchedSingleSkill");
	Player.Run(.5f);
	EXPECT_TRUE(UIManager::Instance()->IsPopupOpened("SkillTooltip"));
	for(int press = 0; press < 2; ++press) {
		Player.PressBackKey();
		Player.Run(.5f);
	}
	EXPECT_TRUE(Player.CanTap("ResearchButtonByItem") && Player.CanTap("Research10Button"));
	Player.PressBackKey();
	Player.Run(.5f);
	EXPECT_FALSE(tower);
}

TEST_F(DrawsTest, TheTowersOfferWaitsUntilTheBooksArePutAway)
{
	Player.Arrive([](StandIn::Hero &hero) {
		for(Protocol::SettingItem &note : *hero.State.MutableSettingItems())
			for(const auto *offer : GameDataManager::GetDataList<ShopPackageInfoSpec>())
				if(GameDataManager::GetStrByUid(offer->Uid()).ends_with(".tower") &&
				   note.Key().ends_with(std::to_string(offer->Uid())))
					note.SetKey("forgotten");
	});
	PopUp<LaboratoryPopup, UILayer::LowerLayer>()->OnClickResearch10ByItemButton();
	Player.Run(3);
	EXPECT_THAT(Player.Words(), testing::Not(HasSubstr("Books Without Dust")));
	// The second tap leaves what it has just opened.
	Player.DoubleTap("AllOpenButton");
	Player.Tap("OkButton");
	Player.Tap("ConfirmButton");
	Player.Run(2);
	EXPECT_THAT(Player.Words(), HasSubstr("Books Without Dust"));
}

} // namespace
} // namespace Tavro
