#pragma once

#include "Utils/ITavroInit.h"
#include "Utils/Singleton.h"

#include <functional>
#include <memory>
#include <mutex>
#include <queue>

namespace Tavro {

/// A queue of tasks from other threads for the main thread, which alone may touch the game. Tasks run in order, a limited batch
/// in each frame.
class MainThreadDispatcher : public Singleton<MainThreadDispatcher>, public ITavroInit {
public:
	static constexpr int TasksPerFrame = 10;

	/// Thread-safe.
	void Push(std::shared_ptr<ITavroTask> task);
	void Push(std::function<void()> task);
	/// The oldest task; null when the queue is empty.
	std::shared_ptr<ITavroTask> TryPop();

	void Awake() override {}
	void Start() override {}
	/// A task that throws ends this frame's batch; the rest run in the next frame.
	void Update() override;
	void Destroy() override {}

private:
	std::mutex _lock;
	std::queue<std::shared_ptr<ITavroTask>> _taskQueue;
};

} // namespace Tavro
