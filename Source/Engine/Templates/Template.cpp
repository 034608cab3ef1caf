#include "Engine/Templates/Template.h"

#include "Engine/Objects/World.h"
#include "Engine/Scenes/Scene.h"
#include "Engine/Templates/PlainTemplate.h"
#include "Engine/Templates/TemplateBuilder.h"

using namespace std;

namespace Tavro {

int Template::mistakes = 0;
vector<string> Template::plain;

/// As they were read; copies of them are handed out.
static auto &Prototypes()
{
	static auto &prototypes = *new map<string, unique_ptr<TemplateBuilder>>;
	return prototypes;
}

static TemplateBuilder *Prototype(const string &path)
{
	auto [it, isNew] = Prototypes().try_emplace(path);
	if(!isNew)
		return it->second.get();
	const TemplateFile *file = TemplateFile::Find(path);
	string name = path.substr(path.rfind('/') + 1);
	if(!file && ComponentClass::Find(name)) {
		Template::plain.push_back(path);
		World::Warn("no file for " + path + ": a plain one is made");
		TemplateFile::Define(path, PlainTemplate(name));
		file = TemplateFile::Find(path);
	}
	if(!file)
		return nullptr;
	it->second = make_unique<TemplateBuilder>(*file);
	if(it->second->Made->Name.empty())
		it->second->Made->Name = name;
	return it->second.get();
}

shared_ptr<Object> Template::Build(const string &path)
{
	TemplateBuilder *prototype = Prototype(path);
	return prototype ? prototype->Made->Twin() : nullptr;
}

Ref<Object> Template::Make(const string &path, Object *parent)
{
	TemplateBuilder *prototype = Prototype(path);
	if(!prototype)
		return {};
	Object &above = parent ? *parent : Scene::Active().Top();
	for(const auto &bound : exchange(prototype->Open, {})) {
		Component *target;
		const Operation *operation;
		if(!bound.binding->Find(above, target, operation))
			TemplateFile::Report(bound.where, "nothing above has an operation " + bound.binding->Words);
	}
	return prototype->Made->Clone(&above);
}

bool Template::Exists(const string &path)
{
	return TemplateFile::Find(path);
}

void Template::Define(const string &path, const string &text)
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
