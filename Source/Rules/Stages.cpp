#include "Rules/Stages.h"

#include "Utils/ReadNumber.h"
#include "Utils/TavroLog.h"

#include <algorithm>

namespace Tavro {

using namespace GameData;

namespace {

/// What follows the last dot of a key.
std::string_view LastPart(std::string_view key)
{
	return key.substr(std::min(KeyPrefix(key).size() + 1, key.size()));
}

template <class... T> std::string FindName(uint64_t uid)
{
	std::string name;
	const auto take = [&name](const auto *record) { return record && (name = record->Name(), true); };
	if(!(take(GameDataManager::GetData<T>(uid)) || ...))
		name = TavroString::Format("unknown stageName {0}", uid);
	return name;
}

} // namespace

uint32_t GetStageNumber(uint64_t stageUid)
{
	const std::string &key = GameDataManager::GetStrByUid(stageUid);
	const uint32_t number = ReadNumber<uint32_t>(LastPart(key)).value_or(0);
	for(const auto *dungeon : GameDataManager::GetDataList<AdventureDungeonInfoSpec>())
		if(dungeon->StagePrefix() == KeyPrefix(key) && number <= dungeon->StageCount())
			return number;
	return 0;
}

uint32_t GetAdventureProgress(uint64_t dungeonUid, uint64_t stageUid)
{
	return GetPlace<AdventureDungeonInfoSpec>(dungeonUid) * 10'000 + GetStageNumber(stageUid);
}

uint64_t GetWholeStageIndex(uint64_t stageUid)
{
	constexpr std::string_view word = "chapter";
	const std::string &key = GameDataManager::GetStrByUid(stageUid);
	const std::string_view prefix = KeyPrefix(key);
	if(prefix.size() == key.size())
		return 0;
	const std::string_view part = prefix.substr(prefix.rfind('.') + 1);
	const size_t chapter = part.find(word);
	const uint64_t number = chapter == part.npos ? 0 : ReadNumber<uint32_t>(part.substr(chapter + word.size())).value_or(0);
	return number * 10'000 + ReadNumber<uint32_t>(LastPart(key)).value_or(0);
}

std::string GetStageName(uint64_t stageUid)
{
	return FindName<AdventureStageInfoSpec, InstanceChapterInfoSpec, InstanceLabyrinthInfoSpec, InstanceBastionInfoSpec,
	                InstanceMineInfoSpec>(stageUid);
}

const ArtModelInfoSpec *GetCharacterModel(uint64_t characterInfoUid, uint32_t grade)
{
	const auto *character = GameDataManager::GetData<CharacterInfoSpec>(characterInfoUid);
	if(!character)
		return nullptr;
	const auto *look = GameDataManager::GetData<CharacterGradeInfoSpec>(UidOf(character->GradePrefix(), ".", grade));
	if(!look) {
		TavroLog::LogError("invalid grade info {0}", TavroString::Format("{0}.{1}", character->GradePrefix(), grade));
		return nullptr;
	}
	const auto *model = GameDataManager::GetData<ArtModelInfoSpec>(look->ModelUid());
	if(!model)
		TavroLog::LogError("invalid model info {0}", look->ModelUid());
	return model;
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
	std::erase_if(skills, [](uint64_t uid) { return uid == "skill.adv.crazy.skill1"_uid || uid == "skill.common.crazy"_uid; });
	return skills;
}

} // namespace Tavro
