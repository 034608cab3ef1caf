#include "Translations.h"

#include "GameDataManager/Tables/StaticLang.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

namespace Tavro {

namespace {

bool IsDigit(unsigned char c)
{
	return std::isdigit(c);
}

bool IsMark(std::string_view text, size_t at)
{
	return text[at] == '@' && at + 1 < text.size() && IsDigit(text[at + 1]);
}

/// "@1 of @2" has '1' and '2'.
std::set<char> Marks(std::string_view text)
{
	std::set<char> marks;
	for(size_t i = 0; i < text.size(); ++i)
		if(IsMark(text, i))
			marks.insert(text[i + 1]);
	return marks;
}

/// "Stage 3-12" becomes "Stage @1-@2". Digits in places and in markup stay.
std::string TakeNumbers(std::string_view text, std::vector<std::string_view> &numbers)
{
	std::string pattern;
	bool isInside = false;
	for(size_t i = 0; i < text.size();) {
		if(isInside || !IsDigit(text[i])) {
			isInside = text[i] == '{' || text[i] == '<' || (isInside && text[i] != '}' && text[i] != '>');
			pattern += text[i++];
			continue;
		}
		numbers.push_back(text.substr(i, text.find_first_not_of("0123456789", i) - i));
		i += numbers.back().size();
		pattern += "@" + std::to_string(numbers.size());
	}
	return pattern;
}

std::string PutNumbers(std::string_view pattern, const std::vector<std::string_view> &numbers)
{
	std::string text;
	for(size_t i = 0; i < pattern.size(); ++i)
		if(IsMark(pattern, i) && static_cast<size_t>(pattern[i + 1] - '1') < numbers.size())
			text += numbers[static_cast<size_t>(pattern[++i] - '1')];
		else
			text += pattern[i];
	return text;
}

} // namespace

std::set<std::string> Places(std::string_view text)
{
	std::set<std::string> places;
	for(size_t i = 0; i < text.size(); ++i) {
		if((text[i] == '{' || text[i] == '}') && i + 1 < text.size() && text[i + 1] == text[i])
			++i;
		else if(text[i] == '}')
			throw std::runtime_error("a \"}\" stands alone");
		else if(text[i] == '{') {
			const size_t end = text.find('}', i);
			if(end == std::string_view::npos)
				throw std::runtime_error("a \"{\" stands alone");
			const std::string_view place = text.substr(i + 1, end - i - 1);
			const std::string_view name = place.substr(0, place.find(':'));
			if(name.empty() || name.find(' ') != std::string_view::npos || place.find('{') != std::string_view::npos)
				throw std::runtime_error("\"{" + std::string(place) + "}\" is no place for a value");
			places.emplace(name);
			i = end;
		}
	}
	return places;
}

void Translations::Add(const SourceLine &entry, Mistakes &mistakes)
{
	std::string_view english = entry.Text;
	if(SourceLine::TakeWord(english) != "en") {
		mistakes.Add(entry, "an entry begins with \"en\" and the English text");
		return;
	}
	const auto [at, isNew] = _entries.emplace(english, Entry{*entry.File + ":" + std::to_string(entry.Number), {}});
	if(!isNew) {
		mistakes.Add(entry, "the text is translated already at " + at->second.Place);
		return;
	}
	for(const SourceLine &line : entry.Children) {
		try {
			std::string_view words = line.Text;
			const std::string language = SourceLine::TakeWord(words);
			if(std::find(Languages.begin(), Languages.end(), language) == Languages.end())
				throw std::runtime_error("there is no language \"" + language + "\"");
			if(Places(words) != Places(english) || Marks(words) != Marks(english))
				throw std::runtime_error("the places for values in \"" + language + "\" are not those of the English text");
			at->second.Text[language] = words;
		}
		catch(const std::exception &error) {
			mistakes.Add(line, error.what());
		}
	}
}

void Translations::Complete(Wordings &text)
{
	const std::string &english = text.at("en");
	std::vector<std::string_view> numbers;
	for(const std::string &wanted : {english, TakeNumbers(english, numbers)})
		if(const auto entry = _entries.find(wanted); entry != _entries.end()) {
			_used.insert(wanted);
			for(const auto &[language, words] : entry->second.Text)
				text.emplace(language, PutNumbers(words, numbers));
		}
}

} // namespace Tavro
