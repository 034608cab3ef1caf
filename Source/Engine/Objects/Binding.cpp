#include "Engine/Objects/Binding.h"

#include "Engine/Objects/Object.h"

namespace Tavro {

bool Binding::Find(const Object &from, Component *&target, const Operation *&operation) const
{
	std::string_view name = std::string_view(Words).substr(0, Words.find('(')), of;
	if(size_t dot = name.find('.'); dot != std::string_view::npos) {
		of = name.substr(0, dot);
		name.remove_prefix(dot + 1);
	}
	for(const Object *object = &from; object; object = object->Parent().Get())
		for(const auto &component : object->Components())
			if(of.empty() || ComponentClass::Of(*component).name == of)
				if((operation = ComponentClass::DescriptionOf(*component).FindOperation(name))) {
					target = component.get();
					return true;
				}
	return false;
}

bool Binding::TryCall(const Object &from, const Argument &argument) const
{
	Component *target;
	const Operation *operation;
	if(!Find(from, target, operation))
		return false;
	size_t open = Words.find('(');
	operation->Call(*target,
	                open == std::string::npos ? argument : operation->Read(Words.substr(open + 1, Words.rfind(')') - open - 1)));
	return true;
}

void Binding::Call(const Component &from, const Argument &argument) const
{
	if(!TryCall(from.Owner(), argument))
		throw Absent("nothing above has an operation " + Words);
}

} // namespace Tavro
