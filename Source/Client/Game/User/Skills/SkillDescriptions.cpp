#include "TavroSkillHelper.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/Skills/SkillDescType.h"
#include "Client/Game/User/Skills/UnitCombat.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Definitions.h"
#include "GameLogic/Formulas.h"
#include "GameLogic/Log/Snapshots.h"
#include "Utils/TavroEnum.h"
#include "Utils/TavroException.h"
#include "Utils/TavroJson.h"
#include "Utils/Trunc.h"

#include <nlohmann/json.hpp>

#include <cmath>
#include <iostream>

using namespace Tavro::GameData;

namespace Tavro {

// ---- The components of a skill

namespace {

/// Walks a skill's components depth first, and finds the one of a kind with this index, counted from 1.
template <class T> class Search {
public:
	explicit Search(int index) : _left(index) {}

	const T *Visit(uint64_t uid, int depth = 0)
	{
		if(!uid)
			return nullptr;
		if(const T *found = GameDataManager::GetData<T>(uid); found && --_left == 0)
			return found;
		// Effects may lead back to themselves.
		const auto *effect = depth <= 5 ? GameDataManager::GetData<SkillContinuousInfoSpec>(uid) : nullptr;
		if(!effect)
			return nullptr;
		for(const EventParam &param : effect->OnEvent())
			if(const T *found = Visit(param.SkillCompUid(), depth + 1))
				return found;
		for(const uint64_t passive : effect->OnPassive())
			if(const T *found = Visit(passive, depth + 1))
				return found;
		return nullptr;
	}

private:
	int _left;
};

template <class T> const T *DoActionSkillCompForSkill(const SkillInfoSpec &skill, int index)
{
	Search<T> search(index);
	for(const auto *params : {&skill.OnActive(), &skill.OnPassive()})
		for(const ActiveParam &param : *params)
			if(const T *found = search.Visit(param.SkillCompUid()))
				return found;
	return nullptr;
}

} // namespace

const SkillActiveInfoSpec *TavroSkillHelper::GetActiveSkillComp(const SkillInfoSpec &skillInfo, int index)
{
	return DoActionSkillCompForSkill<SkillActiveInfoSpec>(skillInfo, index);
}
const SkillPassiveInfoSpec *TavroSkillHelper::GetPassiveSkillComp(const SkillInfoSpec &skillInfo, int index)
{
	return DoActionSkillCompForSkill<SkillPassiveInfoSpec>(skillInfo, index);
}
const SkillContinuousInfoSpec *TavroSkillHelper::GetContinuousSkillComp(const SkillInfoSpec &skillInfo, int index)
{
	return DoActionSkillCompForSkill<SkillContinuousInfoSpec>(skillInfo, index);
}

std::vector<const SkillContinuousInfoSpec *> TavroSkillHelper::GetSkillContinuousInfos(uint64_t skillUid)
{
	std::vector<const SkillContinuousInfoSpec *> infos;
	if(const auto *skill = GameDataManager::GetData<SkillInfoSpec>(skillUid))
		for(const ActiveParam &param : skill->OnActive())
			if(const auto *effect = GameDataManager::GetData<SkillContinuousInfoSpec>(param.SkillCompUid());
			   effect && effect->VisibleInfo())
				infos.push_back(effect);
	return infos;
}

// ---- Their values

float TavroSkillHelper::ConvertFactorToPercent(float factor)
{
	const double percent = std::abs(factor * 100), digits = percent > 100 ? 1 : percent > 10 ? 10 : 100;
	return float(std::nearbyint(percent * digits) / digits);
}

static int64_t StatOfCharacter(StatType type)
{
	const auto character = UserManager::Instance()->CurrentCharacter();
	if(!character)
		throw TavroException("no character is selected");
	UnitCombat sums;
	sums.Load(character->Dbid());
	return sums.GetStat(type);
}

static std::nullopt_t ReportUnreadable(const SkillPassiveInfoSpec &barrier)
{
	std::cout << "Fail to read barrier params : " << barrier.Params() << '\n';
	return std::nullopt;
}

std::optional<std::string> TavroSkillHelper::GetDynamicParam(const GameDataLang::ParamInfo &paramInfo,
                                                             const SkillInfoSpec &skillInfo, uint32_t skillLevel,
                                                             uint32_t mastery)
{
	const bool isPassive = GetSkillType(skillInfo.SkillType()) == SkillType::Passive;
	const auto mastered = [=](float percent) {
		return CalcBasePercent(percent, mastery, skillLevel,
		                       GameDataManager::GetConfigFloat("config.skill_slot.mastery.increase_percent", .01f),
		                       GameDataManager::GetConfigNumber("config.skill_slot.mastery.level", 100));
	};
	// A passive skill grows with each level.
	const auto percentOf = [=](float factor) {
		return TavroString::Format("{0}", ConvertFactorToPercent(isPassive ? factor * float(skillLevel) : factor));
	};
	const auto grown = [=](int64_t base, float modifier, Key factor) {
		return CalcBaseAmount(base, modifier, skillLevel, GameDataManager::GetConfigNumber(factor, 500));
	};
	const auto number = [](auto value) { return TavroString::NumberFormat(value); };
	const int index = paramInfo.ParamIndex;

	switch(const auto type = SkillDescType(paramInfo.ParamTypeInt)) {
	case SkillDescType::Stat_AttackPower:
		return number(StatOfCharacter(ST_AttackPower));
	case SkillDescType::Stat_Defence:
		return number(StatOfCharacter(ST_Defence));
	case SkillDescType::Skill_CastingTime:
		return number(skillInfo.CastingTime() / 1000);

	case SkillDescType::Active_ApFactor:
	case SkillDescType::Active_BaseAmount:
	case SkillDescType::Active_SkillAmount: {
		const auto *active = GetActiveSkillComp(skillInfo, index);
		if(!active)
			return std::nullopt;
		if(type == SkillDescType::Active_ApFactor)
			return percentOf(mastered(active->ApFactor()));
		if(type == SkillDescType::Active_BaseAmount)
			return number(grown(active->BaseAmount(), active->LevelModifier(), "config.combat.factor.skill.active"));
		return number(TruncToInt64(float(active->BaseAmount()) + active->LevelModifier() * float(skillLevel) +
		                           std::abs(active->ApFactor()) * float(StatOfCharacter(ST_AttackPower))));
	}

	case SkillDescType::Passive_BasePercent:
	case SkillDescType::Passive_BaseAbsolute:
	case SkillDescType::Passive_Barrier_Params_AbsorbFactor:
	case SkillDescType::Passive_Barrier_SkillAmount: {
		const auto *passive = GetPassiveSkillComp(skillInfo, index);
		if(!passive)
			return std::nullopt;
		if(type == SkillDescType::Passive_BasePercent)
			return percentOf(mastery && GetStatFactorType(*passive) != ST_None ? mastered(passive->BasePercent())
			                                                                   : passive->BasePercent());
		if(type == SkillDescType::Passive_BaseAbsolute) {
			const int64_t amount =
			    std::abs(grown(passive->BaseAbsolute(), passive->LevelModifier(), "config.combat.factor.skill.passive"));
			return number(isPassive ? amount * skillLevel : amount);
		}
		const auto params = nlohmann::json::parse(passive->Params(), nullptr, false);
		if(!TavroJson::IsValidFloat(params, "absorbFactor"))
			return ReportUnreadable(*passive);
		if(type == SkillDescType::Passive_Barrier_Params_AbsorbFactor)
			return percentOf(mastered(TavroJson::ParseFloat(params, "absorbFactor")));
		const auto stat = TavroEnum::ParseEnumPascal<StatType>(TavroJson::ParseString(params, "absorbFactorType").value_or(""));
		if(stat == ST_None)
			return ReportUnreadable(*passive);
		// A barrier grows by the factor of active skills.
		return number(grown(uint32_t(passive->BaseAbsolute()), passive->LevelModifier(), "config.combat.factor.skill.active") +
		              TruncToInt64(TavroJson::ParseDouble(params, "absorbFactor") * double(StatOfCharacter(stat))));
	}

	case SkillDescType::Continuous_CoolTime:
	case SkillDescType::Continuous_MaxStack:
	case SkillDescType::Continuous_InitStack:
	case SkillDescType::Continuous_Duration:
	case SkillDescType::Continuous_Tick: {
		const auto *effect = GetContinuousSkillComp(skillInfo, index);
		if(!effect)
			return std::nullopt;
		const std::pair<SkillDescType, uint32_t> values[] = {{SkillDescType::Continuous_CoolTime, effect->CoolTime()},
		                                                     {SkillDescType::Continuous_MaxStack, effect->MaxStack()},
		                                                     {SkillDescType::Continuous_InitStack, effect->InitStack()},
		                                                     {SkillDescType::Continuous_Duration, effect->Duration() / 1000},
		                                                     {SkillDescType::Continuous_Tick, effect->Tick() / 1000}};
		for(const auto &[kind, value] : values)
			if(kind == type)
				return std::to_string(value);
		return std::nullopt;
	}
	default:
		return std::nullopt;
	}
}

// ---- The texts

/// `stored` is what the record says, for a text without values and for one whose values can't be had.
static std::string Tell(const GameDataLang *text, std::string GameDataLang::*result, const SkillInfoSpec &skill, uint32_t level,
                        uint32_t mastery, const std::string &stored)
{
	if(!text)
		return stored;
	try {
		// A missing value is skipped, so the next one takes its placeholder.
		std::vector<std::string> values;
		for(const auto &param : text->ParamInfos)
			if(auto value = TavroSkillHelper::GetDynamicParam(param, skill, level, mastery))
				values.push_back(std::move(*value));
		values.resize(text->ParamInfos.size());
		const std::vector<FormatArg> args(values.begin(), values.end());
		if(auto filled = TavroString::TryFormatAll(text->*result, args))
			return *filled;
		throw TavroException(text->*result);
	}
	catch(const std::exception &error) {
		TavroLog::LogError("Fail to parse spec desc \n{0}", error.what());
		return stored;
	}
}

std::string TavroSkillHelper::GetSkillDesc(uint64_t skillUid, uint32_t skillLevel, int descType, uint32_t mastery)
{
	const auto *skill = GameDataManager::GetData<SkillInfoSpec>(skillUid);
	if(!skill)
		return {};
	if(descType != 0 && descType != 1)
		return skill->Desc();
	return Tell(GameDataManager::GetGameDataLang(skillUid), descType ? &GameDataLang::Result2 : &GameDataLang::Result1, *skill,
	            std::max(skillLevel, 1u), mastery, skill->Desc());
}

std::string TavroSkillHelper::GetSkillDescForCompare(uint64_t skillUid, uint32_t skillLevel)
{
	const auto *skill = GameDataManager::GetData<SkillInfoSpec>(skillUid);
	return skill ? Tell(GameDataManager::GetGameDataLang(skillUid), &GameDataLang::Result2, *skill, skillLevel, 0, skill->Desc())
	             : "";
}

static uint64_t SkillOf(const DBSkill *dbSkill)
{
	const auto *item = dbSkill ? GameDataManager::GetData<SkillItemSpec>(dbSkill->Uid()) : nullptr;
	return item ? item->SkillUid() : 0;
}

std::string TavroSkillHelper::GetSkillDesc(const DBSkill *dbSkill, const DBSkillSlot *slotInfo)
{
	return dbSkill ? GetSkillDesc(SkillOf(dbSkill), dbSkill->Level(), 0, slotInfo ? slotInfo->Mastery() : 0) : "";
}

std::string TavroSkillHelper::GetSkillDesc(const SharedSkill *sharedSkill)
{
	return sharedSkill ? GetSkillDesc(CombatSettingManager::Instance().GetSkill(sharedSkill->dbId).get()) : "";
}

std::string TavroSkillHelper::GetSkillShortDesc(uint64_t skillUid, uint32_t skillLevel)
{
	const auto *skill = GameDataManager::GetData<SkillInfoSpec>(skillUid);
	return skill && !skill->ShortDesc().empty() ? skill->ShortDesc() : GetSkillDesc(skillUid, skillLevel);
}

std::string TavroSkillHelper::GetSkillShortDesc(const DBSkill *dbSkill)
{
	return dbSkill ? GetSkillShortDesc(SkillOf(dbSkill), dbSkill->Level()) : "";
}

std::string TavroSkillHelper::GetRelicDesc(uint64_t uid)
{
	const auto *relic = GameDataManager::GetData<RelicInfoSpec>(uid);
	const auto *skill = relic ? GameDataManager::GetData<SkillInfoSpec>(relic->SkillUid()) : nullptr;
	return skill ? Tell(GameDataManager::GetGameDataLang(uid), &GameDataLang::Result1, *skill, 1, 0, relic->Desc()) : "";
}

} // namespace Tavro
