#include "ConditionalPurchasePopup.h"

namespace Tavro {

DESCRIBE(ConditionalPurchasePopup, TavroPopup)

} // namespace Tavro
