#pragma once

#include "Engine/Rendering/Pixels.h"

#include <string_view>

namespace Tavro {

/// A square piece of ground in grey, to be tinted: "stones", "earth", "grass", "sand", "ice" or "planks". It fits to
/// itself on all sides.
Pixels MakeFloor(std::string_view kind, int size);

} // namespace Tavro
