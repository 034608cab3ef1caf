/*
 * Checks the limits on turning the fight camera and the fade that plays on entering an abyss
 * stage. Angles count round the circle, so the cases include negative ones and ones beyond 360.
 */
#include "Client/Game/Combat/CameraRotator.h"
#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/UI/Combat/CombatCamera.h"
#include "Engine/Animation/AnimationFiles.h"
#include "Engine/EngineTest.h"
#include "Utils/TavroRandom.h"

namespace Tavro {

class CameraTest : public EngineTest {
protected:
	CameraRotator &Rotator = Object::Make("Rotator").Add<CameraRotator>();
};

TEST_F(CameraTest, KeepsToTheAnglesOfThePlace)
{
	EXPECT_FALSE(Rotator.IsAllowedAngle(0)) << "a place without angles is seen from one side only";
	EXPECT_EQ(Rotator.GetNearestAllowedAngle(-20), -20);

	Rotator.SetAllowedCameraAngles({{0, 40}, {90, 30}, {300, 360}}, {{100, 200}, {250, 240}});
	// After whole turns are taken off, -30 is 330, 390 is 30 and 760 is 40. The backwards pair of
	// 90 and 30 opens neither 41 nor 60.
	const std::pair<float, bool> angles[] = {{0, true},    {40, true},  {41, false}, {60, false}, {-30, true},
	                                         {-70, false}, {360, true}, {390, true}, {760, true}};
	for(const auto &[angle, isAllowed] : angles)
		EXPECT_EQ(Rotator.IsAllowedAngle(angle), isAllowed) << angle;
	EXPECT_EQ(Rotator.GetNearestAllowedAngle(60), 40);
	// -65 is 295, only 5 away from the range that begins at 300.
	EXPECT_EQ(Rotator.GetNearestAllowedAngle(-65), 300);

	EXPECT_TRUE(Rotator.IsPassingBlockedAngle(90, 110));
	EXPECT_FALSE(Rotator.IsPassingBlockedAngle(10, 60));
	// Round the back: from 10 down to 330 and from 350 up to 20 nothing is in the way.
	EXPECT_FALSE(Rotator.IsPassingBlockedAngle(10, -30));
	EXPECT_FALSE(Rotator.IsPassingBlockedAngle(350, 380));
	// -170 is 190, which lies in the blocked range from 100 to 200.
	EXPECT_TRUE(Rotator.IsPassingBlockedAngle(10, -170));
}

TEST_F(CameraTest, AFadeOfTheAbyssPlaysOnce)
{
	AnimationFiles::Define(
	    "Test", R"(<Animations> <Clip name="_abyss_stage_in_ani" loop="true"> <Fade keys="0 1, .5 0"/> </Clip> </Animations>)");
	CombatCamera &camera = Object::Make("Camera").Add<CombatCamera>();
	ClipPlayer &clips = camera.Owner().Add<ClipPlayer>();
	camera.StageAnimationList = {clips};
	camera.StartRoutine(camera.PlayAbyssStageFadeOut());
	EXPECT_TRUE(clips.IsPlaying());
	// Forty frames last .67 seconds, longer than the clip's .5, so a clip that obeyed its own
	// loop="true" would still be playing.
	for(int i = 0; i < 40; ++i)
		World::Frame(1 / 60.f);
	EXPECT_FALSE(clips.IsPlaying());
}

} // namespace Tavro
