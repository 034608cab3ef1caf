#pragma once

#include <string_view>

namespace Tavro {

/// A language's number format. The separators are UTF-8 strings.
struct Culture {
	std::string_view Code, Group, Decimal, Percent;

	/// The culture of a language code such as "de"; English for an unknown code.
	static const Culture &Of(std::string_view code);
	/// The device's culture, the default of all formats.
	static const Culture &Current();
	static void SetCurrent(std::string_view code);
};

} // namespace Tavro
