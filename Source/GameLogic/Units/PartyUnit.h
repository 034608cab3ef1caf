#pragma once

#include "GameLogic/Units/Unit.h"

namespace Tavro {

/// Whoever fights in a party, player's character or companion: its looks come from the same table.
class PartyUnit : public Unit {
public:
	using Unit::Unit;

	const GameData::CharacterInfoSpec *Spec = nullptr;

	std::string CharName() const override;
	std::string ModelName() const override;
	std::string PortraitName() const override;
	float MoveSpeed() const override;
};

} // namespace Tavro
