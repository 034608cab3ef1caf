/*
 * Passes tasks from any thread to the caller of Update, first in, first out; one mutex guards the
 * queue.
 */
#include "SocketConnection/MainThreadDispatcher.h"

#include "Utils/TavroException.h"

namespace Tavro {

void MainThreadDispatcher::Push(std::shared_ptr<ITavroTask> task)
{
	if(!task)
		throw TavroException("invalid task type");
	const std::lock_guard guard(_lock);
	_taskQueue.push(std::move(task));
}

void MainThreadDispatcher::Push(std::function<void()> task)
{
	struct Call : ITavroTask {
		explicit Call(std::function<void()> call) : call(std::move(call)) {}
		void Process() override { call(); }
		std::function<void()> call;
	};
	// An empty function becomes a null task, which the other overload rejects here, in the pushing
	// thread, instead of failing later in Update.
	Push(task ? std::make_shared<Call>(std::move(task)) : nullptr);
}

std::shared_ptr<ITavroTask> MainThreadDispatcher::TryPop()
{
	const std::lock_guard guard(_lock);
	if(_taskQueue.empty())
		return nullptr;
	auto task = std::move(_taskQueue.front());
	_taskQueue.pop();
	return task;
}

void MainThreadDispatcher::Update()
{
	// TryPop has released the lock before a task runs, so the task may itself call Push.
	for(int i = 0; i < TasksPerFrame; ++i)
		if(const auto task = TryPop())
			task->Process();
		else
			return;
}

} // namespace Tavro
