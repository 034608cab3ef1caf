#include "CombatSettingManager.h"

#include "Utils/Find.h"

namespace Tavro {

using Type = CombatSettingType;

std::shared_ptr<Managers::PartyMemberInfo> CombatSettingManager::GetPartyInfo(std::string_view characterId) const
{
	for(const auto &member : PartyInfos)
		if(member->CharacterId == characterId)
			return member;
	return nullptr;
}

std::shared_ptr<Managers::PartyMemberInfo> CombatSettingManager::GetPartyInfo(int index) const
{
	return index >= 0 && size_t(index) < PartyInfos.size() ? PartyInfos[index] : nullptr;
}

std::shared_ptr<Managers::PartyMemberInfo> CombatSettingManager::GetOrCreatePartyInfo(std::string_view characterId)
{
	auto member = GetPartyInfo(characterId);
	if(!member && !characterId.empty())
		member = PartyInfos.emplace_back(std::make_shared<PartyMemberInfo>(std::string(characterId)));
	return member;
}

std::shared_ptr<CombatSetting> CombatSettingManager::GetCombatSetting(Type type, std::string_view characterId, bool refresh)
{
	const std::string id(type == Type::MyOwn ? MyCharacterId : characterId);
	const auto record = Settings.find(type);
	if(id.empty() || record == Settings.end())
		return nullptr;
	auto &kept = _tempCombatSettings[type];
	if(const auto *loadout = refresh ? nullptr : FindIn(kept, id))
		return *loadout;
	const auto member = GetPartyInfo(id);
	const auto names =
	    type == Type::MyOwn ? GetNames(static_cast<const DBCharacterSetting &>(*record->second)) : GetNames(*record->second, id);
	if(!member || !names)
		return nullptr;
	const auto loadout = std::make_shared<CombatSetting>(type, id);
	loadout->Fill(*names, *member);
	loadout->FillSlots(*names, *member);
	return kept[id] = loadout;
}

bool CombatSettingManager::IsEquippedSkill(std::string_view skillId, Type type, std::string_view characterId)
{
	const auto loadout = GetCombatSetting(type, characterId);
	return loadout && loadout->IsEquippedSkill(skillId);
}

bool CombatSettingManager::IsEquippedRelic(std::string_view relicId, Type type, std::string_view characterId)
{
	const auto loadout = GetCombatSetting(type, characterId);
	return loadout && loadout->IsEquippedRelic(relicId);
}

void CombatSettingManager::ClearTempCombatSetting(Type type)
{
	_tempCombatSettings.erase(type);
}

void CombatSettingManager::ClearAllTempCombatSettings()
{
	for(const Type type : {Type::MyOwn, Type::CoParty, Type::SoloParty})
		ClearTempCombatSetting(type);
}

Record<DBSkill> CombatSettingManager::GetSkill(std::string_view skillId) const
{
	for(const auto &member : PartyInfos)
		if(auto skill = member->GetSkill(skillId))
			return skill;
	return nullptr;
}

Record<DBRelic> CombatSettingManager::GetRelic(std::string_view relicId) const
{
	for(const auto &member : PartyInfos)
		if(auto relic = member->GetRelic(relicId))
			return relic;
	return nullptr;
}

template <class T> RecordList<T> CombatSettingManager::Collect(OrderedMap<std::string, Record<T>> PartyMemberInfo::*owned) const
{
	RecordList<T> all;
	for(const auto &member : PartyInfos)
		for(const auto &[id, record] : (*member).*owned)
			all.push_back(record);
	return all;
}

RecordList<DBSkill> CombatSettingManager::GetAllPartySkills() const
{
	return Collect(&PartyMemberInfo::Skills);
}

RecordList<DBRelic> CombatSettingManager::GetAllPartyRelics() const
{
	return Collect(&PartyMemberInfo::Relics);
}

RecordList<DBSkillSlot> CombatSettingManager::GetAllPartySkillSlots() const
{
	return Collect(&PartyMemberInfo::SkillSlots);
}

RecordList<DBCharacterPreset> CombatSettingManager::GetAllPartyPresets() const
{
	RecordList<DBCharacterPreset> all;
	for(const auto &member : PartyInfos)
		all.insert(all.end(), member->Presets.begin(), member->Presets.end());
	return all;
}

uint64_t CombatSettingManager::BaseUidForSkill(std::string_view skillId) const
{
	const auto skill = GetSkill(skillId);
	return skill ? skill->BaseUid() : 0;
}

uint64_t CombatSettingManager::BaseUidForRelic(std::string_view relicId) const
{
	const auto relic = GetRelic(relicId);
	return relic ? relic->BaseUid() : 0;
}

void CombatSettingManager::SetCombatSettings(Type type, const google::protobuf::Message &record)
{
	std::unique_ptr<google::protobuf::Message> copy(record.New());
	copy->CopyFrom(record);
	Settings[type] = std::move(copy);
}

void CombatSettingManager::SetMyCharacter(const Record<DBCharacter> &character)
{
	if(!character)
		return;
	if(MyCharacterId != character->Dbid())
		std::erase_if(PartyInfos, [this](const auto &member) { return member->CharacterId == MyCharacterId; });
	MyCharacterId = character->Dbid();
	SetCharacter(character);
}

std::shared_ptr<Managers::PartyMemberInfo> CombatSettingManager::SetCharacter(const Record<DBCharacter> &character)
{
	auto member = GetOrCreatePartyInfo(character->Dbid());
	if(member)
		member->UpdateCharacter(character);
	return member;
}

void CombatSettingManager::SetPartyMembers(const google::protobuf::RepeatedPtrField<Protocol::MemberInfo> &memberInfos)
{
	if(memberInfos.empty())
		return;
	std::erase_if(PartyInfos, [&memberInfos](const auto &member) {
		return std::none_of(memberInfos.begin(), memberInfos.end(),
		                    [&member](const auto &info) { return info.Character().Dbid() == member->CharacterId; });
	});
	for(const auto &info : memberInfos) {
		if(!info.HasCharacter() || !SetCharacter(std::make_shared<DBCharacter>(info.Character())))
			continue;
		for(const DBSkill &skill : info.Skills())
			UpdateSkill(skill);
		for(const DBRelic &relic : info.Relics())
			UpdateRelic(relic);
	}
}

void CombatSettingManager::UpdateSkill(const DBSkill &skill)
{
	if(const auto member = GetOrCreatePartyInfo(skill.CharacterId()))
		member->UpdateSkill(skill);
}

void CombatSettingManager::RemoveSkill(const DBSkill &skill)
{
	if(const auto member = GetPartyInfo(skill.CharacterId()))
		member->RemoveSkill(skill);
}

void CombatSettingManager::UpdateRelic(const DBRelic &relic)
{
	if(const auto member = GetOrCreatePartyInfo(relic.CharacterId()))
		member->UpdateRelic(relic);
}

void CombatSettingManager::RemoveRelic(const DBRelic &relic)
{
	if(const auto member = GetPartyInfo(relic.CharacterId()))
		member->RemoveRelic(relic);
}

void CombatSettingManager::UpdateSkillSlot(const DBSkillSlot &skillSlot)
{
	if(const auto member = GetOrCreatePartyInfo(skillSlot.CharacterId()))
		member->UpdateSkillSlot(skillSlot);
}

void CombatSettingManager::RemoveSkillSlot(const DBSkillSlot &skillSlot)
{
	if(const auto member = GetPartyInfo(skillSlot.CharacterId()))
		member->RemoveSkillSlot(skillSlot);
}

void CombatSettingManager::UpdatePreset(const DBCharacterPreset &preset)
{
	if(const auto member = GetOrCreatePartyInfo(preset.PresetCharacterId()))
		member->UpdatePreset(preset);
}

void CombatSettingManager::RemovePreset(const DBCharacterPreset &preset)
{
	if(const auto member = GetPartyInfo(preset.PresetCharacterId()))
		member->RemovePreset(preset);
}

void CombatSettingManager::Reset()
{
	PartyInfos.clear();
	MyCharacterId.clear();
	Settings.clear();
	_tempCombatSettings.clear();
}

} // namespace Tavro
