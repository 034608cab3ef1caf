#include "../Game/PlayerTest.h"

#include "Client/Game/Combat/AssetMaintenanceManager.h"
#include "Client/Game/Combat/CameraRay.h"
#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/CombatRecorder.h"
#include "Client/Game/Combat/TutorialTalkManager.h"
#include "Client/Game/Combat/UnitModelResource.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/Dungeon/DungeonProxyLocal.h"
#include "Client/Game/Effects/LineWaveEx.h"
#include "Client/Game/Effects/VfxPilot.h"
#include "Client/Game/Effects/VfxUnitPropertyController.h"
#include "Client/Game/LobbyCharacterController.h"
#include "Client/Game/Playback/CombatLogPlayer.h"
#include "Client/Game/Playback/TimeScaleManager.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/UI/Combat/CombatHpView.h"
#include "Client/UI/Combat/UnitHpView.h"
#include "Client/UI/Instances/BossHpView.h"
#include "Engine/Animation/AnimationFiles.h"
#include "Engine/Rendering/Bodies.h"
#include "Engine/Templates/Template.h"
#include "Engine/Time/GameTime.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/GameLoop.h"

namespace Tavro {

/// A fight written by hand, step by step: two heroes and two monsters in their places.
class Playback : public PlayerTest {
protected:
	Playback()
	{
		auto &model = Tables.Add<GameData::ArtModelInfoSpec>("art_model.any");
		model.SetModelName("monster.any");
		for(const char *key : {"monster.a", "monster.b"})
			Tables.Add<GameData::MonsterInfoSpec>(key).SetModelUid(UidOf("art_model.any"));
		Tables.Add<GameData::CharacterInfoSpec>("character.any").SetGradePrefix("grade.any");
		Tables.Add<GameData::CharacterGradeInfoSpec>("grade.any.1").SetModelUid(UidOf("art_model.any"));
		for(const char *id : {"hero1", "hero2"}) {
			SharedCharacter &hero = Dungeon->SharedCharacters.emplace_back();
			Place(hero, id, "character.any", -2);
			hero.Grade = 1;
		}
		Dungeon->CurStage = std::make_shared<SharedStage>();
		Dungeon->CurStage->objectId = ObjectId("stage");
		for(const char *id : {"monster1", "monster2"})
			Place(Dungeon->CurStage->SharedMonsters.emplace_back(), id, "monster.a", 2);
		Dungeon->objectId = ObjectId("dungeon");
		Proxy->Feed(DungeonType::Adventure)->Snapshot = Dungeon;
		DungeonManager::Instance().SetProxy(Proxy);
		DungeonManager::Instance().SetMode(DungeonType::Adventure);
		Player.HoldPerform = false;

		AnimationFiles::Define("Test", R"(<Animations>
			<Timeline name="TL_Test_Skill" length=".5">
				<UnitAnimationTrack> <Clip at="0" length=".2" actionType="Attack" subActionType="Skill3"/> </UnitAnimationTrack>
				<ActiveSkillCompTrack> <Clip at=".1" length=".2" playableKey="TL_Test_Hit" applyToHealSkillComp="false"/> </ActiveSkillCompTrack>
			</Timeline>
			<Timeline name="TL_Test_Hit" length=".4">
				<UnitAnimationTrack> <Clip at="0" length=".2" unitType="Target" actionType="Mez"/> </UnitAnimationTrack>
				<VfxTrack> <Clip at="0" length=".3" vfxAddressable="monster.light" vfxAnchor="Target Hit"/> </VfxTrack>
			</Timeline>
			<Timeline name="TL_Test_Aura" length=".3"> <VfxTrack> <Clip at="0" length=".2" vfxAddressable="monster.light" vfxAnchor="Target Body"/> </VfxTrack> </Timeline>
			<Timeline name="TL_Test_Slow" length="2"> <TimeScaleTrack> <Clip at=".2" length="1" timeScale=".5"/> </TimeScaleTrack> </Timeline>
			<Timeline name="TL_Test_Overlap" length="2">
				<TimeScaleTrack> <Clip at="0" length="2" timeScale=".5"/> <Clip at=".1" length=".2" timeScale="0"/> </TimeScaleTrack>
			</Timeline>
			<Timeline name="TL_Test_Signal" length="1">
				<Signal at=".1" name="roar"/>
				<CameraShakeTrack> <Clip at="0" length=".2" shakeParams="Sustained .5 15 .05 .3, 1 2 3, 4 5 6"/> </CameraShakeTrack>
			</Timeline>
		</Animations>)");
		Field = Template::Make("UI/Combat/CombatModelView")->Get<CombatModelView>();
		Field->SetCharacterList(DungeonManager::Instance().SharedCharList());
		Field->SetMonsterList(DungeonManager::Instance().SharedMonsterList(), false);
		Play(.3f);
	}
	~Playback() override
	{
		// What is still loading would be performed in the next fight.
		Play(.1f);
		Player.StopAllPlayingCombatLogPerformers();
		TimeScaleManager::Instance().Reset();
		DungeonManager::Instance().ExitAdventure();
	}

