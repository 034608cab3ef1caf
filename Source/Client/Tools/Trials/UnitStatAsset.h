#pragma once

#include "Client/Game/Combat/Formation.h"

namespace Tavro {

struct UnitStatTest {
	float AttackRange, AttackSpeed, MoveSpeed, Quickness;
};

/// A sample data asset with the stats of a unit.
struct UnitStatAsset : GameAssetData {
	void Describe(Description &d) override;
	Tavro::UnitStatTest UnitStatTest() const { return {AttackRange, AttackSpeed, MoveSpeed, Quickness}; }

	float AttackRange = 1.5f, AttackSpeed = 2, MoveSpeed = 4, Quickness = 3;
};

} // namespace Tavro
