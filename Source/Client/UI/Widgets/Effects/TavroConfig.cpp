/*
 * Keeps numbers from the config tables in static variables, which are filled on request and shared
 * by all callers. Zero doubles as the mark for a value that has not been read, so no separate
 * flags are needed.
 */
#include "TavroConfig.h"

#include "GameDataManager/Tables/GameDataManager.h"

#include <messages.h>

namespace Tavro {

static GameData::EquipGradeType maxSkillGradeType;
static int maxCharacterCount, maxPresetCount, maxSkillCount, maxEquipCount;
static uint64_t lastStageUid;

// A setting of 12 is read once. Anything below 1 counts as not read: it is stored and returned,
// but the next call asks the tables again.
static int Cached(int &value, Key key)
{
	return value < 1 ? value = GameDataManager::GetConfigNumber(key, 0) : value;
}

GameData::EquipGradeType TavroConfig::MaxSkillGradeType()
{
	if(!maxSkillGradeType)
		maxSkillGradeType = GameDataManager::GetConfigEnum<GameData::EquipGradeType>("config.skill.grade.max");
	return maxSkillGradeType;
}

int TavroConfig::MaxCharacterCount()
{
	return Cached(maxCharacterCount, "config.character.count.max");
}
int TavroConfig::MaxPresetCount()
{
	return Cached(maxPresetCount, "config.skill.preset.count.max");
}
int TavroConfig::MaxSkillCount()
{
	return Cached(maxSkillCount, "config.skill.limit.max");
}
int TavroConfig::MaxEquipCount()
{
	return Cached(maxEquipCount, "config.equip.limit.max");
}

uint64_t TavroConfig::LastStageUid()
{
	if(!lastStageUid)
		lastStageUid = GameDataManager::GetConfigUid("config.adventure.stage.final", 0);
	return lastStageUid;
}

// Zero makes the next getter read the tables again.
void TavroConfig::Reset()
{
	maxSkillGradeType = {};
	maxCharacterCount = maxPresetCount = 0;
}

} // namespace Tavro
