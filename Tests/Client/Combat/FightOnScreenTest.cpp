#include "../Game/PlayerTest.h"

#include "Client/Game/Combat/AdventureCombatViewManager.h"
#include "Client/Game/Combat/CameraRay.h"
#include "Client/Game/Combat/CameraRotator.h"
#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/DungeonBackground.h"
#include "Client/Game/Combat/TalkBalloon.h"
#include "Client/Game/Combat/TutorialTalkManager.h"
#include "Client/Game/Combat/UnitModelResource.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/Dungeon/DungeonProxyLocal.h"
#include "Client/Game/Playback/CombatLogPlayer.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/SceneManagement/Scenes/CombatBgSceneRoot.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Combat/CombatBanner.h"
#include "Client/UI/Combat/CombatHpView.h"
#include "Client/UI/Combat/CombatInteractionView.h"
#include "Client/UI/Combat/HeroCard.h"
#include "Client/UI/Combat/SctText.h"
#include "Client/UI/Combat/UnitUIOffset.h"
#include "Client/UI/Instances/BossHpView.h"
#include "Engine/Animation/AnimationFiles.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/GameLoop.h"

namespace Tavro {

/// A party of companions on the first road of the packed world, fought on the device and seen on the screen. With
/// FIGHT_PICTURES=folder the tests leave pictures there, in FIGHT_LANGUAGE and as wide as FIGHT_WIDTH says.
class FightOnScreen : public PlayerTest {
protected:
	FightOnScreen()
	{
		if(const char *folder = std::getenv("FIGHT_PICTURES"); folder && !Pictures) {
			Pictures = folder;
			const char *width = std::getenv("FIGHT_WIDTH"), *language = std::getenv("FIGHT_LANGUAGE");
			Drawing::Use(Graphics::Open(width ? std::atoi(width) : 1080, 1920, true));
			const std::string code = language ? language : "en";
			Drawing::Get().Letters.SetLanguage(code);
			TextDataManager::Instance().InitLanguageCode(code);
			TextDataManager::Instance().LoadTextDataAsset(PackedWorld() + "/Lang", "text_" + code + ".pb");
			TextDataManager::Instance().LangDataReady = true;
		}
		GameDataManager::Instance().LoadLocalGameDataFilesFromPath(PackedWorld() + "/GameData", 1);
		Scenes = std::make_unique<TavroSceneManager>();
		TavroSceneManager::InitSingleton(Scenes.get());
		Scenes->Init();
		// Lessons would lie over the fight.
		for(const auto *guide : GameDataManager::GetDataList<GameData::GuideInfoSpec>())
			GuideManager::Instance().SetGuideDone(guide->Uid());
		for(int hero = 1; hero <= 4; ++hero)
			User().MemberInfos.push_back(MakeMember(hero));
		User().AdventureChapterUid = UidOf("chapter.1");
		User().AdventureStageUid = UidOf("adventure_stage.chapter1.2");
		DungeonManager::Instance().SetProxy(std::make_shared<DungeonProxyLocal>());
		DungeonManager::Instance().JoinAdventure("room", "C1", false);
	}
	~FightOnScreen() override { DungeonManager::Instance().ExitAdventure(); }

	/// One of each class, with the skills that everybody begins with.
	static std::shared_ptr<Protocol::MemberInfo> MakeMember(int hero)
	{
		auto member = std::make_shared<Protocol::MemberInfo>();
		const std::string id = "C" + std::to_string(hero);
		const auto &spec = *GameDataManager::GetData<GameData::CharacterInfoSpec>(UidOf("character.pc.", hero));
		member->MutableUser()->SetDbid("U" + std::to_string(hero));
		DBCharacter &character = *member->MutableCharacter();
		character.SetDbid(id);
		character.SetUid(spec.Uid());
		character.SetNickname(id);
		character.SetLevel(8);
		character.SetGrade(1);
		for(const uint64_t uid : spec.InitialSkillUids()) {
			const auto *item = GameDataManager::GetData<GameData::SkillItemSpec>(uid);
			DBSkill &skill = *member->AddSkills();
			skill.SetUid(uid);
			skill.SetBaseUid(item->BaseUid());
			skill.SetCharacterId(id);
			skill.SetLevel(4);
			skill.SetGrade(1);
		}
		auto &setting = *member->MutableCharacterSetting();
		setting.SetSkill0Uid(member->Skills()[0].BaseUid());
		setting.SetSkill1Uid(member->Skills()[1].BaseUid());
		setting.SetSkill2Uid(member->Skills()[2].BaseUid());
		setting.SetSkill3Uid(member->Skills()[3].BaseUid());
		return member;
	}

