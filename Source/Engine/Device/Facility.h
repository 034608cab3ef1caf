#pragma once

#include <memory>
#include <type_traits>
#include <utility>

namespace Tavro {

/// The base class of a service that the program has one instance of, and that a test can replace by a fake:
///   class Device : public Facility<Device>;
///   Device::Use<DesktopDevice>();   once, at the start of the program
///   Device::Get().Quit();
/// Without a call of `Use`, the first `Get` creates a default instance that reaches nothing outside the process: a `T`, or if
/// that is abstract, the result of `T::MakePlain`.
template <class T> class Facility {
public:
	Facility() = default;
	Facility(const Facility &) = delete;
	Facility &operator=(const Facility &) = delete;

	static T &Get()
	{
		if(!_used) {
			if constexpr(std::is_abstract_v<T>)
				_used = T::MakePlain();
			else
				_used = std::make_unique<T>();
		}
		return *_used;
	}
	template <class Kind = T, class... A> static Kind &Use(A &&...a)
	{
		// Destroy the old one before the new one opens the same device or file.
		_used.reset();
		auto made = std::make_unique<Kind>(std::forward<A>(a)...);
		Kind &kind = *made;
		_used = std::move(made);
		return kind;
	}
	/// Destroys the instance; the next `Get` creates the default one.
	static void Drop() { _used.reset(); }

private:
	static inline std::unique_ptr<T> _used;
};

} // namespace Tavro
