#pragma once

#include <ctime>

namespace Tavro {

/// The milliseconds that this thread has worked, whatever else the machine does.
inline double ThreadTime()
{
	timespec now;
	clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
	return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

} // namespace Tavro
