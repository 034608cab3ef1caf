#pragma once

#include <memory>

namespace Tavro {

/// Something that others point to or call back, and that may be gone when they do. Gone is not freed: calls
/// that still run in it go on using its memory, while everybody who asks already hears that it is absent.
class Mortal {
public:
	Mortal() = default;
	Mortal(const Mortal &) = delete;
	Mortal &operator=(const Mortal &) = delete;
	virtual ~Mortal() { Vanish(); }

	bool IsPresent() const { return *_present; }
	/// Outlives the object itself; false once it is gone.
	std::shared_ptr<const bool> Presence() const { return _present; }

protected:
	void Vanish() { *_present = false; }

private:
	std::shared_ptr<bool> _present = std::make_shared<bool>(true);
};

} // namespace Tavro
