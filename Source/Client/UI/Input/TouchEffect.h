#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Answers a touch: a ring that widens and a spark that fades, anew at each showing.
class TouchEffect : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	Ref<Object> Ring, Spark;
};

} // namespace Tavro
