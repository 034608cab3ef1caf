#include "Engine/Objects/Entity.h"

#include <cstdlib>
#include <cxxabi.h>

using namespace std;

namespace Tavro {

string ClassName(const type_info &type)
{
	unique_ptr<char, decltype(&free)> full(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), free);
	string name = full ? full.get() : type.name();
	// The last "::" before any template arguments.
	size_t colons = name.rfind("::", name.find('<'));
	return colons == string::npos ? name : name.substr(colons + 2);
}

} // namespace Tavro
