#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Only marks an object.
class MoveControl : public Component {
public:
	void Describe(Description &d) override;
};

} // namespace Tavro
