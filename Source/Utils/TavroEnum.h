#pragma once

#include "Utils/TavroString.h"

namespace Tavro {

/// Parses the member names that data uses ("Casting", "CT_Warrior"). An unknown name gives 0.
class TavroEnum {
public:
	/// Upper and lower case don't matter, whether or not the text is to be converted first.
	template <class E> static E ParseEnum(std::string_view inputStr, bool /*shouldConvert*/ = false)
	{
		return static_cast<E>(NamesOf<E>().Parse(inputStr, true).value_or(0));
	}
	/// For texts that spell a member as the schema does.
	template <class E> static E ParseEnumPascal(std::string_view inputStr, bool /*shouldConvert*/ = false)
	{
		return ParseEnum<E>(TavroString::PascalCase(inputStr));
	}
	static std::string ConvertEnumString(std::string_view inputStr) { return TavroString::ToTitleUpper(std::string(inputStr)); }
};

} // namespace Tavro
