#include "UnitCombat.h"

#include "Client/Game/User/Loadouts/CombatSetting.h"
#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Formulas.h"
#include "GameLogic/Units/Equip.h"
#include "GameLogic/Units/Monster.h"
#include "Rules/Characters.h"
#include "Rules/CombatPoints.h"
#include "Utils/TavroLog.h"
#include "Utils/Trunc.h"

#include <protocol.pb.h>

#include <cmath>

using namespace Tavro::GameData;

namespace Tavro {

bool UnitCombat::Load(std::string_view characterId)
{
	_member = UserManager::Instance()->GetMember(characterId);
	if(!_member || !_member->HasCharacter()) {
		TavroLog::LogError("invalid character iId for CalcStat ({0})", characterId);
		return false;
	}
	_character = &_member->Character();
	_skillList = GetChosenSkills(_member->CharacterSetting(), _member->Skills());
	_relicList = GetChosenRelics(_member->CharacterSetting(), _member->Relics());
	LoadEquips();
	for(size_t stat = ST_MaxHP; stat < _stats.size(); ++stat)
		_stats[stat] = CalcStat(StatType(stat));
	return true;
}

uint32_t UnitCombat::GetCharacterValue(StatType type) const
{
	return _character ? uint32_t(GetTalentPoints(*_character, type)) : 0;
}

void UnitCombat::LoadEquips()
{
	const UserManager &user = *UserManager::Instance();
	_equipList.clear();
	// The answers of the refinery update the player's pieces, but not the copies in his member record.
	if(user.IsCurrentCharacter(_character->Dbid())) {
		for(int slot = ET_Weapon; slot <= ET_Boots; ++slot)
			if(const Record<DBEquip> worn = user.GetCurrentEquipForSlot(EquipType(slot)))
				_equipList.push_back(worn.get());
	}
	else
		_equipList = _member->Equips();

	_equipInfoList.clear();
	for(const DBEquip *equip : _equipList)
		if(auto info = Equip::LoadSouls(*equip))
			_equipInfoList.push_back(std::move(info));
		else
			TavroLog::LogError("invalid equipInfo ({0})", equip->Uid());
}

int64_t UnitCombat::SumOfEquips(StatType type) const
{
	int64_t sum = 0;
	for(const auto &info : _equipInfoList) {
		const auto add = [&](const auto &lines) {
			for(const StatStruct &line : lines)
				sum += line.StatType == type ? line.StatFinal : 0;
		};
		add(info->MainStats);
		add(info->SubStats);
	}
	return sum;
}

uint32_t UnitCombat::CalcStat(StatType type) const
{
	// The server computes in 32 bits too: an overflow is truncated at the end.
	uint64_t sum = GetBaseStat(*_character, type) + uint64_t(SumOfEquips(type));
	for(const DBRelic *relic : _relicList)
		if(const auto *spec = GameDataManager::GetData<RelicInfoSpec>(relic->Uid()))
			sum += spec->MainStatType() == type ? spec->MainStatValue() : 0;
		else
			TavroLog::LogError("invalid Relic Uid {0}", relic->Uid());

	// Only the player's own collection book and binding stones are known.
	const UserManager &user = *UserManager::Instance();
	if(const auto &book = user.AlmanacStat)
		if(const auto *field =
		       DBAlmanacStat::descriptor()->FindFieldByNumber(DBAlmanacStat::kSTMaxHPFieldNumber + (type - ST_MaxHP)))
			sum += uint64_t(int64_t(book->GetReflection()->GetInt32(*book, field)));
	for(const auto &stone : user.BindingStones)
		if(const auto *spec = GameDataManager::GetData<BindingStoneInfoSpec>(stone->Uid()))
			sum +=
			    spec->StatType() == type ? spec->StatValue() + uint64_t(int64_t(stone->Level()) - 1) * spec->StatPerLevel() : 0;
		else
			TavroLog::LogError("invalid BindingStone Uid {0}", stone->Uid());
	return uint32_t(sum);
}

uint32_t UnitCombat::GetCharacterCombatPoint() const
{
	return _character
	           ? GetCombatPoint(*_character, _skillList, _relicList, _equipList, UserManager::Instance()->AlmanacCollectionDict)
	           : 0;
}

AttributeRelationType UnitCombat::GetAttributeAdvantage(const CombatSetting *setting, uint64_t monsterUid,
                                                        DungeonCriteriaType dungeonType, uint64_t stageUid, uint32_t grade)
{
	if(!setting || !stageUid)
		return AttributeRelationType::None;
	std::array<float, SAT_Shadow + 1> own{}, others{};
	for(int place = 0; place < CombatSetting::SkillCount; ++place)
		if(const Record<DBSkill> skill = setting->GetSkill(place)) {
			const auto *info = TavroSkillHelper::GetSkillInfo(skill.get());
			const auto *gradeSpec = GameDataManager::GetData<SkillGradeSpec>(UidOf("skill_grade.", skill->Grade()));
			if(info && gradeSpec)
				own[info->SkillAttribute()] += float(gradeSpec->AttributeValue());
			else
				TavroCombatLog::LogError(CombatLogCategory::Character, "invalid grade sheet {0}", skill->Uid());
		}
	if(const auto *monster = GameDataManager::GetData<MonsterInfoSpec>(monsterUid)) {
		const float modifier = Monster::GetAttributeModifier(dungeonType, stageUid, grade);
		const std::pair<SkillAttributeType, int32_t> powers[] = {
		    {SAT_Fire, monster->FireValue()},           {SAT_Ice, monster->IceValue()},   {SAT_Earth, monster->EarthValue()},
		    {SAT_Lightning, monster->LightningValue()}, {SAT_Holy, monster->HolyValue()}, {SAT_Shadow, monster->ShadowValue()}};
		for(const auto &[attribute, power] : powers)
			others[attribute] = float(TruncTo<uint32_t>(float(power) * modifier));
	}
	float sum = 0;
	for(int attribute = SAT_Fire; attribute <= SAT_Shadow; ++attribute) {
		const AttributeRelation relation = GameLogicSetting::AttributeMap(SkillAttributeType(attribute));
		const float strength = own[attribute] / 10, weaker = others[relation.Advantage] / 10,
		            stronger = others[relation.Disadvantage] / 10;
		const float gain = strength * weaker, loss = strength * stronger;
		sum += gain - loss;
	}
	sum /= 100;
	if(sum >= .5f)
		return AttributeRelationType::VeryAdvantage;
	if(sum <= -.5f)
		return AttributeRelationType::VeryDisadvantage;
	return double(sum) > .05    ? AttributeRelationType::Advantage
	       : double(sum) < -.05 ? AttributeRelationType::Disadvantage
	                            : AttributeRelationType::Neutral;
}

} // namespace Tavro
