/*
 * Answers questions about a piece's grade and top level from the game data, so that callers need
 * not check for missing records.
 */
#pragma once

#include "Client/Game/User/Records.h"
#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Chains.h"

namespace Tavro {

/// What many screens ask about equipment. Unknown pieces have no grade and no level.
class TavroEquipHelper {
public:
	/// "epic" and the like.
	static GameData::EquipGradeType GetEquipGradeType(std::string_view gradeString)
	{
		// Equipment and skills share one scale of grades, so the skill helper reads the word.
		return TavroSkillHelper::GetSkillGradeType(gradeString);
	}
	static GameData::EquipGradeType GetGrade(uint64_t uid)
	{
		const auto *spec = GameDataManager::GetData<GameData::EquipSpec>(uid);
		return spec ? spec->EquipGrade() : GameData::EGT_None;
	}
	static uint32_t GetMaxLevel(uint32_t equipGrade)
	{
		// Level caps belong to grades, not to pieces: the record's uid is made from this prefix
		// and the grade's number.
		const auto *spec = GameDataManager::GetData<GameData::EquipGradeSpec>(UidOf("equip_grade.", equipGrade));
		return spec ? spec->MaxLevel() : 0;
	}
	static uint32_t GetMaxLevel(uint64_t uid) { return GetMaxLevel(uint32_t(GetGrade(uid))); }
	static std::string_view GetBaseUidPrefix(std::string_view uidString) { return KeyPrefix(uidString); }
	static bool IsUniqueEquip(const DBEquip *) { return false; }
};

} // namespace Tavro
