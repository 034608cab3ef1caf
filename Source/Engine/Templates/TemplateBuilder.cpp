/*
 * Turns the elements of a template into objects, in several passes. Build and BuildChildren make
 * the tree and expand parts in place, while Set writes attributes and notes down references and
 * bindings. Once the tree is complete, Connect fills reference fields from object names, Point
 * resolves the references written as attributes, and the misfits and bindings are checked last.
 * The notes hold raw pointers into the tree, which Made keeps alive. A mistake in the text is
 * reported and the rest is still built.
 */
#include "Engine/Templates/TemplateBuilder.h"

#include <algorithm>

namespace Tavro {

TemplateBuilder::TemplateBuilder(const TemplateFile &file, const Words &words)
{
	Made = Build(file.Root(), {file, words, nullptr, nullptr});
	Connect(*Made);
	for(const Pointer &pointer : _pointers)
		Point(pointer);
	// A misfit counts as a mistake only if the field is still empty now: another object or a
	// written reference may have filled it since.
	for(const Misfit &one : _misfits)
		if(one.field->IsEmpty(one.component)) {
			auto [in, element] = _elements[one.object];
			in->Report(element, ComponentClass::Of(*one.component).name + "." + one.field->name + " is no such thing but a " +
			                        ClassName(one.field->kind->type));
		}
	// What finds no operation within the template is left for Template::Make, which tries again
	// from the parent.
	for(const Bound &bound : _bindings) {
		Component *target;
		const Operation *operation;
		if(!bound.binding->IsEmpty() && !bound.binding->Find(bound.component->Owner(), target, operation))
			Open.push_back(bound);
	}
}

/// `{title}` stands for the attribute of that name where the part is used; `{title|Missions}` has a default.
std::string TemplateBuilder::Fill(const std::string &value, const Words &words)
{
	size_t open = value.find('{'), close = value.find('}', open);
	if(open == std::string::npos || close == std::string::npos)
		return value;
	std::string name = value.substr(open + 1, close - open - 1), fallback;
	if(size_t bar = name.find('|'); bar != std::string::npos) {
		fallback = name.substr(bar + 1);
		name.resize(bar);
	}
	auto word = words.find(name);
	// Only the text behind the brace is filled again, so braces within an inserted word stay as
	// they are. With title given as Shop and no n, "{title|Missions} {n}" becomes "Shop ". A word
	// that is given but empty still beats the default.
	return value.substr(0, open) + (word == words.end() ? fallback : word->second) + Fill(value.substr(close + 1), words);
}

std::shared_ptr<Object> TemplateBuilder::Build(const pugi::xml_node &element, const Scope &scope)
{
	std::shared_ptr<Object> object;
	std::string kind = element.name();
	const TemplateFile *part = nullptr;
	if(kind != "Object" && kind != "Scene" && !ComponentClass::Find(kind)) {
		part = TemplateFile::Find("UI/Parts/" + kind);
		if(!part)
			scope.file.Report(element, "no component or part " + kind);
	}
	if(part) {
		Words words;
		// Filled with the words of the place of use, so a part can hand its own parameters on to a
		// part inside it.
		for(pugi::xml_attribute attribute : element.attributes())
			words[attribute.name()] = Fill(attribute.value(), scope.words);
		object = Build(part->Root(), {*part, words, &element, &scope});
		// A part without a place for children gets them below its root object, after its own.
		if(!part->TakesChildren())
			BuildChildren(element, *object, scope);
	}
	else {
		object = std::make_shared<Object>();
		// The result is not checked: Object and Scene are fine without a component, and an unknown
		// name was reported above.
		object->Add(kind);
	}
	for(const std::string &name : SplitWords(Fill(element.attribute("is").value(), scope.words)))
		if(!object->Add(name))
			scope.file.Report(element, "no component " + name);
	for(pugi::xml_attribute attribute : element.attributes()) {
		std::string name = attribute.name(), value = Fill(attribute.value(), scope.words);
		// On a part, attributes that are not its parameters go to its root object.
		bool isTaken = name == "is" || name == "if" || (part && part->Parameters().contains(name));
		// A parameter that was not given leaves the field as it is.
		if(!isTaken && (!value.empty() || !*attribute.value()))
			Set(*object, element, name, value, scope.file);
	}
	if(!part)
		BuildChildren(element, *object, scope);
	// For a part this replaces the entry made for its root, so that a misfit is reported where the
	// part is used.
	_elements[object.get()] = {&scope.file, element};
	return object;
}

void TemplateBuilder::BuildChildren(const pugi::xml_node &element, Object &parent, const Scope &scope)
{
	for(pugi::xml_node child : element.children())
		if(child.type() != pugi::node_element)
			continue;
		else if(std::string_view(child.name()) == "Children") {
			// These children were written in the outer file, so their braces and any Children
			// element among them refer to the outer scope.
			if(scope.children)
				BuildChildren(*scope.children, parent, *scope.outer);
		}
		else if(!child.attribute("if") || !Fill(child.attribute("if").value(), scope.words).empty())
			parent.Attach(Build(child, scope));
}

void TemplateBuilder::Set(Object &object, const pugi::xml_node &element, std::string_view name, const std::string &value,
                          const TemplateFile &file)
{
	// "Slot.Tag" selects the component, for a name that the object or several components have.
	std::string_view of;
	if(size_t dot = name.find('.'); dot != std::string_view::npos) {
		of = name.substr(0, dot);
		name.remove_prefix(dot + 1);
	}
	// A value that cannot be read throws, and the catch below limits the loss to this one
	// attribute.
	try {
		// Without a prefix the special names come first, then the object's own fields, then the
		// first component that has the field.
		if(of.empty() && SetSpecial(object, name, value))
			return;
		if(const Field *field = of.empty() ? Object::Fields().FindField(name) : nullptr)
			return field->kind->read(field->At(&object), value);
		for(const auto &component : object.Components()) {
			const Field *field = ComponentClass::DescriptionOf(*component).FindField(name);
			if(!field || (!of.empty() && ComponentClass::Of(*component).name != of))
				continue;
			if(field->IsReference())
				_pointers.push_back({component.get(), field, value, file.Where(element)});
			else
				field->kind->read(field->At(component.get()), value);
			// The operation cannot be looked up yet: an object is attached to its parent only
			// after its attributes are set, so nothing above it can be reached here.
			if(field->kind->event)
				_bindings.push_back({component.get(), &field->kind->event(field->At(component.get())), file.Where(element)});
			return;
		}
		file.Report(element, std::string(element.name()) + " has no field " + std::string(name));
	}
	catch(const std::exception &error) {
		file.Report(element, std::string(name) + ": " + error.what());
	}
}

/// Sets an attribute that is not a described field. False for any other name.
bool TemplateBuilder::SetSpecial(Object &object, std::string_view name, const std::string &value)
{
	if(name == "layer") {
		object.Layer = Object::FindLayer(value);
		if(object.Layer < 0)
			Unreadable(value, "a layer");
		return true;
	}
	if(name != "position" && name != "euler" && name != "size")
		return false;
	Vec3 read;
	// Read before the pose is touched, so a value that throws leaves it unchanged.
	ReadValue(read, value);
	Pose &pose = object.OwnPose();
	if(name == "position")
		pose.position = read;
	else if(name == "euler")
		pose.rotation = Quat::Euler(read);
	else
		pose.scale = read;
	return true;
}

/// Offers each named object to the components above it, nearest first.
void TemplateBuilder::Connect(Object &object)
{
	auto takes = [&](const std::shared_ptr<Component> &component) {
		const Field *field = ComponentClass::DescriptionOf(*component).FindField(object.Name);
		if(!field || !field->IsOpen(component.get()))
			return false;
		if(field->Take(component.get(), object))
			return true;
		// The name matches but the object does not fit. The search goes on, as a component further
		// up may take it.
		_misfits.push_back({component.get(), field, &object});
		return false;
	};
	// The search starts at the parent, so an object does not fill fields of its own components.
	// One without a name is skipped, but its children are still visited.
	Ref<Object> above = object.Name.empty() ? nullptr : object.Parent();
	while(above && std::none_of(above->Components().begin(), above->Components().end(), takes))
		above = above->Parent();
	for(const auto &child : object.ChildrenInPlace())
		Connect(*child);
}

/// Resolves a reference to the nearest object of that name: below the component's object, then below each ancestor.
void TemplateBuilder::Point(const Pointer &pointer)
{
	for(const std::string &name : SplitWords(pointer.names)) {
		Ref<Object> found;
		// Widens the search by one ancestor at a time, so of two objects with the same name the
		// one under the closer ancestor wins.
		for(Ref<Object> above = pointer.component->Owner(); above && !found; above = above->Parent())
			for(const Ref<Object> &object : above->AllBelow<Object>(true))
				if(!found && object->Name == name)
					found = object;
		if(!found || !pointer.field->Take(pointer.component, *found))
			TemplateFile::Report(pointer.where, pointer.field->name + std::string(": no object ") + name + " that fits");
	}
}

} // namespace Tavro
