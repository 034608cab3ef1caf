#include "UnitCombat.h"

#include "Client/Game/User/Loadouts/CombatSetting.h"
#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/UserManager.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Formulas.h"
#include "GameLogic/Units/Equip.h"
#include "GameLogic/Units/Monster.h"
#include "Rules/Characters.h"
#include "Utils/TavroLog.h"
#include "Utils/Trunc.h"

#include <protocol.pb.h>

#include <cmath>

namespace Tavro {

using namespace GameData;

/// The copy that the character fights with: a later one counts when it is better in its level or, failing that, in its
/// grade.
static const DBSkill *GetMaxSkill(uint64_t uid, const Protocol::MemberInfo &member)
{
	const DBSkill *best = nullptr;
	for(const DBSkill &skill : member.Skills())
		if(uid && skill.BaseUid() == uid && (!best || skill.Level() > best->Level() || skill.Grade() > best->Grade()))
			best = &skill;
	return best;
}

static const DBRelic *GetRelic(uint64_t uid, const Protocol::MemberInfo &member)
{
	const DBRelic *last = nullptr;
	for(const DBRelic &relic : member.Relics())
		if(uid && relic.BaseUid() == uid)
			last = &relic;
	return last;
}

bool UnitCombat::Load(std::string_view characterId)
{
	_member = UserManager::Instance()->GetMember(characterId);
	if(!_member || !_member->HasCharacter()) {
		TavroLog::LogError("invalid character iId for CalcStat ({0})", characterId);
		return false;
	}
	_character = &_member->Character();
	const DBCharacterSetting &loadout = _member->CharacterSetting();
	for(const uint64_t uid : {loadout.Skill0Uid(), loadout.Skill1Uid(), loadout.Skill2Uid(), loadout.Skill3Uid()})
		if(const DBSkill *skill = GetMaxSkill(uid, *_member))
			_skillList.push_back(skill);
	for(const uint64_t uid : {loadout.Relic0Uid(), loadout.Relic1Uid(), loadout.Relic2Uid(), loadout.Relic3Uid()})
		if(const DBRelic *relic = GetRelic(uid, *_member))
			_relicList.push_back(relic);
	for(size_t stat = ST_MaxHP; stat < _stats.size(); ++stat)
		_stats[stat] = CalcStat(StatType(stat));
	return true;
}

uint32_t UnitCombat::GetCharacterValue(StatType type) const
{
	return _character ? uint32_t(GetTalentPoints(*_character, type)) : 0;
}

int64_t UnitCombat::SumOfEquips(StatType type) const
{
	int64_t sum = 0;
	for(const DBEquip &equip : _member->Equips()) {
		const std::unique_ptr<EquipInfo> info = Equip::LoadSouls(equip);
		if(!info) {
			TavroLog::LogError("invalid equipInfo ({0})", equip.Uid());
			continue;
		}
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
	// The server counts in 32 bits, too: what runs over is cut off at the end.
	uint64_t sum = GetBaseStat(*_character, type) + uint64_t(SumOfEquips(type));
	for(const DBRelic *relic : _relicList)
		if(const auto *spec = GameDataManager::GetData<RelicInfoSpec>(relic->Uid()))
			sum += spec->MainStatType() == type ? spec->MainStatValue() : 0;
		else
			TavroLog::LogError("invalid Relic Uid {0}", relic->Uid());

	// The collection book and the stones are known of the player alone.
	const UserManager &user = *UserManager::Instance();
	if(const auto &book = user.AlmanacStat)
		if(const auto *field =
		       DBAlmanacStat::descriptor()->FindFieldByNumber(DBAlmanacStat::kSTMaxHPFieldNumber + type - ST_MaxHP))
			sum += uint64_t(int64_t(book->GetReflection()->GetInt32(*book, field)));
	for(const auto &stone : user.BindingStones)
		if(const auto *spec = GameDataManager::GetData<BindingStoneInfoSpec>(stone->Uid()))
			sum +=
			    spec->StatType() == type ? spec->StatValue() + uint64_t(int64_t(stone->Level()) - 1) * spec->StatPerLevel() : 0;
		else
			TavroLog::LogError("invalid BindingStone Uid {0}", stone->Uid());
	return uint32_t(sum);
}

/// Grows a little faster than its base.
static uint64_t Power(double base, double percent)
{
	return uint64_t(TruncToInt64(std::pow(base, percent / 100 + 1)));
}

uint32_t UnitCombat::GetCharacterCombatPoint() const
{
	if(!_character)
		return 0;
	int64_t points = int32_t(uint32_t(_character->Level()) * 1200) + int32_t(uint32_t(_character->ExpertTalents().size()) * 6000);
	for(int stat = ST_MaxHP; stat < ST_CritDmg; ++stat)
		points += int32_t(GetCharacterValue(StatType(stat)) * 1200);
	uint64_t sum = uint32_t(TruncToInt64(std::pow(double(points), _character->Level() / 50.0 / 30.0 + 1)));

	for(const DBSkill *skill : _skillList)
		sum += Power(double(uint64_t(skill->Level()) * 600), skill->Grade());
	for(const DBRelic *relic : _relicList)
		sum += Power((double(relic->Grade()) + 1) * 3500, relic->Grade());
	for(const DBEquip &equip : _member->Equips())
		sum += Power(double(uint64_t(equip.Level()) * 400), equip.Grade());
	for(const auto &[uid, collection] : UserManager::Instance()->AlmanacCollectionDict) {
		uint32_t least = collection->CollectionItems().empty() ? 0 : UINT32_MAX;
		for(const AlmanacCollectionInfo &item : collection->CollectionItems()) {
			sum += Power(double(item.RewardIndex()) * 55, item.RewardIndex());
			least = std::min(least, item.RewardIndex());
		}
		sum += Power(double(least) * 100, least);
	}
	return uint32_t(sum);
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
		const AttributeRelation relation = GetAttributeRelation(SkillAttributeType(attribute));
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
