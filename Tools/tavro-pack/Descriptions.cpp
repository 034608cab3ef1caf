/*
 * Checks placeholders in descriptions against the records of the game data. Add() files each
 * record under its type and uid. Complaint() then maps a placeholder to a component type and its
 * fields, walks the skill's components with Find() and tests the record it gets. The index holds
 * bare pointers, so the message given to Add() has to outlive this object.
 */
#include "Descriptions.h"

#include <algorithm>
#include <charconv>
#include <set>

namespace Tavro {

// Goes by reflection, so it names no list. It relies on each set field of the message being a
// repeated message whose records have a uint64 uid as field 1.
void Descriptions::Add(const GameData::MsgGameData &data)
{
	std::vector<const google::protobuf::FieldDescriptor *> lists;
	const auto &reflection = *data.GetReflection();
	reflection.ListFields(data, &lists);
	for(const auto *list : lists)
		for(int i = 0; i < reflection.FieldSize(data, list); ++i) {
			const google::protobuf::Message &record = reflection.GetRepeatedMessage(data, list, i);
			const uint64_t uid = record.GetReflection()->GetUInt64(record, record.GetDescriptor()->FindFieldByNumber(1));
			// When a type and uid come twice, emplace() keeps the first record.
			_records.emplace(std::pair(record.GetDescriptor(), uid), &record);
		}
}

// The whole walk shares `number`: each match lowers it, and the one that brings it to 0 is the
// result. If it is 2 and the effect itself matches, the first match inside the effect is returned.
// After a null the caller goes on with its next component and the lowered count.
Descriptions::Record Descriptions::Find(Type type, uint64_t uid, int &number, int depth) const
{
	if(const auto found = _records.find({type, uid}); found != _records.end() && --number == 0)
		return found->second;
	const auto *effect = Get<GameData::SkillContinuousInfoSpec>(uid);
	// Only effects lead to further components. The depth limit ends a chain of effects that comes
	// back to itself.
	if(!effect || depth > 5)
		return nullptr;
	for(const GameData::EventParam &entry : effect->onevent())
		if(const Record found = Find(type, entry.skillcompuid(), number, depth + 1))
			return found;
	for(const uint64_t passive : effect->onpassive())
		if(const Record found = Find(type, passive, number, depth + 1))
			return found;
	return nullptr;
}

std::string Descriptions::Complaint(uint64_t uid, std::string_view place) const
{
	struct Value {
		Type Component;
		/// Without any of these the description would speak of nothing.
		std::vector<const char *> Fields;
	};
	static const Type active = GameData::SkillActiveInfoSpec::descriptor(),
	                  passive = GameData::SkillPassiveInfoSpec::descriptor(),
	                  effect = GameData::SkillContinuousInfoSpec::descriptor();
	static const std::map<std::string_view, Value> values{
	    {"Active_ApFactor", {active, {"apFactor"}}},
	    {"Active_BaseAmount", {active, {"baseAmount", "levelModifier"}}},
	    {"Active_SkillAmount", {active, {"baseAmount", "levelModifier", "apFactor"}}},
	    {"Passive_BasePercent", {passive, {"basePercent"}}},
	    {"Passive_BaseAbsolute", {passive, {"baseAbsolute", "levelModifier"}}},
	    {"Passive_Barrier_Params_AbsorbFactor", {passive, {"params"}}},
	    {"Passive_Barrier_SkillAmount", {passive, {"params"}}},
	    {"Continuous_CoolTime", {effect, {"coolTime"}}},
	    {"Continuous_MaxStack", {effect, {"maxStack"}}},
	    {"Continuous_InitStack", {effect, {"initStack"}}},
	    {"Continuous_Duration", {effect, {"duration"}}},
	    {"Continuous_Tick", {effect, {"tick"}}},
	};
	static const std::set<std::string_view> plain{"Stat_AttackPower", "Stat_Defence", "Skill_CastingTime"};
	if(plain.contains(place))
		return {};
	const auto *relic = Get<GameData::RelicInfoSpec>(uid);
	const auto *skill = Get<GameData::SkillInfoSpec>(relic ? relic->skilluid() : uid);
	if(!skill)
		return {};
	const size_t dot = place.find('.');
	const auto value = values.find(place.substr(0, dot));
	// Stays 0 without a dot or digits, which is refused below: "Active_ApFactor.2" gives 2,
	// "Active_ApFactor" alone is unknown.
	int number = 0;
	if(dot != std::string_view::npos)
		std::from_chars(place.data() + dot + 1, place.data() + place.size(), number);
	const std::string shown = "{" + std::string(place) + "}";
	if(value == values.end() || number < 1)
		return "a description knows no " + shown;
	const auto &[type, fields] = value->second;
	// The count runs on from the active entries into the passive ones.
	for(const auto *list : {&skill->onactive(), &skill->onpassive()})
		for(const GameData::ActiveParam &entry : *list)
			if(const Record found = Find(type, entry.skillcompuid(), number, 0)) {
				// One set field is enough: "Active_BaseAmount" passes with a levelModifier alone.
				const auto isSet = [&](const char *field) {
					return found->GetReflection()->HasField(*found, found->GetDescriptor()->FindFieldByName(field));
				};
				return std::any_of(fields.begin(), fields.end(), isSet) ? ""
				                                                        : "the component for " + shown + " has no such value";
			}
	return "the skill has no component for " + shown;
}

} // namespace Tavro
