#include "PartyMemberInfo.h"

#include "Rules/Growth.h"
#include "Rules/Loadouts.h"
#include "Utils/TavroLog.h"

namespace Tavro::Managers {

namespace {

template <class K, class T> Record<T> FindRecord(const OrderedMap<K, Record<T>> &records, const auto &key)
{
	const auto *record = records.Find(key);
	return record ? *record : nullptr;
}

template <class T> void EraseById(RecordList<T> &records, const std::string &id)
{
	std::erase_if(records, [&id](const auto &record) { return record->Dbid() == id; });
}

int32_t AttributeOf(const DBSkill &skill)
{
	const auto *item = GameDataManager::GetData<GameData::SkillItemSpec>(skill.Uid());
	const auto *spec = item ? GameDataManager::GetData<GameData::SkillInfoSpec>(item->SkillUid()) : nullptr;
	return spec ? spec->SkillAttribute() : GameData::SAT_None;
}

} // namespace

bool PartyMemberInfo::UpdateCharacter(Record<DBCharacter> character)
{
	if(!character || character->Dbid() != CharacterId)
		return false;
	Character = std::move(character);
	return true;
}

Record<DBSkill> PartyMemberInfo::GetSkill(std::string_view skillId) const
{
	return FindRecord(Skills, skillId);
}

void PartyMemberInfo::UpdateSkill(const DBSkill &skill)
{
	if(const auto old = GetSkill(skill.Dbid()))
		Ungroup(*old);
	const auto held = std::make_shared<DBSkill>(skill);
	Skills[skill.Dbid()] = held;
	GetAttributeMapSkills(AttributeOf(skill), skill.Grade(), skill.BaseUid()).push_back(held);
	_skillUidMap[skill.Uid()].push_back(held);
	_skillBaseUidMap[skill.BaseUid()].push_back(held);
	_isSkillDirty = true;
}

void PartyMemberInfo::RemoveSkill(const DBSkill &skill)
{
	if(const auto old = GetSkill(skill.Dbid())) {
		Ungroup(*old);
		Skills.Remove(skill.Dbid());
		_isSkillDirty = true;
	}
}

void PartyMemberInfo::Ungroup(const DBSkill &skill)
{
	EraseById(GetAttributeMapSkills(AttributeOf(skill), skill.Grade(), skill.BaseUid()), skill.Dbid());
	EraseById(_skillUidMap[skill.Uid()], skill.Dbid());
	EraseById(_skillBaseUidMap[skill.BaseUid()], skill.Dbid());
}

const OrderedMap<uint64_t, Record<DBSkill>> &PartyMemberInfo::SkillMap()
{
	if(std::exchange(_isSkillDirty, false)) {
		_skillMap.Clear();
		for(const auto &[id, skill] : Skills)
			if(auto &best = _skillMap[skill->BaseUid()]; !best || Outranks(*skill, *best))
				best = skill;
	}
	return _skillMap;
}

Record<DBSkill> PartyMemberInfo::GetSkillMapSkill(uint64_t baseUid)
{
	return FindRecord(SkillMap(), baseUid);
}

const RecordList<DBSkill> *PartyMemberInfo::GetUidMapSkills(uint64_t uid) const
{
	return _skillUidMap.Find(uid);
}

size_t PartyMemberInfo::GetUidMapSkillCount(uint64_t uid) const
{
	const auto *skills = GetUidMapSkills(uid);
	return skills ? skills->size() : 0;
}

const RecordList<DBSkill> *PartyMemberInfo::GetBaseUidMapSkills(uint64_t baseUid) const
{
	return _skillBaseUidMap.Find(baseUid);
}

void PartyMemberInfo::SetAllSkillsCheck()
{
	for(const auto &[id, skill] : Skills)
		skill->SetCheck(true);
}

Record<DBSkillSlot> PartyMemberInfo::GetSkillSlot(std::string_view dbid) const
{
	return FindRecord(SkillSlots, dbid);
}

void PartyMemberInfo::UpdateSkillSlot(const DBSkillSlot &skillSlot)
{
	SkillSlots[skillSlot.Dbid()] = std::make_shared<DBSkillSlot>(skillSlot);
}

Record<DBRelic> PartyMemberInfo::GetRelic(std::string_view relicId) const
{
	return FindRecord(Relics, relicId);
}

void PartyMemberInfo::RemoveRelic(const DBRelic &relic)
{
	_isRelicDirty |= Relics.Remove(relic.Dbid());
}

void PartyMemberInfo::AddRelic(const DBRelic &relic)
{
	if(Relics.Contains(relic.Dbid()))
		TavroLog::LogError("PartyMemberInfo.AddRelic() - relic is duplicated. dbid : {0}", relic.Dbid());
	UpdateRelic(relic);
}

void PartyMemberInfo::UpdateRelic(const DBRelic &relic)
{
	Relics[relic.Dbid()] = std::make_shared<DBRelic>(relic);
	_isRelicDirty = true;
}

const OrderedMap<uint64_t, Record<DBRelic>> &PartyMemberInfo::RelicMap()
{
	if(std::exchange(_isRelicDirty, false)) {
		_relicMap.Clear();
		for(const auto &[id, relic] : Relics)
			_relicMap.Add(relic->BaseUid(), relic);
	}
	return _relicMap;
}

Record<DBRelic> PartyMemberInfo::GetRelicMapRelic(uint64_t baseUid)
{
	return FindRecord(RelicMap(), baseUid);
}

Record<DBCharacterPreset> PartyMemberInfo::GetPreset(int32_t index) const
{
	return index >= 0 && size_t(index) < Presets.size() ? Presets[index] : nullptr;
}

void PartyMemberInfo::UpdatePreset(const DBCharacterPreset &preset)
{
	RemovePreset(preset);
	Presets.push_back(std::make_shared<DBCharacterPreset>(preset));
	std::stable_sort(Presets.begin(), Presets.end(), [](const auto &x, const auto &y) { return x->Dbid() < y->Dbid(); });
}

void PartyMemberInfo::RemovePreset(const DBCharacterPreset &preset)
{
	EraseById(Presets, preset.Dbid());
}

} // namespace Tavro::Managers
