#include "Client/Game/Dungeon/FightFeed.h"

#include "Utils/TavroTime.h"

namespace Tavro {

void FightFeed::Push(const std::vector<Step> &steps)
{
	for(const Step &step : steps)
		if(step)
			_queue.push_back(Last = step);
}

FightFeed::Step FightFeed::Pop()
{
	// Unsigned: for a step stamped in the future the difference wraps around, and it is released at once.
	if(_queue.empty() || TavroTime::UtcNowULong() - _queue.front()->CurTick < Delay)
		return nullptr;
	Step step = std::move(_queue.front());
	_queue.pop_front();
	return step;
}

void FightFeed::Clear()
{
	_queue.clear();
	Last = nullptr;
}

void FightFeed::UpdateSnapshot(const Step &step, SharedInstanceCategory expected)
{
	if(step && step->SharedInstance)
		Snapshot = step->SharedInstance->GetClassType() == expected ? step->SharedInstance : nullptr;
}

} // namespace Tavro
