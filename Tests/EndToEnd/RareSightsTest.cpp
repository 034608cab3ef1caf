#include "EndToEnd/Overhear.h"
#include "EndToEnd/VisitTest.h"
#include "Players/Visits/Contests.h"
#include "Players/Visits/Skills.h"
#include "Players/Visits/Town.h"
#include "Players/Visits/World.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/Guide/GuideCommand.h"
#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/SceneManagement/Scenes/WorldSceneRoot.h"
#include "Client/Tools/DebugProfiler.h"
#include "Client/UI/Archeology/ArcheologyLabPopup.h"
#include "Client/UI/Archeology/ExplorerSection.h"
#include "Client/UI/Combat/Records/CombatRecordPopup.h"
#include "Client/UI/Draws/LaboratoryPopup.h"
#include "Client/UI/Grids/ItemGridView.h"
#include "Client/UI/Instances/InstanceDungeonPopup.h"
#include "Client/UI/Instances/MineGradeListPopup.h"
#include "Client/UI/Rewards/ItemAcquirementPage.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SkillInfoPopup.h"
#include "Client/UI/Slots/RiftStoneSlot.h"
#include "Client/UI/Warehouse/WarehousePopup.h"
#include "Client/UI/Widgets/Layout/TavroScrollRect.h"
#include "Client/UI/World/RiftDungeon.h"
#include "Client/UI/World/WorldBossDungeon.h"
#include "Engine/UI/ScrollArea.h"
#include "GameLogic/Log/Snapshots.h"
#include "Utils/TavroTime.h"

// States of the map, of rewards and of red dots that need rare records.

namespace Tavro {
namespace {

using namespace testing;
using GameData::GuideStepInfoSpec, GameData::ItemSpec, GameData::ItemType;
using Protocol::ResponseInfo;

struct RareSightsTest : VisitTest {
	static constexpr uint64_t Hour = 3'600'000;

