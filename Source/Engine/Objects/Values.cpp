/*
 * Parses text into strings, flags, vectors and colours, and provides the splitting and error
 * reporting that the templates in the header rely on. Vec2 and Vec3 go through the std::vector
 * reader, which cuts the text with SplitWords and parses each word as a float. Text that fits no
 * accepted form ends in Unreadable, which throws, so code after such a check can count on valid
 * input.
 */
#include "Engine/Objects/Values.h"

namespace Tavro {

std::function<bool(const std::string &, Color &)> FindColor;

void Unreadable(const std::string &text, std::string_view wanted)
{
	throw std::invalid_argument("\"" + text + "\" is not " + std::string(wanted));
}

std::vector<std::string> SplitWords(const std::string &text)
{
	std::vector<std::string> words;
	// A run of separators counts as one: "1, 2" gives two words, and a blank text gives none.
	for(size_t start = 0, end; (start = text.find_first_not_of(" \t\n\r,", start)) != std::string::npos; start = end) {
		end = std::min(text.find_first_of(" \t\n\r,", start), text.size());
		words.push_back(text.substr(start, end - start));
	}
	return words;
}

void ReadValue(std::string &value, const std::string &text)
{
	value = text;
}

void ReadValue(bool &value, const std::string &text)
{
	if(text != "true" && text != "false")
		Unreadable(text, "true or false");
	value = text == "true";
}

void ReadValue(Vec2 &value, const std::string &text)
{
	std::vector<float> n;
	ReadValue(n, text);
	if(n.size() != 1 && n.size() != 2)
		Unreadable(text, "one or two numbers");
	// A single number fills both fields: "3" becomes {3, 3}.
	value = {n[0], n.back()};
}

void ReadValue(Vec3 &value, const std::string &text)
{
	std::vector<float> n;
	ReadValue(n, text);
	if(n.size() != 1 && n.size() != 3)
		Unreadable(text, "one or three numbers");
	value = n.size() == 1 ? Vec3(n[0], n[0], n[0]) : Vec3(n[0], n[1], n[2]);
}

void ReadValue(Color &value, const std::string &text)
{
	if(text.starts_with('#') && (text.size() == 7 || text.size() == 9)) {
		uint32_t number;
		auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), number, 16);
		// from_chars stops at the first character that is no hex digit, so the end must be checked
		// too; "#12345g" goes on to the lookup by name.
		if(error == std::errc() && end == text.data() + text.size()) {
			// Six digits carry no alpha, so an opaque one is appended: 102030 becomes 102030ff.
			if(text.size() == 7)
				number = number << 8 | 255;
			value = {uint8_t(number >> 24), uint8_t(number >> 16), uint8_t(number >> 8), uint8_t(number)};
			return;
		}
	}
	if(!FindColor || !FindColor(text, value))
		Unreadable(text, "a colour");
}

} // namespace Tavro
