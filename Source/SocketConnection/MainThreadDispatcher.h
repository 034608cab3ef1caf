#pragma once

#include "Utils/ITavroInit.h"
#include "Utils/Singleton.h"

#include <functional>
#include <memory>
#include <mutex>
#include <queue>

namespace Tavro {

/// Brings work from other threads to the main thread, which alone may touch the game. It runs in the order in which it
/// came, a little in each frame.
class MainThreadDispatcher : public Singleton<MainThreadDispatcher>, public ITavroInit {
public:
	static constexpr int TasksPerFrame = 10;

	/// From any thread.
	void Push(std::shared_ptr<ITavroTask> task);
	void Push(std::function<void()> task);
	/// The oldest; none when there is none.
	std::shared_ptr<ITavroTask> TryPop();

	void Awake() override {}
	void Start() override {}
	/// A task that fails ends the frame's share; those behind it wait for the next one.
	void Update() override;
	void Destroy() override {}

private:
	std::mutex _lock;
	std::queue<std::shared_ptr<ITavroTask>> _taskQueue;
};

} // namespace Tavro
