#pragma once

#include "Rules/Chains.h"

namespace Tavro {

// Rules of the adventure's stages and their scenery.

/// The stage's number in its adventure dungeon; 0 for a stage outside of all.
uint32_t GetStageNumber(uint64_t stageUid);
/// A sort key for parties' adventure progress.
uint32_t GetAdventureProgress(uint64_t dungeonUid, uint64_t stageUid);
/// The stage's place in the whole adventure, read off its key: "adv.chapter3.7" is 30007.
uint64_t GetWholeStageIndex(uint64_t stageUid);
/// The name of a stage of any kind.
std::string GetStageName(uint64_t stageUid);

/// The dungeon whose run a stage belongs to. T: AdventureDungeonInfoSpec or InstanceDungeonInfoSpec.
template <class T> const T *FindDungeonOfStage(uint64_t stageUid)
{
	const std::string &key = GameDataManager::GetStrByUid(stageUid);
	const T *similar = nullptr;
	for(const T *dungeon : GameDataManager::GetDataList<T>()) {
		const std::string &prefix = dungeon->StagePrefix();
		if(key.empty() || !key.starts_with(prefix))
			continue;
		// "adv.chapter1" is also a prefix of chapter 10's keys.
		if(key.size() > prefix.size() && key[prefix.size()] == '.')
			return dungeon;
		if(!similar)
			similar = dungeon;
	}
	return similar;
}
/// The scenery of a stage; null when it has none.
template <class T> const GameData::ArtAreaInfoSpec *GetStageArea(uint64_t stageUid)
{
	const T *dungeon = FindDungeonOfStage<T>(stageUid);
	return dungeon ? GameDataManager::GetData<GameData::ArtAreaInfoSpec>(dungeon->AreaUid()) : nullptr;
}

/// The elements that a monster is strong in; SAT_None for none.
struct MonsterAttributes {
	GameData::SkillAttributeType Main = GameData::SAT_None, Sub = GameData::SAT_None;
};
MonsterAttributes GetMonsterAttributes(const GameData::MonsterInfoSpec &monster);
/// The skills that panels list: all but the enrage skill that every boss has.
std::vector<uint64_t> GetShownSkills(const GameData::MonsterInfoSpec &monster);

} // namespace Tavro
