#pragma once

#include <ctime>

namespace Tavro {

/// The CPU time of this thread in milliseconds, which other programs on the machine hardly affect.
inline double ThreadTime()
{
	timespec now;
	clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
	return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

} // namespace Tavro
