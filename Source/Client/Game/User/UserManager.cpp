#include "UserManager.h"

namespace Tavro {

DESCRIBE(UserManager, Component)

} // namespace Tavro
