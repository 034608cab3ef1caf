/*
 * Hands each log line to the living recorders whose severity limit admits it. A recorder enters
 * the shared list when constructed and leaves it when destroyed. One mutex guards the list and the
 * lines of all recorders, so none can vanish while Record walks the list.
 */
#include "Utils/LogRecorder.h"

#include <mutex>
#include <vector>

namespace Tavro {

namespace {

struct Recorders {
	std::mutex Lock;
	std::vector<LogRecorder *> All;
};

/// Never destroyed: lines are written until the very end of the program.
Recorders &Present()
{
	static Recorders &recorders = *new Recorders;
	return recorders;
}

} // namespace

LogRecorder::LogRecorder(LogChannel least) : _least(least)
{
	const std::lock_guard guard(Present().Lock);
	Present().All.push_back(this);
}

LogRecorder::~LogRecorder()
{
	const std::lock_guard guard(Present().Lock);
	std::erase(Present().All, this);
}

std::deque<LogRecorder::Line> LogRecorder::Lines() const
{
	const std::lock_guard guard(Present().Lock);
	// The copy is finished before the guard unlocks.
	return _lines;
}

void LogRecorder::Clear()
{
	const std::lock_guard guard(Present().Lock);
	_lines.clear();
}

void LogRecorder::Record(LogChannel channel, std::string_view text)
{
	const std::lock_guard guard(Present().Lock);
	for(LogRecorder *recorder : Present().All) {
		if(channel < recorder->_least)
			continue;
		// A full recorder drops its oldest line first, so it stays at 1000.
		if(recorder->_lines.size() == MostLines)
			recorder->_lines.pop_front();
		recorder->_lines.push_back({channel, std::string(text)});
	}
}

} // namespace Tavro
