#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Puts objects on the layers by which cameras tell them apart.
class TavroGameExtensions {
public:
	/// A name that the game doesn't know is logged, and gives layer 0.
	static void SetLayer(Object &object, const std::string &layerName, bool recursively);
	static void SetLayer(Object &object, int layerIndex, bool recursively);
};

} // namespace Tavro
