#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// The effect at a touched point: a widening ring and a fading spark. It plays whenever it is enabled.
class TouchEffect : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	Ref<Object> Ring, Spark;
};

} // namespace Tavro
