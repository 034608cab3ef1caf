#include "Client/Game/Combat/DungeonBG.h"
#include "Client/Game/Combat/Formation.h"
#include "Client/Game/Effects/BillBoard.h"
#include "Client/Game/Effects/FX_RandCreate_new.h"
#include "Client/Game/Effects/SmoothFollow.h"
#include "Client/Game/Effects/VfxUnitPropertyController.h"
#include "Client/Game/Effects/WorldVfxAnchorManager.h"
#include "Client/Managers/TavroAudioSource.h"
#include "Client/UI/Combat/ActionOrderBar.h"
#include "Client/UI/Combat/CombatCamera.h"
#include "Client/UI/Combat/SkillEffectAnchor.h"
#include "Client/UI/Combat/TargetFollower.h"
#include "Client/UI/World/WorldNodeUI.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/EngineTest.h"
#include "Engine/Rendering/Bodies.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/GameLoop.h"

#include <set>

namespace Tavro {

/// Components that a battlefield or an effect may carry, and that none of the sample content needs.
class StageProps : public EngineTest {
protected:
	void TearDown() override
	{
		EXPECT_EQ(Template::mistakes, _mistakes);
		EXPECT_EQ(Failures(), 0);
		EngineTest::TearDown();
	}
	template <class T> static T &Make(const std::string &text)
	{
		Template::Define("Test/Prop", text);
		return *Template::Make("Test/Prop")->Below<T>(true);
	}
	static Object &At(Vec3 position)
	{
		Object &object = Object::Make("place");
		object.SetPosition(position);
		return object;
	}
	static void Play(float seconds)
	{
		for(long frames = std::lround(seconds * 50); frames > 0; --frames)
			GameLoop::Frame(.02f);
	}
	static float Distance(Vec3 a, Vec3 b) { return (a - b).Length(); }
	static Vec3 Ahead(const Object &object) { return object.Rotation() * Vec3(0, 0, 1); }

private:
	int _mistakes = Template::mistakes;
};

TEST_F(StageProps, ABackgroundShowsTintsAndFadesItsPartsByTag)
{
	auto &background = Make<DungeonBG>(R"(<DungeonBG onFinishPartsNames="gate">
		<DungeonBGParts name="DungeonBGParts" partTag=" Gate " partColor="#ff0000"> <PictureBody name="PartObjects"/> </DungeonBGParts>
		<DungeonBGParts name="DungeonBGParts" partTag="snow"> <PictureBody name="PartObjects"/> </DungeonBGParts>
	</DungeonBG>)");
	Object &gate = *background.GetPartObject("gate"), &snow = *background.GetPartObject("SNOW");
	background.SetParts({"GATE", "unknown"});
	EXPECT_TRUE(gate.IsActive());
	EXPECT_FALSE(snow.IsActive());
	for(const auto &part : background.DungeonBGParts)
		part->SetOverlayColor({0, 0, 200});
	EXPECT_NEAR(gate.Get<PictureBody>()->Color.b, 100, 1);
	EXPECT_EQ(snow.Get<PictureBody>()->Color, (Color{0, 0, 200}));
	background.OnFinish();
	Play(1.3f);
	EXPECT_EQ(gate.Get<PictureBody>()->Color.a, 0);
	EXPECT_EQ(snow.Get<PictureBody>()->Color.a, 255);
}

TEST_F(StageProps, FormationsAreReadFromText)
{
	auto &units = Make<FormationAsset>(R"(<FormationAsset basePosition="10 0 0" unitFormations="1 0 2; 3 0 4, 0 90 0, 2 2 2"/>)");
	EXPECT_EQ(units.GetFormation(0)->ScaleValue, Vec3(1, 1, 1));
	EXPECT_EQ(units.GetFormation(1)->Position(), Vec3(13, 0, 4));
	EXPECT_EQ(units.GetFormation(1)->ScaleValue, Vec3(2, 2, 2));
	EXPECT_FALSE(units.GetFormation(2));
	auto &cameras = Make<CameraFormationAsset>(R"(<CameraFormationAsset cameraFormations="30, 0 5 -9; 40, 0 6 -12"/>)");
	EXPECT_EQ(cameras.GetFormation(7)->Fov, 40);
	EXPECT_EQ(cameras.GetFormation(7)->Position(), Vec3(0, 6, -12));
}

TEST_F(StageProps, ARigSettlesBehindItsTargetAndABillboardFacesIt)
{
	auto &rig = Make<SmoothFollow>(R"(<SmoothFollow is="StageCamera" position="0 1 0" heightDamping="5" rotationDamping="5"/>)");
	Object &board = At({4, 0, 9});
	board.Add<BillBoard>();
	rig.Target = At({10, 0, 0});
	rig.Target->SetLocalEuler({0, 90, 0});
	Play(3);
	EXPECT_LT(Distance(rig.Owner().Position(), {5, 5, 0}), .05f);
	EXPECT_LT(Distance(Ahead(board), Vec3(1, 5, -9).Normalized()), .01f);
	rig.ActiveActionCamera = true;
	rig.TargetOfTarget = At({20, 2, 0});
	Play(2);
	EXPECT_LT(Distance(rig.Owner().Position(), {6, 2, 0}), .05f);
	EXPECT_LT(Distance(Ahead(rig.Owner()), {1, 0, 0}), .01f);
	rig.Reset();
	EXPECT_EQ(rig.Owner().Position(), Vec3(0, 1, 0));
}

TEST_F(StageProps, TheActionCameraSwingsAboutTheNearestEnemyAndComesBack)
{
	auto &camera = Make<CombatCamera>(R"(<CombatCamera position="0 0 0"/>)");
	Play(.1f);
	camera.SetActionCameraFocalPoint({14, 10});
	for(const auto &[unit, angle] : {std::pair{0, 3.8f}, {2, -1.2f}}) {
		camera.StartRoutine(camera.SetCharacterActionCamera(unit));
		Play(.7f);
		EXPECT_NEAR(std::remainder(camera.Owner().LocalEuler().y, 360.f), angle, .01f);
		EXPECT_LT(Distance(camera.Owner().Position() + Ahead(camera.Owner()) * 10, {0, 0, 10}), .01f);
	}
	camera.StartRoutine(camera.InitCharacterActionCamera(.2f));
	Play(.3f);
	EXPECT_LT(camera.Owner().Position().Length(), .001f);
}

TEST_F(StageProps, BurstsWanderAndLeaveNothingBehind)
{
	auto &spawner = Make<FX_RandCreate_new>(
	    R"(<FX_RandCreate_new position="0 0 0" _createCount="2" _creat_Interval=".1" _OffsetCreateCount="3" _Offset_Interval=".1"
		_Offset_RndVal="1 0 0"> <PictureBody name="Fx_toCreate" active="false"/> </FX_RandCreate_new>)");
	Play(.7f);
	std::multiset<float> places;
	for(const auto &copy : spawner.Owner().AllBelow<PictureBody>())
		places.insert(copy->Owner().Position().x);
	EXPECT_EQ(places, (std::multiset<float>{0, 0, 1, 1, 2, 2}));
	Play(1);
	EXPECT_EQ(spawner.Owner().AllBelow<PictureBody>(true).size(), 1u);
}

TEST_F(StageProps, ABlinkerRestartsASoundThatIsDrawnAnewEachTime)
{
	auto &source = Make<AudioSource>(R"(<VfxBlinker blinkTime=".05">
		<AudioSource is="RandomSoundSelector" audioClips="Snd_a Snd_b"/> </VfxBlinker>)");
	std::set<std::string> heard;
	for(int i = 0; i < 40; ++i) {
		Play(.06f);
		heard.insert(source.Clip);
	}
	EXPECT_EQ(heard, (std::set<std::string>{"Snd_a", "Snd_b"}));
}

TEST_F(StageProps, AWorldAnchorIsKnownWhileItExists)
{
	WorldVfxAnchorManager &anchors = WorldVfxAnchorManager::Instance();
	auto &first = Make<WorldVfxAnchor>(R"(<WorldVfxAnchor customName="bridge" position="1 2 3"/>)");
	Make<WorldVfxAnchor>(R"(<WorldVfxAnchor customName="bridge" position="7 7 7"/>)");
	EXPECT_EQ(anchors.GetAnchorPosition({}, "bridge"), Vec3(1, 2, 3));
	first.Owner().DestroyNow();
	EXPECT_FALSE(anchors.GetAnchorTransform({}, "bridge"));
}

TEST_F(StageProps, AFixedAnchorStaysWhereItsObjectBegan)
{
	auto &anchor =
	    Make<SkillEffectAnchor>(R"(<SkillEffectAnchor anchorName=" altar " createFixedAnchor="true" position="1 0 2"/>)");
	EXPECT_EQ(SkillEffectAnchor::GetSkillEffectAnchors(anchor.Owner(), "altar").Get(), &anchor);
	Play(.1f);
	anchor.Owner().SetPosition({9, 9, 9});
	auto &positioner = Make<SkillEffectAnchorPositioner>(R"(<SkillEffectAnchorPositioner anchorName="altar" position="0 0 0">
		<Object name="TransformList" position="5 5 5"/> </SkillEffectAnchorPositioner>)");
	EXPECT_EQ(positioner.TransformList.at(0)->Position(), Vec3(1, 0, 2));
}

TEST_F(StageProps, WidgetsStayOverWhatTheyFollow)
{
	auto &camera = Make<StageCamera>(R"(<StageCamera position="0 0 -10"/>)");
	auto &screen = Make<Canvas>(R"(<Canvas>
		<TargetFollower at="center" width="10" height="10"/>
		<NonStopTargetFollower at="center" width="10" height="10"/>
		<WorldNodeUI at="center" width="10" height="10"/>
	</Canvas>)");
	auto &shown = *screen.Owner().Below<TargetFollower>();
	auto &always = *screen.Owner().Below<NonStopTargetFollower>();
	auto &node = *screen.Owner().Below<WorldNodeUI>();
	Object &target = At({});
	shown.Offset = {0, 1, 0};
	always.Offset = {0, 50, 0};
	shown.FollowTarget(target, camera);
	always.FollowTarget(target, camera);
	node.Node = target;
	shown.Show();
	target.SetPosition({1, 0, 0});
	Play(.2f);
	const auto miss = [&](Component &widget, Vec3 point, Vec2 offset) {
		return (widget.Owner().Position().Flat() - camera.View().ToScreen(point).Flat() - offset).Length();
	};
	EXPECT_LT(miss(shown, {1, 1, 0}, {}), 1);
	EXPECT_LT(miss(always, {1, 0, 0}, {0, 50}), 1);
	EXPECT_LT(miss(node, {1, 0, 0}, {}), 1);
	shown.Following = false;
	target.SetPosition({});
	Play(.1f);
	EXPECT_LT(miss(shown, {1, 1, 0}, {}), 1);
}

TEST_F(StageProps, AnOrderBarHasAPortraitForEachTurn)
{
	auto &bar = Make<ActionOrderBar>(R"(<Canvas> <Row is="ActionOrderBar">
		<ActionOrderUnitPortrait name="SampleGo" width="80"> <Label name="TurnText"/> </ActionOrderUnitPortrait>
	</Row> </Canvas>)");
	bar.Init(3);
	bar.GetUnitPortrait(2)->ShowTurn(12);
	EXPECT_FALSE(bar.GetUnitPortrait(3));
	EXPECT_FALSE(bar.GetUnitPortrait(0)->TurnText->IsEnabled());
	EXPECT_TRUE(bar.GetUnitPortrait(2)->TurnText->IsEnabled());
	EXPECT_EQ(bar.GetUnitPortrait(2)->TurnText->Text(), "12");
}

} // namespace Tavro
