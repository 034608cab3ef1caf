/*
 * Keeps one map per reference type, from a unit's id to the component that shows it. The key is
 * the id the component has when it is added, so a component that removes itself must do so before
 * it gives up that id.
 */
#include "UnitReferenceManager.h"

namespace Tavro {

void UnitReferenceManager::AddUnitReferenceComponent(UnitReferenceType refType, Ref<IUnitReferenceComponent> component)
{
	if(refType != UnitReferenceType::Undefined && component && component->UnitId())
		_unitReferenceComponents[int(refType)][component->UnitId()] = component;
}

bool UnitReferenceManager::RemoveUnitReferenceComponent(UnitReferenceType refType, const ObjectId &unitId)
{
	if(refType == UnitReferenceType::Undefined || !unitId)
		return false;
	// Success means that the arguments were usable, not that an entry existed.
	_unitReferenceComponents[int(refType)].erase(unitId);
	return true;
}

bool UnitReferenceManager::RemoveUnitReferenceComponent(UnitReferenceType refType, IUnitReferenceComponent &component)
{
	Components &all = _unitReferenceComponents[int(refType)];
	const auto found = all.find(component.UnitId());
	// After a newer component has replaced this one, the entry stays. An entry whose reference is
	// absent may be removed by whoever holds that id.
	if(found == all.end() || (found->second && found->second.Get() != &component))
		return false;
	all.erase(found);
	return true;
}

Ref<IUnitReferenceComponent> UnitReferenceManager::GetUnitReferenceComponent(UnitReferenceType refType,
                                                                             const ObjectId &unitId) const
{
	const Components &all = _unitReferenceComponents[int(refType)];
	const auto found = all.find(unitId);
	return found == all.end() ? nullptr : found->second;
}

Ref<IUnitReferenceComponent> UnitReferenceManager::GetSingleUnitReferenceComponent(UnitReferenceType refType) const
{
	const Components &all = _unitReferenceComponents[int(refType)];
	return all.size() == 1 ? all.begin()->second : nullptr;
}

} // namespace Tavro
