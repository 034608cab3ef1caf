#pragma once

#include "Utils/Callback.h"

#include <cstdint>

namespace Tavro {

/// The kinds of functions that the game hands around. Where several may listen, an Event with the same arguments
/// stands instead.
struct TavroType {
	using FunctionNoParam = Callback<>;
	using FunctionFuncParam = Callback<const FunctionNoParam &>;
	using FunctionIntParam = Callback<int>;
	using FunctionUidParam = Callback<uint32_t>;
	using FunctionBoolParam = Callback<bool>;
	template <class... T> using FunctionParam = Callback<T...>;
};

/// Hears that a connection has closed.
using OnEventCallbackType = Callback<>;

} // namespace Tavro
