#pragma once

#include "Utils/Callback.h"

namespace Tavro {

/// Work that goes on over several frames: somebody shows its progress, somebody waits for its end.
class AsyncOperation {
public:
	/// 0 to 1.
	float Progress() const { return _progress; }
	bool IsDone() const { return _done; }
	/// Called on the frame in which it ends, at once when it has ended.
	void OnComplete(Callback<> then)
	{
		if(_done)
			then();
		else
			_completed.Add(std::move(then));
	}

	/// For whoever does the work.
	void Advance(float progress) { _progress = progress; }
	void Finish()
	{
		_progress = 1;
		_done = true;
		_completed();
		_completed.Clear();
	}

private:
	float _progress = 0;
	bool _done = false;
	Event<> _completed;
};

} // namespace Tavro
