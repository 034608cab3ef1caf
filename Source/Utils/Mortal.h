#pragma once

#include <memory>

namespace Tavro {

/// The base of objects that references and callbacks may outlive. Destroyed is not yet freed: running calls keep using the
/// memory, while references already read as absent.
class Mortal {
public:
	Mortal() = default;
	Mortal(const Mortal &) = delete;
	Mortal &operator=(const Mortal &) = delete;
	virtual ~Mortal() { Vanish(); }

	bool IsPresent() const { return *_present; }
	/// A flag that outlives the object; false once it is destroyed.
	std::shared_ptr<const bool> Presence() const { return _present; }

protected:
	void Vanish() { *_present = false; }

private:
	std::shared_ptr<bool> _present = std::make_shared<bool>(true);
};

} // namespace Tavro
