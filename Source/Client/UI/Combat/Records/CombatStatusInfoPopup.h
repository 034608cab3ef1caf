#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

namespace GameData {
class MonsterInfoSpec;
}
class CharacterStatCell;

/// The stats of one fighter, each with what it is good for. With nobody to show it closes.
class CombatStatusInfoPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// Shows a party member.
	void Invalidate(const DBCharacter *character);
	/// `gradeMod`: how much stronger a dungeon's grade makes the monster.
	void Invalidate(const GameData::MonsterInfoSpec *monsterSpec, uint32_t level, float gradeMod);

	/// The template needs nine rows.
	std::vector<Ref<CharacterStatCell>> StatCells;
};

} // namespace Tavro
