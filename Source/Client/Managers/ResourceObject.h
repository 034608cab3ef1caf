#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Ties a pooled instance to its pool.
class ResourceObject : public Component {
public:
	void Describe(Description &d) override;
	void OnDestroy() override { DestroyCallback(Owner()); }

	/// The key or path that names the pool.
	std::string Key;
	Callback<Object &> DestroyCallback;
};

} // namespace Tavro
