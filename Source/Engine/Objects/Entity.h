#pragma once

#include "Utils/Callback.h"

#include <stdexcept>
#include <string>
#include <typeinfo>

namespace Tavro {

/// The base class of objects and components. A destroyed entity reads as absent at once; its memory lasts until the end of the
/// frame, or while it is kept (`Keep`), so that calls still running in it are safe.
class Entity : public Mortal, public std::enable_shared_from_this<Entity> {
protected:
	/// An owning pointer to this entity and to whatever must stay alive with it.
	virtual std::shared_ptr<void> KeepAll() { return shared_from_this(); }

	template <class T> friend std::shared_ptr<T> Keep(T *entity);
};

/// For a callback that must run even when its owner is gone by then: `{Keep(this), [this] { Toast(); }}`.
template <class T> std::shared_ptr<T> Keep(T *entity)
{
	return {static_cast<Entity *>(entity)->KeepAll(), entity};
}

/// Thrown on access to an absent object or component. It ends the running call, not the game.
struct Absent : std::runtime_error {
	using runtime_error::runtime_error;
};

/// The name of a class, without its namespace.
std::string ClassName(const std::type_info &type);

} // namespace Tavro
