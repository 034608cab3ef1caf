#pragma once

#include <pugixml.hpp>

#include <filesystem>
#include <set>
#include <string>

namespace Tavro {

/// A parsed template file, with line numbers for error messages.
class TemplateFile {
public:
	/// Loads by a path such as "UI/Parts/Window"; null when the file is missing or unreadable.
	static const TemplateFile *Find(const std::string &path);
	static void Define(const std::string &path, const std::string &text);
	static void Forget();
	/// Incremented whenever cached files are dropped.
	static unsigned Generation() { return generation; }
	/// Where the files lie.
	static std::filesystem::path Folder;

	pugi::xml_node Root() const { return _document.document_element(); }
	/// "Content/UI/Parts/Window.xml:12"
	std::string Where(const pugi::xml_node &element) const { return Where(element.offset_debug()); }
	void Report(const pugi::xml_node &element, const std::string &what) const { Report(Where(element), what); }
	static void Report(const std::string &where, const std::string &what);

	/// The names in braces, when it is a part.
	const std::set<std::string, std::less<>> &Parameters() const { return _parameters; }
	/// Whether the part has a `<Children/>` element.
	bool TakesChildren() const { return _takesChildren; }

private:
	std::string Where(ptrdiff_t offset) const;
	void Read(std::string name, std::string text);

	static inline unsigned generation = 1;

	std::string _name, _text;
	pugi::xml_document _document;
	std::set<std::string, std::less<>> _parameters;
	bool _takesChildren = false;
};

} // namespace Tavro
