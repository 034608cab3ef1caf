/*
 * Makes objects from template files and keeps a prototype for each path, so that a file is built
 * once and then copied. FindPrototype fills this cache, if need be with a generated plain
 * template. Make clones the prototype below a parent and the simple Build returns a twin, while
 * the Build with words starts from the file each time, as its result depends on them.
 */
#include "Engine/Templates/Template.h"

#include "Engine/Objects/World.h"
#include "Engine/Scenes/Scene.h"
#include "Engine/Templates/PlainTemplate.h"
#include "Engine/Templates/TemplateBuilder.h"

namespace Tavro {

int Template::mistakes = 0;
std::vector<std::string> Template::plain;

namespace {
/// A parsed template, from which instances are cloned.
struct Prototype {
	std::shared_ptr<Object> object;
	// These point into components of the object above, which keeps them alive.
	std::vector<TemplateBuilder::Bound> open;
};
} // namespace

static auto &Prototypes()
{
	static auto &prototypes = *new std::map<std::string, Prototype>;
	return prototypes;
}

static Prototype *FindPrototype(const std::string &path)
{
	// The entry stays even if nothing is found, so a missing path is neither searched nor warned
	// about again until the cache is cleared.
	auto [it, isNew] = Prototypes().try_emplace(path);
	Prototype &prototype = it->second;
	if(isNew) {
		const TemplateFile *file = TemplateFile::Find(path);
		// Without a slash, npos + 1 wraps to 0 and the whole path is the name.
		std::string name = path.substr(path.rfind('/') + 1);
		if(!file && ComponentClass::Find(name)) {
			Template::plain.push_back(path);
			World::Warn("no file for " + path + ": a plain one is made");
			TemplateFile::Define(path, PlainTemplate(name));
			file = TemplateFile::Find(path);
		}
		if(file) {
			TemplateBuilder built(*file);
			prototype = {built.Made, std::move(built.Open)};
			if(prototype.object->Name.empty())
				prototype.object->Name = name;
		}
	}
	return prototype.object ? &prototype : nullptr;
}

std::shared_ptr<Object> Template::Build(const std::string &path)
{
	Prototype *prototype = FindPrototype(path);
	return prototype ? prototype->object->Twin() : nullptr;
}

std::shared_ptr<Object> Template::Build(const std::string &path, const TemplateBuilder::Words &words)
{
	const TemplateFile *file = TemplateFile::Find(path);
	return file ? TemplateBuilder(*file, words).Made : nullptr;
}

Ref<Object> Template::Make(const std::string &path, Object *parent)
{
	Prototype *prototype = FindPrototype(path);
	if(!prototype)
		return {};
	Object &above = parent ? *parent : Scene::Active().Top();
	// Taken out on the first use, so a missing operation is reported once and not for every clone.
	// Only the first parent is checked.
	for(const auto &bound : std::exchange(prototype->open, {})) {
		Component *target;
		const Operation *operation;
		if(!bound.binding->Find(above, target, operation))
			TemplateFile::Report(bound.where, "nothing above has an operation " + bound.binding->Words);
	}
	return prototype->object->Clone(&above);
}

bool Template::Exists(const std::string &path)
{
	return TemplateFile::Find(path);
}

void Template::Define(const std::string &path, const std::string &text)
{
	TemplateFile::Define(path, text);
	// It may be a part of others.
	Prototypes().clear();
}

void Template::Forget()
{
	Prototypes().clear();
	TemplateFile::Forget();
}

} // namespace Tavro
