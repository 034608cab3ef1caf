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
	/// `gradeMod`: how much stronger a dungeon's grade makes the monster.
	void Invalidate(GameData::StatType statType, const GameData::MonsterInfoSpec &monsterSpec, uint32_t level, float gradeMod);
	void ShowStatRate(GameData::StatType statType, uint32_t level, uint32_t statValue);

	Ref<TavroImage> Icon;
	Ref<TavroText> Title, Value, SubPoint, Description;
	Ref<FitToChildren> Fitter;

private:
	void Show(GameData::StatType statType, uint32_t level, int64_t value);
};

} // namespace Tavro
