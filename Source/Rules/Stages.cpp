/*
 * Turns stage uids into numbers, sort keys and names, and monster records into what is shown of
 * them. A stage's number is found in two ways: GetStageNumber hashes candidate keys until one
 * matches the uid, while GetWholeStageIndex looks up the key's text and parses its digits. Both
 * sort keys put the larger unit in the ten thousands and the stage below it.
 */
#include "Rules/Stages.h"

#include "Utils/ReadNumber.h"

#include <algorithm>

namespace Tavro {

using namespace GameData;

namespace {

/// What follows the last dot of a key.
std::string_view LastPart(std::string_view key)
{
	// The min keeps substr in range when the prefix is the whole key; the result is then empty.
	return key.substr(std::min(KeyPrefix(key).size() + 1, key.size()));
}

/// The name of the record with this uid, in the first of these tables that has one.
template <class T, class... Others> const std::string *FindName(uint64_t uid)
{
	// Tables are tried from left to right. The returned pointer refers to the record's own string,
	// not to a copy.
	if(const T *record = GameDataManager::GetData<T>(uid))
		return &record->Name();
	if constexpr(sizeof...(Others) > 0)
		return FindName<Others...>(uid);
	else
		return nullptr;
}

} // namespace

uint32_t GetStageNumber(uint64_t stageUid)
{
	if(!stageUid || !GameDataManager::GetData<AdventureStageInfoSpec>(stageUid))
		return 0;
	for(const auto *dungeon : GameDataManager::GetDataList<AdventureDungeonInfoSpec>()) {
		// The prefix is hashed once, which leaves only the digits for each stage.
		const KeyHash stem = KeyHash().Add(dungeon->StagePrefix()).Add('.');
		for(uint32_t i = 0; i < dungeon->StageCount(); ++i)
			if(KeyHash(stem).Add(i + 1).Uid() == stageUid)
				return i + 1;
	}
	return 0;
}

uint32_t GetAdventureProgress(uint64_t dungeonUid, uint64_t stageUid)
{
	// Place 2 and stage 5 give 20005. This sorts by dungeon first as long as stage numbers stay
	// below 10,000.
	return GetPlace<AdventureDungeonInfoSpec>(dungeonUid) * 10'000 + GetStageNumber(stageUid);
}

uint64_t GetWholeStageIndex(uint64_t stageUid)
{
	constexpr std::string_view word = "chapter";
	const std::string &key = GameDataManager::GetStrByUid(stageUid);
	const std::string_view prefix = KeyPrefix(key);
	if(prefix.size() == key.size())
		return 0;
	// Without a dot in the prefix, rfind returns npos, and adding 1 wraps to 0, so the whole
	// prefix is searched.
	const std::string_view part = prefix.substr(prefix.rfind('.') + 1);
	const size_t chapter = part.find(word);
	// For "adv.chapter12.4" the part is "chapter12", which gives 12 and in the end 120004. Without
	// the word or readable digits the chapter counts as 0.
	const uint64_t number = chapter == part.npos ? 0 : ReadNumber<uint32_t>(part.substr(chapter + word.size())).value_or(0);
	return number * 10'000 + ReadNumber<uint32_t>(LastPart(key)).value_or(0);
}

std::string GetStageName(uint64_t stageUid)
{
	const std::string *name = FindName<AdventureStageInfoSpec, InstanceChapterInfoSpec, InstanceLabyrinthInfoSpec,
	                                   InstanceBastionInfoSpec, InstanceMineInfoSpec, TutorialStageInfoSpec>(stageUid);
	return name ? *name : TavroString::Format("unknown stageName {0}", stageUid);
}

MonsterAttributes GetMonsterAttributes(const MonsterInfoSpec &monster)
{
	const std::pair<int, SkillAttributeType> powers[] = {
	    {monster.FireValue(), SAT_Fire},           {monster.IceValue(), SAT_Ice},   {monster.EarthValue(), SAT_Earth},
	    {monster.LightningValue(), SAT_Lightning}, {monster.HolyValue(), SAT_Holy}, {monster.ShadowValue(), SAT_Shadow},
	};
	int64_t sum = 0;
	int values[std::size(powers)];
	for(size_t i = 0; i < std::size(powers); ++i)
		sum += values[i] = powers[i].first;
	MonsterAttributes attributes;
	if(sum <= 0)
		return attributes;
	std::sort(std::begin(values), std::end(values), std::greater());
	// Main keeps the first match in the order of `powers`, Sub the last, so ties still give two
	// elements: fire 5 and ice 5 make Main fire and Sub ice. With fire 5 alone the second value is
	// 0, and Sub stays SAT_None.
	for(const auto &[value, attribute] : powers) {
		if(value == values[0] && !attributes.Main)
			attributes.Main = attribute;
		if(value == values[1] && value >= 1)
			attributes.Sub = attribute;
	}
	return attributes;
}

std::vector<uint64_t> GetShownSkills(const MonsterInfoSpec &monster)
{
	std::vector<uint64_t> skills(monster.Skills().begin(), monster.Skills().end());
	// Erases from a copy, so the table's record keeps its full list.
	std::erase_if(skills, [](uint64_t uid) { return uid == "skill.adv.crazy.skill1"_uid || uid == "skill.common.crazy"_uid; });
	return skills;
}

} // namespace Tavro
