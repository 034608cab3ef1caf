/*
 * Keeps an index of the named elements in the animation files and finds them by kind and name.
 * `Read` builds the index, with defined files first and then each folder in sorted order, and
 * builds it anew when the generation of the template files changes. `Look` tries exact names
 * before patterns and remembers the outcome; `Find` in the header then makes the object and keeps
 * it in the `Found`. A rebuild destroys every `Found`, so such a pointer must not be kept across
 * calls, while objects already handed out live on through their shared pointers.
 */
#include "Engine/Animation/AnimationFiles.h"

#include "Engine/Assets/PatternList.h"
#include "Engine/Objects/World.h"

#include <algorithm>
#include <deque>

namespace Tavro {

namespace {

struct Entry {
	std::string Kind;
	std::vector<std::string> Patterns;
};

// Works on the element and everything below it. With the star "Wolf", the value "*_Run" becomes
// "Wolf_Run".
void FillStars(pugi::xml_node element, const std::string &star)
{
	for(pugi::xml_attribute attribute : element.attributes()) {
		std::string value = attribute.value();
		// The step past the inserted text keeps a star that itself contains "*" from being
		// replaced forever.
		for(size_t at = 0; (at = value.find('*', at)) != value.npos; at += star.size())
			value.replace(at, 1, star);
		if(value != attribute.value())
			attribute.set_value(value.c_str());
	}
	for(const pugi::xml_node child : element.children())
		FillStars(child, star);
}

} // namespace

// `known` points into `entries` and `filled`. The entries are complete before the first look-up,
// and a deque doesn't move its elements when it grows at the end, so these pointers hold until the
// next rebuild.
struct AnimationFiles::Index {
	unsigned generation = 0;
	std::vector<std::pair<Entry, Found>> entries;
	/// The cache of look-ups, including the names without a match.
	std::map<std::pair<std::string, std::string>, Found *> known;
	/// The elements that were instantiated from patterns.
	std::deque<std::pair<pugi::xml_document, Found>> filled;

	void Add(const std::string &path)
	{
		const TemplateFile *file = TemplateFile::Find(path);
		if(!file)
			return;
		for(const pugi::xml_node element : file->Root().children())
			if(element.type() == pugi::node_element) {
				// An element without a name is reported but still listed; with no patterns, it
				// matches nothing.
				entries.push_back({{element.name(), SplitWords(element.attribute("name").value())}, {file, element, nullptr}});
				if(entries.back().first.Patterns.empty())
					file->Report(element, "an element without a name");
			}
	}
};

static std::vector<std::string> &Defined()
{
	static auto &defined = *new std::vector<std::string>;
	return defined;
}

AnimationFiles::Index &AnimationFiles::Read()
{
	static auto &index = *new Index;
	if(index.generation == TemplateFile::Generation())
		return index;
	index = {};
	for(const std::string &path : Defined())
		index.Add(path);
	for(const char *folder : {"Animations", "Timelines"}) {
		std::vector<std::string> paths;
		// With an error code, a missing folder counts as empty instead of throwing.
		std::error_code none;
		for(const auto &file : std::filesystem::directory_iterator(TemplateFile::Folder / folder, none))
			if(file.path().extension() == ".xml")
				paths.push_back(std::string(folder) + "/" + file.path().stem().string());
		// The order of a directory listing is unspecified, and the first match wins, so sorting
		// makes the choice repeatable.
		std::ranges::sort(paths);
		for(const std::string &path : paths)
			index.Add(path);
	}
	index.generation = TemplateFile::Generation();
	return index;
}

AnimationFiles::Found *AnimationFiles::Look(const std::string &kind, const std::string &name)
{
	Index &index = Read();
	// A new entry starts as null and stays so without a match, so a missing name is searched and
	// warned about once per generation.
	const auto [known, isNew] = index.known.try_emplace({kind, name});
	if(!isNew)
		return known->second;
	auto search = [&](auto &&fits) {
		for(auto &[entry, found] : index.entries)
			if(entry.Kind == kind && std::any_of(entry.Patterns.begin(), entry.Patterns.end(), fits))
				return &found;
		return static_cast<Found *>(nullptr);
	};
	// An exact name wins over a pattern that comes earlier in the index.
	known->second = search([&](const std::string &pattern) { return pattern == name; });
	if(std::string_view star; !known->second) {
		known->second = search([&](const std::string &pattern) { return PatternList::Fits(pattern, name, &star); });
		if(known->second && !star.empty()) {
			// One pattern serves many names, so each name gets a copy in a document of its own.
			// The file is kept for error messages.
			auto &[document, found] = index.filled.emplace_back();
			found = {known->second->file, document.append_copy(known->second->element), nullptr};
			FillStars(found.element, std::string(star));
			known->second = &found;
		}
	}
	if(!known->second)
		World::Warn("there is no " + kind + " " + name);
	return known->second;
}

std::vector<std::string> AnimationFiles::Names(const std::string &kind)
{
	std::vector<std::string> names;
	for(const auto &[entry, found] : Read().entries)
		if(entry.Kind == kind)
			names.insert(names.end(), entry.Patterns.begin(), entry.Patterns.end());
	return names;
}

void AnimationFiles::Define(const std::string &file, const std::string &text)
{
	// A file that is defined again keeps its place in the order of precedence.
	if(std::ranges::find(Defined(), file) == Defined().end())
		Defined().push_back(file);
	TemplateFile::Define(file, text);
}

} // namespace Tavro
