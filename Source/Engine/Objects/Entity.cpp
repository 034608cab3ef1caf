/*
 * Demangles a runtime type name and cuts off its namespace.
 */
#include "Engine/Objects/Entity.h"

#include <cstdlib>
#include <cxxabi.h>

namespace Tavro {

std::string ClassName(const std::type_info &type)
{
	std::unique_ptr<char, decltype(&free)> full(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), free);
	std::string name = full ? full.get() : type.name();
	// The last "::" before any template arguments.
	size_t colons = name.rfind("::", name.find('<'));
	// Template arguments stay whole: `Tavro::Ref<Tavro::Object>` gives `Ref<Tavro::Object>`.
	return colons == std::string::npos ? name : name.substr(colons + 2);
}

} // namespace Tavro
