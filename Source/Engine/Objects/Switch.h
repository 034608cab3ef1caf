#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Shows or hides a part that a template may leave out.
inline void Switch(const Ref<Object> &part, bool on)
{
	part.If([=](Object &present) { present.SetActive(on); });
}

} // namespace Tavro
