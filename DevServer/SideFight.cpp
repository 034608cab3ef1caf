#include "DevServer/SideFight.h"

#include "DevServer/CombatServer.h"
#include "DevServer/Requests/Requests.h"
#include "GameLogic/Dungeons/DungeonWorldBoss.h"
#include "GameLogic/Dungeons/MessageRecord.h"
#include "GameLogic/Log/TakeSnapshot.h"
#include "GameLogic/Units/Character.h"

namespace Tavro::StandIn {

Protocol::MemberInfo DescribeRival(GameServer &game, const Hero &hero)
{
	Protocol::MemberInfo info = game.Describe(hero);
	const std::string id = RivalPrefix + hero.Id();
	info.MutableCharacter()->SetDbid(id);
	for(auto &skill : *info.MutableSkills())
		skill.SetCharacterId(id);
	for(auto &relic : *info.MutableRelics())
		relic.SetCharacterId(id);
	return info;
}

SideFight::SideFight(GameServer &game, const Hero &hero, std::string key)
    : PartyHost(game, hero.PartyId()), CharacterId(hero.Id()), Key(std::move(key))
{
	TakeMembers();
}

SideFight::~SideFight()
{
	// The rift stays open after the fight, and would refuse to let the member in again while this dungeon is in it.
	if(_rift && _dungeon && _rift->GetDungeon(CharacterId) == _dungeon)
		_rift->OnRiftDungeonStop(CharacterId);
}

bool SideFight::Enter(std::shared_ptr<SoloDungeon> dungeon, uint64_t stageUid)
{
	_dungeon = std::move(dungeon);
	_dungeon->IsLocal = false;
	_dungeon->CharacterId = CharacterId;
	_stageUid = stageUid;
	_firstStep = _dungeon->EnterDungeon(CreateUnitList(*_dungeon), stageUid);
	return _firstStep != nullptr;
}

bool SideFight::EnterInstance(std::unique_ptr<DungeonInstance> dungeon)
{
	const uint64_t stageUid = dungeon->CurStageUid;
	return Enter(std::move(dungeon), stageUid);
}

bool SideFight::EnterWorldBoss(const std::string &dungeonKey)
{
	const DBSchema::DBInstanceWorldBoss *boss = FindWorldBoss(_game, dungeonKey);
	auto dungeon = std::make_shared<DungeonWorldBoss>(*this);
	if(!boss || !dungeon->Load(boss->DungeonUid()))
		return false;
	dungeon->DungeonKey = dungeonKey;
	dungeon->InitBossHP(boss->MaxHp(), boss->CurrentHp());
	return Enter(std::move(dungeon), boss->StageUid());
}

bool SideFight::EnterRift(std::shared_ptr<Rift> rift, const std::string &dungeonKey)
{
	_rift = std::move(rift);
	if(!_rift->JoinRift(CharacterId, dungeonKey, *this))
		return false;
	_firstStep = _rift->OnJoinRift(CharacterId, nullptr, *this);
	_dungeon = _rift->GetDungeon(CharacterId);
	_dungeon->IsLocal = false;
	_stageUid = _rift->GetStageUid();
	return _firstStep != nullptr;
}

bool SideFight::EnterArena(const Hero &target, const std::string &dungeonKey)
{
	auto dungeon = std::make_shared<DungeonArena>(*this);
	dungeon->IsLocal = false;
	dungeon->CharacterId = CharacterId;
	dungeon->DungeonKey = dungeonKey;
	dungeon->TargetId = RivalPrefix + target.Id();
	const std::vector<UnitPtr> friends = CreateUnitList(*dungeon);
	std::vector<UnitPtr> rivals;
	for(const Hero *hero : _game.Ledger.PartyOf(target)) {
		const Protocol::MemberInfo info = DescribeRival(_game, *hero);
		const std::string &id = info.Character().Dbid();
		Members.push_back(std::make_shared<SharedMemberInfo>(FromMessage<SharedMemberInfo>(info)));
		UnitPtr rival = dungeon->CreateCharacter(*Members.back());
		if(!rival)
			continue;
		rival->CombatSideType = CombatSideType::Enemy;
		static_cast<Character &>(*rival).LoadCombatSetting(GetSoloDefenceDeck({}, id, *rival).get());
		rivals.push_back(std::move(rival));
	}
	_firstStep = dungeon->EnterArena(friends, rivals);
	_dungeon = std::move(dungeon);
	return _firstStep != nullptr;
}

std::shared_ptr<SharedArena> SideFight::ArenaSnapshot() const
{
	const auto *dungeon = dynamic_cast<const DungeonArena *>(_dungeon.get());
	if(!dungeon)
		return nullptr;
	auto snapshot = std::make_shared<SharedArena>();
	TakeSnapshot(*dungeon, dungeon->EnemyList, dungeon->SuddenDeathCount, *snapshot);
	return snapshot;
}

std::shared_ptr<SharedDungeon> SideFight::Snapshot() const
{
	auto snapshot = std::make_shared<SharedDungeon>();
	TakeSnapshot(*_dungeon, *snapshot);
	return snapshot;
}

void SideFight::Stop()
{
	if(_rift || _hasResult)
		return;
	_dungeon->Stop();
	AnswerReports(*_dungeon);
}

std::string SideFight::Update()
{
	PassOverSleep(*_dungeon);
	// Unsigned, so that a clock that was set back ends the pause.
	if(_reportTime && TavroTime::UtcNowULong() - _reportTime >= CheerTime) {
		_reportTime = 0;
		if(_rift)
			_rift->OnRiftDungeonCompleted(CharacterId);
		else
			_dungeon->OnStageCompleted(_stageUid);
	}
	LogNodes steps;
	if(_firstStep)
		steps.push_back(std::exchange(_firstStep, nullptr));
	for(auto &step : _rift ? _rift->UpdateState(CharacterId) : _dungeon->UpdateState())
		steps.push_back(std::move(step));
	AnswerReports(*_dungeon);
	if(steps.empty())
		return {};
	switch(_dungeon->DungeonType) {
	case DungeonType::WorldBoss:
		return MakePacket(TavroPacketId::WorldBossCombatLog, RoomId, _dungeon->DungeonKey, steps);
	case DungeonType::Arena:
		return MakePacket(TavroPacketId::ArenaCombatLog, RoomId, _dungeon->DungeonKey, steps);
	case DungeonType::Rift:
		return MakePacket(TavroPacketId::RiftCombatLog, RoomId, _dungeon->DungeonKey, steps);
	default:
		return MakePacket(TavroPacketId::InstanceCombatLog, RoomId, _dungeon->Uid, _stageUid, steps);
	}
}

void SideFight::OnReport(Dungeon &, const FightReport &report)
{
	switch(report.Type) {
	case FightReport::Kind::WorldBossDamage:
		if(DBSchema::DBInstanceWorldBoss *boss = FindWorldBoss(_game, report.DungeonKey)) {
			boss->SetCurrentHp(std::max<int64_t>(boss->CurrentHp() - report.Damage, 0));
			static_cast<DungeonWorldBoss &>(*_dungeon).OnWorldBossDamage(boss->CurrentHp(), report.Damage);
		}
		return;
	case FightReport::Kind::WorldBossDead:
		if(DBSchema::DBInstanceWorldBoss *boss = FindWorldBoss(_game, report.DungeonKey))
			boss->SetComplete(true);
		return;
	case FightReport::Kind::RiftDead:
		return;
	default:
		_hasResult = true;
		if(Hero *hero = _game.Ledger.FindHero(CharacterId)) {
			hero->Tries[Key].State = report.IsWin ? Hero::Try::Won : Hero::Try::Lost;
			// What was done to the world boss counts, also when the player has left.
			for(DBSchema::DBInstanceProcess &run : *hero->State.MutableInstanceProcesses())
				if(run.DungeonSettingId() == Key && report.Type == FightReport::Kind::WorldBoss)
					run.AddWorldBossDamages(uint32_t(report.Damage / 1000));
			const auto *instance = dynamic_cast<const DungeonInstance *>(_dungeon.get());
			if(report.IsWin && instance && instance->DungeonCriteriaType == GameData::DCT_Chapter)
				_game.Combat->Log(*hero, PartyLogType::BattleInstance, _stageUid);
		}
		_reportTime = TavroTime::UtcNowULong();
		_game.HasChanged = true;
	}
}

} // namespace Tavro::StandIn
