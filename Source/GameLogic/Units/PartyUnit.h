#pragma once

#include "GameLogic/Units/Unit.h"

namespace Tavro {

/// A member of a party: a player's character or a companion. Both have their names and models in the character table.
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
