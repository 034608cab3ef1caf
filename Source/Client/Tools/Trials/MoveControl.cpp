#include "MoveControl.h"

namespace Tavro {

DESCRIBE(MoveControl, Component)

} // namespace Tavro
