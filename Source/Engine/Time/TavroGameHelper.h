#pragma once

#include "Engine/Time/Routine.h"

#include <cstdint>

namespace Tavro {

/// The short spans that routines wait for all over the client. Times are rounded to them, so that whoever waits a
/// thirtieth of a second waits the same as everybody else.
class TavroGameHelper {
public:
	static constexpr Wait WaitForTwoSeconds = Seconds(2), WaitForOneSecond = Seconds(1), WaitForOneHalfSecond = Seconds(.5f),
	                      WaitForOneQuarterSecond = Seconds(.25f), WaitForOneTenthSecond = Seconds(.1f),
	                      WaitForOneTwentiethSecond = Seconds(.05f), WaitForOneThirtiethSecond = Seconds(.033f),
	                      WaitForOneSixtiethSecond = Seconds(.016f);

	/// No time at all still lasts a sixtieth of a second.
	static constexpr Wait WaitForMilliseconds(uint64_t time) { return Seconds((time ? time : 16) * .001f); }
	/// In whole milliseconds, cut off.
	static constexpr Wait WaitForSeconds(float time) { return WaitForMilliseconds(time > 0 ? uint64_t(time * 1000) : 0); }
};

} // namespace Tavro
