#pragma once

#include "Engine/Time/Routine.h"

namespace Tavro {

/// Waits until no popup has been open for so many seconds: what opens by itself comes alone this way. Of two that wait, the one
/// with fewer seconds comes first.
Routine WaitForQuiet(float seconds);

} // namespace Tavro
