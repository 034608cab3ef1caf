#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/SoundManager.h"
#include "Rules/Archeology.h"
#include "Rules/Ranks.h"
#include "Rules/Stages.h"
#include "Utils/Find.h"

// The adventure, the dungeons beside it, the arena and the explorations.

using namespace Tavro::GameData;

namespace Tavro {

using namespace std::chrono_literals;

/// Finding a position walks a whole table, and screens ask for the same few again and again.
static uint32_t CachedIndex(std::unordered_map<uint64_t, uint32_t> &cache, uint64_t uid, uint32_t (*find)(uint64_t))
{
	uint32_t &index = cache[uid];
	// What wasn't found is looked for again: the tables may not have been loaded.
	if(!index && uid)
		index = find(uid);
	return index;
}

uint32_t UserManager::AdventureChapterIndex(uint64_t uid) const
{
	return CachedIndex(_chapterIndex, uid, GetPlace<ChapterInfoSpec>);
}

uint32_t UserManager::AdventureDungeonIndex(uint64_t uid) const
{
	return CachedIndex(_dungeonIndex, uid, GetPlace<AdventureDungeonInfoSpec>);
}

uint32_t UserManager::AdventureStageIndex(uint64_t uid) const
{
	return CachedIndex(_stageIndex, uid, GetStageNumber);
}

uint64_t UserManager::GetAdventureWholeStageIndex(uint64_t uid) const
{
	return GetWholeStageIndex(uid);
}

Record<DBInstanceProcess> UserManager::GetDungeonProcess(std::string_view dungeonSettingId) const
{
	const auto *run = InstanceDungeonMap.Find(dungeonSettingId);
	return run ? *run : nullptr;
}

Record<DBInstanceRift> UserManager::GetLastRift() const
{
	return InstanceRiftList.empty() ? nullptr : InstanceRiftList.back();
}

uint64_t UserManager::GetCurrentStageUid(const Protocol::OpenInstanceDungeonInfo &info, bool &complete) const
{
	const auto run = std::find_if(InstanceProcesses.begin(), InstanceProcesses.end(),
	                              [&info](const auto &one) { return one->DungeonUid() == info.DungeonUid(); });
	complete = run != InstanceProcesses.end() && (*run)->Complete();
	return run != InstanceProcesses.end() && (*run)->StageUid() ? (*run)->StageUid() : info.StartStageUid();
}

void UserManager::SetRecentInstanceDungeonResult(DungeonState result)
{
	if(TryingInstanceProcess)
		_recentInstanceDungeonResult[TryingInstanceProcess->DungeonType()] = result;
}

DungeonState UserManager::GetRecentInstanceDungeonResult(DungeonCriteriaType criteriaType) const
{
	const DungeonState *result = FindIn(_recentInstanceDungeonResult, criteriaType);
	return result ? *result : DungeonState::None;
}

template <class T> static std::string NameOf(uint64_t stageUid)
{
	const T *stage = GameDataManager::GetData<T>(stageUid);
	return stage ? stage->Name() : "";
}

std::string UserManager::GetTryingInstanceStageName() const
{
	if(!TryingInstanceProcess)
		return {};
	const uint64_t uid = TryingInstanceProcess->StageUid();
	switch(TryingInstanceProcess->DungeonType()) {
	case DCT_Labyrinth:
		return NameOf<InstanceLabyrinthInfoSpec>(uid);
	case DCT_Bastion:
		return NameOf<InstanceBastionInfoSpec>(uid);
	case DCT_Chapter:
		return NameOf<InstanceChapterInfoSpec>(uid);
	case DCT_Mine:
		return NameOf<InstanceMineInfoSpec>(uid);
	case DCT_WorldBoss:
		return NameOf<InstanceWorldBossSpec>(uid);
	case DCT_Rift:
		return NameOf<InstanceRiftInfoSpec>(uid);
	default:
		return {};
	}
}

const DBCharacter *UserManager::MyArenaTargetCharacter() const
{
	return MyArenaTarget && MyArenaTarget->HasCharacter() ? &MyArenaTarget->Character() : nullptr;
}

bool UserManager::IsArenaBetaSeason() const
{
	return IsArenaBeta(MyArenaInfo.get());
}

static const ArtAreaInfoSpec *AreaOf(const auto *dungeon)
{
	return dungeon ? GameDataManager::GetData<ArtAreaInfoSpec>(dungeon->AreaUid()) : nullptr;
}

const ArtAreaInfoSpec *UserManager::AdventureAreaInfo() const
{
	return AreaOf(GameDataManager::GetData<AdventureDungeonInfoSpec>(AdventureDungeonUid));
}

const ArtAreaInfoSpec *UserManager::InstanceAreaInfo() const
{
	return InstanceDungeonUid() ? AreaOf(GameDataManager::GetData<InstanceDungeonInfoSpec>(InstanceDungeonUid())) : nullptr;
}

std::string UserManager::LoadingBg() const
{
	const auto pictureOf = [](const ArtAreaInfoSpec *area) { return area ? area->LoadingBGName() : std::string(); };
	switch(DungeonManager::Instance().CurDungeonType()) {
	case DungeonType::Adventure:
		return pictureOf(AdventureAreaInfo());
	case DungeonType::Instance:
	case DungeonType::WorldBoss:
	case DungeonType::Rift:
		return pictureOf(InstanceAreaInfo());
	case DungeonType::Arena:
		return "loadingBG06";
	default:
		return "loadingBG01";
	}
}

void UserManager::PlayStageBgm(const ArtAreaInfoSpec *area) const
{
	const AreaType type = area ? area->AreaType() : AreaType();
	SoundManager::Instance().PlayBgm(type == Area_Ruin       ? "Snd_BGM_Stage_Desert"
	                                 : type == Area_Fortress ? "Snd_BGM_Stage_Stronghold"
	                                                         : "Snd_BGM_Stage_Field");
}

static std::chrono::duration<float, std::ratio<60>> MinutesUntil(uint64_t timestamp)
{
	return std::chrono::milliseconds(static_cast<int64_t>(timestamp - TavroTime::UtcNowULong()));
}

bool UserManager::Over30Minutes(uint64_t timestamp, float checkTime)
{
	return MinutesUntil(timestamp).count() > checkTime;
}

void UserManager::ResetExplorationPush()
{
	QornSDKManager::UnregisterExploreLocalPush();
	const UserSetting *settings = SettingManager::Instance().UserData();
	const auto *push = GameDataManager::GetPushMessageSpec("push_message.game.exploration.complete");
	if(!settings || !settings->GameSetting.PushExplore || !push)
		return;
	const auto checkTime = static_cast<float>(GameDataManager::GetConfigNumber("config.push.archeology.time.min", 30));
	uint64_t next = UINT64_MAX;
	for(const auto &exploration : Explorations)
		if(GetState(*exploration) == ExplorationState::UnderWay && Over30Minutes(exploration->EndTimestamp(), checkTime))
			next = std::min(next, exploration->EndTimestamp());
	if(next != UINT64_MAX)
		QornSDKManager::RegisterExploreLocalPush(push->Title(), push->Message(),
		                                         std::chrono::floor<std::chrono::seconds>(MinutesUntil(next)));
}

} // namespace Tavro
