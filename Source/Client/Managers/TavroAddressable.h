#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Marks an object with the key of its asset, and tells when the object is destroyed.
class TavroAddressable : public Component {
public:
	void Describe(Description &d) override;
	void OnDestroy() override { DestroyCallback(Owner()); }

	std::string Key;
	Callback<Object &> DestroyCallback;
};

} // namespace Tavro
