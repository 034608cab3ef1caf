#include "GameLogic/Dungeons/RecordHost.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "GameLogic/Dungeons/DungeonAdventure.h"
#include "GameLogic/Dungeons/DungeonWorldBoss.h"
#include "GameLogic/Units/Character.h"
#include "Utils/TavroLog.h"

namespace Tavro {

const SharedMemberInfo *RecordHost::GetMember(std::string_view characterId) const
{
	for(const auto &member : Members)
		if(member && member->character && member->character->dbId == characterId)
			return member.get();
	return nullptr;
}

std::vector<std::shared_ptr<DungeonLogNode>> RecordHost::UpdateState(Dungeon &dungeon)
{
	return UpdateState(dungeon, TavroTime::UtcNowULong());
}

std::vector<std::shared_ptr<DungeonLogNode>> RecordHost::UpdateState(Dungeon &dungeon, uint64_t now)
{
	auto steps = dungeon.UpdateState(now);
	AnswerReports(dungeon);
	return steps;
}

void RecordHost::AnswerReports(Dungeon &dungeon)
{
	for(const FightReport &report : std::exchange(_reports, {}))
		OnReport(dungeon, report);
}

void RecordHost::OnReport(Dungeon &dungeon, const FightReport &report)
{
	const bool isWaiting = dungeon.State() == DungeonState::Win || dungeon.State() == DungeonState::Lose;
	if(report.Type == FightReport::Kind::WorldBossDamage) {
		// Nobody else fights this boss.
		auto &fight = static_cast<DungeonWorldBoss &>(dungeon);
		fight.OnWorldBossDamage(fight.CurBossHP() - report.Damage, report.Damage);
	}
	else if(!isWaiting)
		return;
	else if(report.Type == FightReport::Kind::Challenge)
		static_cast<DungeonAdventure &>(dungeon).OnChallengeCompleted(report.StageUid);
	else
		dungeon.OnStageCompleted(report.StageUid);
}

// Who fights

std::vector<UnitPtr> RecordHost::CreateUnitList(Dungeon &dungeon)
{
	std::vector<UnitPtr> units;
	for(const auto &member : Members) {
		UnitPtr unit = member ? dungeon.CreateCharacter(*member) : nullptr;
		if(!unit) {
			TavroLog::LogError("invalid character info");
			continue;
		}
		static_cast<Character &>(*unit).LoadCombatSetting(dungeon.GetCurrentDeck(*unit).get());
		units.push_back(std::move(unit));
	}
	return units;
}

std::shared_ptr<SharedCharInfo> RecordHost::GetCharInfo(const std::string &characterId)
{
	const SharedMemberInfo *member = GetMember(characterId);
	return member ? member->character : nullptr;
}

std::shared_ptr<SharedAlmanacStat> RecordHost::GetAlmanacStat(Character &owner)
{
	const SharedMemberInfo *member = GetMember(owner.DbId);
	return member ? member->almanacStat : nullptr;
}

std::vector<std::shared_ptr<BindingStone>> RecordHost::GetBindingStones(Character &owner)
{
	std::vector<std::shared_ptr<BindingStone>> stones;
	if(const SharedMemberInfo *member = GetMember(owner.DbId))
		for(const SharedBindingStone &record : member->bindingStones)
			if(auto stone = BindingStone::Create(record))
				stones.push_back(std::move(stone));
	return stones;
}

std::shared_ptr<Equip> RecordHost::CreateEquip(Character &owner, const std::string &equipDbId)
{
	const SharedMemberInfo *member = GetMember(owner.DbId);
	if(!member)
		return nullptr;
	const auto record = std::find_if(member->equips.begin(), member->equips.end(),
	                                 [&](const SharedEquipInfo &one) { return one.dbId == equipDbId; });
	std::shared_ptr<Equip> equip = record == member->equips.end() ? nullptr : Equip::Create(*record);
	if(!equip)
		TavroLog::LogError("invalid equip info for create");
	return equip;
}

// Decks

/// Of several records of one skill line, the highest level counts, then the highest grade.
static bool Outranks(const SharedSkillInfo &a, const SharedSkillInfo &b)
{
	return std::pair(a.level, a.grade) > std::pair(b.level, b.grade);
}

/// Of several records of one relic, the first counts.
static bool Outranks(const SharedRelicInfo &, const SharedRelicInfo &)
{
	return false;
}

/// The unit's best record of a skill or relic, in the lists of the loadout's owner and of the unit itself.
template <class T>
static const T *FindRecord(const Unit &unit, uint64_t baseUid, std::initializer_list<const std::vector<T> *> lists)
{
	const T *best = nullptr;
	for(const std::vector<T> *list : lists)
		if(baseUid && list)
			for(const T &record : *list)
				if(record.baseUid == baseUid && record.characterId == unit.DbId && (!best || Outranks(record, *best)))
					best = &record;
	return best;
}

std::unique_ptr<Deck> RecordHost::MakeDeck(const DeckPlace &place, Unit &unit, const std::vector<SharedSkillInfo> &skills,
                                           const std::vector<SharedRelicInfo> &relics) const
{
	const SharedMemberInfo *member = GetMember(unit.DbId);
	auto deck = std::make_unique<Deck>();
	deck->CharacterId = unit.DbId;
	const auto usable = [](std::shared_ptr<Skill> skill, uint64_t uid) -> std::shared_ptr<Skill> {
		if(skill && skill->IsUsable())
			return skill;
		TavroLog::LogError("invalid skill info for create {0}\n", uid);
		return nullptr;
	};
	for(size_t i = 0; i < DeckSlots; ++i) {
		GameLogic::SkillSlot slot;
		if(member)
			for(const SharedSkillSlot &record : member->skillSlots)
				if(!place.slotIds[i].empty() && record.slotDbId == place.slotIds[i])
					slot = GameLogic::SkillSlot::Create(record);
		deck->SkillSlots.push_back(slot);

		const auto *skill = FindRecord(unit, place.skillUids[i], {&skills, member ? &member->skills : nullptr});
		deck->ActiveSkills.push_back(skill ? usable(Skill::Create(*skill, unit, &slot), skill->uid) : nullptr);

		const auto *relic = FindRecord(unit, place.relicUids[i], {&relics, member ? &member->relics : nullptr});
		const auto *spec = relic ? GameDataManager::GetData<GameData::RelicInfoSpec>(relic->uid) : nullptr;
		if(spec)
			deck->Relics.push_back(relic->uid);
		deck->RelicSkills.push_back(spec && spec->SkillUid() ? usable(Skill::Create(spec->SkillUid(), unit), spec->SkillUid())
		                                                     : nullptr);
	}
	return deck;
}

std::unique_ptr<Deck> RecordHost::GetPersonalDeck(Unit &owner)
{
	const SharedMemberInfo *member = GetMember(owner.DbId);
	return member ? MakeDeck(member->characterSetting.Place, owner, member->skills, member->relics) : nullptr;
}

const DeckPlace *RecordHost::FindPlace(const SharedPartySettingInfo &setting, const Unit &unit)
{
	for(const DeckPlace &place : setting.Places)
		if(!unit.DbId.empty() && place.characterId == unit.DbId)
			return &place;
	return nullptr;
}

std::unique_ptr<Deck> RecordHost::GetCoPartyDeck(Unit &owner)
{
	const DeckPlace *place = CoParty ? FindPlace(CoParty->characterCoPartySetting, owner) : nullptr;
	return place ? MakeDeck(*place, owner, CoParty->skills, CoParty->relics) : GetPersonalDeck(owner);
}

std::unique_ptr<Deck> RecordHost::GetPartyDeck(SharedPartySettingInfo SharedMemberInfo::*setting, const std::string &ownerId,
                                               Unit &unit)
{
	const SharedMemberInfo *owner = GetMember(ownerId);
	const DeckPlace *place = owner ? FindPlace(owner->*setting, unit) : nullptr;
	return place ? MakeDeck(*place, unit, owner->skills, owner->relics) : nullptr;
}

std::unique_ptr<Deck> RecordHost::GetSoloPartyDeck(const std::string &ownerId, Unit &unit)
{
	std::unique_ptr<Deck> deck = GetPartyDeck(&SharedMemberInfo::characterSoloPartySetting, ownerId, unit);
	return deck ? std::move(deck) : GetPersonalDeck(unit);
}

std::unique_ptr<Deck> RecordHost::GetSoloOffenseDeck(const std::string &ownerId, Unit &unit)
{
	std::unique_ptr<Deck> deck = GetPartyDeck(&SharedMemberInfo::characterSoloOffenceSetting, ownerId, unit);
	return deck ? std::move(deck) : GetSoloPartyDeck(ownerId, unit);
}

std::unique_ptr<Deck> RecordHost::GetSoloDefenceDeck(const std::string &, const std::string &targetId, Unit &unit)
{
	std::unique_ptr<Deck> deck = GetPartyDeck(&SharedMemberInfo::characterSoloDefenceSetting, targetId, unit);
	return deck ? std::move(deck) : GetSoloPartyDeck(targetId, unit);
}

std::shared_ptr<Skill> RecordHost::CreateSkill(Character &owner, uint64_t skillUid)
{
	std::shared_ptr<Skill> skill = Skill::Create(skillUid, owner);
	if(!skill)
		TavroLog::LogError("invalid skill info for create");
	return skill;
}

std::shared_ptr<Skill> RecordHost::CreateSkillFromItem(Character &owner, uint64_t skillItemBaseUid)
{
	const SharedMemberInfo *member = GetMember(owner.DbId);
	if(!member)
		return nullptr;
	const SharedSkillInfo *record = FindRecord(owner, skillItemBaseUid, {&member->skills});
	if(record && !record->level)
		record = nullptr;
	std::shared_ptr<Skill> skill = record ? Skill::Create(*record, owner, nullptr) : nullptr;
	if(!skill)
		TavroLog::LogError("invalid skill info for create {0}", record ? record->uid : skillItemBaseUid);
	return skill;
}

// Results

FightReport &RecordHost::Report(FightReport::Kind type, const std::string &characterId, bool isWin)
{
	FightReport &report = _reports.emplace_back();
	report.Type = type;
	report.CharacterId = characterId;
	report.IsWin = isWin;
	return report;
}

void RecordHost::StageFinish(const std::string &characterId, uint64_t stageUid, bool stageResult)
{
	Report(FightReport::Kind::Stage, characterId, stageResult).StageUid = stageUid;
}

void RecordHost::ChallengeFinish(const std::string &characterId, uint64_t stageUid, bool stageResult)
{
	Report(FightReport::Kind::Challenge, characterId, stageResult).StageUid = stageUid;
}

void RecordHost::InstanceDungeonFinish(const std::string &characterId, GameData::DungeonCriteriaType,
                                       const std::string &dungeonId, uint64_t dungeonUid, uint64_t stageUid, bool stageResult)
{
	FightReport &report = Report(FightReport::Kind::Instance, characterId, stageResult);
	report.DungeonId = dungeonId;
	report.DungeonUid = dungeonUid;
	report.StageUid = stageUid;
}

void RecordHost::WorldBossFinish(const std::string &bossKey, const std::string &characterId, int64_t totalDamage,
                                 bool stageResult)
{
	FightReport &report = Report(FightReport::Kind::WorldBoss, characterId, stageResult);
	report.DungeonKey = bossKey;
	report.Damage = totalDamage;
}

void RecordHost::WorldBossDamage(const std::string &dungeonKey, const std::string &characterId, int64_t damage)
{
	FightReport &report = Report(FightReport::Kind::WorldBossDamage, characterId, false);
	report.DungeonKey = dungeonKey;
	report.Damage = damage;
}

void RecordHost::WorldBossDead(const std::string &dayNum)
{
	Report(FightReport::Kind::WorldBossDead, {}, true).DungeonKey = dayNum;
}

void RecordHost::RiftFinish(const std::string &dungeonKey, const std::string &dungeonId, const std::string &characterId,
                            int64_t totalDamage, bool stageResult)
{
	FightReport &report = Report(FightReport::Kind::Rift, characterId, stageResult);
	report.DungeonKey = dungeonKey;
	report.DungeonId = dungeonId;
	report.Damage = totalDamage;
}

void RecordHost::RiftDead(const std::string &dungeonId, const std::string &characterId)
{
	Report(FightReport::Kind::RiftDead, characterId, true).DungeonId = dungeonId;
}

void RecordHost::ArenaFinish(const std::string &dungeonKey, const std::string &characterId, const std::string &,
                             const std::string &winnerId)
{
	FightReport &report = Report(FightReport::Kind::Arena, characterId, winnerId == characterId);
	report.DungeonKey = dungeonKey;
	report.WinnerId = winnerId;
}

// Names and texts

const google::protobuf::Message *RecordHost::FindSpec(const google::protobuf::Descriptor &type, uint64_t uid) const
{
	return GameDataManager::FindData(type, uid);
}

const google::protobuf::Message *RecordHost::FindSpec(const google::protobuf::Descriptor &type, std::string_view key) const
{
	return FindSpec(type, UidOf(key));
}

std::string RecordHost::GetString(std::string_view key) const
{
	return TextDataManager::GetText(Key(key));
}

} // namespace Tavro
