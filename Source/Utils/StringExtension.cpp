#include "Utils/StringExtension.h"

#include "Utils/Text.h"

namespace Tavro {

std::string StringExtension::ToSnakeCase(std::string_view text)
{
	if(text.size() < 2)
		return std::string(text);
	std::string name(1, ToLower(text.front()));
	for(const char c : text.substr(1)) {
		if(IsUpper(c))
			name += '_';
		name += ToLower(c);
	}
	return name;
}

} // namespace Tavro
