#include "Engine/Templates/TemplateFile.h"

#include "Engine/Objects/World.h"
#include "Engine/Templates/Template.h"

#include <algorithm>
#include <fstream>
#include <map>

using namespace std;

namespace Tavro {

filesystem::path TemplateFile::Folder = "Content";

static auto &Files()
{
	static auto &files = *new map<string, TemplateFile>;
	return files;
}

/// Parts are known by their names alone, whichever topic's folder they lie in.
static filesystem::path Locate(const string &path)
{
	const filesystem::path name = TemplateFile::Folder / (path + ".xml");
	if(error_code error; path.starts_with("UI/Parts/") && !exists(name, error))
		for(const auto &topic : filesystem::directory_iterator(name.parent_path(), error))
			if(const filesystem::path inside = topic.path() / name.filename(); exists(inside, error))
				return inside;
	return name;
}

const TemplateFile *TemplateFile::Find(const string &path)
{
	auto [it, isNew] = Files().try_emplace(path);
	if(isNew) {
		const filesystem::path name = Locate(path);
		if(ifstream in(name, ios::binary); in)
			it->second.Read(name.string(), {istreambuf_iterator<char>(in), {}});
	}
	return it->second.Root() ? &it->second : nullptr;
}

void TemplateFile::Define(const string &path, const string &text)
{
	++generation;
	Files().erase(path);
	Files()[path].Read(path, text);
}

void TemplateFile::Forget()
{
	++generation;
	Files().clear();
}

void TemplateFile::Read(string name, string text)
{
	_name = std::move(name);
	_text = std::move(text);
	if(auto result = _document.load_string(_text.c_str()); !result) {
		Report(Where(result.offset), result.description());
		_document.reset();
	}
	for(size_t open = 0; (open = _text.find('{', open)) != string::npos; ++open)
		_parameters.insert(_text.substr(open + 1, _text.find_first_of("|}", open) - open - 1));
	_takesChildren = _text.find("<Children") != string::npos;
}

string TemplateFile::Where(ptrdiff_t offset) const
{
	return _name + ":" + to_string(1 + count(_text.begin(), _text.begin() + min(size_t(offset), _text.size()), '\n'));
}

void TemplateFile::Report(const string &where, const string &what)
{
	++Template::mistakes;
	World::Warn(where + ": " + what);
}

} // namespace Tavro
