#pragma once

#include <utility>

namespace Tavro {

/// A value with its previous value, so that a dungeon can detect a change of state.
template <class T> struct TavroValue {
	T Prev, Value;

	TavroValue(T value) : Prev(value), Value(std::move(value)) {}
	const T &Set(T newValue)
	{
		Prev = std::exchange(Value, std::move(newValue));
		return Value;
	}
	bool IsUpdated() const { return !(Prev == Value); }
	/// Acknowledges the change.
	void OnUpdated() { Prev = Value; }
	operator const T &() const { return Value; }
};

} // namespace Tavro
