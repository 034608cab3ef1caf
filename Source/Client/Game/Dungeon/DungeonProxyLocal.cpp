#include "Client/Game/Dungeon/DungeonProxyLocal.h"

#include "Client/SceneManagement/TavroSceneManager.h"
#include "GameLogic/Dungeons/DungeonAdventure.h"
#include "GameLogic/Dungeons/DungeonInstance.h"
#include "Utils/TavroJson.h"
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
	BeginFeed(DungeonType::Adventure, dungeon->EnterDungeon(CreateParty(*dungeon), stage));
	_adventureDungeon = std::move(dungeon);
	TavroSceneManager &scenes = TavroSceneManager::Instance();
	scenes.LoadScene(SceneType::Gnb, Scene::Additive);
	scenes.LoadScene(SceneType::Combat, Scene::Single, true);
}

void DungeonProxyLocal::JoinInstance(const std::string &, const std::string &, const nlohmann::json &dungeonInfo)
{
	const auto dungeon = std::make_shared<DungeonInstance>(*this);
	if(Load(*dungeon, dungeonInfo))
		Enter(dungeon, CreateParty(*dungeon));
}

void DungeonProxyLocal::JoinTest(const nlohmann::json &dungeonInfo, bool withParty)
{
	const auto dungeon = std::make_shared<DungeonTest>(*this, withParty);
	if(!Load(*dungeon, dungeonInfo))
		return;
	std::vector<UnitPtr> party = withParty ? CreateParty(*dungeon) : CreateParty(*dungeon, dungeon->CharacterId);
	if(TavroJson::IsValidLong(dungeonInfo, "buffEndTimestamp"))
		if(const int64_t buffEnd = TavroJson::ParseLong(dungeonInfo, "buffEndTimestamp"))
			dungeon->UpdateAutoHuntingBuff(uint64_t(buffEnd));
	Enter(dungeon, std::move(party));
	LoadFightScene(SceneType::Combat);
}

bool DungeonProxyLocal::Load(DungeonInstance &dungeon, const nlohmann::json &dungeonInfo)
{
	if(dungeon.Load(dungeonInfo))
		return true;
	TavroLog::LogError("cant create dungeon : {0}", dungeon.Uid);
	return false;
}

void DungeonProxyLocal::Enter(std::shared_ptr<DungeonInstance> dungeon, std::vector<UnitPtr> party)
{
	BeginFeed(DungeonType::Instance, dungeon->EnterDungeon(std::move(party), dungeon->CurStageUid));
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

Unit *DungeonProxyLocal::GetUnit(const std::string &unitId) const
{
	if(_adventureDungeon && !unitId.empty())
		for(const UnitPtr &unit : _adventureDungeon->CharList)
			if(unit->DbId == unitId)
				return unit.get();
	return nullptr;
}

Dungeon *DungeonProxyLocal::FindDungeon(DungeonType kind)
{
	if(kind == DungeonType::WorldBoss || kind == DungeonType::Rift)
		NotSupported(kind == DungeonType::Rift ? "UpdateRiftState" : "UpdateWorldBossState");
	if(kind == DungeonType::Adventure)
		return _adventureDungeon.get();
	if(kind == DungeonType::Instance || kind == DungeonType::Test)
		return _instanceDungeon.get();
	return DungeonProxy::FindDungeon(kind);
}

} // namespace Tavro
