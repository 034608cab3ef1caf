#pragma once

#include "Utils/EnumNames.h"

namespace Tavro {

/// The UI layers, from the scene's own screen up to the one that covers everything while the game waits for the server.
NAMED_ENUM(UILayer, BaseLayer = 0, SceneLayer = 1, LowerLayer = 2, ModalLayer = 3, TopModalLayer = 4, TopNetworkLayer = 5)

} // namespace Tavro
