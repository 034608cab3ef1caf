#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace Tavro {

/// A line of a text that people wrote, with the lines that stand indented below it.
struct SourceLine {
	std::string Text;
	std::vector<SourceLine> Children;
	const std::string *File = nullptr;
	int Number = 0;

	/// Removes the first word from `text`, with the blanks after it, and returns it. A word in quotes may hold blanks.
	static std::string TakeWord(std::string_view &text);
	static std::vector<std::string> Words(std::string_view text);
};

/// Reports mistakes in the texts with their file and line. Reading goes on after each, so one run shows them all.
class Mistakes {
public:
	void Add(const SourceLine &at, const std::string &text);
	int Count() const { return static_cast<int>(_seen.size()); }

private:
	/// The messages so far: a mistake in a rule comes up with each record that the rule makes, but is printed once.
	std::set<std::string> _seen;
};

/// Reads texts that are indented with tabs, and expands the rules in them: `define`, `for`, `if`, `let` and `$name`, which
/// Content/README.md describes.
class SourceReader {
public:
	explicit SourceReader(Mistakes &mistakes) : _mistakes(mistakes) {}

	/// The files below a folder in the order of their names, each as one line with the name as its text.
	std::vector<SourceLine> Read(const std::filesystem::path &folder, const std::filesystem::path &root);

private:
	using Lines = std::vector<SourceLine>;

	void Expand(const Lines &lines, Lines &out);
	void ExpandFor(const SourceLine &line, std::string_view rest, Lines &out);
	void ExpandUse(const SourceLine &define, const SourceLine &line, std::string_view rest, Lines &out);
	bool Holds(std::string_view condition);
	std::string Fill(std::string_view text);
	std::string Evaluate(std::string_view expression);
	void Set(std::string name, std::string value) { _names.emplace_back(std::move(name), std::move(value)); }

	Mistakes &_mistakes;
	std::map<std::string, SourceLine, std::less<>> _defines;
	std::vector<std::pair<std::string, std::string>> _names;
	/// The lines below each use of a definition that is being written out; the word `body` stands for the innermost.
	std::vector<const Lines *> _bodies;
};

} // namespace Tavro
