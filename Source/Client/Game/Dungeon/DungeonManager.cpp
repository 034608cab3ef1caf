#include "Client/Game/Dungeon/DungeonManager.h"

#include "Utils/TavroException.h"
#include "Utils/TavroLog.h"

#include <nlohmann/json.hpp>
#include <protocol.pb.h>

namespace Tavro {

void DungeonManager::SetProxy(std::shared_ptr<DungeonProxy> proxy)
{
	if(!proxy)
		throw TavroException("invalid proxy");
	_dungeonProxy = std::move(proxy);
}

DungeonProxy &DungeonManager::Need() const
{
	if(!_dungeonProxy)
		throw TavroException("should set proxy");
	return *_dungeonProxy;
}

void DungeonManager::ExitAdventure()
{
	// Leaving closes the connection, and listeners of that may look for the proxy.
	if(const auto proxy = std::exchange(_dungeonProxy, nullptr))
		proxy->ExitAdventure();
}

void DungeonManager::Destroy()
{
	if(_dungeonProxy)
		_dungeonProxy->OnDestroy();
}

void DungeonManager::CheckConnection()
{
	DungeonProxy &proxy = Need();
	try {
		proxy.CheckConnection();
	}
	catch(const std::exception &failure) {
		TavroLog::LogError("{0}", failure.what());
	}
}

// Joining and leaving

void DungeonManager::JoinAdventure(const std::string &roomId, const std::string &characterId, bool joinExistRoom)
{
	DungeonProxy &proxy = Need();
	_curDungeonType = DungeonType::Adventure;
	DisableAutoReconnect = false;
	proxy.JoinAdventure(roomId, characterId, joinExistRoom);
}

void DungeonManager::JoinInstance(const std::string &processId, const std::string &roomId, const std::string &characterId,
                                  const nlohmann::json &dungeonInfo)
{
	DungeonProxy &proxy = Need();
	_curDungeonType = DungeonType::Instance;
	_curInstanceProcessId = processId;
	_curDungeonKey.clear();
	proxy.JoinInstance(roomId, characterId, dungeonInfo);
}

void DungeonManager::JoinInstance2(const std::string &processId, const std::string &roomId, const std::string &characterId,
                                   const InstanceSettings &settings)
{
	DungeonProxy &proxy = Need();
	_curDungeonType = DungeonType::Instance;
	_curInstanceProcessId = processId;
	_curDungeonKey.clear();
	proxy.JoinInstance2(roomId, characterId, settings);
}

void DungeonManager::JoinTutorial(const std::string &ownerId, uint64_t dungeonUid)
{
	DungeonProxy &proxy = Need();
	_curDungeonType = DungeonType::Tutorial;
	proxy.JoinTutorial(ownerId, dungeonUid);
}

void DungeonManager::JoinWorldBoss(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey,
                                   const std::string &instanceProcessId)
{
	DungeonProxy &proxy = Need();
	_curDungeonType = DungeonType::WorldBoss;
	_curInstanceProcessId = instanceProcessId;
	_curDungeonKey = dungeonKey;
	proxy.JoinWorldBoss(roomId, characterId, dungeonKey);
}

void DungeonManager::JoinRift(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey,
                              const std::string &instanceProcessId)
{
	DungeonProxy &proxy = Need();
	_curDungeonType = DungeonType::Rift;
	_curInstanceProcessId = instanceProcessId;
	_curDungeonKey = dungeonKey;
	proxy.JoinRift(roomId, characterId, dungeonKey);
}

void DungeonManager::JoinArena(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey,
                               const std::string &targetId, const std::string &instanceProcessId)
{
	DungeonProxy &proxy = Need();
	_curDungeonType = DungeonType::Arena;
	_curInstanceProcessId = instanceProcessId;
	_curDungeonKey = dungeonKey;
	proxy.JoinArena(roomId, characterId, dungeonKey, targetId);
}

void DungeonManager::JoinTestArena(const std::string &characterId, const std::string &jsonData)
{
	DungeonProxy &proxy = Need();
	_curDungeonType = DungeonType::Arena;
	proxy.JoinTestArena(characterId, jsonData);
}

void DungeonManager::JoinTest(const nlohmann::json &dungeonInfo, bool withParty)
{
	DungeonProxy &proxy = Need();
	_curDungeonType = DungeonType::Test;
	proxy.JoinTest(dungeonInfo, withParty);
}

void DungeonManager::StopInstance(const std::string &characterId, const std::string &processId, OnInstanceStop callback)
{
	// This manager is never destroyed.
	static const auto present = std::make_shared<bool>(true);
	Need().StopInstance(characterId, processId, {present, [this, callback](const Protocol::ResInstanceStop &answer) {
		                                             _curDungeonType = DungeonType::Adventure;
		                                             _curInstanceProcessId.clear();
		                                             callback(answer);
	                                             }});
}

void DungeonManager::StopTest(const std::string &characterId, uint64_t dungeonUid, uint64_t stageUid, OnInstanceStop callback)
{
	Need().StopTest(characterId, dungeonUid, stageUid, std::move(callback));
}

// The fight

void DungeonManager::ChallengeStart(const std::string &roomId, const std::string &characterId, uint64_t stageUid)
{
	Need().ChallengeStart(roomId, characterId, stageUid);
}

DungeonManager::Step DungeonManager::FirstLog(DungeonType kind) const
{
	const FightFeed *feed = Feed(kind);
	return feed ? feed->First() : nullptr;
}

DungeonManager::Step DungeonManager::LastLog(DungeonType kind) const
{
	const FightFeed *feed = Feed(kind);
	return feed ? feed->Last : nullptr;
}

int DungeonManager::LogCount(DungeonType kind) const
{
	const FightFeed *feed = Feed(kind);
	return feed ? feed->Count() : 0;
}

void DungeonManager::UpdatePartyMemberStatus(const std::string &characterId, UserAction userAction)
{
	if(_dungeonProxy)
		_dungeonProxy->UpdatePartyMemberStatus(characterId, userAction);
}

// The fight's state

std::shared_ptr<SharedInstance> DungeonManager::Dungeon() const
{
	const FightFeed *feed = Feed(_curDungeonType);
	return feed ? feed->Snapshot : nullptr;
}

const TavroList<SharedCharacter> *DungeonManager::SharedCharList() const
{
	const auto dungeon = Dungeon();
	return dungeon ? &dungeon->SharedCharacters : nullptr;
}

std::vector<const SharedUnit *> DungeonManager::SharedMonsterList() const
{
	std::vector<const SharedUnit *> units;
	const auto dungeon = Dungeon();
	if(const auto *monsters = dungeon ? dungeon->GetMonsters() : nullptr)
		for(const SharedMonster &monster : *monsters)
			units.push_back(&monster);
	else if(const auto arena = std::dynamic_pointer_cast<SharedArena>(dungeon))
		for(const SharedCharacterArena &enemy : arena->SharedEnemies)
			units.push_back(&enemy);
	return units;
}

std::shared_ptr<SharedStage> DungeonManager::SharedStage() const
{
	const auto dungeon = Dungeon();
	return dungeon ? dungeon->CurStage : nullptr;
}

int DungeonManager::StageIndex() const
{
	const auto dungeon = StagedDungeon();
	return dungeon ? dungeon->CurStageIndex : -1;
}

DungeonState DungeonManager::State() const
{
	const auto dungeon = Dungeon();
	return dungeon ? dungeon->State : DungeonState::None;
}

bool DungeonManager::IsChallenging() const
{
	const auto dungeon = StagedDungeon();
	return dungeon && dungeon->IsChallenging;
}

uint32_t DungeonManager::ChallengeCount() const
{
	const auto dungeon = StagedDungeon();
	return dungeon ? dungeon->ChallengeCount : 0;
}

template <class T> static const T *Find(const std::vector<T> *list, const ObjectId &objectId)
{
	if(list)
		for(const T &one : *list)
			if(one.objectId == objectId)
				return &one;
	return nullptr;
}

const SharedUnit *DungeonManager::GetSharedUnit(const ObjectId &objectId) const
{
	const auto dungeon = Dungeon();
	if(!dungeon || !dungeon->objectId)
		return nullptr;
	if(const SharedUnit *character = Find(&dungeon->SharedCharacters, objectId))
		return character;
	if(const auto *arena = dynamic_cast<const SharedArena *>(dungeon.get()))
		return Find(&arena->SharedEnemies, objectId);
	return dungeon->GetStageId() ? Find(dungeon->GetMonsters(), objectId) : nullptr;
}

const SharedSkill *DungeonManager::GetSharedSkill(const ObjectId &unitId, const ObjectId &skillId) const
{
	const SharedUnit *unit = GetSharedUnit(unitId);
	return Find(unit ? &unit->Skills : nullptr, skillId);
}

const SharedSkillEffectInst *DungeonManager::GetSharedSkillEffect(const ObjectId &unitId, const ObjectId &skillEffectId) const
{
	const SharedUnit *unit = GetSharedUnit(unitId);
	return Find(unit ? &unit->ContinuousList : nullptr, skillEffectId);
}

} // namespace Tavro
