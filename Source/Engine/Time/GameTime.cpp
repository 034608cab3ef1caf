/*
 * Moves the clock on by a frame and pays out the game time gathered so far in fixed steps,
 * carrying the rest over.
 */
#include "Engine/Time/GameTime.h"

#include "Utils/DeviceClock.h"

#include <algorithm>

namespace Tavro {

float GameTime::Scale = 1, GameTime::Step = 0, GameTime::RealStep = 0;
double GameTime::Now = 0, GameTime::RealNow = 0;
float GameTime::untilFixedStep = 0;
unsigned GameTime::Frame = 0, GameTime::FixedSteps = 0;

void GameTime::Advance(float realSeconds)
{
	++Frame;
	if(DeviceClock::IsStopped())
		DeviceClock::Advance(std::chrono::duration_cast<TimeSpan>(std::chrono::duration<float>(realSeconds)));
	RealStep = realSeconds;
	RealNow += realSeconds;
	// At a scale of 2, a frame of 2 seconds adds 2/3 here but 2 to RealNow.
	Step = std::min(realSeconds, LongestStep) * Scale;
	Now += Step;
	untilFixedStep += Step;
}

bool GameTime::TakeFixedStep()
{
	// The tolerance lets a sum that rounding left just below a step still count.
	if(untilFixedStep < FixedStep - 1e-5f)
		return false;
	untilFixedStep -= FixedStep;
	++FixedSteps;
	return true;
}

} // namespace Tavro
