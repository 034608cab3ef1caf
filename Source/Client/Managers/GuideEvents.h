#pragma once

#include "Client/SceneManagement/SceneType.h"
#include "Rules/Guides.h"

namespace Tavro {

/// The subject of an event, normalized, so that two events of one type are equal if their subjects are. Nothing for an event that
/// can't be read, which is logged.
std::optional<std::string> SubjectOf(const GuideEvent &event);

/// Parses a scene's name as guides spell it; None for an unknown one.
SceneType GetSceneType(std::string_view text);

} // namespace Tavro
