#include "EnrageAlertView.h"

namespace Tavro {

DESCRIBE(EnrageAlertView, TavroView)

} // namespace Tavro
