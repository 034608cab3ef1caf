#include "CombatSetting.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Utils/TavroLog.h"

namespace Tavro {

void CombatSetting::SkillDropped(int from, int to)
{
	for(const int step = from < to ? 1 : -1; from != to; from += step) {
		SwapSkill(from, from + step);
		SwapSkillSlot(from, from + step);
	}
}

void CombatSetting::RelicDropped(int from, int to)
{
	for(const int step = from < to ? 1 : -1; from != to; from += step)
		SwapRelic(from, from + step);
}

void CombatSetting::Fill(const LoadoutNames &names, Managers::PartyMemberInfo &member)
{
	const Loadout loadout = FindLoadout(names, member.Skills, {}, member.Relics);
	for(int i = 0; i < SkillCount; ++i) {
		_dbSkills[i] = loadout.Skills[i] ? member.GetSkill(loadout.Skills[i]->Dbid()) : nullptr;
		_dbRelics[i] = loadout.Relics[i] ? member.GetRelic(loadout.Relics[i]->Dbid()) : nullptr;
	}
}

void CombatSetting::FillSlots(const LoadoutNames &names, const Managers::PartyMemberInfo &member)
{
	const Loadout loadout = FindLoadout(names, {}, member.SkillSlots, {});
	for(int i = 0; i < SkillSlotCount; ++i)
		_dbSkillSlots[i] = loadout.Slots[i] ? member.GetSkillSlot(loadout.Slots[i]->Dbid()) : nullptr;
}

void CombatSetting::ApplyPreset(const DBCharacterPreset &preset)
{
	if(CharacterId.empty())
		return;
	if(preset.PresetCharacterId() != CharacterId)
		return TavroLog::LogError("Can't apply a preset <" + preset.PresetName() + "> : " + CharacterId +
		                          " != " + preset.PresetCharacterId());
	if(const auto member = CombatSettingManager::Instance().GetPartyInfo(CharacterId))
		Fill(GetNames(preset), *member);
}

static Protocol::CharacterSkillRelicSet ToSet(const std::string &characterId, const LoadoutNames &names)
{
	Protocol::CharacterSkillRelicSet set;
	set.SetCharacterId(characterId);
	const auto *type = set.GetDescriptor();
	const auto *fields = set.GetReflection();
	for(int i = 0; i < CombatSetting::SkillCount; ++i) {
		fields->SetUInt64(&set, type->FindFieldByNumber(set.kSkill0UidFieldNumber + i), names.SkillUids[i]);
		fields->SetUInt64(&set, type->FindFieldByNumber(set.kRelic0UidFieldNumber + i), names.RelicUids[i]);
		fields->SetString(&set, type->FindFieldByNumber(set.kSkill0SlotFieldNumber + i), names.SlotIds[i]);
	}
	return set;
}

Protocol::CharacterSkillRelicSet CombatSetting::ToSkillRelicSet() const
{
	LoadoutNames names;
	for(int i = 0; i < SkillCount; ++i) {
		names.SkillUids[i] = _dbSkills[i] ? _dbSkills[i]->BaseUid() : 0;
		names.RelicUids[i] = _dbRelics[i] ? _dbRelics[i]->BaseUid() : 0;
		names.SlotIds[i] = _dbSkillSlots[i] ? _dbSkillSlots[i]->Dbid() : "";
	}
	return ToSet(CharacterId, names);
}

Protocol::CharacterSkillRelicSet CombatSetting::ToSkillRelicSetFromPreset(const DBCharacterPreset &preset)
{
	return ToSet(preset.PresetCharacterId(), GetNames(preset));
}

} // namespace Tavro
