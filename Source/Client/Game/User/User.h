#pragma once

#include "Client/Game/User/UserManager/UserManager.h"

namespace Tavro {

/// The player's state, for those who ask it in every other line.
inline UserManager &User()
{
	return *UserManager::Instance();
}

} // namespace Tavro
