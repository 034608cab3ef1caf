#include "EndToEnd/VisitTest.h"
#include "Players/Visits/Skills.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/UI/Combat/CombatInteractionView.h"
#include "Engine/Time/GameTime.h"
#include "Rules/Possessions.h"
#include "Utils/TavroTime.h"

namespace Tavro {
namespace {

using namespace Protocol;

struct RedDotTest : VisitTest {
	static constexpr uint64_t Hour = 3'600'000;
};

TEST_F(RedDotTest, NewsOfThePartyDoNotPutOffThePoll)
{
	Player.Arrive();
	Player.Run(5);
	const int mails = Player.Asked["/mail/list"], friends = Player.Asked["/friend/list"];
	for(int minute = 0; minute < 11; ++minute) {
		User().OnPartyUpdate(*User().Party);
		for(float time = 0; time < 60; time += GameTime::FixedStep)
			RedDotManager::Instance()->OnFixedStep();
		Player.Run(.5f);
	}
	EXPECT_EQ(Player.Asked["/mail/list"], mails + 1);
	EXPECT_EQ(Player.Asked["/friend/list"], friends + 1);
}

TEST_F(RedDotTest, OthersAndOffersLightTheirDots)
{
	Player.Arrive([](StandIn::Hero &hero) { hero.State.MutableCharacter()->SetCommonTalentPoint(1); });
	Player.Run(5);
	using enum RedDotTag;
	for(const RedDotTag tag : {NewStat, Note, PartyInvite, PartyApplicant, FriendList, FriendRequested, PackageFree, PackageNew})
		EXPECT_TRUE(IsLit(tag)) << NamesOf<RedDotTag>().NameOf(int(tag));

	// The rules follow the records also while the polls are blocked.
	RedDotManager::Instance()->BlockCheck = true;
	for(const auto *package : GameDataManager::GetDataList<GameData::ShopPackageInfoSpec>()) {
		auto &bought = *User().PackageInfo->AddPackagePurchaseCounts();
		bought.SetUid(package->Uid());
		bought.SetCnt(std::max(package->LimitCount(), 1u));
	}
	User().OnPackageShopInfoUpdate();
	EXPECT_FALSE(IsLit(PackageFree) || IsLit(PackageNew));
}

TEST_F(RedDotTest, TheRemainingDotsFollowTheirRecords)
{
	using enum RedDotTag;
	Player.Arrive([&](StandIn::Hero &hero) {
		Study(Player, hero);
		hero.State.MutableCharacter()->SetExpertTalentPoint(1);
	});
	Player.GoTo(SceneType::World);
	Player.Run(3);
	User().AlmanacInfo();
	Player.Run(1);
	RedDotManager &dots = *RedDotManager::Instance();
	for(const auto &skill : CombatSettingManager::Instance().GetAllPartySkills())
		dots.CheckNewSkill(*skill);
	for(const RedDotTag tag : {NewCharacterUpgrade, SkillLabEnhance, SkillLabSuccession, SkillLabCompound, WorldInstanceBastion,
	                           CollectionSkill, CollectionEquip, CollectionRelic, PackageMonthlyNew})
		EXPECT_TRUE(IsLit(tag)) << NamesOf<RedDotTag>().NameOf(int(tag));
	EXPECT_FALSE(IsLit(PackageMonthlyRefresh));

	User().SubscriptionInfo = std::make_shared<DBSchema::DBPackageSubscriptionInfo>();
	auto &subscription = *User().SubscriptionInfo->AddSubscriptionInfo();
	subscription.SetUid(GameDataManager::GetDataList<GameData::ShopSubscriptionInfoSpec>()[0]->Uid());
	subscription.SetEt(TavroTime::UtcNowULong() + 48 * Hour);
	dots.CheckPackageShop();
	EXPECT_TRUE(IsLit(PackageMonthlyRefresh));

	User().InstanceBastions.clear();
	dots.CheckWorldmap();
	EXPECT_TRUE(IsLit(WorldInstanceChapter));
	EXPECT_FALSE(IsLit(WorldInstanceBastion));

	User().Explorations = {std::make_shared<DBExploration>()};
	User().Explorations[0]->SetProcess("none");
	dots.CheckExplorations();
	EXPECT_TRUE(IsLit(Exploration));
}

TEST_F(RedDotTest, AtTheHighestLevelRankAndStageNothingPointsFurther)
{
	Player.Arrive([](StandIn::Hero &hero) {
		Protocol::ResCharacterSelect &state = hero.State;
		state.MutableCharacter()->SetLevel(200);
		state.MutableCharacter()->SetGrade(20);
		state.MutableCharacter()->AddExpertTalents(UidOf("skill.warrior.habit.grudge"));
		for(DBSchema::DBSkill &skill : *state.MutableSkills())
			while(!IsAtMaxLevel(skill))
				skill.SetLevel(skill.Level() + 1);
		for(Protocol::SettingItem &item : *state.MutableSettingItems())
			if(item.Key() == "EnterNewChapterIndex")
				item.SetValue(5);
		state.MutableParty()->SetChapterUid(UidOf("chapter.5"));
		state.MutableParty()->SetDungeonUid(UidOf("adventure_dungeon.5"));
		state.MutableParty()->SetStageUid(UidOf("adventure_stage.chapter5.20"));
	});
	Player.Run(5);
	// What the ranks before the last one ask for is done.
	for(const char *feat : {"achievement.GoldConsume", "achievement.EquipEnhance"})
		User().GetAchievement(UidOf(feat))->Achievement->SetProcessIndex(9);
	RedDotManager::Instance()->CheckCharacterScenes();
	EXPECT_FALSE(IsLit(RedDotTag::NewCharacterUpgrade));
	User().CurrentCharacter()->SetExpertTalentPoint(1);
	RedDotManager::Instance()->CheckCharacterScenes();
	EXPECT_TRUE(IsLit(RedDotTag::NewCharacterUpgrade)) << "another habit can be chosen";
	EXPECT_FALSE(IsLit(RedDotTag::SkillLabEnhance));
	EXPECT_TRUE(Player.CanTap("ChallengeButton"));
	EXPECT_FALSE(World::Find<AdventureInteractionView>()->ChallengeTouchGuide->IsActive());
}

TEST_F(RedDotTest, TheShopIsPolledWhenTheMarketRestocks)
{
	Player.Arrive();
	Player.Run(5);
	ResShopItemList shops;
	auto &market = *shops.MutableShopInfo()->AddResetInfo();
	market.SetShopType(GameData::Shop_Market);
	market.SetResetTimestamp(TavroTime::UtcNowULong() + 4'000);
	RedDotManager::Instance()->OnShopCheck(shops);
	const int polls = Player.Asked["/shop/itemlist"];
	Player.Run(4);
	EXPECT_EQ(Player.Asked["/shop/itemlist"], polls);
	Player.Run(10);
	EXPECT_EQ(Player.Asked["/shop/itemlist"], polls + 1);
}

} // namespace
} // namespace Tavro
