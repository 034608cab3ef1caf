#pragma once

#include "Engine/Time/Routine.h"

#include <cstdint>

namespace Tavro {

/// Timed waits for routines, rounded to whole milliseconds, so that equal delays are equal everywhere.
class TavroGameHelper {
public:
	static constexpr Wait WaitForTwoSeconds = Seconds(2), WaitForOneSecond = Seconds(1), WaitForOneHalfSecond = Seconds(.5f),
	                      WaitForOneQuarterSecond = Seconds(.25f), WaitForOneTenthSecond = Seconds(.1f),
	                      WaitForOneTwentiethSecond = Seconds(.05f), WaitForOneThirtiethSecond = Seconds(.033f),
	                      WaitForOneSixtiethSecond = Seconds(.016f);

	/// A time of 0 waits 16 ms.
	static constexpr Wait WaitForMilliseconds(uint64_t time) { return Seconds((time ? time : 16) * .001f); }
	/// Truncated to whole milliseconds.
	static constexpr Wait WaitForSeconds(float time) { return WaitForMilliseconds(time > 0 ? uint64_t(time * 1000) : 0); }
};

} // namespace Tavro
