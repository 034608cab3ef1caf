#pragma once

#include "Client/Game/User/UserManager/UserManager.h"

namespace Tavro {

/// Shorthand for `*UserManager::Instance()`.
inline UserManager &User()
{
	return *UserManager::Instance();
}

} // namespace Tavro
