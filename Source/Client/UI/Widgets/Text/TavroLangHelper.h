#pragma once

#include <cstdint>
#include <string>

namespace Tavro {

namespace GameData {
enum ClassType : int;
}

/// What stages and classes are called.
class TavroLangHelper {
public:
	/// Of any kind of stage.
	static std::string GetStageName(uint64_t uid);
	/// Empty for what is no class.
	static std::string GetClassName(GameData::ClassType classType);
};

} // namespace Tavro
