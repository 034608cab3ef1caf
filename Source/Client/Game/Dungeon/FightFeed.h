#pragma once

#include "GameLogic/Log/FlowLogNodes.h"

#include <deque>

namespace Tavro {

/// The steps of one kind of fight on their way to the screen, and how that fight stood after the step shown last.
/// They come in batches and leave one by one, each a second after it was made, so that a late batch stops nothing.
class FightFeed {
public:
	using Step = std::shared_ptr<DungeonLogNode>;
	static constexpr uint64_t Delay = 1000;

	/// The newest that ever came, shown or not.
	Step Last;
	std::shared_ptr<SharedInstance> Snapshot;

	void Push(const std::vector<Step> &steps);
	/// The oldest, once its time has come. A step from the future doesn't hold the others up.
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
