#include "ResourceObject.h"

namespace Tavro {

DESCRIBE(ResourceObject, Component)

} // namespace Tavro
