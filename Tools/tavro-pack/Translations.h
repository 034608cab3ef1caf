#pragma once

#include "SourceText.h"

#include <map>
#include <set>
#include <string>

namespace Tavro {

/// One text, by language.
using Wordings = std::map<std::string, std::string, std::less<>>;

/// The names of a text's placeholders: "{0} of {1:n0}" has 0 and 1. Throws when the braces don't match.
std::set<std::string> Places(std::string_view text);

/// The translations from files that hold nothing else. They are looked up by the English text, so one entry serves all keys with
/// that text; an entry "Floor @1" serves all texts that differ only in the number.
class Translations {
public:
	void Add(const SourceLine &entry, Mistakes &mistakes);
	/// Adds the languages that a text lacks.
	void Complete(Wordings &text);
	/// The number of entries that match no text: their English was reworded or removed.
	size_t Unused() const { return _entries.size() - _used.size(); }

private:
	struct Entry {
		std::string Place;
		Wordings Text;
	};

	std::map<std::string, Entry, std::less<>> _entries;
	std::set<std::string> _used;
};

} // namespace Tavro
