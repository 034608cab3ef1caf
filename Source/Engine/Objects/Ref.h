#pragma once

#include "Engine/Objects/Entity.h"

namespace Tavro {

/// A reference whose class is known only to `Ref<T>`.
class AnyRef {
public:
	/// None once it is destroyed.
	Entity *Target() const { return *this ? _target : nullptr; }
	explicit operator bool() const { return _present && *_present; }
	/// Everything absent is the same.
	bool operator==(const AnyRef &other) const { return Target() == other.Target(); }
	bool operator==(std::nullptr_t) const { return !*this; }
	/// Nothing was ever put in, or nothing was put in again.
	bool IsNull() const { return !_present; }

protected:
	AnyRef() = default;
	AnyRef(void *to, Entity &target) : _to(to), _target(&target), _present(target.Presence()) {}

	void *_to = nullptr;
	Entity *_target = nullptr;
	std::shared_ptr<const bool> _present;
	friend class Field;
};

/// Points to an object, a component or an interface of one, and reads as absent once that is destroyed. Holding one
/// keeps nothing alive. `->` on an absent one ends the running call.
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
	/// Calls `use` with what is there, if anything is.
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
/// No reference at all; something destroyed is not null here.
inline bool IsNull(const AnyRef &reference)
{
	return reference.IsNull();
}
/// There was something, and it is destroyed.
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
