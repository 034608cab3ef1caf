#pragma once

#include <string_view>

namespace Tavro {

/// How a language writes numbers. The signs are UTF-8 texts.
struct Culture {
	std::string_view Code, Group, Decimal, Percent;

	/// The row of a language code such as "de"; what isn't in the table is written as in English.
	static const Culture &Of(std::string_view code);
	/// The device's own: formats follow it unless they name another one.
	static const Culture &Current();
	static void SetCurrent(std::string_view code);
};

} // namespace Tavro
