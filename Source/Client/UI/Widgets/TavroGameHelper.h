#pragma once

#include "Engine/Time/Routine.h"

#include <cstdint>

namespace Tavro {

/// The waits of the screens' routines, in game time. None is shorter than a frame.
class TavroGameHelper {
public:
	static constexpr Wait WaitForTwoSeconds = Seconds(2);
	static constexpr Wait WaitForOneSecond = Seconds(1);
	static constexpr Wait WaitForOneHalfSecond = Seconds(.5f);
	static constexpr Wait WaitForOneQuarterSecond = Seconds(.25f);
	static constexpr Wait WaitForOneTenthSecond = Seconds(.1f);
	static constexpr Wait WaitForOneTwentiethSecond = Seconds(.05f);
	static constexpr Wait WaitForOneThirtiethSecond = Seconds(.033f);
	static constexpr Wait WaitForOneSixtiethSecond = Seconds(.016f);

	static constexpr Wait WaitForMilliseconds(uint64_t deltaTime) { return Seconds((deltaTime ? deltaTime : 16) / 1000.f); }
	/// Cut down to whole milliseconds.
	static constexpr Wait WaitForSeconds(float delta) { return delta <= 0 ? WaitForOneSixtiethSecond : WaitForMilliseconds(uint64_t(delta * 1000)); }
};

} // namespace Tavro
