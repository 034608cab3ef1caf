#pragma once

#include "Engine/Objects/Binding.h"
#include "Engine/Objects/Object.h"
#include "Engine/Templates/TemplateFile.h"

#include <map>

namespace Tavro {

/// Builds the objects of one template, including its parts. They are detached, so no life-cycle call runs.
class TemplateBuilder {
public:
	using Words = std::map<std::string, std::string, std::less<>>;
	explicit TemplateBuilder(const TemplateFile &file, const Words &words = {});

	/// An operation that a template binds, and where it does.
	struct Bound {
		Component *component;
		const Binding *binding;
		std::string where;
	};

	std::shared_ptr<Object> Made;
	/// Bindings that no component within the template resolves: an ancestor must have them.
	std::vector<Bound> Open;

private:
	/// Where an element stands: the attributes of the part's use, and the children that the part was given.
	struct Scope {
		const TemplateFile &file;
		const Words &words;
		const pugi::xml_node *children;
		const Scope *outer;
	};
	/// A reference field that names its object, which may come later in the file.
	struct Pointer {
		Component *component;
		const Field *field;
		std::string names, where;
	};

	static std::string Fill(const std::string &value, const Words &words);
	std::shared_ptr<Object> Build(const pugi::xml_node &element, const Scope &scope);
	void BuildChildren(const pugi::xml_node &element, Object &parent, const Scope &scope);
	void Set(Object &object, const pugi::xml_node &element, std::string_view name, const std::string &value,
	         const TemplateFile &file);
	static bool SetSpecial(Object &object, std::string_view name, const std::string &value);
	void Connect(Object &object);
	static void Point(const Pointer &pointer);

	/// An object with the name of a reference field that it does not fit.
	struct Misfit {
		Component *component;
		const Field *field;
		const Object *object;
	};

	std::vector<Bound> _bindings;
	std::vector<Pointer> _pointers;
	std::vector<Misfit> _misfits;
	/// The element that each object comes from.
	std::unordered_map<const Object *, std::pair<const TemplateFile *, pugi::xml_node>> _elements;
};

} // namespace Tavro
