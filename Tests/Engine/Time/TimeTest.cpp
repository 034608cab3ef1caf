/*
 * Checks how game time drives routines, delayed calls and tweens, by stepping the world by hand
 * with World::Frame and World::Run instead of waiting. Routines and delayed calls leave letters in
 * the log of a Walker, so one string shows both what ran and in which order. The fixture gives
 * each test an object with a Runner on it, seen as a Walker. The rules for short waits in
 * TavroGameHelper are checked while compiling.
 */
#include "Engine/EngineTest.h"
#include "Engine/Time/GameTime.h"
#include "Engine/Time/TavroGameHelper.h"
#include "Engine/Time/Tween.h"
#include "Utils/DeviceClock.h"

using namespace Tavro;
using namespace std::chrono_literals;

namespace {
class Walker : public Component {
public:
	void Describe(Description &d) override;
	Routine Walk()
	{
		log += "a";
		co_await Wash(2);
		log += "b";
		co_await Seconds(.05f);
		log += "c";
		co_await NextFixedStep();
		log += "d";
		co_await Until([this] { return go; });
		log += "e";
	}
	// Awaited from Walk, it runs at once up to its own first wait, so "1" follows "a" without a
	// frame. With times 2 it waits one frame, and Walk goes on to "b" within that same frame.
	Routine Wash(int times)
	{
		log += "1";
		for(int i = 1; i < times; ++i) {
			co_await NextFrame();
			log += "2";
		}
	}
	// The first exception crosses the co_await and is caught here; the second leaves the routine,
	// which ends it and counts as one failure.
	Routine Fail()
	{
		try {
			co_await Throw();
		}
		catch(const std::runtime_error &) {
			log += "caught";
		}
		co_await Throw();
		log += "never";
	}
	Routine Throw()
	{
		co_await NextFrame();
		throw std::runtime_error("on purpose");
	}
	Routine Follow(RoutineHandle other)
	{
		co_await other;
		log += "followed";
	}
	Routine End()
	{
		co_await NextFrame();
		// Destroying the owner does not cut the running step short: the code goes on to its next
		// co_await and is not resumed after that.
		Owner().DestroyNow();
		last = "after the end";
		co_await NextFrame();
		last = "never";
	}
	void Knock() { log += "k"; }
	virtual void Close() { log += "base"; }

	std::string log;
	bool go = false;
	// Static, because End writes it after its own component has been destroyed.
	static inline std::string last;
};
DESCRIBE(Walker, Component, Knock)

class Runner : public Walker {
public:
	void Describe(Description &d) override;
	void Close() override { log += "derived"; }
};
DESCRIBE(Runner, Walker)
} // namespace

class Time : public EngineTest {
protected:
	void TearDown() override
	{
		EngineTest::TearDown();
		// Scale is static, so a test that changes it would speed up the ones after it.
		GameTime::Scale = 1;
	}
	Object &object = Object::Make("object");
	Walker &w = object.Add<Runner>();
};

TEST_F(Time, RoutinesWait)
{
	RoutineHandle walk = w.StartRoutine(w.Walk());
	w.StartRoutine(w.Follow(walk));
	EXPECT_EQ(w.log, "a1") << "the first step belongs to the start";
	World::Frame(.001f);
	EXPECT_EQ(w.log, "a12b");
	// Seven frames of .007 make .049, just short of the .05 that Walk waits for; the next .001
	// completes it.
	World::Run(.049f, .007f);
	EXPECT_EQ(w.log, "a12b");
	World::Frame(.001f);
	EXPECT_EQ(w.log, "a12bc");
	// As long as one fixed step (see the 6000 steps in 120 seconds below), so a step falls into
	// this frame.
	World::Frame(.02f);
	EXPECT_EQ(w.log, "a12bcd");
	World::Run(1);
	EXPECT_TRUE(w.log == "a12bcd" && walk.IsRunning());
	w.go = true;
	// Walk ends in this frame, and Follow, which awaits its handle, goes on in the same one.
	World::Frame(.01f);
	EXPECT_EQ(w.log, "a12bcdefollowed");
	EXPECT_FALSE(walk.IsRunning());
}

