#include "Rules/CombatPoints.h"

#include "Rules/Characters.h"
#include "Utils/Trunc.h"

#include <cmath>

namespace Tavro {

using namespace DBSchema;

Records<DBSkill> GetChosenSkills(const DBCharacterSetting &loadout, const Records<DBSkill> &skills)
{
	Records<DBSkill> chosen;
	for(const uint64_t uid : {loadout.Skill0Uid(), loadout.Skill1Uid(), loadout.Skill2Uid(), loadout.Skill3Uid()}) {
		const DBSkill *best = nullptr;
		for(const DBSkill *skill : skills)
			if(uid && skill->BaseUid() == uid && (!best || skill->Level() > best->Level() || skill->Grade() > best->Grade()))
				best = skill;
		if(best)
			chosen.push_back(best);
	}
	return chosen;
}

Records<DBRelic> GetChosenRelics(const DBCharacterSetting &loadout, const Records<DBRelic> &relics)
{
	Records<DBRelic> chosen;
	for(const uint64_t uid : {loadout.Relic0Uid(), loadout.Relic1Uid(), loadout.Relic2Uid(), loadout.Relic3Uid()}) {
		const DBRelic *last = nullptr;
		for(const DBRelic *relic : relics)
			if(uid && relic->BaseUid() == uid)
				last = relic;
		if(last)
			chosen.push_back(last);
	}
	return chosen;
}

/// Grows a little faster than its base.
static uint64_t Power(double base, double percent)
{
	return uint64_t(TruncToInt64(std::pow(base, percent / 100 + 1)));
}

uint32_t GetCombatPoint(const DBCharacter &character, const Records<DBSkill> &skills, const Records<DBRelic> &relics,
                        const Records<DBEquip> &equips, const Records<DBAlmanacCollection> &almanac)
{
	int64_t points = int32_t(uint32_t(character.Level()) * 1200) + int32_t(uint32_t(character.ExpertTalents().size()) * 6000);
	for(int stat = GameData::ST_MaxHP; stat < GameData::ST_CritDmg; ++stat)
		points += int32_t(uint32_t(GetTalentPoints(character, GameData::StatType(stat))) * 1200);
	uint64_t sum = uint32_t(TruncToInt64(std::pow(double(points), character.Level() / 50.0 / 30.0 + 1)));

	for(const DBSkill *skill : skills)
		sum += Power(double(uint64_t(skill->Level()) * 600), skill->Grade());
	for(const DBRelic *relic : relics)
		sum += Power((double(relic->Grade()) + 1) * 3500, relic->Grade());
	for(const DBEquip *equip : equips)
		sum += Power(double(uint64_t(equip->Level()) * 400), equip->Grade());
	for(const DBAlmanacCollection *collection : almanac) {
		uint32_t least = collection->CollectionItems().empty() ? 0 : UINT32_MAX;
		for(const auto &item : collection->CollectionItems()) {
			sum += Power(double(item.RewardIndex()) * 55, item.RewardIndex());
			least = std::min(least, item.RewardIndex());
		}
		sum += Power(double(least) * 100, least);
	}
	return uint32_t(sum);
}

} // namespace Tavro
