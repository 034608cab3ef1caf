/*
 * Turns the combat records of the game data into definitions that point directly at each other, so
 * that a fight needs no look-ups by text. Build makes them in the order of their dependencies, and
 * Entry resolves a uid to the active components and effects built so far. Parameters come as JSON
 * text: the ReadParams functions and ReadPassiveParams return false or throw on bad ones, and the
 * method that called them logs this and gives nothing for that component. One bad record thus
 * doesn't stop the build.
 */
#include "GameLogic/DefinitionBuilder.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Tables/NumberParams.h"
#include "GameLogic/Formulas.h"
#include "Utils/TavroCombatLog.h"
#include "Utils/TavroEnum.h"
#include "Utils/TavroException.h"
#include "Utils/TavroJson.h"

#include <nlohmann/json.hpp>

#include <cmath>

namespace Tavro {

namespace {

/// Stats and enhancements are added once for each stack, so a much larger first stack would stall the fight.
constexpr uint32_t LargestInitStack = 10'000;

using Json = TavroJson::Json;

constexpr CombatErrorLog<CombatLogCategory::Skill> LogError{};

/// Throws unless the text is a JSON object.
Json ParseParams(const std::string &text)
{
	// Text such as a list or a bare number parses as JSON too, but has no members to look up, so
	// it is refused here.
	Json json = TavroJson::DeserializeObject(text);
	if(!json.is_object())
		throw TavroException("no JSON object");
	return json;
}

template <class E> E Member(const Json &json, std::string_view key)
{
	// A missing key is parsed as an empty text and doesn't throw. Callers that need the key look
	// at its text themselves.
	return TavroEnum::ParseEnum<E>(TavroJson::ParseString(json, key).value_or(""));
}
/// Also accepts the schema's spelling of a member.
template <class E> int32_t PascalMember(const Json &json, std::string_view key)
{
	// Returned as a number because ConditionDef::Value holds members of different enums; the
	// condition's Type tells which.
	return int32_t(TavroEnum::ParseEnumPascal<E>(TavroJson::ParseString(json, key).value_or("")));
}
/// The uid of a record that is named by its key; 0 for none.
uint64_t KeyUid(const Json &json, std::string_view key)
{
	const auto text = TavroJson::ParseString(json, key);
	return text && !text->empty() ? UidOf(*text) : 0;
}

GameData::StatType StatMember(const Json &json, std::string_view key)
{
	return StatOrNone(Member<GameData::StatType>(json, key));
}

/// True for a named member other than None. Parsing also accepts plain numbers, which may be anything.
template <class E> bool IsMember(E value)
{
	// A value without a name is expected back as its digits, so 999 in an enum without such a
	// member compares equal to "999" and is refused.
	return value != E::None && NamesOf<E>().NameOf(int(value)) != std::to_string(int(value));
}

const std::string &KeyOf(uint64_t uid)
{
	return GameDataManager::GetStrByUid(uid);
}

/// False for a type that conditions can't have.
bool ReadParams(ConditionDef &def, const std::string &params)
{
	// These two take no parameters, so their text isn't parsed and may be empty.
	if(def.Type == ConditionCompType::Barrier || def.Type == ConditionCompType::CheckContinuousSelf)
		return true;
	// Three named types are refused as well. The test comes before the parsing, so that a wrong
	// type is reported as such and not as bad parameters.
	const bool isKnown = IsMember(def.Type) && def.Type != ConditionCompType::SkillUid &&
	                     def.Type != ConditionCompType::IsCritical && def.Type != ConditionCompType::DispelCount;
	if(!isKnown)
		return false;
	const Json json = ParseParams(params);
	switch(def.Type) {
	case ConditionCompType::DungeonType:
		def.Value = PascalMember<DungeonType>(json, "dungeonType");
		break;
	case ConditionCompType::DungeonTime:
		def.DungeonTime = uint64_t(TavroJson::ParseLong(json, WholeParam("dungeonTime")));
		break;
	case ConditionCompType::RoleType:
		def.Value = PascalMember<GameData::RoleType>(json, "roleType");
		break;
	case ConditionCompType::ClassType:
		def.Value = PascalMember<GameData::ClassType>(json, "classType");
		break;
	case ConditionCompType::CurHPPercent:
		def.Percent = TavroJson::ParseFloat(json, FractionParam("percent"));
		def.Compare = Member<CompareCriteriaType>(json, "compareType");
		break;
	case ConditionCompType::Immune:
		def.Value = int32_t(Member<ImmuneType>(json, "immuneType"));
		break;
	case ConditionCompType::Mez:
		def.Value = int32_t(Member<MezType>(json, "mezType"));
		break;
	case ConditionCompType::CheckContinuous:
		def.BenefitType = Member<ContinuousBenefitType>(json, "benefitType");
		def.GroupType = Member<ContinuousGroupType>(json, "groupType");
		def.Value = PascalMember<GameData::SkillAttributeType>(json, "attributeType");
		def.IsDispel = Member<ContinuousDispelType>(json, "isDispel");
		def.IsOwner = Member<ContinuousDispelType>(json, "isOwner");
		// Optional: without a key the wanted uid is 0.
		def.WantedUid = KeyUid(json, "continuousUid");
		break;
	case ConditionCompType::SkillBaseUid:
		// Required: value throws when the key is missing, and Condition catches that and drops the
		// condition.
		def.WantedUid = UidOf(TavroJson::ParseString(json, "skillBaseUid").value());
		break;
	case ConditionCompType::SkillType:
		def.Value = PascalMember<SkillType>(json, "skillType");
		break;
	case ConditionCompType::SkillAttributeType:
		def.Value = PascalMember<GameData::SkillAttributeType>(json, "attributeType");
		break;
	case ConditionCompType::SkillActorType:
		def.Value = PascalMember<SkillActorType>(json, "skillActorType");
		break;
	case ConditionCompType::SkillAreaType:
		def.Value = PascalMember<SkillAreaType>(json, "areaType");
		break;
	case ConditionCompType::SkillHitCount:
		def.Value = TavroJson::ParseInt(json, WholeParam("skillHitCount"));
		break;
	case ConditionCompType::SkillResultType:
	case ConditionCompType::CheckCritical:
		def.Value = PascalMember<GameData::SkillResultType>(json, "skillResultType");
		break;
	case ConditionCompType::CheckAttributePower:
		def.Value = PascalMember<GameData::SkillAttributeType>(json, "attributeType");
		def.Select = Member<SelectCriteriaType>(json, "selectType");
		break;
	default:
		return false;
	}
	return true;
}

bool ReadParams(FeatureDef &def, const GameData::SkillFeatureInfoSpec &spec)
{
	const Json json = ParseParams(spec.Params());
	switch(def.Type) {
	case SkillFeatureType::AmplifyingOutput:
		def.Factor = TavroJson::ParseFloat(json, FractionParam("factor"));
		// A factor of 0 is accepted here but not for Drain below. NaN fails both comparisons.
		return def.Factor >= 0;
	case SkillFeatureType::Drain:
		def.Factor = TavroJson::ParseFloat(json, FractionParam("factor"));
		return def.Factor > 0;
	case SkillFeatureType::Enhance:
		def.EnhanceType = Member<EnhanceType>(json, "enhanceType");
		def.BaseAbsolute = TavroJson::ParseInt(json, WholeParam("baseAbsolute"));
		def.BasePercent = TavroJson::ParseFloat(json, FractionParam("basePercent"));
		// The text is checked besides the parsed value, so an absent type is refused whatever an
		// empty text parses to. A BaseAbsolute of -1 and a negative percentage are refused too.
		return !TavroJson::ParseString(json, "enhanceType").value_or("").empty() && def.EnhanceType != EnhanceType::None &&
		       def.BasePercent >= 0 && def.BaseAbsolute != -1;
	case SkillFeatureType::Force:
		def.ForceType = Member<SkillFeatureForceType>(json, "forceType");
		return !TavroJson::ParseString(json, "forceType").value_or("").empty();
	case SkillFeatureType::Ignore:
		def.IgnoreType = Member<SkillFeatureIgnoreType>(json, "ignoreType");
		// The factor is optional; without a valid one, def keeps its initial value. Only the
		// type's text is required.
		if(TavroJson::IsValidFloat(json, FractionParam("ignoreFactor")))
			def.Factor = TavroJson::ParseFloat(json, FractionParam("ignoreFactor"));
		return !TavroJson::ParseString(json, "ignoreType").value_or("").empty();
	default:
		LogError("Invalid FeatureType {0}:{1}/{2}", spec.uid(), def.Type, spec.FeatureType());
		return false;
	}
}

bool ReadParams(ActiveDef &def, const GameData::SkillActiveInfoSpec &spec)
{
	using Type = ActiveSkillCompType;
	const std::string &params = spec.Params();
	// Percentages of HP and transferred damage skip defence, criticals and hit events.
	const auto plainDamage = [&def](bool isForced) {
		// One chain sets all five flags. Callers that need an exception change single flags
		// afterwards, so this has to run first.
		def.IsDamage = def.CanAreaEffect = def.IgnoreCritical = def.IgnoreEvent = def.IgnoreDefence = true;
		def.ForceHit = isForced;
	};
	switch(def.Type) {
	case Type::DamageAtkFactor:
	case Type::DamageDefFactor:
		def.IsDamage = def.CanAreaEffect = true;
		return true;
	case Type::DamageMaxHPPercent:
	case Type::DamageCurHPPercent:
	case Type::DamageMaxHPPercentWorldBoss:
	case Type::DamageTransfered:
	case Type::DamageTransferedDOT:
		plainDamage(true);
		return true;
	case Type::DamageReducedHPPercent:
		plainDamage(false);
		return true;
	case Type::DamageSkillOutput:
		plainDamage(false);
		// Like the percentages, except that defence counts again and enhancements don't.
		def.IgnoreDefence = false;
		def.IgnoreEnhance = true;
		return true;
	case Type::DrainDamageHPPercent:
		plainDamage(false);
		// A negative factor becomes 0, so -0.2 drains nothing. The parameters themselves are
		// required: an empty text makes ParseParams throw, and the component is dropped.
		def.DrainFactor = std::max(TavroJson::ParseFloat(ParseParams(params), FractionParam("drainFactor")), 0.0f);
		return true;
	case Type::HealAtkFactor:
	case Type::HealMaxHPPercent:
		def.CanAreaEffect = true;
		return true;
	case Type::AbsorbBuff:
	case Type::AbsorbDebuff:
		def.IsEachTarget = spec.IsEachTarget();
		// Empty parameters are allowed and leave ContinuousUid as it is. Once there are any, they
		// must name a uid, or value throws.
		if(!params.empty())
			def.ContinuousUid = UidOf(TavroJson::ParseString(ParseParams(params), "uid").value());
		return true;
	case Type::ChangeContinuousDuration:
		if(!params.empty()) {
			const Json json = ParseParams(params);
			def.BenefitType = Member<ContinuousBenefitType>(json, "benefitType");
			def.GroupType = Member<ContinuousGroupType>(json, "groupType");
			def.ContinuousUid = KeyUid(json, "continuousUid");
		}
		return true;
	case Type::Summon:
		// The parameters are a list of keys here, so ParseParams, which wants an object, isn't
		// used. Elements that are empty or no text are passed over.
		if(!params.empty())
			for(const Json &key : TavroJson::DeserializeObject(params))
				if(const auto text = TavroJson::ParseString(key); text && !text->empty())
					def.MonsterUids.push_back(UidOf(*text));
		return true;
	// These types need neither flags nor parameters; they are listed so that they don't count as
	// unknown.
	case Type::DispelBuff:
	case Type::DispelDebuff:
	case Type::DispelSelfContinuous:
	case Type::RestoreMana:
	case Type::ConsumeMana:
	case Type::AbsorbMana:
	case Type::RestoreNextMana:
	case Type::DecreaseManaCostSelf:
	case Type::Interrupt:
	case Type::ChangeCurHPPercentSelf:
		return true;
	default:
		return false;
	}
}

/// The events to which a passive reacts, besides its effect's own beginning.
std::vector<CombatEventType> EventsOf(PassiveSkillCompType type)
{
	using Event = CombatEventType;
	// Fill registers these events for the effect that holds the passive. Types that aren't listed,
	// such as Stat, add none.
	switch(type) {
	case PassiveSkillCompType::Mez:
		return {Event::OnBeingHit};
	case PassiveSkillCompType::BarrierDamage:
	case PassiveSkillCompType::BarrierDamageByTransferDamage:
		return {Event::OnSkillEffectApply, Event::OnBeingHitAlways};
	case PassiveSkillCompType::ReflectDamage:
		return {Event::OnBeingHit, Event::OnBeingPostHit};
	case PassiveSkillCompType::TransferDamage:
		return {Event::OnBeingPreHit};
	case PassiveSkillCompType::SaveFromDeath:
		return {Event::OnDead};
	case PassiveSkillCompType::ConvertToTrueDamage:
	case PassiveSkillCompType::Vampiric:
		return {Event::OnActiveHit, Event::OnActivePostHit};
	default:
		return {};
	}
}

std::vector<std::optional<Vector2>> Positions(const std::string &text)
{
	std::vector<std::optional<Vector2>> positions;
	const Json json = Json::parse(text, nullptr, false);
	if(json.is_array())
		for(const Json &pair : json) {
			// Both numbers must be written as decimals, since a JSON integer isn't a float here.
			// [[1.0,2.0],[3,4.0]] gives one position and one empty entry; the empty one keeps the
			// later positions at their indices. Text that is no list gives no positions at all.
			const bool isSound = pair.is_array() && pair.size() == 2 && pair[0].is_number_float() && pair[1].is_number_float();
			positions.push_back(isSound ? std::optional(Vector2{pair[0].get<float>(), pair[1].get<float>()}) : std::nullopt);
		}
	return positions;
}

} // namespace

// The try covers the whole body, so bad JSON ends in the log and ST_None. A barrier names its stat
// under "absorbFactorType", which is read only when "statType" gives none.
GameData::StatType GetStatFactorType(const GameData::SkillPassiveInfoSpec &spec)
try {
	const Json json = ParseParams(spec.Params());
	const GameData::StatType type = StatMember(json, "statType");
	return type == GameData::ST_None ? StatMember(json, "absorbFactorType") : type;
}
catch(const std::exception &) {
	LogError("invalid parameter {0}", spec.name());
	return GameData::ST_None;
}

std::shared_ptr<const Definitions> DefinitionBuilder::Build()
{
	// Each step needs those before it: entries look up actives and effects in _defs, effects
	// collect passives, and skills point at both actives and effects.
	BuildConfig();
	for(const auto *spec : GameDataManager::GetDataList<GameData::SkillActiveInfoSpec>())
		Keep(_defs->_actives, spec->uid(), Active(*spec));
	// Effects are created empty first, because passives may point at effects while effects need
	// finished passives. The objects are filled in place later, so pointers taken in between stay
	// valid.
	for(const auto *spec : GameDataManager::GetDataList<GameData::SkillContinuousInfoSpec>())
		if(spec->InitStack() <= LargestInitStack)
			Keep(_defs->_effects, spec->uid(), std::make_unique<EffectDef>());
		else
			LogError("invalid initStack {0} in {1}", spec->InitStack(), KeyOf(spec->uid()));
	for(const auto *spec : GameDataManager::GetDataList<GameData::SkillPassiveInfoSpec>())
		Keep(_defs->_passives, spec->uid(), Passive(*spec));
	// The same stack limit as in the first pass: an effect refused there was never created, and
	// filling it would follow a null pointer. A stack of 10,000 still passes; 10,001 doesn't.
	for(const auto *spec : GameDataManager::GetDataList<GameData::SkillContinuousInfoSpec>())
		if(spec->InitStack() <= LargestInitStack)
			Fill(*_defs->_effects[spec->uid()], *spec);
	for(const auto *spec : GameDataManager::GetDataList<GameData::SkillInfoSpec>())
		Keep(_defs->_skills, spec->uid(), Skill(*spec));
	for(const auto *spec : GameDataManager::GetDataList<GameData::MonsterInfoSpec>())
		Keep(_defs->_monsters, spec->uid(),
		     std::make_unique<MonsterDef>(MonsterDef{spec, TavroEnum::ParseEnumPascal<MonsterGrade>(spec->MonsterGrade())}));
	for(const auto *spec : GameDataManager::GetDataList<GameData::ArtFormationInfoSpec>())
		Keep(_defs->_formations, spec->uid(),
		     std::make_unique<FormationDef>(FormationDef{Positions(spec->CharPositions()), Positions(spec->MonsterPositions())}));
	return _defs;
}

void DefinitionBuilder::BuildConfig()
{
	CombatConfig &config = _defs->_config;
	// A divisor of 0 would make growth infinite.
	const auto divisor = [](Key key) {
		// Covers a missing entry and an entry of 0 alike: both give 500.
		const int value = GameDataManager::GetConfigNumber(key, 500);
		return value ? value : 500;
	};
	config.SkillActiveFactor = divisor("config.combat.factor.skill.active");
	config.SkillPassiveFactor = divisor("config.combat.factor.skill.passive");
	config.MasteryIncreasePercent = GameDataManager::GetConfigFloat("config.skill_slot.mastery.increase_percent", 0.01f);
	config.MasteryLevel = GameDataManager::GetConfigNumber("config.skill_slot.mastery.level", 100);
	// Stats that aren't in the list below keep this divisor, so no entry is left at 0.
	config.StatFactors.fill(500);
	config.EquipFactors.fill(500);
	const std::pair<GameData::StatType, std::string> stats[] = {
	    {GameData::ST_MaxHP, "maxHP"},          {GameData::ST_AttackPower, "attackPower"},
	    {GameData::ST_Defence, "defence"},      {GameData::ST_Hit, "hit"},
	    {GameData::ST_Evasion, "evasion"},      {GameData::ST_Crit, "crit"},
	    {GameData::ST_Resilience, "resilience"}};
	for(const auto &[stat, name] : stats) {
		config.StatFactors[stat] = divisor("config.combat.factor.stat." + name);
		config.EquipFactors[stat] = divisor("config.combat.factor.equip." + name);
	}
	config.Synthesis = {GameDataManager::GetConfigFloat("config.equip.synthesis.valueIncrease", 0),
	                    GameDataManager::GetConfigFloat("config.equip.synthesis.modIncrease", 0)};
	config.SynthesisPlus = {GameDataManager::GetConfigFloat("config.equip.synthesis.valueIncreasePlus", 0),
	                        GameDataManager::GetConfigFloat("config.equip.synthesis.modIncreasePlus", 0)};
	config.ArenaMaxHPFactor = GameDataManager::GetConfigFloat("config.arena.factor.stat.maxHP", 1);
	// Seconds become milliseconds: the default 5 gives 5000. The limit of 0 is applied before the
	// cast, as a negative number would turn into a huge unsigned one.
	config.RiftDamageInterval =
	    uint64_t(std::max(GameDataManager::GetConfigNumber("config.rift.party.accdamage.sec", 5), 0)) * 1000;
	config.FinalStageUid = GameDataManager::GetConfigUid("config.adventure.stage.final", 0);
	// The grade's number completes the record's key. A grade without a record keeps its initial
	// power.
	for(size_t grade = 0; grade < config.SkillGradePower.size(); ++grade)
		if(const auto *spec = GameDataManager::GetData<GameData::SkillGradeSpec>(UidOf("skill_grade.", grade)))
			config.SkillGradePower[grade] = spec->AttributeValue();
}

// Conditions and features

std::optional<ConditionDefs> DefinitionBuilder::Conditions(uint64_t uid)
{
	// An empty list means no conditions; no value at all means a malformed group. Passive gives up
	// in the second case, while Entry and Feature treat both the same.
	ConditionDefs list;
	if(!uid)
		return list;
	const auto *group = GameDataManager::GetData<GameData::SkillConditionGroupInfoSpec>(uid);
	// The uid may name a single condition instead of a group. If that one is invalid, it has been
	// logged and the list stays empty.
	if(!group) {
		if(auto condition = Condition(uid))
			list.push_back(*condition);
		return list;
	}
	// Case types stand between the conditions, so there is one fewer: 3 uids need 2 case types. A
	// group without uids fails this as well.
	if(group->conditionuids_size() != group->conditioncasetypes_size() + 1) {
		LogError("invalid Condition GroupCount uids{0}, case{1}", group->conditionuids_size(), group->conditioncasetypes_size());
		return std::nullopt;
	}
	for(int i = 0; i < group->conditionuids_size(); ++i)
		if(auto condition = group->conditionuids(i) ? Condition(group->conditionuids(i)) : std::nullopt) {
			// The case type follows the position in the group, not in the result. If the second of
			// three conditions is dropped, the third still takes case type 1.
			if(i)
				condition->CaseType = group->conditioncasetypes(i - 1);
			list.push_back(*condition);
		}
	return list;
}

std::optional<ConditionDef> DefinitionBuilder::Condition(uint64_t uid)
{
	const auto *spec = GameDataManager::GetData<GameData::SkillConditionInfoSpec>(uid);
	if(!spec) {
		LogError("invalid Condition uid : {0}", uid);
		return std::nullopt;
	}
	ConditionDef def;
	def.Uid = uid;
	// Set before the try block, because both the parsing and the error messages depend on the
	// type.
	def.Type = TavroEnum::ParseEnum<ConditionCompType>(spec->ConditionType());
	def.Criteria = TavroEnum::ParseEnum<SkillTargetType>(spec->CriteriaType());
	def.Countable = spec->Countable();
	try {
		if(!ReadParams(def, spec->Params())) {
			LogError("Invalid ConditionType {0}:{1}/{2}", KeyOf(uid), def.Type, spec->ConditionType());
			return std::nullopt;
		}
	}
	catch(const std::exception &) {
		// Only the wording of the message depends on the type; the condition is dropped in every
		// case.
		switch(def.Type) {
		case ConditionCompType::CheckCritical:
			LogError("invalid condition params[{0}] for {1}", spec->Params(), KeyOf(uid));
			break;
		case ConditionCompType::CurHPPercent:
		case ConditionCompType::Immune:
		case ConditionCompType::Mez:
		case ConditionCompType::CheckContinuous:
		case ConditionCompType::CheckAttributePower:
			LogError("invalid condition params {0}", KeyOf(uid));
			break;
		default:
			LogError("invalid condition params {0}", uid);
		}
		LogError("Failed Load Condition : <0>");
		return std::nullopt;
	}
	return def;
}

std::optional<FeatureDef> DefinitionBuilder::Feature(const GameData::FeatureParam &entry)
{
	const uint64_t uid = entry.FeatureCompUid();
	if(!uid) {
		LogError("invalid OnFeature Json");
		return std::nullopt;
	}
	const auto *spec = GameDataManager::GetData<GameData::SkillFeatureInfoSpec>(uid);
	if(!spec) {
		LogError("invalid Feature uid : {0}", uid);
		return std::nullopt;
	}
	FeatureDef def;
	def.Uid = uid;
	def.Type = TavroEnum::ParseEnum<SkillFeatureType>(spec->FeatureType());
	// Stays false when ReadParams throws, so bad parameters and refused values meet in the one
	// failure branch below.
	bool isSound = false;
	try {
		isSound = ReadParams(def, *spec);
	}
	catch(const std::exception &) {
		if(def.Type == SkillFeatureType::Drain)
			LogError("invalid DrainSkillFeatureComp params {0}", KeyOf(uid));
		else
			LogError("invalid feature params {0}", uid);
	}
	if(!isSound) {
		if(IsMember(def.Type))
			LogError("Failed Load Feature : {0}", uid);
		LogError("failed to init skill feature info {0}", uid);
		return std::nullopt;
	}
	// Read only once the feature itself is accepted, so conditions of a dropped feature aren't
	// looked at.
	def.Conditions = Conditions(entry.ConditionCompUid()).value_or(ConditionDefs());
	return def;
}

// Active components

std::unique_ptr<ActiveDef> DefinitionBuilder::Active(const GameData::SkillActiveInfoSpec &spec)
{
	auto def = std::make_unique<ActiveDef>();
	def->Uid = spec.uid();
	def->Name = spec.name();
	def->Type = TavroEnum::ParseEnum<ActiveSkillCompType>(spec.OnActiveType());
	def->BaseAmount = spec.BaseAmount();
	def->LevelModifier = spec.LevelModifier();
	def->ApFactor = spec.ApFactor();
	def->Stackable = spec.Stackable();
	// A feature that fails is left out on its own; the component keeps the others.
	for(const GameData::FeatureParam &entry : spec.OnFeature())
		if(auto feature = Feature(entry))
			def->FeatureList.push_back(*feature);
	try {
		if(ReadParams(*def, spec))
			return def;
		LogError("Invalid ActiveType {0}:{1}/{2}", def->Uid, def->Type, spec.OnActiveType());
	}
	catch(const std::exception &) {
		LogError("invalid parameter {0}", def->Name);
	}
	// Reached by unknown types and bad parameters alike. Entry later finds no such active and adds
	// nothing for it.
	return nullptr;
}

// Entries

const ActiveDef *DefinitionBuilder::GetActive(uint64_t uid, bool inEffect)
{
	const ActiveDef *def = _defs->GetActive(uid);
	// Transferred damage over time works only within an effect, where Fill pools it. Skills pass
	// false and get null for it.
	return def && (inEffect || def->Type != ActiveSkillCompType::DamageTransferedDOT) ? def : nullptr;
}

std::optional<SkillCompInfo> DefinitionBuilder::Entry(const std::string &target, uint64_t uid, uint64_t conditionUid,
                                                      bool inEffect, bool onlyEffects)
{
	SkillCompInfo info;
	info.Target = TavroEnum::ParseEnum<SkillTargetType>(target);
	info.Key = KeyOf(uid);
	info.Conditions = Conditions(conditionUid).value_or(ConditionDefs());
	// The kind is decided by the record, not by the definition. An active whose definition was
	// dropped therefore still ends here with an empty list, and is refused below instead of being
	// looked up as an effect or array.
	if(!onlyEffects && GameDataManager::GetData<GameData::SkillActiveInfoSpec>(uid)) {
		info.SkillCompType = SkillCompType::Active;
		if(const ActiveDef *def = GetActive(uid, inEffect))
			info.Actives.push_back(def);
	}
	else if(const EffectDef *def = _defs->GetEffect(uid)) {
		info.SkillCompType = SkillCompType::Continuous;
		info.Effects.push_back(def);
	}
	else if(const auto *array = onlyEffects ? nullptr : GameDataManager::GetData<GameData::SkillArrayCompInfoSpec>(uid)) {
		info.SkillCompType = SkillCompType::Array;
		info.ArrayCompUid = uid;
		// Parts of an array that have no definition are skipped, and the entry lives on with the
		// rest. It is refused only when nothing is left.
		for(uint64_t active : array->ActiveUids())
			if(const ActiveDef *def = GetActive(active, inEffect))
				info.Actives.push_back(def);
		for(uint64_t effect : array->ContinuousUids())
			if(const EffectDef *def = _defs->GetEffect(effect))
				info.Effects.push_back(def);
	}
	else
		return std::nullopt;
	// Numbers without a name and None are refused, and so is Attacker. A uid that names no
	// component has already returned above, without this message.
	if(!IsMember(info.Target) || info.Target == SkillTargetType::Attacker) {
		LogError("invalid Target type : {0}\n", info.Target);
		return std::nullopt;
	}
	if(info.Actives.empty() && info.Effects.empty())
		return std::nullopt;
	return info;
}

// Passive components and effects

std::unique_ptr<PassiveDef> DefinitionBuilder::Passive(const GameData::SkillPassiveInfoSpec &spec)
{
	// Infinity and NaN are stopped here, before anything can be calculated from them.
	if(!std::isfinite(spec.BasePercent()) || !std::isfinite(spec.LevelModifier())) {
		LogError("invalid parameter {0}", spec.name());
		return nullptr;
	}
	auto def = std::make_unique<PassiveDef>();
	def->Uid = spec.uid();
	def->Key = KeyOf(spec.uid());
	def->Name = spec.name();
	def->Type = TavroEnum::ParseEnum<PassiveSkillCompType>(spec.PassiveType());
	def->Stackable = spec.Stackable();
	def->BaseAbsolute = spec.BaseAbsolute();
	def->BasePercent = spec.BasePercent();
	def->LevelModifier = spec.LevelModifier();
	def->IsPassiveLevel = spec.IsPassiveLevel();
	auto conditions = Conditions(spec.ConditionUid());
	// A malformed condition group drops the whole passive; without its conditions it would apply
	// at all times.
	if(!conditions)
		return nullptr;
	def->Conditions = std::move(*conditions);
	try {
		return ReadPassiveParams(*def, spec) ? std::move(def) : nullptr;
	}
	catch(const std::exception &) {
		LogError("invalid parameter {0}", def->Name);
		return nullptr;
	}
}

bool DefinitionBuilder::ReadPassiveParams(PassiveDef &def, const GameData::SkillPassiveInfoSpec &spec)
{
	using Type = PassiveSkillCompType;
	// Type remains what the data says and decides the events in Fill. PassiveType is what Fill
	// puts into the effect's PassiveKinds, so some types set it differently or leave it at its
	// initial value.
	switch(def.Type) {
	case Type::Stat: {
		def.PassiveType = def.Type;
		def.StatType = StatOrNone(TavroEnum::ParseEnumPascal<GameData::StatType>(spec.PassiveSubType()));
		if(def.StatType == GameData::ST_None) {
			LogError("invalid stat type : {0} in {1}", spec.PassiveSubType(), KeyOf(def.Uid));
			return false;
		}
		def.StatFactorType = StatMember(ParseParams(spec.Params()), "statType");
		// A stat that names itself as its factor is recorded as having none: AttackPower with the
		// statType AttackPower keeps ST_None.
		if(def.StatFactorType == def.StatType)
			def.StatFactorType = GameData::ST_None;
		return true;
	}
	case Type::Enhance: {
		def.PassiveType = def.Type;
		def.EnhanceType = TavroEnum::ParseEnum<EnhanceType>(spec.PassiveSubType());
		def.IsProb = def.EnhanceType == EnhanceType::HitProb || def.EnhanceType == EnhanceType::EvasionProb ||
		             def.EnhanceType == EnhanceType::CritProb || def.EnhanceType == EnhanceType::ResilienceProb;
		// Tested before the parsing, so a passive without a valid subtype is dropped whatever its
		// parameters hold.
		if(def.EnhanceType == EnhanceType::None)
			return false;
		// An object is required even though both members may be missing from it.
		const Json json = ParseParams(spec.Params());
		def.StatFactorType = StatMember(json, "statType");
		def.SkillFactorType = Member<SkillFactorType>(json, "skillFactorType");
		return true;
	}
	case Type::Mez:
		def.PassiveType = def.Type;
		def.MezType = TavroEnum::ParseEnum<MezType>(spec.PassiveSubType());
		return def.MezType != MezType::None;
	case Type::Immune:
		def.PassiveType = def.Type;
		def.ImmuneType = TavroEnum::ParseEnum<ImmuneType>(spec.PassiveSubType());
		return def.ImmuneType != ImmuneType::None;
	case Type::BarrierDamage: {
		def.PassiveType = def.Type;
		const Json json = ParseParams(spec.Params());
		def.StatFactorType = StatMember(json, "absorbFactorType");
		def.AbsorbFactor = TavroJson::ParseFloat(json, FractionParam("absorbFactor"));
		// A barrier needs a stat to take its size from. A factor of 0 is accepted, a negative one
		// isn't.
		return def.StatFactorType != GameData::ST_None && def.AbsorbFactor >= 0;
	}
	case Type::BarrierDamageByTransferDamage:
		// Counts as a barrier in the effect's PassiveKinds, though its own Type is kept. It reads
		// no parameters, so stat and factor stay at their initial values.
		def.PassiveType = Type::BarrierDamage;
		return true;
	case Type::TransferDamage: {
		const Json json = ParseParams(spec.Params());
		// The 0 means no conditions, and `true` admits damage over time, which Fill then finds in
		// Transfer and pools. A missing skillCompUid throws and drops the passive.
		auto transfer = Entry(TavroJson::ParseString(json, "target").value_or(""),
		                      UidOf(TavroJson::ParseString(json, "skillCompUid").value()), 0, true);
		if(!transfer)
			return false;
		def.Transfer = std::move(*transfer);
		// A negative rate becomes 0, so -0.1 reduces nothing.
		def.ReduceRate = std::max(TavroJson::ParseFloat(json, FractionParam("reduceRate")), 0.0f);
		return true;
	}
	case Type::Taunt:
	case Type::SaveFromDeath:
		def.PassiveType = def.Type;
		return true;
	// These types read nothing and leave PassiveType alone. What sets them apart in Fill are the
	// events that their Type brings.
	case Type::ReflectDamage:
	case Type::ConvertToTrueDamage:
	case Type::Vampiric:
		return true;
	default:
		LogError("Invalid PassiveType when create instance, {0}:{1}", def.Uid, spec.PassiveType());
		return false;
	}
}

// Works on the object that Build created earlier, to which passives may already point. It must be
// filled in place and not replaced.
void DefinitionBuilder::Fill(EffectDef &def, const GameData::SkillContinuousInfoSpec &spec)
{
	def.Uid = spec.uid();
	def.Name = spec.name();
	def.IconName = spec.IconName();
	def.BenefitType = TavroEnum::ParseEnum<ContinuousBenefitType>(spec.BenefitType());
	def.GroupType = TavroEnum::ParseEnum<ContinuousGroupType>(spec.GroupType());
	def.Duration = spec.Duration();
	def.TickDuration = spec.Tick();
	def.CoolTime = spec.CoolTime();
	def.IsUniqueInUnit = spec.Unique();
	def.Stackable = spec.Stackable();
	def.IsDispel = spec.IsDispel();
	def.IsVisible = spec.Visible();
	def.StackSpend = spec.StackSpend();
	def.InitStack = spec.InitStack();
	def.MaxStack = spec.MaxStack();
	def.VisiblePriority = spec.VisiblePriority();
	const auto addPools = [&def](const SkillCompInfo &info) {
		for(const ActiveDef *active : info.Actives)
			if(active->Type == ActiveSkillCompType::DamageTransferedDOT) {
				def.PooledActives.push_back(active);
				def.RegisterEvent(CombatEventType::OnSkillEffectApply);
			}
	};
	for(uint64_t uid : spec.OnPassive())
		if(const PassiveDef *passive = _defs->GetPassive(uid)) {
			def.Passives.push_back(passive);
			// Only a TransferDamage passive fills Transfer; for the others its list is empty and
			// this adds nothing.
			addPools(passive->Transfer);
			// The bits of all passives are joined, so one mask tells whether the effect has any of
			// a kind without a walk through the list.
			def.PassiveKinds |= PassiveBit(passive->PassiveType);
			def.EnhanceKinds |= EnhanceBit(passive->EnhanceType);
			// Each effect with at least one passive needs the event of its own beginning, whatever
			// the passive's type.
			def.RegisterEvent(CombatEventType::OnSkillEffectEnter);
			for(CombatEventType event : EventsOf(passive->Type))
				def.RegisterEvent(event);
		}
	for(const GameData::EventParam &entry : spec.OnEvent()) {
		// Incomplete entries are passed over without a message; only an unknown event name is
		// logged.
		if(entry.EventType().empty() || !entry.SkillCompUid() || entry.TargetType().empty())
			continue;
		const auto event = TavroEnum::ParseEnum<CombatEventType>(entry.EventType());
		if(event == CombatEventType::EventNone) {
			LogError("invalid event type string({0}), in skillActor({1})", entry.EventType(), def.Name);
			continue;
		}
		auto info = Entry(entry.TargetType(), entry.SkillCompUid(), entry.ConditionCompUid(), true);
		// An event may lead to a single active or effect, not to an array.
		if(info && info->SkillCompType != SkillCompType::Array) {
			// Has to come before the move below, which empties `info`. The pooled pointers lead to
			// the definitions themselves and stay valid.
			addPools(*info);
			def.OnEventList.push_back({event, std::move(*info)});
			def.RegisterEvent(event);
		}
	}
}

// Skills

std::unique_ptr<SkillDef> DefinitionBuilder::Skill(const GameData::SkillInfoSpec &spec)
{
	auto def = std::make_unique<SkillDef>();
	def->Uid = spec.uid();
	def->Key = KeyOf(spec.uid());
	// A skill without a base is its own base, so BaseUid can be compared without a special case
	// for 0.
	def->BaseUid = spec.BaseUid() ? spec.BaseUid() : spec.uid();
	def->Name = spec.name();
	def->Type = TavroEnum::ParseEnum<SkillType>(spec.SkillType());
	def->Grade = spec.SkillGrade();
	def->Attribute = AttributeOrNone(spec.SkillAttribute());
	def->ResultType = spec.SkillResultType();
	def->ManaCost = spec.ManaCost();
	def->CastingTime = spec.CastingTime();
	def->ChannelingTick = spec.ChannelingTick();
	def->IsImmune = spec.IsImmune();
	const auto *animation = GameDataManager::GetData<GameData::ArtAnimationInfoSpec>(spec.AnimationUid());
	// Without an animation record the skill gets fixed times instead of 0.
	def->InvokeTime = animation ? animation->InvokeTime() : 500;
	def->ActionTime = animation ? animation->ActionTime() : 1000;

	// External skills are treated like passive ones: both ignore OnActive and use OnPassive.
	const bool isPassive = def->Type == SkillType::Passive || def->Type == SkillType::External;
	switch(def->Type) {
	case SkillType::Channeling:
		// A channel without a single tick would never end.
		if(!def->ChannelingTick || def->CastingTime < def->ChannelingTick) {
			LogError("invalid channelingTick {0}", def->Name);
			return nullptr;
		}
		break;
	case SkillType::Attack:
	case SkillType::Active:
	case SkillType::Casting:
	case SkillType::Relic:
	case SkillType::Passive:
	case SkillType::External:
		break;
	default:
		LogError("Invalid SkillType when create instance, {0}", spec.SkillType());
		return nullptr;
	}

	for(const GameData::ActiveParam &entry : spec.OnActive()) {
		if(isPassive)
			break;
		if(!entry.SkillCompUid() || entry.TargetType().empty()) {
			LogError("invalid OnActive Json");
			continue;
		}
		auto info = Entry(entry.TargetType(), entry.SkillCompUid(), entry.ConditionCompUid(), false);
		if(!info)
			continue;
		// One component with an area effect is enough to mark the whole skill.
		def->IsAreaEffect |= info->IsAreaEffect();
		// The three lists hold the same type, so this picks one by reference and the entry is
		// moved into the skill's own list.
		auto &list = info->SkillCompType == SkillCompType::Active  ? def->ActiveList
		             : info->SkillCompType == SkillCompType::Array ? def->ArrayList
		                                                           : def->EffectList;
		list.push_back(std::move(*info));
	}
	for(const GameData::ActiveParam &entry : spec.OnPassive()) {
		// A relic is the one type that fills both its active lists and its passive list.
		if(!isPassive && def->Type != SkillType::Relic)
			break;
		if(!entry.SkillCompUid() || entry.TargetType().empty())
			LogError("invalid OnActive Json");
		else if(auto info = Entry(entry.TargetType(), entry.SkillCompUid(), entry.ConditionCompUid(), false, true))
			def->PassiveList.push_back(std::move(*info));
	}
	return def;
}

} // namespace Tavro
