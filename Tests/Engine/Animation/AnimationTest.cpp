/*
 * Plays clips, animators, timelines and shakes on small definitions kept in memory and steps the
 * world by hand, so each moment has a known result. Clip calls, state behaviours and a track mixer
 * all append words to one shared string, and the tests compare it as text to check the order of
 * events. The fixture clears that log, defines the animations and then builds the canvas that they
 * move. Reading the log through the fixture also empties it, so a check sees just what happened
 * since the last reading.
 */
#include "Engine/Animation/AnimationFiles.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Animation/ClipPlayer.h"
#include "Engine/Animation/Shaker.h"
#include "Engine/Animation/TimelinePlayer.h"
#include "Engine/EngineTest.h"
#include "Engine/Rendering/FigureBody.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Image.h"

namespace Tavro {

namespace {

std::string heard;

/// Records the calls of clips, states and timelines.
struct Listener : Component {
	void Describe(Description &d) override;
	void Tell(std::string word) { heard += word + " "; }
	// The clip "gone" calls this while its own player is running, so the player has to cope with
	// losing its object in the middle of a step.
	void Vanish() { Owner().DestroyNow(); }
	void Hide() { Owner().SetActive(false); }
};
DESCRIBE(Listener, Component, Tell, Vanish, Hide)

struct LoudState : StateBehaviour {
	void OnStateEnter(Animator &a) override { heard += "+" + a.State() + " "; }
	void OnStateUpdate(Animator &a) override { _most = std::max(_most, a.StateTime()); }
	// State time counts in lengths of the clip, so `!` marks a state that was updated at 1 or
	// later. "Shaken" uses a clip of .2 s and is left as `-Shaken!` once that has passed.
	void OnStateExit(Animator &a) override { heard += "-" + a.State() + (_most >= 1 ? "! " : " "); }
	float _most = 0;
};
const bool loud = StateBehaviour::Register<LoudState>("LoudState");

struct WordBehaviour : TimelineBehaviour {
	void Describe(Description &d) override{DESCRIBE_FIELDS(WordBehaviour, Word, Force)} std::string Word;
	float Force = 1;
};
struct WordMixer : TimelineMixer {
	void OnStart() override { heard += "start "; }
	void OnFrame() override
	{
		// Taking the word out lets a clip be heard once, although it is shown for many frames.
		// When the same run passes it again, the word is already empty.
		for(Input &input : Inputs)
			if(auto &word = static_cast<WordBehaviour &>(*input.Behaviour); input.Weight > 0 && !word.Word.empty())
				heard += std::exchange(word.Word, "") + " ";
	}
	void OnStop() override { heard += "end "; }
};
const TrackKind words("WordTrack", TrackKind::Of<WordBehaviour, WordMixer>());

class AnimationTest : public EngineTest {
protected:
	void SetUp() override
	{
		heard.clear();
		// The clip name `short_*` is a pattern that serves both "short_a" and "short_b".
		// `Level=0|2` accepts either number, and `&gt;` is how XML writes the greater-than sign.
		AnimationFiles::Define("Test", R"xml(<Animations>
	<Clip name="open"> <Scale keys="0 .5, 1 1"/> <Fade of="Text" keys="0 0, .5 1 Linear"/> <Switch of="Star" keys="0 false, .75 true hold"/>
		<Tint of="Text" keys="0 #000000, 1 #ffffff Linear"/> <Call at="0" do="Tell(begun)"/> <Call at="1" do="Tell(open)"/> </Clip>
	<Clip name="turn" loop="true"> <Turn keys="0 0, 1 90 Linear"/> <Call at=".5" do="Tell(half)"/> </Clip>
	<Clip name="go" length="1"> <Move keys="0 0 0, 1 10 20 Linear"/> </Clip>
	<Clip name="gone"> <Call at=".1" do="Vanish"/> </Clip>
	<Clip name="short_*" length=".2"/>
	<Animator name="door" ints="Level" bools="IsOpen" triggers="knock kick" floats="Pace=2">
		<State name="Closed" clip="short_a" is="LoudState" when="!IsOpen"/>
		<State name="Wide" is="LoudState" when="IsOpen Level&gt;1"/>
		<State name="Open" clip="go" when="IsOpen" speed="Pace" is="LoudState"/>
		<State name="Shaken" clip="short_b" when="knock Level=0|2" then="Closed" is="LoudState"/>
	</Animator>
	<Timeline name="story" length="2">
		<WordTrack> <Clip at=".5" length=".5" easeIn=".25" word="one"/> <Clip at="1.5" length=".25" word="two" force="3"/> </WordTrack>
		<ActivationTrack of="Star"> <Clip at="1" length=".5"/> </ActivationTrack>
		<AnimationTrack> <Clip at="1" length=".5" clip="go"/> </AnimationTrack>
		<Signal at="1.25" name="ring" do="Tell(bell)"/>
	</Timeline>
</Animations>)xml");
		// The root carries the `Listener`, so the calls in the clips reach it. "Star" begins
		// inactive, which makes it visible when a track switches it on.
		Made = Template::Make(
		    Define(R"(<Canvas is="Listener"> <Image name="Text"/> <Image name="Star" active="false"/> </Canvas>)"));
	}
	static std::string Define(const std::string &text)
	{
		Template::Define("AnimationTest", text);
		return "AnimationTest";
	}
	std::string Heard() { return std::exchange(heard, ""); }

