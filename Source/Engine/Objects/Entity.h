#pragma once

#include "Utils/Callback.h"

#include <stdexcept>
#include <string>
#include <typeinfo>

namespace Tavro {

/// What objects and components have in common. A destroyed one is gone for everybody who asks, at once; its memory
/// lasts until the end of the frame, or as long as somebody keeps it, so that calls that still run in it are safe.
class Entity : public Mortal, public std::enable_shared_from_this<Entity> {
protected:
	/// Whatever else must stay while somebody keeps this one.
	virtual std::shared_ptr<void> KeepAll() { return shared_from_this(); }

	template <class T> friend std::shared_ptr<T> Keep(T *entity);
};

/// For a callback that must run even when its owner is gone by then: `{Keep(this), [this] { Toast(); }}`.
template <class T> std::shared_ptr<T> Keep(T *entity)
{
	return {static_cast<Entity *>(entity)->KeepAll(), entity};
}

/// Thrown by whoever needs something that is not there. It ends the running call, not the game.
struct Absent : std::runtime_error {
	using runtime_error::runtime_error;
};

/// Without its namespace.
std::string ClassName(const std::type_info &type);

} // namespace Tavro
