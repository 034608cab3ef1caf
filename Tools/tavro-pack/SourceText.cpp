/*
 * Turns a folder of indented texts into trees of lines in which the rules are written out. Read()
 * first parses the files and collects their definitions, then Expand() copies each tree, calling
 * ExpandFor() and ExpandUse() for the rules that repeat or insert lines; these call Expand() again
 * for the lines below. Fill() and Evaluate() replace names and sums by text. The names in force
 * lie on one stack, `_names`, which is cut back when the lines that set them are done. A mistake
 * drops its line and the work goes on.
 */
#include "SourceText.h"

#include "Expression.h"
#include "Utils/TavroFile.h"

#include <algorithm>
#include <cstdio>
#include <list>
#include <stdexcept>

namespace Tavro {

namespace {

// For a text of blanks alone find_last_not_of() gives npos, and npos + 1 is 0, so the result is
// empty. The "\r" goes too, for files with Windows line ends.
std::string_view Trim(std::string_view text)
{
	text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
	return text.substr(0, text.find_last_not_of(" \t\r") + 1);
}

/// A table's columns stand at least two blanks apart.
std::vector<std::string> Cells(std::string_view text)
{
	std::vector<std::string> cells;
	for(text = Trim(text); !text.empty(); text = Trim(text)) {
		const size_t end = std::min(text.find("  "), text.size());
		cells.emplace_back(text.substr(0, end));
		text.remove_prefix(end);
		// A "-" holds the place of an empty cell: "fire  big ball  -" gives "fire", "big ball" and
		// "".
		if(cells.back() == "-")
			cells.back().clear();
	}
	return cells;
}

// Twelve digits hide the rounding of binary fractions: 0.1 + 0.2 becomes "0.3", and a whole 3 is
// "3". 1e15 would come out as "1e+15" and is printed again as "1000000000000000".
std::string NumberText(double value)
{
	char text[40];
	std::snprintf(text, sizeof(text), "%.12g", value);
	// Large amounts are written out.
	if(std::string_view(text).find('e') != std::string_view::npos && (value >= 1 || value <= -1))
		std::snprintf(text, sizeof(text), "%.0f", value);
	return text;
}

bool IsNameLetter(unsigned char c)
{
	return std::isalnum(c) || c == '_';
}

} // namespace

std::string SourceLine::TakeWord(std::string_view &text)
{
	text = Trim(text);
	std::string word;
	if(text.starts_with('"')) {
		// Without a closing quote the word runs to the end of the text.
		const size_t end = std::min(text.find('"', 1), text.size());
		word = text.substr(1, end - 1);
		text.remove_prefix(std::min(end + 1, text.size()));
	}
	else {
		const size_t end = std::min(text.find_first_of(" \t"), text.size());
		word = text.substr(0, end);
		text.remove_prefix(end);
	}
	text = Trim(text);
	return word;
}

std::vector<std::string> SourceLine::Words(std::string_view text)
{
	std::vector<std::string> words;
	while(!Trim(text).empty())
		words.push_back(TakeWord(text));
	return words;
}

void Mistakes::Add(const SourceLine &at, const std::string &text)
{
	const std::string message = *at.File + ":" + std::to_string(at.Number) + ": " + text;
	if(_seen.insert(message).second)
		std::fprintf(stderr, "%s\n", message.c_str());
}

std::vector<SourceLine> SourceReader::Read(const std::filesystem::path &folder, const std::filesystem::path &root)
{
	// Lines point to the names of their files for as long as the program runs.
	static std::list<std::string> names;

	std::vector<std::filesystem::path> paths;
	for(const auto &entry : std::filesystem::recursive_directory_iterator(folder))
		if(entry.path().extension() == ".txt")
			paths.push_back(entry.path());
	// A directory is listed in no particular order. Sorting keeps the result the same on each run,
	// and also decides which of two definitions with one name wins.
	std::sort(paths.begin(), paths.end());

	Lines files;
	for(const std::filesystem::path &path : paths) {
		names.push_back(path.lexically_relative(root).generic_string());
		// Folders become part of the name: "fire/bolt.txt" gives "fire_bolt".
		std::string name = path.lexically_relative(folder).replace_extension().generic_string();
		std::replace(name.begin(), name.end(), '/', '_');
		SourceLine &file = files.emplace_back(SourceLine{std::move(name), {}, &names.back(), 0});
		const std::string text = TavroFile::ReadFile(path.parent_path().string(), path.filename().string()).value();
		// The open line at each depth, with the file itself at 0. A line with n tabs goes below
		// above[n].
		std::vector<SourceLine *> above{&file};
		int number = 0;
		std::string_view rest = text;
		// Some editors begin a file with a byte-order mark.
		if(constexpr std::string_view mark = "\xEF\xBB\xBF"; rest.starts_with(mark))
			rest.remove_prefix(mark.size());
		while(!rest.empty()) {
			const std::string_view line = rest.substr(0, rest.find('\n'));
			rest.remove_prefix(std::min(line.size() + 1, rest.size()));
			++number;
			const size_t depth = std::min(line.find_first_not_of('\t'), line.size());
			const std::string_view content = Trim(line);
			if(content.empty() || content.starts_with('#'))
				continue;
			SourceLine entry{std::string(content), {}, file.File, number};
			// A line may be at most one tab deeper than the one accepted before it.
			if(depth >= above.size() || line[depth] == ' ') {
				_mistakes.Add(entry, "the line is indented too far, or with blanks");
				continue;
			}
			// Drops the earlier lines of this depth before the next is added: push_back() may move
			// them, which would leave their pointers dangling.
			above.resize(depth + 1);
			above.back()->Children.push_back(std::move(entry));
			above.push_back(&above.back()->Children.back());
		}
		// Only definitions without indentation are collected. A later one replaces an earlier one
		// of the same name.
		std::erase_if(file.Children, [this](const SourceLine &line) {
			std::string_view rest = line.Text;
			if(SourceLine::TakeWord(rest) != "define")
				return false;
			_defines[SourceLine::TakeWord(rest)] = line;
			return true;
		});
	}
	// Waits until the files are all read, so a text can use a definition from a file that comes
	// after it.
	for(SourceLine &file : files) {
		Lines lines;
		Expand(file.Children, lines);
		file.Children = std::move(lines);
	}
	return files;
}

// A `let` holds for the lines after it at the same level and for what is below them, until the
// names are cut back at the end. Catching errors for each line keeps its neighbours, and lets
// callers restore `_names` and `_bodies` after the call.
void SourceReader::Expand(const Lines &lines, Lines &out)
{
	const size_t names = _names.size();
	for(const SourceLine &line : lines) {
		try {
			std::string_view rest = line.Text;
			// The word is taken before names are filled in, so a `$name` can't turn into a rule.
			const std::string word = SourceLine::TakeWord(rest);
			if(word == "for")
				ExpandFor(line, rest, out);
			else if(word == "if") {
				if(Holds(rest))
					Expand(line.Children, out);
			}
			else if(word == "let") {
				std::string name = SourceLine::TakeWord(rest);
				if(!rest.starts_with("= "))
					throw std::runtime_error("let NAME = VALUE");
				Set(std::move(name), Fill(Trim(rest.substr(1))));
			}
			else if(word == "body" && !_bodies.empty()) {
				// The inserted lines belong to the place of use, where `body` means that of the
				// next definition outwards. Left on the stack, this one would insert itself
				// without end.
				const Lines *body = _bodies.back();
				_bodies.pop_back();
				Expand(*body, out);
				_bodies.push_back(body);
			}
			else if(const auto define = _defines.find(word); define != _defines.end())
				ExpandUse(define->second, line, rest, out);
			else {
				SourceLine copy{Fill(line.Text), {}, line.File, line.Number};
				Expand(line.Children, copy.Children);
				out.push_back(std::move(copy));
			}
		}
		catch(const std::exception &error) {
			_mistakes.Add(line, error.what());
		}
	}
	_names.resize(names);
}

// Either "$kind is fire ice", which looks for the left text among the words on the right, or a sum
// without "$", such as "level > 3". A lone name holds unless its text is exactly "0".
bool SourceReader::Holds(std::string_view condition)
{
	const size_t is = condition.find(" is ");
	if(is == std::string_view::npos)
		return Evaluate(condition) != "0";
	const std::string value(Trim(Fill(condition.substr(0, is))));
	const std::vector<std::string> words = SourceLine::Words(Fill(condition.substr(is + 4)));
	return std::find(words.begin(), words.end(), value) != words.end();
}

void SourceReader::ExpandFor(const SourceLine &line, std::string_view rest, Lines &out)
{
	const size_t names = _names.size();
	if(const size_t equals = rest.find(" = "); equals != std::string_view::npos) {
		const std::string name(Trim(rest.substr(0, equals)));
		std::vector<std::string> values = SourceLine::Words(Fill(rest.substr(equals + 3)));
		// "1..3" becomes 1, 2 and 3: stoi() stops at the first dot, and the last number starts
		// after the second. If the first is greater than the last, there are no turns.
		if(const size_t dots = values.empty() ? std::string::npos : values[0].find(".."); dots != std::string::npos) {
			const int first = std::stoi(values[0]), last = std::stoi(values[0].substr(dots + 2));
			values.clear();
			for(int i = first; i <= last; ++i)
				values.push_back(std::to_string(i));
		}
		for(const std::string &value : values) {
			Set(name, value);
			Expand(line.Children, out);
			_names.resize(names);
		}
		return;
	}
	// The other form is a table: the line names the columns, children that begin with ": " are
	// rows, and the remaining children are written out once for each row.
	const std::vector<std::string> columns = SourceLine::Words(rest);
	const auto isRow = [](const SourceLine &child) { return child.Text.starts_with(": "); };
	Lines body;
	std::copy_if(line.Children.begin(), line.Children.end(), std::back_inserter(body), std::not_fn(isRow));
	for(const SourceLine &row : line.Children) {
		if(!isRow(row))
			continue;
		// Names are filled in before the row is cut, so a value with two blanks in it makes two
		// cells.
		const std::vector<std::string> cells = Cells(Fill(row.Text).substr(2));
		if(cells.size() != columns.size()) {
			_mistakes.Add(row, "the row has " + std::to_string(cells.size()) + " cells, the table " +
			                       std::to_string(columns.size()) + " columns (two blanks part them)");
			continue;
		}
		for(size_t i = 0; i < columns.size(); ++i)
			Set(columns[i], cells[i]);
		Expand(body, out);
		_names.resize(names);
	}
}

void SourceReader::ExpandUse(const SourceLine &define, const SourceLine &line, std::string_view rest, Lines &out)
{
	std::string_view head = define.Text;
	SourceLine::TakeWord(head);
	SourceLine::TakeWord(head);
	const std::vector<std::string> parameters = SourceLine::Words(head);
	// Filled before the first Set(), while names still mean what they do at the place of use. A
	// parameter of the same name would hide them.
	const std::string filled = Fill(rest);
	std::string_view arguments = filled;
	const size_t names = _names.size();
	// The last parameter takes the rest of the line, unless that is a single word or a quoted text.
	for(const std::string &parameter : parameters) {
		// With the parameters `a b`, "x two words" gives a = "x" and b = "two words". Parameters
		// without an argument become empty.
		const std::string_view left = arguments;
		std::string word = SourceLine::TakeWord(arguments);
		const bool isAll = &parameter == &parameters.back() && !arguments.empty();
		Set(parameter, isAll ? std::string(left) : std::move(word));
	}
	// `_bodies` has an entry for each use being written out, so this stops the 52nd inside one
	// another. A definition may use itself if an `if` ends it sooner.
	if(_bodies.size() > 50)
		throw std::runtime_error("the definition uses itself");
	_bodies.push_back(&line.Children);
	Expand(define.Children, out);
	_bodies.pop_back();
	_names.resize(names);
}

// Replaces `$name` and `$(sum)`. What is put in isn't searched again.
std::string SourceReader::Fill(std::string_view text)
{
	std::string result;
	for(size_t i = 0; i < text.size();) {
		if(text[i] != '$') {
			result += text[i++];
			continue;
		}
		size_t end = i + 1;
		// A "$" before anything else is plain text, as in "$5".
		if(end == text.size() || (text[end] != '(' && !std::isalpha(static_cast<unsigned char>(text[end])))) {
			result += text[i++];
			continue;
		}
		if(text[end] == '(') {
			int depth = 0;
			do
				depth += text[end] == '(' ? 1 : text[end] == ')' ? -1 : 0;
			while(++end < text.size() && depth);
			if(depth)
				throw std::runtime_error("\")\" is missing in a sum");
			// Leaves out "$(" and ")": for "$(1+2)" `end` is 6, and the 3 letters from 2 on are
			// "1+2".
			result += Evaluate(text.substr(i + 2, end - i - 3));
		}
		else {
			// Takes the longest name: "$level+1" with level 3 gives "3+1", while "$level_up" looks
			// for "level_up".
			while(end < text.size() && IsNameLetter(text[end]))
				++end;
			result += Evaluate(text.substr(i + 1, end - i - 1));
		}
		i = end;
	}
	return result;
}

std::string SourceReader::Evaluate(std::string_view expression)
{
	const auto find = [this](std::string_view name) -> const std::string * {
		// Searches from the newest entry, so an inner name hides an outer one.
		const auto at = std::find_if(_names.rbegin(), _names.rend(), [name](const auto &entry) { return entry.first == name; });
		return at == _names.rend() ? nullptr : &at->second;
	};
	// A name alone gives its text as it is, even if that is no number; "007" keeps its zeros.
	if(const std::string *text = find(Trim(expression)))
		return *text;
	return NumberText(Calculate(expression, [&find](std::string_view name) {
		const std::string *text = find(name);
		if(!text)
			throw std::runtime_error("nothing is called " + std::string(name));
		size_t used = 0;
		// In a sum an empty text counts as 0. stod() would read "3x" as 3, so `used` has to show
		// that the whole text was a number.
		const double value = text->empty() ? 0 : std::stod(*text, &used);
		if(used != text->size())
			throw std::runtime_error(std::string(name) + " is \"" + *text + "\", which is no number");
		return value;
	}));
}

} // namespace Tavro
