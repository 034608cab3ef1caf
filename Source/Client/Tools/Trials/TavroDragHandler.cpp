#include "TavroDragHandler.h"

namespace Tavro {

DESCRIBE(TavroDragHandler, Component)

} // namespace Tavro
