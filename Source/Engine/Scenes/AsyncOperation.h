#pragma once

#include "Utils/Callback.h"

namespace Tavro {

/// An operation that takes several frames, with progress and a completion callback.
class AsyncOperation {
public:
	/// 0 to 1.
	float Progress() const { return _progress; }
	bool IsDone() const { return _done; }
	/// The callback runs in the frame in which the operation ends, or at once if it has ended.
	void OnComplete(Callback<> then)
	{
		if(_done)
			then();
		else
			_completed.Add(std::move(then));
	}

	/// For the code that performs the operation.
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
