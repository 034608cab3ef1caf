#include "Button.h"

namespace Tavro {

DESCRIBE(Button, Selectable, Click)

} // namespace Tavro