TEST_F(Time, RoutinesEndWithTheirObject)
{
	RoutineHandle fail = w.StartRoutine(w.Fail());
	World::Run(.1f);
	EXPECT_TRUE(w.log == "caught" && !fail && Failures() == 1);

	w.log.clear();
	RoutineHandle walk = w.StartRoutine(w.Walk());
	w.SetEnabled(false);
	World::Frame(.01f);
	EXPECT_EQ(w.log, "a12b") << "its own switch leaves them alone";
	object.SetActive(false);
	// An inactive object ends its routines and refuses new ones. The refused Walk does not even
	// write its "a", as the unchanged log shows further down.
	EXPECT_TRUE(!walk && !w.StartRoutine(w.Walk()));
	object.SetActive(true);
	World::Run(.2f);
	EXPECT_EQ(w.log, "a12b");

	w.StartRoutine(w.End());
	World::Run(.1f);
	EXPECT_EQ(Walker::last, "after the end");
}

TEST_F(Time, DelayedCalls)
{
	// Close goes by member pointer, and the call reaches the override in Runner. Knock can go by
	// name too, because DESCRIBE lists it.
	w.InvokeAfter(&Walker::Close, 0);
	w.InvokeAfter("Knock", .1f);
	EXPECT_TRUE(w.IsInvoking(&Walker::Knock) && w.log.empty());
	object.SetActive(false);
	World::Frame(.01f);
	EXPECT_EQ(w.log, "derived") << "0 is the next frame; an inactive object answers too, with its own operation";
	World::Run(.1f, .01f);
	EXPECT_TRUE(w.log == "derivedk" && !w.IsInvoking(&Walker::Knock));

	w.log.clear();
	// The calls fall due at 0, .1, .2 and .3, so .35 seconds hold four. Cancelling by name also
	// ends what was started by pointer.
	w.InvokeRepeating(&Walker::Knock, 0, .1f);
	World::Run(.35f, .01f);
	EXPECT_EQ(w.log, "kkkk");
	w.CancelInvoke("Knock");
	w.InvokeAfter("Nothing", 0);
	World::Run(.3f, .01f);
	EXPECT_EQ(w.log, "kkkk");
}

TEST_F(Time, RunsAtItsScaleInEqualSteps)
{
	struct Counter : Component {
		void OnFixedStep() override { ++steps; }
		int steps = 0;
	};
	auto &counter = object.Add<Counter>();
	GameTime::Scale = 2;
	double start = GameTime::Now;
	DateTime now = DeviceClock::UtcNow();
	DeviceClock::Stop(now);
	// 60 seconds of frames move the stopped device clock by 60 seconds, but game time by 120 at
	// scale 2, which is 6000 fixed steps of .02.
	World::Run(60, 1 / 30.f);
	EXPECT_NEAR((DeviceClock::UtcNow() - now) / 1ms, 60000, 1);
	DeviceClock::Resume();
	EXPECT_NEAR(GameTime::Now - start, 120, .01);
	EXPECT_NEAR(counter.steps, 6000, 1);
	// Taken in full, 10 seconds at scale 2 would add 1000 steps; the bound leaves room for about
	// 40.
	World::Frame(10);
	EXPECT_LT(counter.steps, 6040) << "after a long pause nothing jumps";
}

