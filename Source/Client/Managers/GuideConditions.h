#pragma once

#include "Rules/Guides.h"

namespace Tavro {

/// Whether a condition of the data holds for the player now. Nothing, and a line in the log, when its parameters make no
/// sense: such a one never opens a lock, and never keeps a guide from starting.
std::optional<bool> IsQualified(const GuideCondition &condition);
/// Whether its parameters make sense; the log tells of those that don't.
bool IsReadable(const GuideCondition &condition);

} // namespace Tavro
