#pragma once

#include <utility>

namespace Tavro {

/// A value that knows what it was before: a dungeon sees by it that its state has changed.
template <class T> struct TavroValue {
	T Prev, Value;

	TavroValue(T value) : Prev(value), Value(std::move(value)) {}
	const T &Set(T newValue)
	{
		Prev = std::exchange(Value, std::move(newValue));
		return Value;
	}
	bool IsUpdated() const { return !(Prev == Value); }
	/// Takes note of the change.
	void OnUpdated() { Prev = Value; }
	operator const T &() const { return Value; }
};

} // namespace Tavro
