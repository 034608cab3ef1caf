#pragma once

#include "GameLogic/Log/FlowLogNodes.h"

#include <deque>

namespace Tavro {

/// The queue of one kind of fight's steps, and the fight's state after the step shown last. Steps arrive in batches and are
/// released one by one, each a second after its timestamp, so that a late batch causes no stall.
class FightFeed {
public:
	using Step = std::shared_ptr<DungeonLogNode>;
	static constexpr uint64_t Delay = 1000;

	/// The newest that ever came, shown or not.
	Step Last;
	std::shared_ptr<SharedInstance> Snapshot;

	void Push(const std::vector<Step> &steps);
	/// Removes the oldest step once it is due. A step stamped in the future is released at once.
	Step Pop();
	/// The oldest, whether its time has come or not.
	Step First() const { return _queue.empty() ? nullptr : _queue.front(); }
	int Count() const { return int(_queue.size()); }
	void Clear();
	/// Keeps the snapshot that came with a step. One of another kind of fight than expected leaves none.
	void UpdateSnapshot(const Step &step, SharedInstanceCategory expected);

private:
	std::deque<Step> _queue;
};

} // namespace Tavro
