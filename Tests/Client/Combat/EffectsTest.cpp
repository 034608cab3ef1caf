/*
 * Checks that the effects named by the content's timelines exist, can be seen and run without
 * mistakes, and then tries single parts: a waving line, the text form of an anchor and a spawner
 * that drops copies onto the ground. The fixture follows timelines into the further timelines they
 * name and gathers the effects on the way.
 */
#include "Client/Game/Effects/FX_Spawner_single.h"
#include "Client/Game/Effects/LineWaveEx.h"
#include "Client/Game/Playback/TimelineTracks.h"
#include "Engine/Animation/AnimationFiles.h"
#include "Engine/Animation/Timeline.h"
#include "Engine/Assets/Assets.h"
#include "Engine/EngineTest.h"
#include "Engine/Rendering/Bodies.h"
#include "Engine/Templates/Template.h"
#include "Engine/Time/GameTime.h"
#include "Engine/UI/GameLoop.h"

namespace Tavro {

/// The timelines of the content, with every effect and every further timeline that they name.
class EffectsTest : public EngineTest {
protected:
	void Read(const std::string &name)
	{
		// Noting the name before reading on ends the recursion when timelines name each other, and
		// spares reading one twice.
		if(!Seen.insert(name).second)
			return;
		const auto timeline = AnimationFiles::Find<Timeline>(name);
		// In a helper a failed ASSERT leaves only this call; the test goes on and is still marked
		// as failed.
		ASSERT_TRUE(timeline) << name;
		for(const Timeline::Track &track : timeline->Tracks)
			for(const Timeline::Clip &clip : track.Clips) {
				if(const auto *results = dynamic_cast<const ActiveSkillCompBehaviour *>(clip.Template.get()))
					Read(results->PlayableKey);
				if(const auto *effect = dynamic_cast<const VfxBehaviour *>(clip.Template.get()))
					Effects.insert(effect->VfxAddressable);
			}
	}

	std::set<std::string> Seen, Effects;
};

TEST_F(EffectsTest, EveryTimelineFindsItsEffects)
{
	const int mistakes = Template::mistakes;
	// A name with a star stands for one timeline per element. A name without one comes up six
	// times, and Seen drops the repeats.
	for(std::string name : AnimationFiles::Names(Timeline::Element))
		for(const char *element : {"fire", "ice", "earth", "lightning", "holy", "shadow"}) {
			std::string filled = name;
			if(const size_t star = filled.find('*'); star != filled.npos)
				filled.replace(star, 1, element);
			// Only the first star is replaced, so a name with a second one is passed over.
			if(filled.find('*') == filled.npos)
				Read(filled);
		}
	for(const char *expected :
	    {"FX_fire_strike", "FX_shadow_shot", "FX_holy_cast", "FX_heal", "FX_barrier", "FX_lightning_heavy"})
		EXPECT_TRUE(Effects.contains(expected)) << expected;

	std::vector<Ref<Object>> shown;
	for(const std::string &effect : Effects) {
		const auto made = std::dynamic_pointer_cast<Object>(Assets::Get().LoadNow(effect));
		ASSERT_TRUE(made) << effect;
		shown.push_back(made->Clone(&Object::Make("Place")));
		EXPECT_TRUE(shown.back()->Below<StageBody>()) << effect << " can't be seen";
	}
	// Two seconds of play let mistakes that show up only while an effect runs reach the counters
	// below.
	for(int i = 0; i < 120; ++i)
		GameLoop::Frame(1 / 60.f);
	EXPECT_EQ(Template::mistakes, mistakes);
	EXPECT_EQ(Failures(), 0);
}

TEST_F(EffectsTest, ALineWavesBetweenItsEndsAndIsDrawnAnew)
{
	Object &target = Object::Make("Target");
	target.SetPosition({3, 0, 4});
	LineWaveEx &wave = Object::Make("Line").Add<LineWaveEx>();
	wave.LineDrawRepeatRate = .8f;
	wave.Init();
	EXPECT_FALSE(wave.Owner().Get<LineBody>()->IsEnabled()) << "to nobody";
	wave.OptionalTarget = target;
	wave.Init();
	const LineBody &line = *wave.Owner().Get<LineBody>();
	ASSERT_EQ(line.Points.size(), 11u);
	EXPECT_EQ(line.Points.front(), Vec3());
	EXPECT_EQ(line.Points.back(), Vec3(3, 0, 4));
	// On the straight line from the origin to (3, 0, 4), x is three quarters of z, so this
	// measures how far a point strays sideways.
	for(const Vec3 &point : line.Points)
		EXPECT_LE(std::abs(point.x - point.z * .75f), 1.001f);
	EXPECT_FLOAT_EQ(line.Part.x, 1 / 24.f);
	// Looks at 0, .3, .6 and .9 seconds, as 18 frames last .3. The line has gone by .6 and is back
	// by .9, since it is drawn anew every .8.
	for(const bool isDrawn : {true, true, false, true}) {
		EXPECT_EQ(line.IsEnabled(), isDrawn) << GameTime::Now;
		for(int i = 0; i < 18; ++i)
			World::Frame(1 / 60.f);
	}
	for(const auto &[icon, isKnown] : {std::pair{"lightning-arc", true}, {"no-such-icon", false}}) {
		wave.TraceMaterial = icon;
		wave.Init();
		EXPECT_EQ(wave.IsEnabled(), isKnown) << icon;
	}
}

TEST_F(EffectsTest, AnAnchorMayHaveAnOffsetAndARotation)
{
	VfxAnchorInfo anchor;
	ReadValue(anchor, "Target Hit, 0 .5 0, 0 90 0");
	EXPECT_EQ(anchor.AnchorOffset, Vec3(0, .5f, 0));
	EXPECT_EQ(anchor.AnchorRotation, Vec3(0, 90, 0));
	// Without the commas the numbers can't be told from the anchor's name.
	EXPECT_ANY_THROW(ReadValue(anchor, "Target Hit 1 2"));
}

TEST_F(EffectsTest, ACopyIsDroppedOntoTheGround)
{
	Template::Define("Test/Spawner", R"(<FX_Spawner_single meshCollision="true" collisionOffsetY="0.5" delayPerSpawn="0.1">
		<Object name="Point" position="2 4 3"/> <Object name="effect" active="false" position="0 0 0"/>
	</FX_Spawner_single>)");
	const Ref<FX_Spawner_single> spawner = Template::Make("Test/Spawner")->Get<FX_Spawner_single>();
	// Twelve frames are .2 seconds, enough for the spawn delay of .1. The copy takes x and z from
	// Point, while its height is the ground's 0 plus the offset of .5.
	for(int i = 0; i < 12; ++i)
		World::Frame(1 / 60.f);
	EXPECT_EQ(spawner->effectLoaded.at(0)->Position(), Vec3(2, .5f, 3));
}

} // namespace Tavro