TEST_F(Time, Tweens)
{
	std::string done;
	// Copies the text into the callback, since the parameter is gone when the tween ends; done is
	// shared by reference.
	auto say = [&](std::string what) { return Callback<>(&w, [&done, what] { done += what; }); };
	Object &other = Object::Make("other");
	other.SetActive(false);
	Tween::MoveLocal(other, {10, 0, 0}, .1f).SetDelay(.1f).OnComplete(say("moved "));
	// Two passes, there and back: alpha is .5 at .05, 0 at .1 and 1 again at .2. Elapsed counts
	// within one pass, so .05 of .1 gives .5.
	Tween fade = Tween::Alpha(object, 0, .1f).SetLoops(2, true).OnComplete(say("faded "));
	Tween::Call(w, .15f, say("called "));
	float value = 0;
	Tween::Value(w, 0, 8, .1f, [&](float v) { value = v; }).SetEase(Ease::InCubic);
	EXPECT_TRUE(Tween::IsRunning(object) && Tween::IsRunning(w) && Tween::IsRunning(other));
	World::Run(.05f, .01f);
	// Halfway through, InCubic gives .5 * .5 * .5 = .125, and 8 times that is 1.
	EXPECT_NEAR(value, 1, .01f);
	EXPECT_NEAR(object.Alpha, .5f, .01f);
	EXPECT_NEAR(fade.Elapsed(), .5f, .01f);
	World::Run(.1f, .01f);
	// At .15 the delay of .1 is over and half of the move is done, although the object is
	// inactive.
	EXPECT_NEAR(other.LocalPosition().x, 5, .01f);
	EXPECT_EQ(value, 8);
	World::Run(.1f, .01f);
	EXPECT_EQ(done, "called moved faded ");
	EXPECT_TRUE(object.Alpha == 1 && !fade.IsRunning() && !Tween::IsRunning(object));

	Tween::Scale(other, 2, .1f).OnComplete(say("never"));
	Tween::Cancel(other);
	// Complete jumps to the end and calls back at once, whereas a cancelled tween, or one whose
	// object is destroyed, drops its callback.
	Tween::Scale(other, 3, 1).OnComplete(say("at once ")).Complete();
	Tween::Scale(object, 2, .1f).OnComplete(say("never"));
	object.DestroyNow();
	World::Run(.2f);
	EXPECT_EQ(other.LocalScale(), Vec3(3, 3, 3));
	EXPECT_EQ(done, "called moved faded at once ");
}

TEST_F(Time, ATweenWhoseStepFailsEnds)
{
	int completed = 0;
	// The first exception ends the tween, so there is one failure and not one per frame;
	// OnComplete is still called, once.
	const Tween tween =
	    Tween::Value(w, 0, 1, .1f, [](float) { throw std::runtime_error("spoiled"); }).OnComplete({&w, [&] { ++completed; }});
	World::Run(1);
	EXPECT_FALSE(tween.IsRunning());
	EXPECT_EQ(completed, 1);
	EXPECT_EQ(Failures(), 1);
}

TEST_F(Time, EasingsBeginAndEndInPlace)
{
	// Runs up to InOutBack by number, so an easing placed after it in the enum would go unchecked.
	for(int i = 1; i <= int(Ease::InOutBack); ++i) {
		Ease ease = Ease(i);
		SCOPED_TRACE(i);
		EXPECT_EQ(Eased(ease, 0), 0);
		EXPECT_EQ(Eased(ease, 1), 1);
		EXPECT_NEAR(Eased(ease, .001f), 0, .05f);
		EXPECT_NEAR(Eased(ease, .999f), 1, .05f);
	}
	EXPECT_NEAR(Eased(Ease::OutQuad, .5f), .75f, 1e-6);
	EXPECT_NEAR(Eased(Ease::InQuad, .5f), .25f, 1e-6);
	// In the first half the curve is 16 * t^5, and .25 gives 16 / 1024 = 1 / 64.
	EXPECT_NEAR(Eased(Ease::InOutQuint, .25f), .5f / 32, 1e-6);
	EXPECT_LT(Eased(Ease::InBack, .3f), 0);
}

static_assert(TavroGameHelper::WaitForSeconds(0) == TavroGameHelper::WaitForOneSixtiethSecond &&
              TavroGameHelper::WaitForSeconds(-1) == TavroGameHelper::WaitForMilliseconds(0) &&
              TavroGameHelper::WaitForSeconds(.0169f) == TavroGameHelper::WaitForOneSixtiethSecond &&
              TavroGameHelper::WaitForSeconds(.0335f) == TavroGameHelper::WaitForOneThirtiethSecond &&
              TavroGameHelper::WaitForSeconds(.033f) == TavroGameHelper::WaitForOneThirtiethSecond &&
              TavroGameHelper::WaitForSeconds(1.9999f) == Seconds(1999 * .001f) &&
              TavroGameHelper::WaitForMilliseconds(17) == Seconds(17 * .001f) &&
              TavroGameHelper::WaitForMilliseconds(2000) == TavroGameHelper::WaitForTwoSeconds);
