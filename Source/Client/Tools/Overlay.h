#pragma once

#include "Engine/Objects/Object.h"

#include <imgui.h>

/// What the developers' windows over the game have in common.
namespace Tavro::Overlay {

/// Has `draw` called in every frame, for as long as its owner lives. The first window brings the sheet for all of them.
void Show(Object &host, Callback<> draw);
/// Sets the font size of the window that is being drawn.
void SetFontSize(int size);
void ChangeFontSize(int &size, int by);
/// Any text, in as many lines as it needs.
void Write(const std::string &text, ImVec4 color);

} // namespace Tavro::Overlay
