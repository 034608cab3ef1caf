#include "Rules/Collections.h"

#include "Utils/TavroString.h"

#include <algorithm>
#include <set>

namespace Tavro {

using namespace GameData;

template <class Spec> static uint32_t BonusAt(uint64_t uid, uint32_t grade)
{
	const Spec *spec = GetSibling<Spec>(uid, grade);
	return spec ? spec->CollectionStatValue() : 0;
}

uint32_t GetCollectionBonus(std::string_view type, uint64_t uid, uint32_t grade)
{
	return type == SkillCollection   ? BonusAt<SkillItemSpec>(uid, grade)
	       : type == EquipCollection ? BonusAt<EquipSpec>(uid, grade)
	                                 : BonusAt<RelicInfoSpec>(uid, grade);
}

int64_t GetMembersBonus(const DBSchema::DBAlmanacCollection &collection)
{
	int64_t sum = 0;
	for(const AlmanacCollectionInfo &member : collection.CollectionItems())
		if(member.RewardIndex())
			sum += GetCollectionBonus(collection.Type(), member.Uid(), member.RewardIndex());
	return sum;
}

template <class Grade> static uint32_t SumRewards(std::string_view prefix, const AlmanacCollectionInfo &member)
{
	uint32_t sum = 0;
	for(uint32_t grade = std::min(member.GradeIndex(), uint32_t(EquipGradeType_MAX)); grade > member.RewardIndex(); --grade)
		if(const Grade *record = GameDataManager::GetData<Grade>(UidOf(prefix, grade)))
			sum += record->CollectionReward();
	return sum;
}

uint32_t GetCollectionReward(std::string_view type, const AlmanacCollectionInfo &member)
{
	return type == SkillCollection   ? SumRewards<SkillGradeSpec>("skill_grade.", member)
	       : type == EquipCollection ? SumRewards<EquipGradeSpec>("equip_grade.", member)
	                                 : SumRewards<RelicGradeInfoSpec>("relic_grade.", member);
}

uint32_t GetSetLevel(std::string_view type, std::span<const uint32_t> setBonuses, int64_t bonus)
{
	// Of two levels with one bonus a skill set shows the lower, an equipment set the higher.
	uint32_t level = 0;
	for(uint32_t i = 0; i < setBonuses.size(); ++i)
		if(setBonuses[i] == bonus && (!level || type != SkillCollection))
			level = i + 1;
	return level;
}

std::array<uint64_t, 5> RegenerateSkillDataOrder(const SkillItemGroupSpec &group)
{
	static constexpr std::string_view WORDS[] = {".fire.", ".ice.", ".earth.", ".lightning.", ".holy.", ".shadow."};
	std::array<uint64_t, 5> places{};
	for(const uint64_t uid : group.SkillItemBaseUids())
		for(size_t word = 0; word < std::size(WORDS); ++word)
			if(GameDataManager::GetStrByUid(uid).find(WORDS[word]) != std::string::npos) {
				places[std::min(word, places.size() - 1)] = uid;
				break;
			}
	return places;
}

std::vector<const RelicInfoSpec *> GetCollectibleRelics(ClassType type)
{
	const std::string own = "relic." + std::string(TavroString::GetClassKeyword(type)) + ".";
	std::set<uint64_t> listed;
	auto relics = GameDataManager::GetDataList<RelicInfoSpec>([&](const RelicInfoSpec &relic) {
		const std::string &key = GameDataManager::GetStrByUid(relic.Uid());
		return (key.starts_with("relic.common.") || key.starts_with(own)) && listed.insert(relic.BaseUid()).second;
	});
	std::sort(relics.begin(), relics.end(), [](const RelicInfoSpec *a, const RelicInfoSpec *b) {
		return std::pair(b->RelicGrade(), a->BaseUid()) < std::pair(a->RelicGrade(), b->BaseUid());
	});
	return relics;
}

} // namespace Tavro
