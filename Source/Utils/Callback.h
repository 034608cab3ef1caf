#pragma once

#include "Utils/Mortal.h"

#include <algorithm>
#include <concepts>
#include <functional>
#include <vector>

namespace Tavro {

/// A function that is called later, with the object that owns it:
///   {this, [this] { Redraw(); }}         is dropped once `this` is gone;
///   {Keep(this), [this] { Toast(); }}    runs even then: the memory is kept for it;
///   [] { Restart(); }                    captures nothing, so it needs no owner.
/// A function that captures something and names no owner does not compile.
template <class... A> class Callback {
public:
	Callback() = default;
	Callback(std::nullptr_t) {}
	template <class F>
	requires std::is_empty_v<F> && std::invocable<F, A...> Callback(F function) : _function(std::move(function)) {}
	template <std::derived_from<Mortal> T, std::invocable<A...> F>
	Callback(T *owner, F function) : _function(std::move(function)), _owner(owner->Presence())
	{
	}
	template <class T, std::invocable<A...> F>
	Callback(std::shared_ptr<T> kept, F function)
	    : _function([kept = std::move(kept), function = std::move(function)](A... a) mutable { function(std::forward<A>(a)...); })
	{
	}

	/// Whether a call would run anything.
	explicit operator bool() const { return _function && !IsDropped(); }
	bool IsDropped() const { return _owner && !*_owner; }
	void operator()(A... a) const
	{
		if(*this)
			_function(std::forward<A>(a)...);
	}

private:
	std::function<void(A...)> _function;
	std::shared_ptr<const bool> _owner;
};

/// A multicast event. Listeners are called in the order in which they were added; one added or removed during a call takes effect
/// from the next call.
template <class... A> class Event {
public:
	/// Identifies a listener, for removing it.
	using Token = unsigned;

	Token Add(Callback<A...> listener)
	{
		_listeners.push_back({++_last, std::move(listener)});
		return _last;
	}
	void Remove(Token token)
	{
		std::erase_if(_listeners, [token](const auto &one) { return one.token == token; });
	}
	void Clear() { _listeners.clear(); }
	bool IsEmpty() const
	{
		return std::all_of(_listeners.begin(), _listeners.end(), [](const auto &one) { return one.listener.IsDropped(); });
	}

	void operator()(A... a)
	{
		std::erase_if(_listeners, [](const auto &one) { return one.listener.IsDropped(); });
		for(const auto &one : std::vector(_listeners))
			one.listener(a...);
	}

private:
	struct Entry {
		Token token;
		Callback<A...> listener;
	};
	std::vector<Entry> _listeners;
	Token _last = 0;
};

} // namespace Tavro
