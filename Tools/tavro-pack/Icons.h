#pragma once

#include <filesystem>

namespace Tavro {

/// Puts the icon pack and the content's own drawings, in its folder Icons, into one file. Every icon that an XML file of the
/// content names, in whatever attribute, gets its relief now; those named as a `figure` or among `figures` also get what a figure
/// on a stage needs.
void BakeIcons(const std::filesystem::path &pack, const std::filesystem::path &content, const std::filesystem::path &out);

} // namespace Tavro
