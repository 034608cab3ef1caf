#pragma once

#include "Utils/TavroTime.h"

#include <algorithm>

namespace Tavro {

/// A polled countdown on the game's clock, used for a dungeon's pause after a stage. Once expired it stays so until it is stopped
/// or restarted.
class TavroTimer {
public:
	bool IsActive() const { return _isActive; }
	bool IsOver() const { return _isActive && _remainTick == 0; }

	/// Pass `now` if the clock has been read already.
	void StartTimer(uint64_t remainTick, uint64_t now = TavroTime::UtcNowULong())
	{
		_remainTick = remainTick;
		_curTick = now;
		_isActive = true;
	}
	void StopTimer()
	{
		_remainTick = 0;
		_isActive = false;
	}
	void Tick(uint64_t now = TavroTime::UtcNowULong())
	{
		if(!_isActive || _remainTick == 0)
			return;
		_remainTick -= std::min(ElapsedMs(now, _curTick), _remainTick);
		_curTick = now;
	}

private:
	bool _isActive = false;
	uint64_t _remainTick = 0;
	/// When it was started or last asked, in milliseconds since 1970.
	uint64_t _curTick = 0;
};

} // namespace Tavro
