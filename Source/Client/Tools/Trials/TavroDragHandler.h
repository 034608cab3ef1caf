#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Only marks an object.
class TavroDragHandler : public Component {
public:
	void Describe(Description &d) override;
};

} // namespace Tavro
