#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Keeps its object turned to the main camera.
class BillBoard : public Component {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;
};

} // namespace Tavro
