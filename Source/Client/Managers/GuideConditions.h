#pragma once

#include "Rules/Guides.h"

namespace Tavro {

/// Whether a condition of the data holds for the player now. Invalid parameters are logged and give nothing: such a condition
/// never opens a lock, and never prevents a guide from starting.
std::optional<bool> IsQualified(const GuideCondition &condition);
/// Whether the parameters are valid; invalid ones are logged.
bool IsReadable(const GuideCondition &condition);

} // namespace Tavro
