#include "CanvasGroup.h"

namespace Tavro {

DESCRIBE(CanvasGroup, Widget, Alpha, Interactable)

} // namespace Tavro
