#include "Descriptions.h"

#include <charconv>
#include <set>

namespace Tavro {

void Descriptions::Add(const GameData::MsgGameData &data)
{
	std::vector<const google::protobuf::FieldDescriptor *> lists;
	const auto &reflection = *data.GetReflection();
	reflection.ListFields(data, &lists);
	for(const auto *list : lists)
		for(int i = 0; i < reflection.FieldSize(data, list); ++i) {
			const google::protobuf::Message *record = &reflection.GetRepeatedMessage(data, list, i);
			if(const auto *skill = dynamic_cast<const GameData::SkillInfoSpec *>(record))
				_skills.emplace(skill->uid(), skill);
			else if(const auto *effect = dynamic_cast<const GameData::SkillContinuousInfoSpec *>(record)) {
				_effects.emplace(effect->uid(), effect);
				_kinds.emplace(effect->uid(), Kind::Continuous);
			} else if(const auto *active = dynamic_cast<const GameData::SkillActiveInfoSpec *>(record))
				_kinds.emplace(active->uid(), Kind::Active);
			else if(const auto *passive = dynamic_cast<const GameData::SkillPassiveInfoSpec *>(record))
				_kinds.emplace(passive->uid(), Kind::Passive);
			else if(const auto *relic = dynamic_cast<const GameData::RelicInfoSpec *>(record))
				_skillOfRelic.emplace(relic->uid(), relic->skilluid());
		}
}

int Descriptions::Count(Kind kind, uint64_t uid, int depth) const
{
	const auto found = _kinds.find(uid);
	int count = found != _kinds.end() && found->second == kind;
	const auto effect = _effects.find(uid);
	if(effect == _effects.end() || depth > 5)
		return count;
	for(const GameData::EventParam &entry : effect->second->onevent())
		count += Count(kind, entry.skillcompuid(), depth + 1);
	for(const uint64_t passive : effect->second->onpassive())
		count += Count(kind, passive, depth + 1);
	return count;
}

std::string Descriptions::Complaint(uint64_t uid, std::string_view place) const
{
	static const std::map<std::string_view, Kind> components{
	    {"Active_ApFactor", Kind::Active},
	    {"Active_BaseAmount", Kind::Active},
	    {"Active_SkillAmount", Kind::Active},
	    {"Passive_BasePercent", Kind::Passive},
	    {"Passive_BaseAbsolute", Kind::Passive},
	    {"Passive_Barrier_Params_AbsorbFactor", Kind::Passive},
	    {"Passive_Barrier_SkillAmount", Kind::Passive},
	    {"Continuous_CoolTime", Kind::Continuous},
	    {"Continuous_MaxStack", Kind::Continuous},
	    {"Continuous_InitStack", Kind::Continuous},
	    {"Continuous_Duration", Kind::Continuous},
	    {"Continuous_Tick", Kind::Continuous},
	};
	static const std::set<std::string_view> plain{"Stat_AttackPower", "Stat_Defence", "Skill_CastingTime"};
	if(plain.contains(place))
		return {};
	const auto relic = _skillOfRelic.find(uid);
	const auto skill = _skills.find(relic == _skillOfRelic.end() ? uid : relic->second);
	if(skill == _skills.end())
		return {};
	const size_t dot = place.find('.');
	const auto kind = components.find(place.substr(0, dot));
	int number = 0;
	if(dot != std::string_view::npos)
		std::from_chars(place.data() + dot + 1, place.data() + place.size(), number);
	if(kind == components.end() || number < 1)
		return "a description knows no {" + std::string(place) + "}";
	int count = 0;
	for(const auto *list : {&skill->second->onactive(), &skill->second->onpassive()})
		for(const GameData::ActiveParam &entry : *list)
			count += Count(kind->second, entry.skillcompuid(), 0);
	if(number <= count)
		return {};
	return "the skill has no component for {" + std::string(place) + "}";
}

} // namespace Tavro