	static void Place(SharedUnit &unit, const char *id, const char *key, float y)
	{
		unit.objectId = ObjectId(id);
		unit.uid = UidOf(key);
		unit.CurHP = unit.MaxHP = 100;
		unit.Position = {0, y, 0, y < 0 ? 1.f : -1.f};
	}
	void Play(float seconds)
	{
		for(int frames = int(seconds * 60 + .5f); frames > 0; --frames)
			GameLoop::Frame(1 / 60.f);
	}
	static std::shared_ptr<DungeonLogNode> Step(uint64_t length = 300)
	{
		auto step = std::make_shared<DungeonLogNode>(DungeonState::InCombat);
		step->CombatLogNode = &step->Make<TickLogNode>();
		step->CombatLogNode->As<TickLogNode>()->DeltaTime = length;
		return step;
	}
	template <class T> static T &Add(DungeonLogNode &step, CombatLogNode &under, const char *caster, const char *target)
	{
		T &node = step.Make<T>();
		node.CasterId = ObjectId(caster);
		node.TargetId = ObjectId(target);
		under.AddChild(node);
		return node;
	}
	static Ref<UnitModelView> View(const char *id) { return UnitReference::GetUnitModelView(ObjectId(id)); }
	static ActionType Does(const char *id) { return View(id)->Resource()->ActionType(); }
	/// Effects that are seen now.
	static int Lights(const char *key = "monster.light")
	{
		int count = 0;
		for(const Ref<Object> &object : World::FindAll<Object>())
			count += object->Name == key;
		return count;
	}

