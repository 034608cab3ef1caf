#include "../Game/PlayerTest.h"

#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/CombatRecorder.h"
#include "Client/Game/Combat/UnitModelResource.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/Dungeon/DungeonProxyLocal.h"
#include "Client/Game/Playback/CombatLogPlayer.h"
#include "Client/Game/Playback/TimeScaleManager.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/UI/Combat/UnitHpView.h"
#include "Engine/Animation/AnimationFiles.h"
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
	static int Lights()
	{
		int count = 0;
		for(const Ref<Object> &object : World::FindAll<Object>())
			count += object->Name == "monster.light";
		return count;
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

	// One that came stays beyond its clip, until it is ended.
	EXPECT_TRUE(Player.PerformContinuousDirector(hero, "TL_Test_Aura", WrapMode::Hold));
	Play(1);
	EXPECT_EQ(Lights(), 1);
	EXPECT_TRUE(Player.StopPerformContinuousDirector(hero, "TL_Test_Aura"));
	EXPECT_FALSE(Player.StopPerformContinuousDirector(hero, "TL_Test_Aura"));
	EXPECT_EQ(Lights(), 0);
	EXPECT_EQ(Player.PlayingPerformerCount(), 0u);

	// Nobody is left without a view: the timeline goes back.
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

} // namespace Tavro
