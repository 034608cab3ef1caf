#pragma once

#include "GameLogic/Definitions.h"

namespace Tavro::GameData {
class FeatureParam;
class SkillActiveInfoSpec;
} // namespace Tavro::GameData

namespace Tavro {

/// Turns the records of the loaded game data into definitions, and reports and leaves out the invalid ones. Effects and
/// components refer to each other in cycles, so all effects are created before the first is filled.
class DefinitionBuilder {
public:
	explicit DefinitionBuilder(std::shared_ptr<const GameDataTables> tables) { _defs->_tables = std::move(tables); }

	std::shared_ptr<const Definitions> Build();

private:
	template <class T> static void Keep(Definitions::Map<T> &map, uint64_t uid, std::unique_ptr<T> def)
	{
		if(def)
			map.emplace(uid, std::move(def));
	}

	void BuildConfig();
	/// None for an invalid group of conditions; an empty list when there is no condition, or no valid one.
	std::optional<ConditionDefs> Conditions(uint64_t uid);
	std::optional<ConditionDef> Condition(uint64_t uid);
	std::optional<FeatureDef> Feature(const GameData::FeatureParam &entry);
	std::unique_ptr<ActiveDef> Active(const GameData::SkillActiveInfoSpec &spec);
	/// Null for an invalid component, and for one that needs the damage pool of an effect when `inEffect` is false.
	const ActiveDef *GetActive(uint64_t uid, bool inEffect);
	/// None when the entry is invalid. `onlyEffects` refuses active components, which a passive skill can't have.
	std::optional<SkillCompInfo> Entry(const std::string &target, uint64_t uid, uint64_t conditionUid, bool inEffect,
	                                   bool onlyEffects = false);
	std::unique_ptr<PassiveDef> Passive(const GameData::SkillPassiveInfoSpec &spec);
	bool ReadPassiveParams(PassiveDef &def, const GameData::SkillPassiveInfoSpec &spec);
	void Fill(EffectDef &def, const GameData::SkillContinuousInfoSpec &spec);
	std::unique_ptr<SkillDef> Skill(const GameData::SkillInfoSpec &spec);

	std::shared_ptr<Definitions> _defs = std::make_shared<Definitions>();
};

} // namespace Tavro
