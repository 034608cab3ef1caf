#pragma once

#include "Client/Game/User/UserManager/UserManager.h"

namespace Tavro {

/// A request in the name of the selected character.
template <class Request> Request OwnRequest()
{
	Request request;
	request.SetCharacterId(UserManager::Instance()->CharacterId);
	return request;
}

} // namespace Tavro
