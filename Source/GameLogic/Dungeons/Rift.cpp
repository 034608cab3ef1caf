#include "GameLogic/Dungeons/Rift.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Units/Monster.h"

namespace Tavro {

int64_t Rift::GetRiftMonsterHP(const SharedRift &sharedRift)
{
	const auto *stage = GameDataManager::GetData<GameData::InstanceRiftInfoSpec>(sharedRift.stageUid);
	if(!stage)
		TavroCombatLog::LogError(CombatLogCategory::Dungeon, "Invalid stage uid : {0}", sharedRift.stageUid);
	const auto *boss =
	    stage && !stage->BossUids().empty() ? GameDataManager::GetData<GameData::MonsterInfoSpec>(stage->bossuids(0)) : nullptr;
	if(!boss)
		return -1;
	const std::string key = "rift_grade." + std::to_string(sharedRift.grade);
	const auto *grade = GameDataManager::GetData<GameData::InstanceGradeInfoSpec>(Key(key));
	if(!grade) {
		TavroCombatLog::LogError(CombatLogCategory::Dungeon, "Invalid rift dungeon grade uid : {0}", key);
		return 0;
	}
	return Monster::GetStat(GameData::ST_MaxHP, *boss, sharedRift.level,
	                        Definitions::Current()->Config().StatFactors[GameData::ST_MaxHP], grade->MonsterMod() + 1);
}

bool Rift::OpenRift(std::shared_ptr<SharedRift> sharedRift)
{
	if(!sharedRift)
		return false;
	_sharedRift = std::move(sharedRift);
	_sharedRift->curHp = _sharedRift->maxHp = GetRiftMonsterHP(*_sharedRift);
	return true;
}

bool Rift::InitRift(std::shared_ptr<SharedRift> sharedRift)
{
	if(!sharedRift || !sharedRift->maxHp)
		return OpenRift(std::move(sharedRift));
	_sharedRift = std::move(sharedRift);
	return true;
}

// Members

Rift::Member *Rift::Find(std::string_view characterId)
{
	for(Member &member : _members)
		if(member.CharacterId == characterId)
			return &member;
	return nullptr;
}

std::shared_ptr<DungeonRift> Rift::GetDungeon(std::string_view characterId) const
{
	const Member *member = const_cast<Rift *>(this)->Find(characterId);
	return member ? member->Dungeon : nullptr;
}

std::string Rift::GetDungeonKey(std::string_view characterId) const
{
	const auto dungeon = GetDungeon(characterId);
	return dungeon ? dungeon->DungeonKey : std::string();
}

bool Rift::JoinRift(const std::string &characterId, const std::string &dungeonKey, ICombatBridge &bridge)
{
	if(Find(characterId))
		return false;
	auto dungeon = std::make_shared<DungeonRift>(bridge);
	dungeon->CharacterId = characterId;
	dungeon->DungeonKey = dungeonKey;
	_members.push_back({characterId, std::move(dungeon), {}});
	return true;
}

std::shared_ptr<DungeonLogNode> Rift::OnJoinRift(const std::string &characterId, std::shared_ptr<SharedRift> riftInfo,
                                                 ICombatBridge &bridge)
{
	Member *member = Find(characterId);
	if(!member || (riftInfo && _sharedRift && _sharedRift->dungeonId != riftInfo->dungeonId))
		return nullptr;
	if(riftInfo)
		OpenRift(std::move(riftInfo));
	if(!_sharedRift)
		return nullptr;
	DungeonRift &dungeon = *member->Dungeon;
	dungeon.InitBossHP(_sharedRift->maxHp, _sharedRift->curHp);
	if(!dungeon.Load(_sharedRift))
		return nullptr;
	std::shared_ptr<DungeonLogNode> step = dungeon.EnterDungeon(bridge.CreateUnitList(dungeon), _sharedRift->stageUid);
	_sharedRift->JoinRiftChallenge(characterId);
	_enterQueue.push_back(characterId);
	std::vector<std::string> ids;
	for(const Member &one : _members)
		ids.push_back(one.CharacterId);
	if(!dungeon.SetPartyBuff(ids))
		TavroCombatLog::LogError(CombatLogCategory::System, "failed to SetPartyBuff");
	member->RelayStart = 0;
	return step;
}

std::vector<std::shared_ptr<DungeonLogNode>> Rift::UpdateState(const std::string &characterId, uint64_t now)
{
	Member *member = Find(characterId);
	if(!member)
		return {};
	// A member that has not entered yet collects the arrivals too, to announce them in its first fight.
	member->Dungeon->UpdatePartyMemberEnterQueue(_enterQueue);
	// The dungeon has no spec before it is loaded.
	if(!member->Dungeon->GetSpec())
		return {};
	if(member->Dungeon->State() == DungeonState::Destroy) {
		_members.erase(_members.begin() + (member - _members.data()));
		return {};
	}
	UpdateCumulativeDamage(*member);
	return member->Dungeon->UpdateState(now);
}

void Rift::UpdateCumulativeDamage(Member &member)
{
	const uint64_t interval = member.Dungeon->Defs().Config().RiftDamageInterval;
	if(!member.RelayStart || member.Dungeon->CurCombatTick() < *member.RelayStart + interval)
		return;
	for(Member &other : _members)
		other.Dungeon->RelayDamage(member.CharacterId, member.Dungeon->CumulativeDamage);
	member.Dungeon->CumulativeDamage = 0;
	*member.RelayStart += interval;
}

Rift::Member *Rift::FindForEnd(std::string_view characterId)
{
	Member *member = Find(characterId);
	if(!member)
		TavroCombatLog::LogFatal(CombatLogCategory::Dungeon, "invalid Rift Dungeon State");
	else if(_sharedRift)
		_sharedRift->CompleteRiftChallenge(characterId);
	return member;
}

void Rift::OnRiftDungeonCompleted(const std::string &characterId)
{
	if(Member *member = FindForEnd(characterId)) {
		member->Dungeon->OnRiftDungeonCompleted(0);
		member->RelayStart.reset();
	}
}

void Rift::OnRiftDungeonStop(const std::string &characterId)
{
	if(Member *member = FindForEnd(characterId)) {
		const std::shared_ptr<DungeonRift> dungeon = member->Dungeon;
		_members.erase(_members.begin() + (member - _members.data()));
		if(_sharedRift && dungeon->GetSpec())
			dungeon->OnRiftDungeonStop();
	}
}

// The record

std::shared_ptr<SharedRift> Rift::UpdateRiftInfo(uint64_t now)
{
	if(_lastCopyTime && (!_sharedRift || ElapsedMs(now, *_lastCopyTime) <= 2000))
		return nullptr;
	_lastCopyTime = now;
	return GetSharedRiftInfo();
}

void Rift::OnUpdateRiftInfo()
{
	for(const Member &member : _members)
		if(_sharedRift)
			member.Dungeon->OnUpdateRiftInfo(_sharedRift->curHp);
}

bool Rift::IsOverForDestroy() const
{
	return IsOver() && std::all_of(_members.begin(), _members.end(),
	                               [](const Member &member) { return member.Dungeon->State() == DungeonState::Destroy; });
}

} // namespace Tavro