	/// The first hero's bar, with the widgets of the game.
	static UnitHpView &MakeBar()
	{
		Template::Define("Test/Bar", R"(<Canvas> <UnitBar is="UnitHpView" tint="#46c04a"/> </Canvas>)");
		UnitHpView &bar = *Template::Make("Test/Bar")->Below<UnitHpView>();
		bar.Init();
		bar.BindUnit(ObjectId("hero1"));
		bar.Show();
		return bar;
	}
	/// Puts an effect on the first hero.
	GameData::SkillContinuousInfoSpec &Affect(const char *key, uint64_t timeLeft, uint32_t priority = 0)
	{
		auto &spec = Tables.Add<GameData::SkillContinuousInfoSpec>(key);
		spec.SetIconName("skill_Buff.test");
		spec.SetVisible(true);
		spec.SetVisiblePriority(priority);
		SharedSkillEffectInst &effect = Dungeon->SharedCharacters[0].ContinuousList.emplace_back();
		effect.uid = UidOf(key);
		effect.DurationRemain = timeLeft;
		effect.VisiblePriority = priority;
		return spec;
	}

	const std::shared_ptr<DungeonProxyLocal> Proxy = std::make_shared<DungeonProxyLocal>();
	const std::shared_ptr<SharedDungeon> Dungeon = std::make_shared<SharedDungeon>();
	CombatLogPlayer &Player = CombatLogPlayer::Instance();
	Ref<CombatModelView> Field;
};

TEST_F(Playback, ASkillIsSeenFromTheOneToTheOther)
{
	GameData::SkillInfoSpec &skill = Tables.Add<GameData::SkillInfoSpec>("skill.test");
	skill.SetPlayableDirectorName("TL_Test_Skill");
	const auto step = Step();
	auto &action = Add<SkillActionLogNode>(*step, *step->CombatLogNode, "hero1", "monster1");
	action.SkillUid = UidOf("skill.test");
	auto &invoke = Add<SkillInvokeActionLogNode>(*step, *step->CombatLogNode, "hero1", "monster1");
	invoke.SkillUid = action.SkillUid;
	Add<DamageSkillCompLogNode>(*step, invoke, "hero1", "monster1");
	Add<HealSkillCompLogNode>(*step, invoke, "hero1", "hero2");

	EXPECT_EQ(Player.PerformDungeonLogNode(step, true), 300u);
	Play(.1f);
	EXPECT_EQ(Does("hero1"), ActionType::Attack);
	EXPECT_EQ(Does("monster1"), ActionType::Mez);
	EXPECT_EQ(Does("hero2"), ActionType::Idle);
	EXPECT_EQ(Lights(), 1);
	// Everything goes back to where it came from.
	Play(1);
	EXPECT_EQ(Lights(), 0);
	EXPECT_EQ(Player.PlayingPerformerCount(), 0u);
	EXPECT_EQ(Failures(), 0);
}

TEST_F(Playback, ASkillFloatsItsNameOnceAndFillsTheBarOnlyWhenItIsPerformed)
{
	Tables.Add<GameData::SkillInfoSpec>("skill.test");
	Object &object = Object::Make("bar");
	object.Add<Canvas>();
	UnitHpView &bar = object.Add<UnitHpView>();
	bar.UnitHud = object.Add<UnitHud>();
	bar.ManaCastBar = object.Add<Image>();
	bar.BindUnit(ObjectId("hero1"));
	const auto step = Step();
	const auto channel = [](SkillActionLogNode &node, uint64_t time) {
		node.SkillUid = UidOf("skill.test");
		node.SkillType = SkillType::Channeling;
		node.CastingTime = time;
	};
	channel(Add<SkillActionLogNode>(*step, *step->CombatLogNode, "hero1", "monster1"), 2000);
	channel(Add<ChannelingTickLogNode>(*step, *step->CombatLogNode, "hero1", "monster1"), 0);
	for(const bool isPerformed : {false, true}) {
		Player.PerformDungeonLogNode(step, isPerformed);
		EXPECT_EQ(bar.UnitHud->MessageCount(), size_t(isPerformed));
		EXPECT_EQ(bar.ManaCastBar->Amount, float(isPerformed));
	}
}

TEST_F(Playback, WhatAUnitDoesDecidesWhatItMayDoNext)
{
	using enum ActionType;
	const struct {
		ActionType now, wanted, then;
	} cases[] = {{Idle, Attack, Attack},
	             {ChannelingStart, Move, ChannelingStart},
	             {CastingStart, Interrupt, Interrupt},
	             {Move, Interrupt, Move},
	             {Mez, Move, Mez},
	             {Mez, MezEnd, MezEnd},
	             {Victory, Attack, Victory},
	             {Dead, Idle, Dead}};
	for(const auto &one : cases) {
		View("hero1")->InitUnitAnimation(one.now);
		View("hero1")->PlayActionAnimation(one.wanted);
		EXPECT_EQ(Does("hero1"), one.then) << int(one.now) << " then " << int(one.wanted);
	}
}

TEST_F(Playback, APerformerHearsSignalsAndReplaysWhatItHolds)
{
	struct Listener : StayingPlayablePerformer {
		void OnSignalEmit(const std::string &signal) override { Heard += signal; }
		std::string Heard;
	};
	const auto performer = std::make_shared<Listener>();
	performer->Perform(ObjectId("hero1"), "TL_Test_Signal", WrapMode::None);
	Play(.4f);
	const Ref<TimelinePlayer> director = performer->PlayableDirector();
	const auto &shake = dynamic_cast<const CameraShakeBehaviour &>(*director->Timeline()->Tracks[0].Clips[0].Template);
	EXPECT_EQ(shake.ShakeParams.RotationInfluence, Vec3(4, 5, 6));
	performer->Perform(ObjectId("hero1"), "TL_Test_Aura", WrapMode::None, [](Ref<Object>) {});
	Play(.4f);
	EXPECT_EQ(performer->PlayableDirector(), director);
	EXPECT_EQ(performer->Heard, "roarroar");
}

TEST_F(Playback, ACastEndsByCompletionCancellationOrInterruption)
{
	Tables.Add<GameData::SkillInfoSpec>("skill.test").SetPlayableDirectorName("TL_Test_Skill");
	const UnitHpView &bar = MakeBar();
	const auto cast = [](SkillActionLogNode &node) {
		node.SkillUid = UidOf("skill.test");
		node.SkillType = SkillType::Casting;
		node.CastingTime = 2000;
	};
	const auto start = Step(), complete = Step(), cancel = Step(), interrupt = Step();
	cast(Add<SkillActionLogNode>(*start, *start->CombatLogNode, "hero1", "monster1"));
	cast(Add<CompleteCastingLogNode>(*complete, *complete->CombatLogNode, "hero1", "monster1"));
	cast(Add<CancelCastingLogNode>(*cancel, *cancel->CombatLogNode, "hero1", "monster1"));
	Add<InterruptSkillCompLogNode>(*interrupt, *interrupt->CombatLogNode, "monster1", "hero1").IsSuccess = true;
	for(const auto &[end, action] :
	    {std::pair{complete, ActionType::Attack}, {cancel, ActionType::Interrupt}, {interrupt, ActionType::Interrupt}}) {
		Player.PerformDungeonLogNode(start, true);
		Play(1);
		EXPECT_EQ(Does("hero1"), ActionType::CastingStart);
		EXPECT_NEAR(bar.ManaCastBar->Amount, .5f, .05f);
		Player.PerformDungeonLogNode(end, true);
		Play(.1f);
		EXPECT_EQ(Does("hero1"), action);
		Play(1);
		EXPECT_EQ(bar.ManaCastBar->Amount, 0);
	}
}

TEST_F(Playback, LightningLeapsFromOneToTheNext)
{
	const auto link = std::make_shared<ChainVfxBehaviour>();
	link->VfxAddressable = "FX_lightning_chain";
	ReadValue(link->VfxAnchor, "Actor Weapon");
	ReadValue(link->SecondaryVfxAnchor, "Target Body");
	link->SequentialDelay = .2f;
	link->Duration = 1;
	// The second time they come from the pool.
	for(int round = 0; round < 2; ++round) {
		for(const char *target : {"monster1", "monster2", "hero2"})
			Player.CreateAndShowVfx(View("hero1"), View(target), link);
		for(const size_t shown : {1, 2, 3, 3, 3, 2, 1, 0}) {
			Play(.1f);
			const auto lines = World::FindAll<LineWaveEx>();
			EXPECT_EQ(lines.size(), shown) << round;
			Play(.1f);
			if(shown < 3)
				continue;
			std::map<Object *, Object *> next;
			for(const auto &line : lines)
				next[line->OptionalStart.Get()] = line->OptionalTarget.Get();
			Object *end = View("hero1")->GetAnchorTransform(VfxAnchorType::Weapon).Get();
			for(const char *target : {"monster1", "monster2", "hero2"}) {
				end = next[end];
				EXPECT_EQ(end, View(target)->GetAnchorTransform(VfxAnchorType::Body).Get()) << target;
			}
		}
	}
	EXPECT_EQ(Failures(), 0);
}

TEST_F(Playback, AProjectileFliesInItsBow)
{
	const auto shot = std::make_shared<ProjectileVfxBehaviour>();
	ReadValue(shot->VfxAnchor, "Actor Hit");
	ReadValue(shot->SecondaryVfxAnchor, "Target Hit");
	ReadValue(shot->OrbitCurveY, "0 0, .5 1, 1 0");
	shot->OrbitCurveYScale = 2;
	shot->Duration = 1;
	VfxPilot &pilot = Object::Make("shot").Add<VfxPilot>();
	ASSERT_TRUE(pilot.Init("shot", View("hero1"), View("monster1"), shot));
	const Vec3 middle =
	    Blend(View("hero1")->GetAnchorPosition(VfxAnchorType::Hit), View("monster1")->GetAnchorPosition(VfxAnchorType::Hit), .5f);
	pilot.ShowVfx();
	Play(.5f);
	EXPECT_LT((pilot.Owner().Position() - middle - Vec3(0, 2, 0)).Length(), .15f);
}

TEST_F(Playback, AnEffectShowsOneObjectForEachStack)
{
	Affect("effect.heat", 5000);
	Dungeon->SharedCharacters[0].ContinuousList[0].StackCount = 2;
	Template::Define("Test/Stacks", R"(<VfxContinuousStackController is="VfxPilot" continuousUidString="effect.heat">
		<Object name="ContinuousVfxs"/> <Object name="ContinuousVfxs"/> <Object name="ContinuousVfxs"/>
	</VfxContinuousStackController>)");
	const Ref<Object> effect = Template::Make("Test/Stacks");
	const auto aura = std::make_shared<VfxBehaviour>();
	ReadValue(aura->VfxAnchor, "Target Body");
	aura->Duration = -1;
	ASSERT_TRUE(effect->Get<VfxPilot>()->Init("stacks", View("monster1"), View("hero1"), aura));
	effect->Get<VfxPilot>()->ShowVfx();
	Play(.1f);
	EXPECT_EQ(Lights("ContinuousVfxs"), 2);
	Dungeon->SharedCharacters[0].ContinuousList.clear();
	Play(.1f);
	EXPECT_EQ(Lights("ContinuousVfxs"), 0);
}

TEST_F(Playback, IconsStandByPriorityAndBlinkBeforeTheyEnd)
{
	Affect("effect.ending", 1500, 3).SetBenefitType("debuff");
	Affect("effect.danger", 9000, 7);
	Affect("effect.unseen", 9000, 0).SetVisible(false);
	Affect("effect.first", 5000, 1).SetBenefitType("Buff");
	UnitHpView &bar = MakeBar();
	const UnitContinuousGroup &row = *bar.ContinuousGroup;
	Play(.3f);
	const auto isSeen = [](const Ref<UnitContinuous> &icon) {
		return icon->Owner().IsActive() && icon->ContinuousAnimation->Owner().Alpha > 0;
	};
	EXPECT_TRUE(isSeen(row.DangerUnitEffect));
	EXPECT_TRUE(row.UnitEffects[0]->BuffBg->IsEnabled());
	EXPECT_TRUE(row.UnitEffects[0]->ContinuousAnimation->IsPlaying("ani_ui_hpGaugeBuffNormal"));
	EXPECT_TRUE(row.UnitEffects[1]->DebuffBg->IsEnabled());
	EXPECT_TRUE(row.UnitEffects[1]->ContinuousAnimation->IsPlaying("ani_ui_hpGaugeBuffCloseWarning"));
	EXPECT_FALSE(isSeen(row.UnitEffects[2]));

	// The row notices by itself that they are over, and its icons serve again.
	Dungeon->SharedCharacters[0].ContinuousList.clear();
	Play(.5f);
	EXPECT_FALSE(isSeen(row.DangerUnitEffect) || isSeen(row.UnitEffects[0]));
	Affect("effect.next", 5000);
	bar.Invalidate();
	Play(.1f);
	EXPECT_TRUE(isSeen(row.UnitEffects[0]));
	EXPECT_FALSE(row.UnitEffects[1]->Owner().IsActive());
}

TEST_F(Playback, ALargeBarShowsTheClockAndTheLockOfAnEffect)
{
	Affect("effect.curse", 2500).SetDuration(10'000);
	const Ref<UnitEffectGroup> grid = Template::Make("UI/Combat/InstanceUiCanvas")->Below<UnitEffectGroup>(true);
	grid->Init();
	grid->SetUnitEffects(Dungeon->SharedCharacters[0].ContinuousList);
	EXPECT_FLOAT_EQ(grid->GetUnitEffect(0)->DurationClock->Amount, .75f);
	EXPECT_TRUE(grid->GetUnitEffect(0)->UnremovableIcon->IsEnabled());
}

TEST_F(Playback, TheQueueOfABossMovesUpAfterACast)
{
	SharedUnit &boss = Dungeon->CurStage->SharedMonsters[0];
	for(const char *key : {"skill.a", "skill.b", "skill.c"}) {
		Tables.Add<GameData::SkillInfoSpec>(key);
		boss.Skills.emplace_back().uid = UidOf(key);
	}
	boss.CurSkillIndex = 0;
	boss.MaxHP = boss.CurHP = 100'000;
	BossHpView &bar = *Template::Make("UI/Combat/InstanceUiCanvas")->Below<BossHpView>(true);
	bar.Init();
	bar.BindUnit(boss.objectId);
	bar.Show();
	bar.Invalidate();
	// How much he has is settled by the first blow.
	EXPECT_EQ(bar.HpPercentText->Text() + bar.HpText->Text(), "100%");
	boss.CurHP = 1;
	bar.Invalidate();
	EXPECT_EQ(bar.HpPercentText->Text() + bar.HpText->Text(), "0.1%1 / 100,000");
	bar.StartCasting(UidOf("skill.a"), 1);
	boss.CurSkillIndex = 1;
	Play(1);
	EXPECT_EQ(bar.BossSkillCastingIndicator->Uid(), UidOf("skill.a"));
	bar.CompleteCasting();
	Play(1.5f);
	EXPECT_EQ(bar.BossSkillCastingIndicator->Uid(), UidOf("skill.b"));
	EXPECT_EQ(bar.SkillSlots.at(2)->Uid, UidOf("skill.a"));
	EXPECT_EQ(bar.SkillSlots.at(2)->Owner().Offset.x, 0);
}

TEST_F(Playback, TheCameraWidensWithTheFightAndReturnsToRest)
{
	Template::Define("Test/Camera", R"(<StageCamera is="CameraRay" position="0 8 -14" euler="30 0 0"/>)");
	Object &camera = *Template::Make("Test/Camera");
	CameraRay &ray = *camera.Get<CameraRay>();
	ray.SetUnitTransformCache(Field);
	const Vec3 rest = camera.Rotation() * Vec3(0, 0, 1);
	for(const auto &[away, fov] : {std::pair{-1.f, ray.MinFov}, {20.f, ray.MaxFov}}) {
		for(SharedUnit &monster : Dungeon->CurStage->SharedMonsters)
			monster.Position.Y = away;
		Play(1);
		EXPECT_NEAR(camera.Get<StageCamera>()->FieldOfView, fov, .1f);
	}
	EXPECT_NE(camera.Rotation() * Vec3(0, 0, 1), rest);
	ray.SetCameraFocusType(CameraFocusType::Center);
	Play(3);
	EXPECT_LT((camera.Rotation() * Vec3(0, 0, 1) - rest).Length(), 1e-4f);
}

TEST_F(Playback, ABarrierFillsTheMissingHealthFirst)
{
	UnitHpView &bar = MakeBar();
	SharedUnit &hero = Dungeon->SharedCharacters[0];
	hero.CurHP = 60;
	for(const auto &[barrier, within, beyond] : {std::tuple{0, 0.f, 0.f}, {30, .9f, 0.f}, {70, 1.f, .3f}}) {
		hero.CurBarrier = barrier;
		bar.Invalidate();
		EXPECT_FLOAT_EQ(bar.ShieldBar->IsEnabled() ? bar.ShieldBar->Amount : 0, within);
		EXPECT_FLOAT_EQ(bar.ShieldSecondBar->IsEnabled() ? bar.ShieldSecondBar->Amount : 0, beyond);
	}
}

TEST_F(Playback, AStateIsShownOnceAndOnlyWhileItLasts)
{
	SharedUnit &hero = Dungeon->SharedCharacters[0];
	for(const auto &[state, barrier] : {std::pair{UnitState::MezStun, 0}, {UnitState::MezSleep, 5}, {UnitState::None, 0}}) {
		hero.UnitState = state;
		hero.CurBarrier = barrier;
		// Twice while its timeline is loading, once while it plays.
		for(const float wait : {0.f, 1.5f, .3f}) {
			View("hero1")->InvalidateUnitState();
			Play(wait);
		}
		EXPECT_EQ(Lights("FX_stun"), state == UnitState::MezStun);
		EXPECT_EQ(Lights("FX_sleep"), state == UnitState::MezSleep);
		EXPECT_EQ(Lights("FX_barrier"), barrier > 0);
	}
}

TEST_F(Playback, AUnitThatIsThrownOrShakenComesBackToItsPlace)
{
	using enum PlayableUnitSubActionType;
	const Object &model = *UnitModelResource::FindTransform("ModelAnchorTrans", View("monster1")->Owner());
	for(const auto blow : {Airborne, Shake, Freeze}) {
		View("monster1")->PlayActionAnimation(ActionType::Hit, blow);
		Play(.3f);
		EXPECT_EQ(model.LocalPosition().Length() > 1e-4f, blow != Freeze) << int(blow);
		Play(1);
		EXPECT_LT(model.LocalPosition().Length(), 1e-4f) << int(blow);
	}
	EXPECT_EQ(Failures(), 0);
}

TEST_F(Playback, OnlyALobbyModelIsFlatAtTheLowestQuality)
{
	View("hero1")->Resource()->Owner().Add<LobbyCharacterController>();
	const auto isFlat = [](const char *id) {
		return View(id)->Resource()->Owner().Below<FigureBody>()->Look.ShadowThreshold == 0;
	};
	for(const int level : {0, 2}) {
		DeviceSetting &settings = SettingManager::Instance().DeviceData();
		settings.Resolution = level;
		settings.Apply();
		EXPECT_EQ(isFlat("hero1"), level == 0);
		EXPECT_FALSE(isFlat("hero2"));
	}
}

TEST_F(Playback, MinionsComeWhileThereIsRoomAndAllMonstersCanVanish)
{
	std::vector<ObjectId> minions;
	for(size_t i = 0; i < Field->MonsterModelViews.size(); ++i) {
		minions.emplace_back("minion" + std::to_string(i));
		Place(Dungeon->CurStage->SharedMonsters.emplace_back(), minions.back().Text().c_str(), "monster.b", 3);
	}
	Field->SummonMinions(minions, false);
	Play(.3f);
	EXPECT_TRUE(View("minion0")->Resource() && View("monster1"));
	EXPECT_FALSE(UnitReference::GetUnitModelView(minions.back()));
	Field->DisappearMonsters();
	EXPECT_FALSE(Field->IsDisappearingMonstersComplete());
	Play(2);
	EXPECT_TRUE(Field->IsDisappearingMonstersComplete());
}

TEST_F(Playback, AMinionGetsTheBarOfADeadMonster)
{
	CombatHpView &bars = *Template::Make("UI/Combat/AdventureUiCanvas")->Below<CombatHpView>(true);
	auto &monsters = Dungeon->CurStage->SharedMonsters;
	for(int i = 0; i < 10; ++i)
		Place(monsters.emplace_back(), ("more" + std::to_string(i)).c_str(), "monster.b", 3);
	monsters[0].CurHP = 0;
	bars.InitMonsterList(DungeonManager::Instance().SharedMonsterList());
	Play(.3f);
	EXPECT_EQ(bars.MonHpViewGroup->GetHpView(1)->UnitId(), ObjectId("monster2"));
	Place(monsters.emplace_back(), "minion", "monster.b", 3);
	bars.SummonMinions({ObjectId("minion")}, false);
	Play(.3f);
	EXPECT_EQ(bars.MonHpViewGroup->GetHpView(0)->UnitId(), ObjectId("minion"));
}

TEST_F(Playback, ATrackMovesTheViewThatItIsBoundTo)
{
	AnimationFiles::Define("TestView", R"(<Animations> <Timeline name="TL_Test_View" length="1">
		<UnitModelViewAnimationTrack> <Clip at="0" length=".5" actionType="Victory"/> </UnitModelViewAnimationTrack>
	</Timeline> </Animations>)");
	TimelinePlayer &director = View("hero2")->Owner().Add<TimelinePlayer>();
	director.Asset = "TL_Test_View";
	director.Play();
	Play(.1f);
	EXPECT_EQ(Does("hero2"), ActionType::Victory);
}

TEST_F(Playback, EveryMonsterFallsWithABossThatOthersKilled)
{
	Player.PerformBossDeadForce();
	Play(.3f);
	for(const char *monster : {"monster1", "monster2"})
		EXPECT_EQ(Does(monster), ActionType::Dead);
	EXPECT_EQ(Does("hero1"), ActionType::Idle);
}

TEST_F(Playback, AShakeGivesWayOnlyToOneAsImportant)
{
	Shaker &shaker = Object::Make("camera").Add<Shaker>();
	shaker.IsListed = true;
	shaker.SetEnabled(false);
	shaker.SetEnabled(true);
	// The shared one remembers the shakes of earlier fights.
	CombatLogPlayer player;
	const ShakeParameters bang{ShakeType::OneShot, 1, 5, .1f, 1, {1, 1, 1}, {}};
	const auto first = player.StartShakingCamera(0, 2, bang);
	ASSERT_TRUE(first);
	Play(.1f);
	EXPECT_FALSE(player.StartShakingCamera(0, 1, bang));
	EXPECT_FALSE(first->IsFinished());
	const auto second = player.StartShakingCamera(0, 2, bang);
	EXPECT_TRUE(second && first->IsFinished());
}

TEST_F(Playback, AGuideNamesItsSpeakerByClass)
{
	SignIn();
	Tables.Add<GameData::CharacterInfoSpec>("character.warrior").SetClassType(GameData::CT_Warrior);
	Tables.Add<GameData::CharacterInfoSpec>("character.mage").SetClassType(GameData::CT_Mage);
	Dungeon->SharedCharacters[0].uid = UidOf("character.warrior");
	Dungeon->SharedCharacters[0].dbId = "C1";
	Dungeon->SharedCharacters[1].uid = UidOf("character.mage");
	TutorialTalkManager talk;
	const std::pair<const char *, const char *> cases[] = {
	    {"self", "hero1"}, {"mage_any", "hero2"},        {"druid_any", ""},          {"warrior_self", "hero1"},
	    {"mage_self", ""}, {"mage_exceptself", "hero2"}, {"warrior_exceptself", ""}, {"no_warrior_any", "hero2"}};
	for(const auto &[talker, unit] : cases)
		EXPECT_EQ(talk.GetTalker({talker, "Hello"}).Text(), unit) << talker;
}

TEST_F(Playback, ModelsAreReleasedAfterSomeStagesWithoutThem)
{
	AssetMaintenanceManager maintenance;
	AddressableManager &assets = AddressableManager::Instance();
	maintenance.OnLogin();
	for(const char *key : {"monster.of_hero", "monster.rare"})
		assets.Preload(key);
	Play(.3f);
	maintenance.AddCharacterAssetCache("monster.of_hero");
	maintenance.AddMonsterAssetCache("monster.rare");
	maintenance.AddMonsterAssetCache("monster.goblin");
	for(int stagesWithout = 0; stagesWithout <= 4; ++stagesWithout) {
		maintenance.CheckMaintainability();
		EXPECT_EQ(assets.IsLoaded("monster.rare"), stagesWithout < 3);
		EXPECT_EQ(assets.IsLoaded("monster.of_hero"), stagesWithout < 4);
	}
	EXPECT_TRUE(assets.IsLoaded("monster.goblin"));
}

TEST_F(Playback, OfTwoEqualElementsTheFirstIsTheMainOne)
{
	auto &monster = Tables.Add<GameData::MonsterInfoSpec>("monster.tie");
	monster.SetIceValue(5);
	monster.SetHolyValue(5);
	int second = 0;
	EXPECT_EQ(UnitReference::GetAttributeType(UidOf("monster.tie"), second), 2);
	EXPECT_EQ(second, 5);
}

TEST_F(Playback, WhatNobodyKnowsIsLeftOut)
{
	const auto step = Step(250);
	CombatLogNode &tick = *step->CombatLogNode;
	Add<SkillActionLogNode>(*step, tick, "nobody", "monster1").SkillUid = 1;
	Add<SkillInvokeActionLogNode>(*step, tick, "hero1", "nobody").SkillUid = 2;
	Add<DamageSkillCompLogNode>(*step, tick, "nobody", "nobody");
	Add<SummonLogNode>(*step, tick, "hero1", "hero1").SummonedMonsters = {ObjectId("nobody")};
	step->Make<DieLogNode>();
	tick.Childs.push_back(step->Arena, nullptr);
	tick.Childs.push_back(step->Arena, &tick);
	CombatLogNode *deepest = &tick;
	for(int depth = 0; depth < 3000; ++depth) {
		auto &next = step->Make<ExplorationLogNode>();
		deepest->Childs.push_back(step->Arena, &next);
		deepest = &next;
	}
	EXPECT_EQ(Player.PerformDungeonLogNode(step, true), 250u);
	EXPECT_EQ(Player.PerformDungeonLogNode(nullptr, true), 0u);
	EXPECT_EQ(Player.PerformDungeonLogNode(std::make_shared<DungeonLogNode>(), true), 0u);
	Play(2);
	EXPECT_EQ(Player.PlayingPerformerCount(), 0u);
	EXPECT_EQ(Failures(), 0);
}

TEST_F(Playback, WhatIsEndedBeforeItCameNeverComes)
{
	const ObjectId hero("hero1");
	EXPECT_TRUE(Player.PerformContinuousDirector(hero, "TL_Test_Aura", WrapMode::Hold));
	EXPECT_TRUE(Player.StopPerformContinuousDirector(hero, "TL_Test_Aura"));
	Play(.5f);
	EXPECT_EQ(Lights(), 0);

	// A loaded one stays beyond its clip, until it is stopped.
	EXPECT_TRUE(Player.PerformContinuousDirector(hero, "TL_Test_Aura", WrapMode::Hold));
	Play(1);
	EXPECT_EQ(Lights(), 1);
	EXPECT_TRUE(Player.StopPerformContinuousDirector(hero, "TL_Test_Aura"));
	EXPECT_FALSE(Player.StopPerformContinuousDirector(hero, "TL_Test_Aura"));
	EXPECT_EQ(Lights(), 0);
	EXPECT_EQ(Player.PlayingPerformerCount(), 0u);

	// A timeline whose unit has lost its view returns to its pool.
	Player.PerformContinuousDirector(hero, "TL_Test_Aura", WrapMode::Hold);
	View("hero1")->UnbindUnit();
	Play(.3f);
	EXPECT_EQ(Lights(), 0);
}

TEST_F(Playback, SlowMotionEndsWithItsTimeline)
{
	TimeScaleManager::Instance().SetCurrentTimeScale(1.5f);
	Player.PerformContinuousDirector(ObjectId("hero1"), "TL_Test_Slow", WrapMode::None);
	Play(.5f);
	EXPECT_EQ(GameTime::Scale, .5f);
	Player.StopAllPlayingCombatLogPerformers();
	EXPECT_EQ(GameTime::Scale, 1.5f);
	// The last clip decides, though an earlier one goes on.
	Player.PerformContinuousDirector(ObjectId("hero1"), "TL_Test_Overlap", WrapMode::None);
	Play(1);
	EXPECT_EQ(GameTime::Scale, 1.5f);
}

TEST_F(Playback, ASpeedCurveRunsInRealTimeOnTopOfTheChosenSpeed)
{
	TimeScaleManager &speed = TimeScaleManager::Instance();
	speed.SetCurrentTimeScale(2);
	speed.SetGameSpeedCurve({{{0, .5f}, {1, 1, Ease::Linear}}}, 2);
	GameTime::RealNow += 1;
	speed.Update();
	EXPECT_FLOAT_EQ(GameTime::Scale, 1.5f);
	GameTime::RealNow += 1;
	speed.Update();
	EXPECT_EQ(GameTime::Scale, 2);
	speed.Reset();
}

TEST_F(Playback, TheFallenLeaveTheirPlace)
{
	const auto step = Step();
	step->Make<DieLogNode>();
	auto &death = step->Make<DieLogNode>();
	death.DeadUnitId = ObjectId("monster1");
	step->CombatLogNode->AddChild(death);
	Dungeon->CurStage->SharedMonsters[0].CurHP = 0;
	Player.PerformDungeonLogNode(step, true);
	Play(.3f);
	const Ref<UnitModelView> view = View("monster1");
	EXPECT_EQ(view->DeadAnimationState(), Dying);
	EXPECT_FALSE(Field->IsExplorationProgressible());
	// A late blow doesn't keep him here.
	Play(1.2f);
	EXPECT_EQ(view->DeadAnimationState(), Dissolving);
	view->PlayActionAnimation(ActionType::Hit);
	Play(.6f);
	EXPECT_TRUE(view->IsVacant());
	EXPECT_FALSE(View("monster1"));
	EXPECT_EQ(view->DeadAnimationState(), NoDeath);
	// Whoever died earlier gets no model; somebody new may take the place.
	Field->SetMonsterList(DungeonManager::Instance().SharedMonsterList(), false);
	Play(.2f);
	EXPECT_FALSE(view->Resource());
	EXPECT_TRUE(View("monster2")->Resource());
}

TEST_F(Playback, UnitsWalkTheirWayInItsTime)
{
	Dungeon->SharedCharacters[0].Position = {2, 0, 1, 0};
	Player.PerformDungeonLogNode(Step(), true);
	Play(.15f);
	EXPECT_EQ(Does("hero1"), ActionType::Move);
	EXPECT_NEAR(View("hero1")->Owner().LocalPosition().x, 1, .15f);
	Play(.3f);
	EXPECT_EQ(View("hero1")->Owner().LocalPosition(), Vec3(2, 0, 0));
	Player.PerformDungeonLogNode(Step(), true);
	EXPECT_EQ(Does("hero1"), ActionType::Idle);
	Play(.1f);
	Player.PerformDungeonLogNode(Step(), true);
	EXPECT_FALSE(Player.IsCharacterMoving);
}

TEST_F(Playback, ARecorderCountsForThePartyOnly)
{
	CombatRecorder recorder;
	recorder.EnterStage(7);
	const auto step = Step();
	auto &outer = Add<SkillActionLogNode>(*step, *step->CombatLogNode, "hero1", "monster1");
	auto &inner = Add<SkillActionLogNode>(*step, outer, "hero2", "monster1");
	Add<DamageSkillCompLogNode>(*step, inner, "hero1", "monster1").Damage = 30;
	Add<DamageSkillCompLogNode>(*step, outer, "monster1", "hero2").Damage = 10;
	Add<HealSkillCompLogNode>(*step, outer, "monster1", "monster1").Heal = 5;
	recorder.Update(step);
	ASSERT_EQ(recorder.LogNodes().size(), 1u);
	EXPECT_EQ(recorder.LogNodes()[0].Node.get(), &outer);
	EXPECT_EQ(CombatLogPlayer::GetRootLogNode(&inner), step->CombatLogNode);
	const DamageMeterValue &first = *recorder.GetDamageMeterValue(ObjectId("hero1")),
	                       &second = *recorder.GetDamageMeterValue(ObjectId("hero2"));
	EXPECT_EQ(first.Damage, 30);
	EXPECT_EQ(second.Hit, 10);
	EXPECT_EQ(first.DamageRatio(), 1);
	EXPECT_EQ(first.HealRatio(), 0);
	EXPECT_FALSE(recorder.GetDamageMeterValue(ObjectId("monster1")));
	recorder.OnProcessComplete();
	EXPECT_TRUE(recorder.LogNodes().empty());
	recorder.ReprocessFromTheFirst();
	EXPECT_EQ(recorder.LogNodes().size(), 1u);
}

TEST_F(Playback, ARecorderLeavesOutTheHoursInWhichTheMachineSlept)
{
	CombatRecorder recorder;
	constexpr uint64_t begin = 1'000'000, night = 8 * 3'600'000;
	recorder.EnterCombat(begin);
	for(const auto &[time, counted] :
	    {std::pair(begin + 300, 300), {begin + 900, 900}, {begin + night, 900}, {begin + night + 300, 1200}}) {
		const auto step = Step();
		step->CombatLogNode->CurTick = time;
		recorder.Update(step);
		EXPECT_EQ(recorder.CurrentTime(), uint64_t(counted));
	}
}

} // namespace Tavro
