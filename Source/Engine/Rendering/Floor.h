#pragma once

#include "Engine/Rendering/Pixels.h"

#include <string_view>

namespace Tavro {

/// A square ground texture in grey, to be tinted: "stones", "earth", "grass", "sand", "ice" or "planks". It tiles seamlessly.
Pixels MakeFloor(std::string_view kind, int size);

} // namespace Tavro
