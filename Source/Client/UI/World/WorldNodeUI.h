#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Keeps a part of the interface over a point in space.
class WorldNodeUI : public Component {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;

	Ref<Object> Node;
};

} // namespace Tavro