	static bool IsLit(RedDotTag tag)
	{
		const TagStatus *status = RedDotManager::Instance()->GetStatus(tag);
		return status && status->Check(false, 0);
	}
	void ExpectToast(const char *place, int chapter, Key why)
	{
		WorldSceneRoot::Instance->InstanceCheck();
		Player.Run(3);
		GoToPlace(Player, place, chapter);
		EXPECT_THAT(Player.Words(), HasSubstr(Lang(why)));
	}
};

TEST_F(RareSightsTest, OneLevelOfAMineIsMarkedAtATime)
{
	Player.Arrive(
	    [](StandIn::Hero &hero) { hero.State.MutablePartyInstance()->AddClearMineStageUids(UidOf("instance_mine.chapter1.1")); });
	GoToPlace(Player, "MythrilDungeon", 1);
	Player.Tap("OkButton");
	Player.Run(.6f);
	GoToPlace(Player, "MythrilDungeon", 1);
	Player.TapWords("Candle-End Pit, Floor 2");
	Player.Run(.5f);
	const auto nameOf = [](const MineGradeElem &row) { return row.StageName->Owner().Below<Label>()->Text(); };
	// The third floor is locked.
	for(const auto &[tapped, marked] : {std::pair("Floor 1", "Floor 1"), {"Floor 3", "Floor 1"}, {"Floor 2", "Floor 2"}}) {
		for(const auto &row : World::FindAll<MineGradeElem>())
			if(nameOf(*row).ends_with(tapped))
				Player.TapAt(row->StageName->Owner().Area.Center());
		std::vector<std::string> names;
		for(const auto &row : World::FindAll<MineGradeElem>())
			if(row->SelectFrame->IsActive())
				names.push_back(nameOf(*row));
		EXPECT_THAT(names, ElementsAre(EndsWith(marked)));
	}
}

TEST_F(RareSightsTest, AClearedDungeonAndAForeignRiftSayWhyNot)
{
	Player.Arrive(GiveRiftStones);
	GoToPlace(Player, "InstanceDungeon", 2);
	Player.Tap("OkButton");
	Player.Run(.6f);
	// Another party member has not cleared it yet.
	Player.Hero().State.MutableInstanceChapters()->Mutable(0)->AddJoinMembers("fellow");
	GoToPlace(Player, "InstanceDungeon", 2);
	EnterDungeon(Player);
	WaitForResult(Player);
	ReturnToMap(Player);
	ExpectToast("InstanceDungeon", 2, "lang.toast.instance.clear.already");

	GoToPlace(Player, "RiftDungeon");
	Player.Tap("RiftStoneSlot");
	Player.Tap("OpenButton");
	Player.Run(1);
	RiftOpenEffect &banner = *WorldSceneRoot::Instance->NewRiftEffect;
	EXPECT_TRUE(banner.Owner().IsActive());
	EXPECT_FALSE(banner.Invalidate()) << "a rift is announced once";
	for(auto &member : *Player.Hero().State.MutableInstanceRifts()->rbegin()->MutableMemberInfo())
		member.SetCharacterId("somebody");
	ExpectToast("RiftDungeon", 0, "lang.error_code.er_party_join_instance_limit");
}

TEST_F(RareSightsTest, TheArenaIsClosedToALeague)
{
	Player.Arrive([](StandIn::Hero &hero) { JoinLeague(hero, 0); });
	Player.GoTo(SceneType::World);
	ExpectToast("ArenaDungeon", 0, "lang.toast.arena.mainserver");
}

TEST_F(RareSightsTest, AWorldBossThatDoesNotComeIsAskedForFourTimes)
{
	Player.Arrive();
	Player.GoTo(SceneType::World);
	Player.Run(3);
	const Record<DBInstanceWorldBoss> boss = User().InstanceWorldBossList.at(0);
	boss->SetEndTimestamp(TavroTime::UtcNowULong() - 1);
	// An envelope without an answer leaves the record as it is.
	Player.Refusals["/instance/check"] = ResponseInfo::ER_OK;
	const int checks = Player.Asked["/instance/check"];
	WorldSceneRoot::Instance->UpdateDungeons();
	Player.Run(10);
	EXPECT_EQ(Player.Asked["/instance/check"], checks + 4);
}

TEST_F(RareSightsTest, TheDungeonsPopupIsRedrawnAfterARefusedStartAndTellsOfANewcomer)
{
	Player.Arrive();
	GoToPlace(Player, "BossDungeon");
	const auto gate = UIManager::Instance()->GetModalOpened<InstanceDungeonPopup>();
	EXPECT_FALSE(gate->WorldbossBlockNotice->IsActive());
	Player.Refusals["/instance/worldbossstart"] = ResponseInfo::ER_DUNGEON_CLOSED;
	Player.BeforeAnswer = [&](const std::string &) {
		User().IsSoloParty = false;
		User().Party->SetUser1JoinTimestamp(TavroTime::UtcNowULong());
	};
	Player.Tap("ChallengeButton");
	Player.Run(1);
	EXPECT_TRUE(gate->WorldbossBlockNotice->IsActive());
	EXPECT_FALSE(gate->ChallengeButton->Interactable);
}

TEST_F(RareSightsTest, NewRiftStonesAreNewOnlyOnce)
{
	Player.Arrive(GiveRiftStones);
	GoToPlace(Player, "RiftDungeon");
	const auto stone = User().RiftStones.at(0);
	stone->SetCountDelta(1);
	Player.PressBackKey();
	Player.Run(1);
	EXPECT_EQ(stone->CountDelta(), 0);
}

TEST_F(RareSightsTest, AGuideScrollsTheMap)
{
	Player.Arrive();
	Player.GoTo(SceneType::World);
	Player.Run(2);
	GuideStepInfoSpec step;
	step.SetCommand("SetWorldScrollIndex");
	step.SetParam0("0");
	GuideCommand::Create(step).value().Execute({});
	Player.Run(2);
	const WorldSceneRoot &map = *WorldSceneRoot::Instance;
	EXPECT_NEAR(map.ChapterNodes[0]->Area.Center().y, map.MapScrollView->Owner().Area.Center().y, 2);
}

TEST_F(RareSightsTest, TheRecordOfARunningFightFollowsItUnlessHeldAndLeadsOut)
{
	Player.Arrive();
	GoToPlace(Player, "BossDungeon");
	EnterDungeon(Player);
	Player.Run(25);
	Player.Tap("ExpandButton");
	const auto record = UIManager::Instance()->GetModalOpened<InstanceCombatRecordPopup>();
	const auto isAtEnd = [&] { return record->ScrollView->NormalizedPosition().x > .95f; };
	Player.Run(1);
	EXPECT_TRUE(isAtEnd());
	const Vec2 middle = record->ScrollView->Owner().Area.Center();
	Player.Drag(middle + Vec2{100, 0}, middle + Vec2{450, 0});
	Player.Run(2);
	EXPECT_FALSE(isAtEnd());
	Player.Run(1.5f);
	EXPECT_TRUE(isAtEnd());
	ReturnToMap(Player);
	EXPECT_EQ(Player.Asked["/instance/worldbossstop"], 1);
	// What was done until then counts.
	const auto &runs = Player.Hero().State.InstanceProcesses();
	const auto run = std::ranges::find(runs, GameData::DCT_WorldBoss, &DBInstanceProcess::DungeonType);
	ASSERT_EQ(run->WorldBossDamages().size(), 1);
	EXPECT_GT(run->WorldBossDamages()[0], 0u);
}

TEST_F(RareSightsTest, TheSkillsOfAFighterHaveTheirIconsAndDescriptions)
{
	Player.Arrive();
	const auto popup = UIManager::Instance()->OpenPopup<SkillInfoPopup>();
	popup->Init({&DungeonManager::Instance().SharedCharList()->at(0)});
	for(const auto &card : popup->Owner().AllBelow<SkillInfoView>())
		EXPECT_EQ(card->SkillDesc->Text().empty(), !card->Owner().IsActive());
}

TEST_F(RareSightsTest, TheTowersMileagePageShowsTenKindsOfReward)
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

TEST_F(RareSightsTest, TheWarehouseListsWhatCanBeOpenedFirst)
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

TEST_F(RareSightsTest, ToastsAndRibbonsNameWhatWasGained)
{
	Player.Arrive();
	UIManager &ui = *UIManager::Instance();
	Protocol::ResourceChanges changes;
	changes.MutableGold()->SetDelta(1234);
	changes.MutableBlueGem()->SetDelta(77);
	ui.ShowToastPopup(changes);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.toast.achievement.bluegem.get", "77")));
	Player.Run(4);
	ui.ShowMissionToastPopup("Feed the cat");
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.mission.complete", "Feed the cat")));
	Player.Run(4);
	for(const auto &info : User().Achievements)
		if(info->Spec->AchieveCounts().size() > 2) {
			info->Achievement->SetProcessIndex(2);
			ui.ShowAchievementToastPopup(*info);
			Player.Run(.5f);
			EXPECT_THAT(Player.Words(), HasSubstr(GetAchievementDesc(*info->Spec, 2) + " II"));
			return;
		}
	FAIL() << "no achievement has three steps";
}

TEST_F(RareSightsTest, ABoughtBookMayHintAtSuccessionAndMithrilIsReported)
{
	Player.Phone();
	Player.Arrive([&](StandIn::Hero &hero) { Study(Player, hero); });
	EnterFacility(Player, "ShopButton");
	Player.Tap("DimensionTab");
	Player.Run(1);
	// The purchase includes a better copy of an enhanced skill.
	Player.Net.Serve(Player.Server.Address() + "/api/shop/buyitem", [&](const WebRequest &request) {
		WebAnswer answer = Player.Server.Serve(request);
		Protocol::ResMultiItems envelope;
		envelope.ParseFromString(FromWebText(answer.Body).value());
		for(Protocol::Response &response : *envelope.MutableResponses())
			if(response.HasShopBuyItem())
				*response.MutableShopBuyItem()->AddSkills() = *Player.Hero().State.Skills().rbegin();
		answer.Body = ToWebText(envelope.SerializeAsString());
		return answer;
	});
	// The first one is free.
	Player.Tap("RewardSlot", 1);
	Player.Tap("BuyButton");
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.toast.skill.succession.info")));
	EXPECT_TRUE(User().CheckAnalyticHappened(AnalyticEvent::FirstMithrilPurchase));
}

TEST_F(RareSightsTest, TheFirstExplorationBesideAGuideSaysSo)
{
	Player.Arrive(ForgetTheSkillLesson);
	const auto starts = Overhear<Protocol::ReqArcheologyExplorationStart>(Player);
	OpenSkillLab(Player);
	Player.Run(2);
	PopUp<ArcheologyLabPopup>();
	Player.Run(1);
	// The guide's cover takes the touches.
	World::Find<ExplorerSection>()->Owner().Below<ExploreElem>()->OnExplore();
	Player.Run(1);
	ASSERT_EQ(starts->size(), 1u);
	EXPECT_TRUE(starts->back().FirstAction());
}

TEST_F(RareSightsTest, TheRemainingDotsFollowTheirRecords)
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

TEST_F(RareSightsTest, TheProfilerWeighsClipsAndSounds)
{
	Player.Phone();
	Player.Arrive();
	Device::Get().IsDevelopmentBuild = true;
	DebugProfiler &profiler = Object::Make("Profiler").Add<DebugProfiler>();
	Player.Frame();
	for(const auto kind : {DebugProfiler::AssetKind::AnimationClip, DebugProfiler::AssetKind::AudioClip}) {
		profiler.UpdateAssetMemoryInfo(kind);
		EXPECT_THAT(profiler.Report(), ContainsRegex("Clip Count : [1-9][0-9]* / [0-9.]+[KM]B"));
	}
}

} // namespace
} // namespace Tavro
