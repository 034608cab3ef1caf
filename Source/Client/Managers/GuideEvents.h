#pragma once

#include "Client/SceneManagement/SceneType.h"
#include "Rules/Guides.h"

namespace Tavro {

/// What an event is about, the same text whichever way the data or a screen wrote it: two events of one type are the same
/// when this is. Nothing, and a line in the log, when it can't be read.
std::optional<std::string> SubjectOf(const GuideEvent &event);

/// As guides name scenes; None for what names none.
SceneType GetSceneType(std::string_view text);

} // namespace Tavro
