#pragma once

#include <cstdint>

namespace Tavro {

namespace GameData {
enum EquipGradeType : int;
}

/// Limits that the designers set. Each is looked up once; one that is missing is 0, and looked up again.
class TavroConfig {
public:
	static GameData::EquipGradeType MaxSkillGradeType();
	static int MaxCharacterCount();
	static int MaxPresetCount();
	static int MaxSkillCount();
	static int MaxEquipCount();
	static uint64_t LastStageUid();
	/// Clears the cached values of the first three.
	static void Reset();
};

} // namespace Tavro
