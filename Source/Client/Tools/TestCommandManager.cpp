/*
 * Splits a line at its spaces into lower-case words: "Add  Gold 5" gives "add", "gold" and "5".
 */
#include "TestCommandManager.h"

#include <cctype>

namespace Tavro {

std::optional<std::vector<std::string>> TestCommandManager::GetCommandParams(const std::string &commandLine)
{
	// A line of nothing but spaces passes this check and gives an empty list.
	if(commandLine.empty())
		return std::nullopt;
	std::vector<std::string> words;
	char before = ' ';
	for(const char letter : commandLine) {
		if(letter != ' ' && before == ' ')
			words.emplace_back();
		if(letter != ' ')
			words.back() += char(std::tolower(static_cast<unsigned char>(letter)));
		before = letter;
	}
	return words;
}

} // namespace Tavro
