#pragma once

#include "Utils/Callback.h"

#include <cstdint>

namespace Tavro {

/// Common callback types. Where several listeners are needed, use an Event with the same arguments.
struct TavroType {
	using FunctionNoParam = Callback<>;
	using FunctionFuncParam = Callback<const FunctionNoParam &>;
	using FunctionIntParam = Callback<int>;
	using FunctionUidParam = Callback<uint32_t>;
	using FunctionBoolParam = Callback<bool>;
	template <class... T> using FunctionParam = Callback<T...>;
};

/// Called when a connection has closed.
using OnEventCallbackType = Callback<>;

} // namespace Tavro