	Ref<Object> Made;
};

} // namespace

TEST_F(AnimationTest, CurvesGoThroughTheirKeys)
{
	// Outside its keys a curve keeps the first or last value. Between keys it eases unless told
	// otherwise: a quarter of the way from 0 to 1 gives 3 * .0625 - 2 * .015625 = .15625, where
	// `Linear` gives .25. With `hold` the old value stays until the time of the next key.
	const struct {
		const char *keys;
		float at, value;
	} cases[] = {{"0 1, 2 3", -1, 1},
	             {"0 1, 2 3", 1, 2},
	             {"0 1, 2 3", 5, 3},
	             {"0 0, 1 1, 2 0", 1, 1},
	             {"0 0, 1 1", .25f, .15625f},
	             {"0 0, 1 1 Linear", .25f, .25f},
	             {"0 0, 1 1 hold", .99f, 0},
	             {"0 0, 1 1 hold", 1, 1},
	             // A rising curve does not slow down at a key.
	             {"0 0, 1 1, 2 2, 3 3", 1.5f, 1.5f},
	             {"0 0, 1 1, 3 1, 4 0", 2, 1}};
	for(const auto &one : cases) {
		Curve curve;
		ReadValue(curve, one.keys);
		EXPECT_NEAR(curve.At(one.at), one.value, 1e-5f) << one.keys << " at " << one.at;
	}
	// Rules broken here: there must be a key, each time needs one value that is a number, times
	// must not go back, and the easing must be known.
	for(const char *wrong : {"", "0", "0 a", "1 0, 0 1", "0 1 2", "0 1, 1 2 3", "0 1 OutNowhere"}) {
		Curve curve;
		EXPECT_ANY_THROW(ReadValue(curve, wrong)) << wrong;
	}
}

TEST_F(AnimationTest, ClipsMoveWhatTheyName)
{
	auto &player = Made->Add<ClipPlayer>();
	Object &text = *Made->Child("Text"), &star = *Made->Child("Star");
	EXPECT_TRUE(player.Play("open"));
	EXPECT_EQ(Made->Scale, (Vec2{.5f, .5f})) << "the first moment is there at once";
	EXPECT_EQ(Heard(), "begun ");
	player.SetSpeed("open", .5f);
	// Half speed brings the clip to .5 after one second: the scale is halfway from .5 to 1, the
	// fade is complete, half of 255 rounds to 128, and the star still waits for .75. Steps of .125
	// are exact in binary, so rounding cannot shift a key.
	World::Run(1, .125f);
	EXPECT_FLOAT_EQ(Made->Scale.x, .75f);
	EXPECT_FLOAT_EQ(text.Alpha, 1);
	EXPECT_EQ(text.Get<Image>()->Color, (Color{128, 128, 128}));
	EXPECT_FALSE(star.IsActive());
	player.Queue("turn");
	EXPECT_TRUE(player.IsPlaying("open") && !player.IsPlaying("turn"));
	World::Run(1, .125f);
	EXPECT_EQ(Heard(), "open ");
	EXPECT_TRUE(star.IsActive() && player.IsPlaying("turn"));
	// The looping clip lasts 1 s, so 2.75 s pass its call at .5 three times and end at .75 * 90 =
	// 67.5 degrees.
	World::Run(2.75f, .125f);
	EXPECT_NEAR(Made->Turn, 67.5f, 1e-3f);
	EXPECT_EQ(Heard(), "half half half ");
	player.Stop();
	World::Run(1, .125f);
	EXPECT_NEAR(Made->Turn, 67.5f, 1e-3f) << "all stays as it is";
	EXPECT_FALSE(player.IsPlaying() || player.Play("no such clip"));

	// On a 3D object the same clip sets the position relative to the parent.
	Object &thing = Object::Make("thing");
	// Starting away from zero shows that the keys replace the position and are not added to it.
	// The keys give no z, which ends at 0.
	thing.SetLocalPosition({1, 1, 1});
	thing.Add<ClipPlayer>().Play("go");
	World::Run(2, .125f);
	EXPECT_EQ(thing.LocalPosition(), Vec3(10, 20, 0));

	// The call destroys the canvas together with `player`, so that reference must not be used from
	// here on.
	player.Play("gone");
	World::Run(1, .125f);
	EXPECT_FALSE(Made);
	EXPECT_EQ(Failures(), 0);
}

TEST_F(AnimationTest, AnimatorsFollowTheirParameters)
{
	// Kept inactive so that the animator does not start before its graph and first parameters are
	// set.
	Made->SetActive(false);
	auto &animator = Made->Add<Animator>();
	animator.Graph = "door";
	EXPECT_TRUE(animator.HasParameter("IsOpen") && animator.HasParameter("Pace", ParameterKind::Float));
	EXPECT_FALSE(animator.HasParameter("Pace", ParameterKind::Integer) || animator.HasParameter("other"));
	animator.SetInteger("other", 3);
	EXPECT_EQ(animator.GetInteger("other"), 0);
	animator.SetBool("IsOpen", true);
	EXPECT_FALSE(animator.IsInitialized());
	Made->SetActive(true);
	EXPECT_EQ(animator.State(), "Open") << "what was set before counts";
	World::Run(.25f, .125f);
	EXPECT_FLOAT_EQ(animator.StateTime(), .5f) << "at the pace of its parameter";

	// Each step makes one change, then gives the animator a short frame to act on it. The first
	// log still holds the `+Open` of the start above. A knock at `Level` 1 does not fit "Shaken"
	// but stays pending, and takes effect once `Level` is 0. When that clip is over, `then` leads
	// to "Closed" although `IsOpen` is still set.
	const struct {
		std::function<void()> change;
		const char *state, *heard;
	} steps[] = {
	    {[&] { animator.SetInteger("Level", 2); }, "Wide", "+Open -Open +Wide "},
	    {[&] { animator.SetInteger("Level", 1); }, "Open", "-Wide +Open "},
	    {[&] { animator.SetTrigger("knock"); }, "Open", ""},
	    {[&] { animator.SetInteger("Level", 0); }, "Shaken", "-Open +Shaken "},
	    {[&] { World::Run(.25f, .125f); }, "Closed", "-Shaken! +Closed "},
	    // Its conditions held all the time, so it is not entered again.
	    {[&] { World::Run(.5f, .125f); }, "Closed", ""},
	    {[&] {
		     // `Level` is 0, so this knock would lead to "Shaken" if it were not taken back before
		     // the next frame.
		     animator.SetTrigger("knock");
		     animator.ResetTrigger("knock");
	     },
	     "Closed", ""},
	};
	for(const auto &step : steps) {
		step.change();
		World::Frame(.01f);
		EXPECT_EQ(animator.State(), step.state);
		EXPECT_EQ(Heard(), step.heard);
	}

	animator.Play("Open");
	World::Frame(.125f);
	animator.SetEnabled(false);
	World::Run(1, .125f);
	EXPECT_FLOAT_EQ(animator.StateTime(), .25f) << "frozen";
	animator.SetEnabled(true);
	EXPECT_EQ(animator.State(), "Open");
	// Disabling the component just paused it, but deactivating the object also resets the
	// parameters, so the next start finds `IsOpen` false.
	Made->SetActive(false);
	EXPECT_FALSE(animator.GetBool("IsOpen"));
	Made->SetActive(true);
	EXPECT_EQ(animator.State(), "Closed") << "from the beginning";

	auto &plain = Made->Add<Animator>();
	plain.SetInteger("State", 4);
	EXPECT_EQ(plain.GetInteger("State"), 4) << "without a graph it keeps what it is told";
}

TEST_F(AnimationTest, TimelinesTellWhenTheyStopHoweverTheyDo)
{
	Object &star = *Made->Child("Star");
	// Gives each run a new child with its own player. The child's name picks the timeline, and the
	// mode and listener are set before `Play` so that they apply from the beginning.
	auto make = [&](WrapMode mode) -> TimelinePlayer & {
		auto &player = Object::Make("story", &*Made).Add<TimelinePlayer>();
		player.WrapMode = mode;
		player.Stopped.Add({&player, [] { heard += "stopped "; }});
		player.Play();
		return player;
	};
	{
		const auto story = make(WrapMode::None).Timeline();
		ASSERT_EQ(story->Tracks.size(), 3u);
		const auto &said = static_cast<const WordBehaviour &>(*story->Tracks[0].Clips[1].Template);
		EXPECT_EQ(said.Word + std::to_string(int(said.Force)), "two3");
		EXPECT_FLOAT_EQ(story->Tracks[0].Clips[0].WeightAt(.625), .5f);
		World::Run(3, .125f);
		EXPECT_EQ(Heard(), "start one bell two end stopped ");
		EXPECT_EQ(said.Word, "two") << "a run changes only its own copy";
	}
	// Ways to end a run that has passed its length of 2 s; in each of them `end stopped` must be
	// heard exactly once. After 3.5 s the loop is at 1.5 of its second pass, beyond the signal at
	// 1.25, hence the second "bell".
	const struct {
		WrapMode mode;
		void (*end)(TimelinePlayer &);
		const char *heard;
	} cases[] = {
	    {WrapMode::Hold, [](TimelinePlayer &p) { p.Stop(); }, "start one bell two end stopped "},
	    {WrapMode::Loop, [](TimelinePlayer &p) { p.Stop(); }, "start one bell two bell end stopped "},
	    {WrapMode::Hold, [](TimelinePlayer &p) { p.Owner().SetActive(false); }, "start one bell two end stopped "},
	    {WrapMode::Hold, [](TimelinePlayer &p) { p.Owner().DestroyNow(); }, "start one bell two end stopped "},
	    {WrapMode::Hold,
	     [](TimelinePlayer &p) {
		     // Deactivates the object while the listeners are being told of the end, which must
		     // not tell them twice.
		     p.Stopped.Add({&p, [&p] { p.Owner().SetActive(false); }});
		     p.Stop();
	     },
	     "start one bell two end stopped "},
	    // `Play` at the end restarts it.
	    {WrapMode::Hold,
	     [](TimelinePlayer &p) {
		     p.Play();
		     World::Run(1.5f, .125f);
		     p.Stop();
	     },
	     "start one bell two bell end stopped "},
	};
	for(const auto &one : cases) {
		TimelinePlayer &player = make(one.mode);
		World::Run(3.5f, .125f);
		EXPECT_TRUE(player.IsPlaying());
		one.end(player);
		EXPECT_EQ(Heard(), one.heard);
	}

	TimelinePlayer &player = make(WrapMode::None);
	// Tracks count from 0 in the order of the XML, so 1 is the activation and 2 the animation.
	// Both clips run from 1 to 1.5: the star is on at 1.25 and off at 1.75, and half of "go" has
	// moved it by half of 10 and 20.
	player.Bind(1, star);
	player.Bind(2, star);
	World::Run(1.25f, .125f);
	EXPECT_TRUE(star.IsActive());
	World::Run(.5f, .125f);
	EXPECT_FALSE(star.IsActive());
	EXPECT_EQ(star.Offset, (Vec2{5, 10})) << "the clip was shown for half a second";

	// A listener of the end may restart it.
	Heard();
	player.Stopped.Add({&player, [&player] { player.Play(); }});
	World::Run(3, .125f);
	EXPECT_EQ(Heard(), "end stopped start one bell two end stopped start ");
	// Must come before `Stop`, or the listener would start the timeline again.
	player.Stopped.Clear();
	player.Stop();
	Heard();

	// An unknown timeline ends at once, so that nothing waits for its end forever.
	auto &unknown = Object::Make("unknown", &*Made).Add<TimelinePlayer>();
	unknown.Stopped.Add({&unknown, [] { heard += "stopped "; }});
	unknown.Play();
	World::Run(.25f, .125f);
	EXPECT_EQ(Heard(), "stopped ");
	EXPECT_EQ(Failures(), 0);
}

TEST_F(AnimationTest, MistakesAreCountedAndTheRestWorks)
{
	// Each text mixes three mistakes with valid parts. The second, for example, has a default that
	// is no integer, a condition on an undeclared parameter and a `then` without such a state.
	const struct {
		const char *text;
		int mistakes;
	} cases[] = {
	    {R"(<Clip name="x"> <Jump keys="0 1"/> <Fade keys="0 1"/> <Fade keys="0 1 2"/> <Move keys="0"/> </Clip>)", 3},
	    {R"(<Animator name="x" ints="a=b"> <State name="s" when="c"/> <State name="t" then="u"/> </Animator>)", 3},
	    {R"(<Timeline name="x"> <NoTrack/> <WordTrack> <Clip at="0" length="1" sword="a"/> <Clip force="much"/> <Clip word="a"/> </WordTrack> </Timeline>)",
	     3},
	};
	for(const auto &one : cases) {
		AnimationFiles::Define("Wrong", "<Animations>" + std::string(one.text) + "</Animations>");
		const int before = Template::mistakes;
		// Content is read when it is looked up, so the mistakes are counted here and not in
		// `Define`. The two kinds that the text does not hold add none.
		AnimationFiles::Find<Clip>("x");
		AnimationFiles::Find<AnimatorGraph>("x");
		AnimationFiles::Find<Timeline>("x");
		// Puts the shared counter back, so these planned mistakes do not disturb other checks.
		EXPECT_EQ(std::exchange(Template::mistakes, before) - before, one.mistakes) << one.text;
	}
	// Removes "x" again, because the test that looks up all names would otherwise find it.
	AnimationFiles::Define("Wrong", "<Animations/>");
}

TEST_F(AnimationTest, EverythingInTheContentCanBeRead)
{
	const int before = Template::mistakes;
	for(const std::string &name : AnimationFiles::Names("Clip"))
		EXPECT_TRUE(AnimationFiles::Find<Clip>(name)) << name;
	for(const std::string &name : AnimationFiles::Names("Animator"))
		EXPECT_FALSE(AnimationFiles::Find<AnimatorGraph>(name)->States.empty()) << name;
	EXPECT_EQ(Template::mistakes, before);

	// Each action that game code requests from a unit shows its own movement.
	Object &unit = *Template::Make("Models/Unit");
	Animator &animator = *unit.Get<Animator>();
	const Posture &posture = unit.Get<FigureBody>()->Look.Posture;
	for(const auto &[action, state] : {std::pair(1, "Strike"), {10, "Move"}, {11, "Stun"}, {21, "Casting"}, {201, "Dead"}}) {
		animator.SetInteger("ActionType", action);
		animator.SetTrigger("action");
		World::Run(.3f, .1f);
		EXPECT_EQ(animator.State(), state);
	}
	World::Run(1.5f, .1f);
	EXPECT_NEAR(posture.Fall, 86, 1);
	EXPECT_GE(animator.StateTime(), 1) << "game code waits for the end of the fall";
}

TEST_F(AnimationTest, ShakesEndWhereTheyBegan)
{
	Object &camera = Object::Make("camera");
	camera.SetLocalPosition({1, 2, 3});
	auto &shaker = camera.Add<Shaker>();
	// Two shakes move the camera at once: the first ends by itself, the second goes on until it is
	// stopped.
	const auto shake = shaker.Shake({ShakeType::OneShot, 1, 10, .1f, .3f, {1, 1, 1}, {5, 5, 5}});
	const auto lasting = shaker.Shake({ShakeType::Sustained, 1, 10, .1f, .3f, {1, 1, 1}, {}});
	World::Run(.2f, .05f);
	EXPECT_GT((camera.LocalPosition() - Vec3(1, 2, 3)).Length(), .01f);
	World::Run(1, .05f);
	EXPECT_TRUE(shake->IsFinished() && !lasting->IsFinished());
	lasting->Stop(0);
	World::Run(.1f, .05f);
	EXPECT_TRUE(lasting->IsFinished());
	EXPECT_LT((camera.LocalPosition() - Vec3(1, 2, 3)).Length(), 1e-4f);
}

} // namespace Tavro
