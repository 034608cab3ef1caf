#pragma once

#include "Utils/Callback.h"

namespace Tavro {

/// The callbacks of a request. Written like any `Callback`, which receives the answer.
template <class Answer> struct Reply : Callback<const Answer &> {
	using Callback<const Answer &>::Callback;
	Reply() = default;
	Reply(Callback<const Answer &> onAnswer, Callback<bool> onEnded = {})
	    : Callback<const Answer &>(std::move(onAnswer)), OnEnded(std::move(onEnded))
	{
	}

	/// Runs exactly once, last: the request was answered (true), or refused, lost or never sent.
	Callback<bool> OnEnded;
};

} // namespace Tavro
