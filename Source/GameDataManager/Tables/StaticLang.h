#pragma once

#include <array>
#include <string_view>

namespace Tavro {

/// The languages of the game, in the order in which texts are written side by side.
inline constexpr std::array<std::string_view, 9> Languages{"ko", "en", "zh", "tw", "de", "fr", "pt", "th", "id"};

/// A text that is built into the program: the first screens, and the dialogs that report a failed download, need texts before any
/// text file is loaded.
struct StaticLang {
	std::string_view UidString;
	/// One text for each of `Languages`.
	std::array<std::string_view, Languages.size()> Lang;
};

extern const std::array<StaticLang, 50> StaticLangList;

} // namespace Tavro
