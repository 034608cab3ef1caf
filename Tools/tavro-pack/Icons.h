#pragma once

#include <filesystem>

namespace Tavro {

/// Bakes every icon that an XML file of the content names, in whatever attribute, into one file. Those named as a
/// `figure` or among `figures` also get what a figure on a stage needs.
void BakeIcons(const std::filesystem::path &pack, const std::filesystem::path &content, const std::filesystem::path &out);

} // namespace Tavro
