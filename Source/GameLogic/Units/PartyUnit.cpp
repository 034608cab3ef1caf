/*
 * Reads a party unit's names and models from its character record, or gives empty strings while it
 * has none, and sets its walking speed.
 */
#include "GameLogic/Units/PartyUnit.h"

namespace Tavro {

std::string PartyUnit::CharName() const
{
	return Spec ? Spec->CharName() : std::string();
}

std::string PartyUnit::ModelName() const
{
	return Spec ? Spec->ModelName() : std::string();
}

std::string PartyUnit::PortraitName() const
{
	return Spec ? Spec->portrait() : std::string();
}

float PartyUnit::MoveSpeed() const
{
	const bool isArena = ObjectId.Class() == ObjectClass::CharacterArena || ObjectId.Class() == ObjectClass::NpcArena;
	// Arena units hurry only while they explore; towards an enemy they walk at 2.5.
	return isArena && UnitState() == UnitState::Exploration ? 3.75f : 2.5f;
}

} // namespace Tavro
