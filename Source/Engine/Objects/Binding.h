#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

/// The operation that a template binds to an event: "OnPolicy", "OnPick(2)", or, to disambiguate, "TerritorySceneRoot.OnShop". It
/// is called on the nearest component above that has it.
class Binding {
public:
	bool IsEmpty() const { return Words.empty(); }
	/// The component and the operation, from this object upwards; false when none has it.
	bool Find(const Object &from, Component *&target, const Operation *&operation) const;
	/// Calls the operation with the template's argument, or else with `argument`.
	void Call(const Component &from, const Argument &argument = {}) const;
	/// Like `Call`, but returns false when no component has the operation.
	bool TryCall(const Object &from, const Argument &argument = {}) const;

	std::string Words;
};

/// An event of a component. Templates bind it to an operation, code adds listeners. Copies keep the binding and start without
/// listeners. An exception in one listener does not stop the others.
template <class... A> class BoundEvent {
public:
	using Token = unsigned;

	BoundEvent() = default;
	BoundEvent(const BoundEvent &other) : Bound(other.Bound) {}
	BoundEvent &operator=(const BoundEvent &other)
	{
		Bound = other.Bound;
		return *this;
	}

	Token Add(Callback<A...> listener)
	{
		_listeners.push_back({++_last, std::move(listener)});
		return _last;
	}
	void Remove(Token token)
	{
		std::erase_if(_listeners, [token](const auto &one) { return one.first == token; });
	}
	/// Removes the listeners; the template's binding stays.
	void Clear() { _listeners.clear(); }
	/// Whether the template bound an operation.
	bool IsBound() const { return !Bound.IsEmpty(); }
	void Fire(const Component &from, A... a);

	Binding Bound;

private:
	std::vector<std::pair<Token, Callback<A...>>> _listeners;
	Token _last = 0;
};

template <class... A> struct KindOf<BoundEvent<A...>> {
	static constexpr FieldKind kind = {
	    typeid(BoundEvent<A...>),
	    [](void *field, const std::string &text) { static_cast<BoundEvent<A...> *>(field)->Bound.Words = text; },
	    [](void *field, const void *from) {
		    *static_cast<BoundEvent<A...> *>(field) = *static_cast<const BoundEvent<A...> *>(from);
	    },
	    nullptr,
	    nullptr,
	    [](void *field) -> Binding & { return static_cast<BoundEvent<A...> *>(field)->Bound; }};
};

} // namespace Tavro

#include "Engine/Objects/World.h"

template <class... A> void Tavro::BoundEvent<A...>::Fire(const Component &from, A... a)
{
	if(IsBound())
		World::Guard(from, Bound.Words.c_str(), [&] { Bound.Call(from, Argument(a...)); });
	std::erase_if(_listeners, [](const auto &one) { return one.second.IsDropped(); });
	for(const auto &entry : std::vector(_listeners))
		World::Guard(from, "listener", [&] { entry.second(a...); });
}
