/*
 * Stores or clears the id of the bound unit; an empty id is refused and leaves the earlier
 * binding.
 */
#include "UnitReferenceBehaviour.h"

namespace Tavro {

DESCRIBE(UnitReferenceBehaviour, TavroView)
DESCRIBE(ApBar, UnitReferenceBehaviour)
DESCRIBE(SkillBar, UnitReferenceBehaviour)

bool UnitReferenceBehaviour::BindUnit(const ObjectId &unitId)
{
	if(!unitId)
		return false;
	_unitId = unitId;
	return true;
}

bool UnitReferenceBehaviour::UnbindUnit()
{
	_unitId = {};
	return true;
}

} // namespace Tavro
