#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Scales its object until it covers the whole screen; one side fits, the other reaches beyond.
class EnvelopParentScaleFitter : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override { UpdateRatio(); }
	void UpdateRatio();
};

} // namespace Tavro
