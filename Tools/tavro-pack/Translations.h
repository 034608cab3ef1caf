#pragma once

#include "SourceText.h"

#include <map>
#include <set>
#include <string>

namespace Tavro {

/// One text, by language.
using Wordings = std::map<std::string, std::string, std::less<>>;

/// The places of a text: "{0} of {1:n0}" has 0 and 1. Throws when its braces don't fit.
std::set<std::string> Places(std::string_view text);

/// What translators write in files of their own. It is found by the English text, so one entry serves all keys that say
/// the same; "Floor @1" serves all that differ only in their numbers.
class Translations {
public:
	void Add(const SourceLine &entry, Mistakes &mistakes);
	/// Gives a text the languages that it doesn't have by itself.
	void Complete(Wordings &text);
	/// How many entries no text has asked for: their English was reworded or is gone.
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
