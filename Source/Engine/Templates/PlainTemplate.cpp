/*
 * Writes template text for a component class by making a temporary instance and reading its
 * description. Each reference field gets a child of the field's name, since the template builder
 * connects objects to fields by name.
 */
#include "Engine/Templates/PlainTemplate.h"

#include "Engine/Objects/Component.h"

namespace Tavro {

std::string PlainTemplate(const std::string &className)
{
	const ComponentClass *type = ComponentClass::Find(className);
	std::shared_ptr<Component> any = type && type->make ? type->make() : nullptr;
	// An unknown class, or one that cannot be made, gets a bare object.
	if(!any)
		return "<Object/>";
	const Description &description = ComponentClass::DescriptionOf(*any);
	std::string text =
	    "<Column gap=\"8\" is=\"" + std::string(ComponentClass::Find("ModalPopup") ? "ModalPopup " : "") + className + "\">\n";
	for(const Field &field : description.fields)
		if(field.IsReference()) {
			std::string of = ClassName(field.kind->type);
			const ComponentClass *wanted = ComponentClass::Find(of);
			// A field whose type is no component class that can be made gets a plain object
			// instead.
			text += "\t<" + (wanted && wanted->make ? of : "Object") + " name=\"" + field.name + "\" height=\"40\"/>\n";
		}
	// Without a Button class the elements would only be reported as unknown.
	if(ComponentClass::Find("Button"))
		for(const Operation &operation : description.operations)
			if(operation.call.index() == 0)
				text +=
				    "\t<Button name=\"" + std::string(operation.name) + "\" click=\"" + operation.name + "\" height=\"40\"/>\n";
	return text + "</Column>\n";
}

} // namespace Tavro
