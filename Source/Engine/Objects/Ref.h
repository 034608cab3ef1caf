#pragma once

#include "Engine/Objects/Entity.h"

namespace Tavro {

/// The untyped base of `Ref<T>`.
class AnyRef {
public:
	/// Null once the target is destroyed.
	Entity *Target() const { return *this ? _target : nullptr; }
	explicit operator bool() const { return _present && *_present; }
	/// All absent references compare equal.
	bool operator==(const AnyRef &other) const { return Target() == other.Target(); }
	bool operator==(std::nullptr_t) const { return !*this; }
	/// True when never assigned or reset; false when the target was destroyed.
	bool IsNull() const { return !_present; }

protected:
	AnyRef() = default;
	AnyRef(void *to, Entity &target) : _to(to), _target(&target), _present(target.Presence()) {}

	void *_to = nullptr;
	Entity *_target = nullptr;
	std::shared_ptr<const bool> _present;
	friend class Field;
};

/// A weak reference to an object, a component or an interface of one. It keeps nothing alive, and reads as absent once its target
/// is destroyed; `->` then throws `Absent`.
template <class T> class Ref : public AnyRef {
public:
	Ref() = default;
	Ref(std::nullptr_t) {}
	Ref(T &to) : AnyRef(&to, EntityOf(to)) {}
	Ref(T *to)
	{
		if(to)
			*this = Ref(*to);
	}
	template <class U>
	requires(!std::is_same_v<U, T> && std::is_convertible_v<U *, T *>) Ref(const Ref<U> &other)
	    : Ref(static_cast<T *>(other.Get()))
	{
	}

	T *Get() const { return *this ? static_cast<T *>(_to) : nullptr; }
	T *operator->() const { return &**this; }
	T &operator*() const
	{
		if(T *to = Get())
			return *to;
		throw Absent("absent: " + ClassName(typeid(T)));
	}
	/// Calls `use` with the target, unless it is absent.
	template <class F> void If(F &&use) const
	{
		if(T *to = Get())
			use(*to);
	}

private:
	static Entity &EntityOf(T &to)
	{
		if constexpr(std::is_base_of_v<Entity, T>)
			return to;
		else
			return dynamic_cast<Entity &>(to);
	}
};

namespace TavroUtil {
/// True for an empty reference; false for one whose target was destroyed.
inline bool IsNull(const AnyRef &reference)
{
	return reference.IsNull();
}
/// True for a reference whose target was destroyed.
inline bool IsFakeNull(const AnyRef &reference)
{
	return !reference.IsNull() && !reference;
}
inline bool IsAssigned(const AnyRef &reference)
{
	return bool(reference);
}
} // namespace TavroUtil

} // namespace Tavro
