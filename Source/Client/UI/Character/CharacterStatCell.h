#pragma once

#include "Engine/Objects/Component.h"

#include <messages.h>

namespace Tavro {

class FitToChildren;
class TavroImage;
class TavroText;
class UnitCombat;

/// A row of the stat details: the stat's name, description and value, and the rate that the value gives at the unit's level.
class CharacterStatCell : public Component {
public:
	void Describe(Tavro::Description &d) override;

	void Invalidate(GameData::StatType statType, const UnitCombat &unitInfo);
	void Invalidate(GameData::StatType statType, const GameData::MonsterInfoSpec &monsterSpec, uint32_t level,
	                float gradeMod = 1);
	void ShowStatRate(GameData::StatType statType, uint32_t level, uint32_t statValue);
	/// A monster's stat as it fights. `gradeMod`: how much stronger a dungeon's grade makes it.
	static int64_t GetStat(GameData::StatType statType, const GameData::MonsterInfoSpec &monsterSpec, uint32_t level,
	                       float gradeMod);

	Ref<TavroImage> Icon;
	Ref<TavroText> Title, Value, SubPoint, Description;
	Ref<FitToChildren> Fitter;

private:
	void Show(GameData::StatType statType, uint32_t level, int64_t value);
};

} // namespace Tavro
