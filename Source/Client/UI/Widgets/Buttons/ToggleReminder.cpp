#include "ToggleReminder.h"

namespace Tavro {

DESCRIBE(ToggleReminder, Component)

} // namespace Tavro
