#include "TavroAddressable.h"

namespace Tavro {

DESCRIBE(TavroAddressable, Component, Key)

} // namespace Tavro
