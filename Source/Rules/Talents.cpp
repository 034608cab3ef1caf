/*
 * Derives talent and skill figures from a character's record and the game tables. Talents are
 * tallied from the record's list plus picks, passives are gathered grade by grade, and the reach
 * sets a stat's points against an estimate from the talent offers. A character whose uid is in no
 * table gets no passives and a reach of 0.
 */
#include "Rules/Talents.h"

#include "Rules/Growth.h"
#include "Utils/TavroLog.h"

#include <algorithm>
#include <map>

namespace Tavro {

using namespace DBSchema;
using namespace GameData;

std::vector<ExpertTalent> GetExpertTalents(const DBCharacter &character, std::span<const uint64_t> picks)
{
	std::vector<ExpertTalent> talents;
	// Searches linearly to keep the order of first appearance: learned A, B, A with a pick of B
	// gives A at 2, B at 2.
	const auto count = [&](uint64_t uid) {
		const auto known = std::find_if(talents.begin(), talents.end(), [=](const ExpertTalent &one) { return one.Uid == uid; });
		if(known == talents.end())
			talents.push_back({uid, 1});
		else
			++known->Level;
	};
	std::for_each(character.ExpertTalents().begin(), character.ExpertTalents().end(), count);
	std::for_each(picks.begin(), picks.end(), count);
	return talents;
}

std::vector<uint64_t> GetGradePassives(const DBCharacter &character)
{
	std::vector<uint64_t> skills;
	const auto *spec = GameDataManager::GetData<CharacterInfoSpec>(character.Uid());
	// On a missing grade record the loop stops, and the passives found so far are still returned.
	for(int grade = 1; spec && grade <= character.Grade(); ++grade) {
		const auto *record = GameDataManager::GetData<CharacterGradeInfoSpec>(UidOf(spec->GradePrefix(), ".", grade));
		// The grade comes from the server and may lie far beyond the table.
		if(!record) {
			TavroLog::LogError("Cannot load CharacterGradeInfoSpec for {0}.{1}", spec->GradePrefix(), grade);
			break;
		}
		if(record->PassiveSkillUid())
			skills.push_back(record->PassiveSkillUid());
	}
	return skills;
}

float GetTalentReach(const DBCharacter &character, StatType stat, uint32_t points)
{
	static const std::map<StatType, uint32_t> BASES = {{ST_AttackPower, 70}, {ST_Crit, 85},     {ST_Hit, 110},
	                                                   {ST_MaxHP, 170},      {ST_Defence, 175}, {ST_Resilience, 165},
	                                                   {ST_Evasion, 150},    {ST_CritDmg, 75}};
	constexpr uint32_t PER_POINT = 10, LEAST_SCALE = 300, OFFERS = 10;
	const auto base = BASES.find(stat);
	const auto *spec = GameDataManager::GetData<CharacterInfoSpec>(character.Uid());
	if(base == BASES.end() || !spec)
		return 0;
	// Level 23 at grade 2 gives 23 + 10 - 6 = 27, so 2 full rounds of ten offers. The max stops
	// low levels from going negative.
	const int64_t rounds = std::max<int64_t>(character.Level() + 5 * int64_t{character.Grade()} - 6, 0) / OFFERS;
	int64_t scale = 0;
	for(uint32_t offer = 1; offer <= OFFERS; ++offer)
		if(const auto *cards = GetCommonTalentOffer(spec->ClassType(), offer - 1))
			for(const int offered : cards->StatTypes())
				if(offered == stat)
					scale += (rounds + (offer == uint32_t(character.Level()) % OFFERS)) * PER_POINT;
	// The base is in both parts, so a stat without points still shows some reach. Attack power
	// with 30 points at the least scale gives (70 + 300) / (70 + 300) = 1.
	return float(base->second + PER_POINT * points) / float(base->second + std::max<int64_t>(scale, LEAST_SCALE));
}

} // namespace Tavro
