/*
 * Describes four combat values of a unit as asset fields.
 */
#include "UnitStatAsset.h"

namespace Tavro {

DESCRIBE(UnitStatAsset, GameAssetData, AttackRange, AttackSpeed, MoveSpeed, Quickness)

} // namespace Tavro
