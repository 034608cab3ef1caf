#include "Client/Game/Dungeon/DungeonProxyLocal.h"

#include "Client/SceneManagement/TavroSceneManager.h"
#include "GameLogic/Dungeons/DungeonAdventure.h"
#include "GameLogic/Dungeons/DungeonInstance.h"
#include "Utils/TavroLog.h"
#include "Utils/Uid.h"

#include <nlohmann/json.hpp>
#include <protocol.pb.h>

namespace Tavro {

DungeonProxyLocal::~DungeonProxyLocal() = default;

void DungeonProxyLocal::JoinAdventure(const std::string &roomId, const std::string &, bool)
{
	RoomId = roomId;
	constexpr uint64_t adventure = "adventure_dungeon.1"_uid, stage = "adventure_stage.chapter1.2"_uid;
	auto dungeon = std::make_shared<DungeonAdventure>(*this);
	if(!dungeon->Load(adventure))
		return TavroLog::LogError("cant create dungeon : {0}", adventure);
	TakeMembers();
	BeginFeed(DungeonType::Adventure, dungeon->EnterDungeon(dungeon->FillNpc(CreateUnitList(*dungeon)), stage));
	_adventureDungeon = std::move(dungeon);
	TavroSceneManager &scenes = TavroSceneManager::Instance();
	scenes.LoadScene(SceneType::Gnb, Scene::Additive);
	scenes.LoadScene(SceneType::Combat, Scene::Single, true);
}

void DungeonProxyLocal::JoinInstance(const std::string &, const std::string &, const nlohmann::json &dungeonInfo)
{
	Enter(std::make_shared<DungeonInstance>(*this), dungeonInfo);
}

void DungeonProxyLocal::JoinTest(const nlohmann::json &dungeonInfo, bool withParty)
{
	Enter(std::make_shared<DungeonTest>(*this, withParty), dungeonInfo);
	LoadFightScene(SceneType::Combat);
}

void DungeonProxyLocal::Enter(std::shared_ptr<DungeonInstance> dungeon, const nlohmann::json &dungeonInfo)
{
	if(!dungeon->Load(dungeonInfo))
		return TavroLog::LogError("cant create dungeon : {0}", dungeon->Uid);
	TakeMembers();
	BeginFeed(DungeonType::Instance, dungeon->EnterDungeon(dungeon->FillNpc(CreateUnitList(*dungeon)), dungeon->CurStageUid));
	_instanceDungeon = std::move(dungeon);
}

void DungeonProxyLocal::StopInstance(const std::string &, const std::string &, OnInstanceStop callback)
{
	if(_instanceDungeon)
		_instanceDungeon->OnInstanceDungeonStop();
	callback({});
}

void DungeonProxyLocal::StopTest(const std::string &characterId, uint64_t, uint64_t, OnInstanceStop callback)
{
	StopInstance(characterId, {}, std::move(callback));
}

void DungeonProxyLocal::ChallengeStart(const std::string &, const std::string &characterId, uint64_t stageUid)
{
	if(_adventureDungeon)
		_adventureDungeon->OnChallengeStarted(characterId, stageUid);
}

void DungeonProxyLocal::Pause()
{
	if(_adventureDungeon)
		_adventureDungeon->Pause(0, nullptr);
}

void DungeonProxyLocal::Resume()
{
	if(_adventureDungeon)
		_adventureDungeon->Resume();
}

bool DungeonProxyLocal::IsPause() const
{
	return _adventureDungeon && _adventureDungeon->IsPause();
}

Dungeon *DungeonProxyLocal::FindDungeon(DungeonType kind)
{
	if(kind == DungeonType::Adventure)
		return _adventureDungeon.get();
	if(kind == DungeonType::Instance || kind == DungeonType::Test)
		return _instanceDungeon.get();
	return DungeonProxy::FindDungeon(kind);
}

} // namespace Tavro
