/*
 * Loads template files, parses them and caches them by path. Find reads a file on first use, and
 * Define puts a text in its place. Besides the XML, Read collects the names in braces and whether
 * there is a place for children, which the builder needs when it expands a part.
 */
#include "Engine/Templates/TemplateFile.h"

#include "Engine/Objects/World.h"
#include "Engine/Templates/Template.h"

#include <algorithm>
#include <fstream>
#include <map>

namespace Tavro {

std::filesystem::path TemplateFile::Folder = "Content";

static auto &Files()
{
	static auto &files = *new std::map<std::string, TemplateFile>;
	return files;
}

/// Parts are known by their names alone, whichever topic's folder they lie in.
static std::filesystem::path Locate(const std::string &path)
{
	const std::filesystem::path name = TemplateFile::Folder / (path + ".xml");
	// If Content/UI/Parts/Window.xml is missing, Window.xml is tried in each folder within
	// Content/UI/Parts. The error codes make a missing folder an empty loop instead of an
	// exception.
	if(std::error_code error; path.starts_with("UI/Parts/") && !std::filesystem::exists(name, error))
		for(const auto &topic : std::filesystem::directory_iterator(name.parent_path(), error))
			if(const std::filesystem::path inside = topic.path() / name.filename(); std::filesystem::exists(inside, error))
				return inside;
	return name;
}

const TemplateFile *TemplateFile::Find(const std::string &path)
{
	// A missing file leaves an entry without a root, so the disk is not asked again until the
	// entry is dropped.
	auto [it, isNew] = Files().try_emplace(path);
	if(isNew) {
		const std::filesystem::path name = Locate(path);
		if(std::ifstream in(name, std::ios::binary); in)
			it->second.Read(name.string(), {std::istreambuf_iterator<char>(in), {}});
	}
	return it->second.Root() ? &it->second : nullptr;
}

void TemplateFile::Define(const std::string &path, const std::string &text)
{
	++generation;
	// Read adds to the parameters and does not clear them, so it needs a fresh entry.
	Files().erase(path);
	Files()[path].Read(path, text);
}

void TemplateFile::Forget()
{
	++generation;
	// Pointers that Find has returned end here.
	Files().clear();
}

void TemplateFile::Read(std::string name, std::string text)
{
	_name = std::move(name);
	_text = std::move(text);
	if(auto result = _document.load_string(_text.c_str()); !result) {
		Report(Where(result.offset), result.description());
		// Drops what was parsed before the error, so that Find returns null.
		_document.reset();
	}
	for(size_t open = 0; (open = _text.find('{', open)) != std::string::npos; ++open)
		_parameters.insert(_text.substr(open + 1, _text.find_first_of("|}", open) - open - 1));
	_takesChildren = _text.find("<Children") != std::string::npos;
}

std::string TemplateFile::Where(ptrdiff_t offset) const
{
	// A negative offset becomes a huge size_t and is cut to the end of the text, which gives the
	// last line.
	return _name + ":" +
	       std::to_string(1 + std::count(_text.begin(), _text.begin() + std::min(size_t(offset), _text.size()), '\n'));
}

void TemplateFile::Report(const std::string &where, const std::string &what)
{
	++Template::mistakes;
	World::Warn(where + ": " + what);
}

} // namespace Tavro
