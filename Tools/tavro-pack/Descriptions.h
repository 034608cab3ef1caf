#pragma once

#include <messages.h>

#include <map>
#include <string>

namespace Tavro {

/// A skill's description names values of its components: "{Active_ApFactor.2}" is the factor of its second active one.
/// This knows which of them there are.
class Descriptions {
public:
	void Add(const GameData::MsgGameData &data);
	/// What is wrong with a place in the description of a skill or relic; empty when it fits.
	std::string Complaint(uint64_t uid, std::string_view place) const;

private:
	enum class Kind { Active, Passive, Continuous };

	/// Counts the components of a kind as the game does, those inside an effect after the effect itself.
	int Count(Kind kind, uint64_t uid, int depth) const;

	std::map<uint64_t, const GameData::SkillInfoSpec *> _skills;
	std::map<uint64_t, const GameData::SkillContinuousInfoSpec *> _effects;
	std::map<uint64_t, Kind> _kinds;
	std::map<uint64_t, uint64_t> _skillOfRelic;
};

} // namespace Tavro