	void Play(float seconds)
	{
		for(int frames = int(seconds * 30); frames > 0; --frames)
			GameLoop::Frame(1 / 30.f);
	}
	bool PlayUntil(const std::function<bool()> &holds, float seconds)
	{
		for(int frames = int(seconds * 30); frames > 0 && !holds(); --frames)
			GameLoop::Frame(1 / 30.f);
		return holds();
	}
	bool PlayUntil(DungeonState state, float seconds)
	{
		return PlayUntil([=] { return View() && View()->PreviousDungeonState() == state; }, seconds);
	}
	static Ref<CombatViewManager> View()
	{
		return CombatSceneRoot::Instance ? CombatSceneRoot::Instance->CombatViewManager() : nullptr;
	}
	static CombatModelView &Models() { return *View()->CombatModelView; }

	void Picture(const std::string &name)
	{
		if(!Pictures)
			return;
		Painter &painter = Drawing::Get().Painter;
		painter.Begin();
		GameLoop::Draw();
		painter.End();
		painter.Capture().Save(std::string(Pictures) + "/" + name + ".png");
	}

	static inline const char *Pictures = nullptr;
	/// Whoever comes after these tests goes on with the last one.
	static inline std::unique_ptr<TavroSceneManager> Scenes;
};

TEST_F(FightOnScreen, AStageFromTheWayThereToTheWayOn)
{
	ASSERT_TRUE(PlayUntil(DungeonState::Exploration, 10));
	Play(3);
	EXPECT_TRUE(View()->DungeonBg()->IsMoving());
	Picture("1-way");
	ASSERT_TRUE(PlayUntil(DungeonState::InCombat, 40));
	Play(.6f);
	Picture("2-approach");
	const auto isWon = [] { return View()->CombatResult == DungeonState::Win; };
	for(int i = 3; i < 30 && !PlayUntil(isWon, 1.7f); ++i)
		Picture(std::to_string(i) + "-busy");
	ASSERT_TRUE(isWon());
	Play(.5f);
	Picture("won");
	EXPECT_EQ(View()->CombatBanner->BannerText->Text(), "") << "no banner, neither at the entry nor at the end";
	for(const Ref<UnitModelView> &hero : Models().CharacterModeViews)
		if(hero && hero->Unit()) {
			EXPECT_EQ(hero->Resource()->ActionType(), ActionType::Victory);
		}

	// Nothing of this stage is left in the next.
	ASSERT_TRUE(PlayUntil(DungeonState::EnterStage, 40));
	Play(.5f);
	for(const Ref<UnitModelView> &monster : Models().MonsterModelViews)
		EXPECT_EQ(monster->IsVacant(), !monster->Unit());
	EXPECT_EQ(Failures(), 0);
}

TEST_F(FightOnScreen, ABossEntersAndIsBeaten)
{
	ASSERT_TRUE(PlayUntil(DungeonState::Exploration, 10));
	// The first one who is worth an entrance waits at the fifth stage, and nobody gets there at once.
	DungeonManager &fights = DungeonManager::Instance();
	for(int stage = 3; stage <= 5; ++stage) {
		fights.ChallengeStart("room", "C1", UidOf("adventure_stage.chapter1.", stage));
		ASSERT_TRUE(PlayUntil([&] { return fights.IsChallenging(); }, 60));
		if(stage < 5) {
			ASSERT_TRUE(PlayUntil([&] { return !fights.IsChallenging(); }, 200));
		}
	}
	ASSERT_TRUE(PlayUntil(DungeonState::InBossScene, 60));
	Play(1.5f);
	Picture("boss-1-enters");
	User().AdventureStageUid = View()->CurrentStageUid();
	Play(3.3f);
	Picture("boss-2-named");
	ASSERT_TRUE(PlayUntil(DungeonState::InCombat, 20));
	for(int i = 3; i < 8; ++i) {
		Play(2);
		Picture("boss-" + std::to_string(i));
	}
	ASSERT_TRUE(PlayUntil([] { return View()->CombatResult != DungeonState::None; }, 200));
	Play(.7f);
	Picture("boss-8-over");
	EXPECT_EQ(Failures(), 0);
}

TEST_F(FightOnScreen, TheFightGoesOnBelowOtherScenes)
{
	ASSERT_TRUE(PlayUntil(DungeonState::InCombat, 40));
	const ObjectId stage = DungeonManager::Instance().Dungeon()->GetStageId();
	CombatSceneRoot::Instance->ActiveScene(false);
	ASSERT_TRUE(PlayUntil([&] { return DungeonManager::Instance().Dungeon()->GetStageId() != stage; }, 100));
	EXPECT_FALSE(StageCamera::Main());
	CombatSceneRoot::Instance->ActiveScene(true);
	Play(.5f);
	EXPECT_TRUE(StageCamera::Main());
	for(const SharedCharacter &hero : *DungeonManager::Instance().SharedCharList())
		EXPECT_TRUE(UnitReference::GetUnitModelView(hero.objectId)->Resource());
	EXPECT_EQ(Failures(), 0);
}

TEST_F(FightOnScreen, MissedStagesAreLeftOut)
{
	ASSERT_TRUE(PlayUntil(DungeonState::InCombat, 40));
	// At a frame a second the picture is slower than the fight.
	for(int i = 0; i < 200; ++i)
		GameLoop::Frame(1);
	EXPECT_TRUE(PlayUntil([] { return DungeonManager::Instance().LogCount(DungeonType::Adventure) < 100; }, 30));
	EXPECT_EQ(Failures(), 0);
}

TEST_F(FightOnScreen, ABossWhoEntersBelowTheLobbyLeavesTheCameraOff)
{
	ASSERT_TRUE(PlayUntil(DungeonState::Exploration, 10));
	CombatSceneRoot::Instance->ActiveScene(false);
	Scenes->CurrentSceneType = SceneType::Lobby;
	View()->SetBossAppearance(true);
	View()->SetBossAppearance(false);
	EXPECT_FALSE(StageCamera::Main());
}

TEST_F(FightOnScreen, TheCameraTurnsOnTheWayAndRestsInAFight)
{
	ASSERT_TRUE(PlayUntil(DungeonState::Exploration, 10));
	const CameraRotator &rotator = *World::FindAll<CameraRotator>().at(0);
	EXPECT_TRUE(PlayUntil([&] { return std::abs(rotator.RotationY) > 1; }, 100));
	ASSERT_TRUE(PlayUntil(DungeonState::InCombat, 40));
	const float angle = rotator.RotationY;
	EXPECT_TRUE(rotator.IsAllowedAngle(angle));
	Play(1);
	EXPECT_EQ(rotator.RotationY, angle);
}

TEST_F(FightOnScreen, TheBattlefieldFollowsTheGraphicQuality)
{
	ASSERT_TRUE(PlayUntil(DungeonState::InCombat, 40));
	CombatBgSceneRoot &field = *World::FindAll<CombatBgSceneRoot>().at(0);
	const RenderSettings &render = Drawing::Get().Stage.Settings;
	EXPECT_TRUE(render.CloudOn && field.IsCloudOn() && render.Atmosphere.a);
	EXPECT_GT(render.CloudGroundOffset, 0);
	const struct {
		int level;
		bool bloom, lights;
		int skipped, cascades;
	} cases[] = {{0, true, false, 12, 1}, {1, false, false, 8, 1}, {2, true, true, 4, 2}};
	for(const auto &expected : cases) {
		SCOPED_TRACE(expected.level);
		DeviceSetting &settings = SettingManager::Instance().DeviceData();
		settings.Resolution = expected.level;
		settings.Apply();
		EXPECT_EQ(field.BgVolume->BloomOn, expected.bloom);
		EXPECT_EQ(field.BgVolume->BloomSkipIterations, expected.skipped);
		EXPECT_EQ(field.PointLights.at(0)->IsActive(), expected.lights);
		field.ApplySceneGraphicSetting();
		EXPECT_EQ(render.CascadeCount, expected.cascades);
	}
	EXPECT_FLOAT_EQ(render.Cascade2Split, .6f);
	// Height doesn't count.
	Object &light = *field.PointLights[0];
	for(const auto &[away, isOn] : {std::pair{Vec3(19.9f, 50, 0), true}, {Vec3(15, 0, 15), false}}) {
		field.InvalidatePointLights(light.Position() + away);
		EXPECT_EQ(light.IsActive(), isOn);
	}
}

TEST_F(FightOnScreen, TheNumberOfAKillingBlowFliesToItsEnd)
{
	ASSERT_TRUE(PlayUntil(DungeonState::InCombat, 40));
	const Ref<UnitHpView> bar = View()->CombatHpView->MonHpViewGroup->GetHpView(0);
	ASSERT_TRUE(PlayUntil([&] { return bar->IsVacant(); }, 100));
	Play(.6f);
	EXPECT_TRUE(bar->UnitHud->MessageCount() && bar->Owner().IsActive());
	Play(3);
	EXPECT_FALSE(bar->Owner().IsActive());
}

TEST_F(FightOnScreen, AHeroHasAPaleTrailAndANameThatIsNoMarkup)
{
	ASSERT_TRUE(PlayUntil(DungeonState::InCombat, 40));
	const UnitHpView &bar = *View()->CombatHpView->CharHpViewGroup->GetHpView(0);
	EXPECT_NE(bar.HpDoubleBar->Tint, bar.HpBar->Tint);
	EXPECT_FALSE(View()->Owner().Below<HeroCard>()->NameText->Rich);
}

TEST_F(FightOnScreen, AWidgetWithAnOffsetStandsOverItsModelAndGoesWithIt)
{
	ASSERT_TRUE(PlayUntil(DungeonState::InCombat, 40));
	Object &model = Object::Make("model"), &widget = Object::Make("widget", &View()->RootCanvas->Owner());
	model.Add<BoxCollider>().Size = {1, 2, 1};
	widget.Add<UnitUIOffset>().Offset = {0, .5f, 0};
	UnitHpView &bar = widget.Add<UnitHpView>();
	bar.InitOffset(StageCamera::Main(), model);
	bar.InvalidatePosition();
	EXPECT_LT((widget.Position() - StageCamera::Main()->View().ToScreen({0, 2.5f, 0})).Flat().Length(), 1);
	model.DestroyNow();
	Play(.1f);
	EXPECT_FALSE(widget.IsActive());
}

TEST_F(FightOnScreen, ADelayedBalloonComesInItsTimeAndStaysOnTheScreen)
{
	ASSERT_TRUE(PlayUntil(DungeonState::InCombat, 40));
	TutorialTalkManager talk;
	TalkBalloon &balloon = *TalkBalloon::Of(talk.GetTalker({"mage_any", "?"}));
	DeviceClock::Stop(TavroTime::ToDateTime(Now));
	talk.AddTalk("mage_any", "A line that is long enough to reach over the edge", 2);
	for(const uint64_t time : {1999, 2000}) {
		DeviceClock::Stop(TavroTime::ToDateTime(Now + time));
		talk.Update();
		EXPECT_EQ(balloon.Owner().IsActiveSelf(), time == 2000);
	}
	Play(.5f);
	for(const float x : {0.f, Layout::Screen.Right()}) {
		UnitReference::GetUnitHpView(talk.GetTalker({"mage_any", "?"}))->Owner().SetPosition({x, 900, 0});
		balloon.Show("A line that is long enough to reach over the edge", -1);
		balloon.TalkBalloonAnimation->Owner().Scale = {1, 1};
		EXPECT_GE(balloon.TalkBg->ScreenArea().x, 0) << x;
		EXPECT_LE(balloon.TalkBg->ScreenArea().Right(), Layout::Screen.Right()) << x;
	}
}

TEST_F(FightOnScreen, TheTouchHintIsGoneDuringAChallenge)
{
	ASSERT_TRUE(PlayUntil(DungeonState::Exploration, 10));
	auto &buttons = dynamic_cast<AdventureInteractionView &>(*View()->CombatInteractionView);
	buttons.SetChallengeButtonState(ChallengeState::None, false, 0, true);
	EXPECT_TRUE(buttons.ChallengeTouchGuide->IsActiveSelf());
	buttons.BlockChallenge(ChallengeState::Searching, false, 0);
	EXPECT_FALSE(buttons.ChallengeTouchGuide->IsActiveSelf());
}

TEST_F(FightOnScreen, ATimelineHidesTheBarsWhileItsClipLasts)
{
	ASSERT_TRUE(PlayUntil(DungeonState::InCombat, 40));
	AnimationFiles::Define("Test", R"(<Animations>
		<Timeline name="TL_Test_Bars" length="1"> <HpDeactivateTrack> <Clip at="0" length=".6"/> </HpDeactivateTrack> </Timeline>
	</Animations>)");
	CombatLogPlayer::Instance().PerformContinuousDirector(Models().CharacterModeViews[0]->UnitId(), "TL_Test_Bars",
	                                                      WrapMode::None);
	for(const bool isShown : {false, true}) {
		Play(.5f);
		EXPECT_EQ(View()->CombatHpView->Owner().Get<Canvas>()->IsEnabled(), isShown);
	}
}

TEST_F(FightOnScreen, DevelopersSwitchPartsOfThePictureOffAndOn)
{
	ASSERT_TRUE(PlayUntil(DungeonState::InCombat, 40));
	CombatBgSceneRoot &field = *World::FindAll<CombatBgSceneRoot>().at(0);
	const auto shadows = [] {
		return std::ranges::count_if(View()->DungeonBg()->Owner().AllBelow<FigureBody>(),
		                             [](const auto &body) { return body->Look.HasShadow; });
	};
	const auto before = shadows();
	for(const bool on : {false, true}) {
		View()->TestShowUiGo(on);
		View()->TestShowVolume(on);
		View()->TestBloom(on);
		View()->TestShowDungeonBgShadows(on);
		EXPECT_EQ(shadows(), on ? before : 0);
		EXPECT_EQ(View()->RootCanvas->Owner().IsActive(), on);
		EXPECT_EQ(field.BgVolume->IsEnabled(), on);
		EXPECT_EQ(field.BgVolume->BloomOn, on);
	}
	for(const bool on : {false, true}) {
		View()->TestShowDungeonBg(on);
		EXPECT_EQ(bool(View()->DungeonBg()->Owner().Below<StageBody>()), on);
	}
	field.EnablePointLights(true);
	const size_t lights = std::exchange(field.PointLights, {}).size();
	field.CollectPointLights();
	EXPECT_EQ(field.PointLights.size(), lights);
}

TEST_F(FightOnScreen, TheBossBarHasRoomForEverySkill)
{
	const Ref<BossHpView> bar = Template::Make("UI/Combat/InstanceUiCanvas")->Below<BossHpView>(true);
	const auto &skills = GameDataManager::GetDataList<GameData::SkillInfoSpec>();
	const GameData::SkillInfoSpec &dearest =
	    **std::ranges::max_element(skills, {}, [](auto *skill) { return skill->ManaCost(); });
	EXPECT_GE(bar->ManaBlocks.size(), size_t(dearest.ManaCost()));
	bar->BossSkillCastingIndicator->Invalidate(dearest.Uid());
	EXPECT_EQ(bar->BossSkillCastingIndicator->SkillName->Text(), dearest.name());
	EXPECT_EQ(bar->BossSkillCastingIndicator->ManaCost->Text(), std::to_string(int(dearest.ManaCost())));

	// It is as wide as the screen already.
	bar->Owner().SetActive(true);
	bar->PlaySctText({SctMessageType::DamageCritical, false, false, "9"});
	Play(.07f);
	const Vec2 scale = bar->HpBarAnimation->Owner().Scale;
	EXPECT_EQ(scale.x, 1);
	EXPECT_GT(scale.y, 1);
}

TEST_F(FightOnScreen, AScratchIsWrittenSmallerThanAWound)
{
	ASSERT_TRUE(PlayUntil(DungeonState::InCombat, 40));
	UnitHpView &hero = *World::FindAll<CharacterHpView>().at(0);
	const auto sizeOf = [&](int64_t damage) {
		hero.UnitHud->Dispose();
		hero.PlaySctText({SctMessageType::Damage, false, false, TavroString::Format("-{0:N0}", damage)});
		return hero.UnitHud->Owner().Below<SctText>()->Owner().Scale.x;
	};
	EXPECT_LT(sizeOf(1), .7f);
	EXPECT_EQ(sizeOf(hero.MaxHp() / 4), 1);
}

TEST_F(FightOnScreen, AnHourLeavesNothingBehind)
{
	const auto count = [] { return World::FindAll<Object>(true).size(); };
	Play(300);
	const size_t before = count();
	Play(3300);
	EXPECT_LT(count(), before + 200);
	EXPECT_LT(CombatLogPlayer::Instance().PlayingPerformerCount(), 60u);
	EXPECT_EQ(Failures(), 0);
}

} // namespace Tavro
