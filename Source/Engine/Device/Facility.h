#pragma once

#include <memory>
#include <utility>

namespace Tavro {

/// Something that the program has one of, and that a test replaces by a twin of its own:
///   class Device : public Facility<Device>;
///   Device::Use<DesktopDevice>();   once, at the start of the program
///   Device::Get().Quit();
/// Where nobody chose one, `T` itself serves: it reaches nothing outside the process.
template <class T> class Facility {
public:
	Facility() = default;
	Facility(const Facility &) = delete;
	Facility &operator=(const Facility &) = delete;

	static T &Get()
	{
		if(!_used)
			_used = std::make_unique<T>();
		return *_used;
	}
	template <class Kind = T, class... A> static Kind &Use(A &&...a)
	{
		// The old one is gone before the new one opens the same device or file.
		_used.reset();
		auto made = std::make_unique<Kind>(std::forward<A>(a)...);
		Kind &kind = *made;
		_used = std::move(made);
		return kind;
	}
	/// Ends it; the next look-up makes the plain one.
	static void Drop() { _used.reset(); }

private:
	static inline std::unique_ptr<T> _used;
};

} // namespace Tavro
