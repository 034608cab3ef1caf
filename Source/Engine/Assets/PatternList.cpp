/*
 * Loads an XML list of name patterns and merges, for one name, the attributes of the lines that
 * fit it. The constructor stores the children of the root element in document order, and `Find`
 * walks them in that order, so an earlier line wins over a later one. Each test goes through
 * `Fits`, which chooses between star patterns and, after a `~`, the search for a whole word.
 */
#include "Engine/Assets/PatternList.h"

#include "Engine/Objects/Values.h"
#include "Utils/PlatformLog.h"

#include <pugixml.hpp>

#include <algorithm>
#include <fstream>

namespace Tavro {

namespace {

char Small(char c)
{
	return c >= 'A' && c <= 'Z' ? char(c + 32) : c;
}

/// `*` matches any text, `?` one character, ignoring case. `last` receives what the last star matched.
bool FitsStars(std::string_view pattern, std::string_view name, std::string_view &last)
{
	for(; !pattern.empty(); pattern.remove_prefix(1), name.remove_prefix(1)) {
		if(pattern[0] == '*') {
			const std::string_view rest = pattern.substr(1);
			if(rest.find('*') == rest.npos) {
				// The last star: what follows has a fixed length.
				std::string_view none;
				// No search is needed: the rest is compared with an equally long end of the name.
				// "*fire" on "campfire" compares "fire" and leaves "camp" in `last`.
				if(name.size() < rest.size() || !FitsStars(rest, name.substr(name.size() - rest.size()), none))
					return false;
				last = name.substr(0, name.size() - rest.size());
				return true;
			}
			// An earlier star tries the shortest text first, so the last star gets as much as
			// possible: "a*_*" on "a1_2_3" yields "2_3".
			for(size_t taken = 0; taken <= name.size(); ++taken)
				if(FitsStars(rest, name.substr(taken), last))
					return true;
			return false;
		}
		if(name.empty() || (pattern[0] != '?' && Small(pattern[0]) != Small(name[0])))
			return false;
	}
	return name.empty();
}

bool IsSmall(char c)
{
	return c >= 'a' && c <= 'z';
}
bool IsLarge(char c)
{
	return c >= 'A' && c <= 'Z';
}

/// Whether a name such as "TL_MON_IceWolf_01" has this word: not as a part of a longer one.
bool HasWord(std::string_view name, std::string_view word)
{
	for(size_t at = 0; at + word.size() <= name.size(); ++at) {
		const auto same = [](char a, char b) { return Small(a) == Small(b); };
		if(!std::equal(word.begin(), word.end(), name.begin() + std::ptrdiff_t(at), same))
			continue;
		const bool isBegun = at == 0 || !(IsSmall(name[at - 1]) || (IsLarge(name[at - 1]) && IsLarge(name[at]))) ||
		                     (IsLarge(name[at]) && IsSmall(name[at - 1]));
		// A small letter right after it would make the word longer: "ice" fits "IceWolf", but not
		// "Iced".
		if(isBegun && (at + word.size() == name.size() || !IsSmall(name[at + word.size()])))
			return true;
	}
	return false;
}

} // namespace

int PatternList::mistakes = 0;

std::string_view AssetEntry::Word(std::string_view name, std::string_view otherwise) const
{
	const auto found = Words.find(name);
	return found == Words.end() ? otherwise : found->second;
}

PatternList::PatternList(const std::filesystem::path &file, const char *name)
{
	std::ifstream in(file, std::ios::binary);
	const std::string text(std::istreambuf_iterator<char>(in), {});
	auto complain = [&](std::ptrdiff_t offset, const std::string &what) {
		const auto line = std::count(text.begin(), text.begin() + std::min<std::ptrdiff_t>(offset, std::ssize(text)), '\n') + 1;
		WritePlatformLog(LogChannel::Error, file.string() + ":" + std::to_string(line) + ": " + what);
		++mistakes;
	};
	pugi::xml_document document;
	// A file that cannot be read gives an empty text, which fails here and counts as a mistake
	// too. After an error the loop still takes the nodes that were parsed before it.
	if(const auto result = document.load_buffer(text.data(), text.size()); !result)
		complain(result.offset, result.description());
	for(const pugi::xml_node node : document.document_element().children()) {
		Line line{SplitWords(node.attribute(name).value()), node.name(), {}};
		for(const pugi::xml_attribute word : node.attributes())
			if(word.name() != std::string_view(name))
				line.Words[word.name()] = word.value();
		if(line.Patterns.empty())
			complain(node.offset_debug(), std::string("a line without a ") + name);
		else
			_lines.push_back(std::move(line));
	}
}

bool PatternList::Fits(std::string_view pattern, std::string_view name, std::string_view *star)
{
	std::string_view none;
	return pattern.starts_with('~') ? HasWord(name, pattern.substr(1)) : FitsStars(pattern, name, star ? *star : none);
}

AssetEntry PatternList::Find(std::string_view name, const Accepts &accepts) const
{
	AssetEntry entry{std::string(name), "", {}};
	for(const Line &line : _lines) {
		// Fresh for each line, and set only by the pattern that fits. If that pattern has no star,
		// a value of "*" becomes an empty text.
		std::string_view star;
		const auto fits = [&](const std::string &pattern) { return Fits(pattern, name, &star); };
		// Once a first line has set the kind, lines of another kind add nothing, even if their
		// patterns fit.
		if((!entry.Kind.empty() && line.Kind != entry.Kind) || std::none_of(line.Patterns.begin(), line.Patterns.end(), fits))
			continue;
		entry.Kind = line.Kind;
		// `try_emplace` keeps the value of the earlier line. A star text that `accepts` refuses
		// leaves the word unset, so a later line can still supply it.
		for(const auto &[word, value] : line.Words)
			if(value != "*")
				entry.Words.try_emplace(word, value);
			else if(!accepts || accepts(word, std::string(star)))
				entry.Words.try_emplace(word, star);
	}
	return entry;
}

// Unsigned arithmetic wraps at 32 bits, and each character is read as unsigned, so the platform's
// sign of `char` does not matter. Other constants would change the seeds that `Sounds` takes from
// here.
std::uint32_t PatternList::Hash(std::string_view text)
{
	std::uint32_t hash = 2166136261;
	for(unsigned char c : text)
		hash = (hash ^ c) * 16777619;
	// Names differ in their last letters only: mix those into all bits.
	hash = (hash ^ hash >> 16) * 0x85ebca6b;
	hash = (hash ^ hash >> 13) * 0xc2b2ae35;
	return hash ^ hash >> 16;
}

} // namespace Tavro
