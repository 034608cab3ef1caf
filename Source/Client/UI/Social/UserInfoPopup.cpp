#include "UserInfoPopup.h"

namespace Tavro {

DESCRIBE(UserInfoPopup, TavroPopup)

} // namespace Tavro
