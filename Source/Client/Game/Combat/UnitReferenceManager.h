#pragma once

#include "Engine/Objects/Object.h"
#include "GameLogic/ObjectId.h"
#include "Utils/Singleton.h"

#include <array>
#include <unordered_map>

namespace Tavro {

NAMED_ENUM(UnitReferenceType, Undefined = 0, UnitModelView = 1, UnitHpView = 2, ArenaUnitView = 3, UnitPlayablePerformer = 4)

/// Something that shows one unit of a fight: its figure, its bar, its card.
class IUnitReferenceComponent {
public:
	virtual ~IUnitReferenceComponent() = default;

	/// Empty while it is not bound to a unit.
	virtual const ObjectId &UnitId() const = 0;
	virtual bool BindUnit(const ObjectId &unitId) = 0;
	virtual bool UnbindUnit() = 0;
};

/// The registry of the components that show each unit. A component registers itself once it has the unit's id, and can remove
/// only its own entry.
class UnitReferenceManager : public Singleton<UnitReferenceManager> {
public:
	using Components = std::unordered_map<ObjectId, Ref<IUnitReferenceComponent>>;

	/// Replaces the component that was registered for that unit.
	void AddUnitReferenceComponent(UnitReferenceType refType, Ref<IUnitReferenceComponent> component);
	bool RemoveUnitReferenceComponent(UnitReferenceType refType, const ObjectId &unitId);
	/// Removes the entry only if it belongs to this component.
	bool RemoveUnitReferenceComponent(UnitReferenceType refType, IUnitReferenceComponent &component);
	Ref<IUnitReferenceComponent> GetUnitReferenceComponent(UnitReferenceType refType, const ObjectId &unitId) const;
	/// The component, if exactly one of the type is registered.
	Ref<IUnitReferenceComponent> GetSingleUnitReferenceComponent(UnitReferenceType refType) const;
	const Components &GetUnitReferenceComponents(UnitReferenceType refType) const
	{
		return _unitReferenceComponents[int(refType)];
	}
	void ClearUnitReferenceComponent(UnitReferenceType refType) { _unitReferenceComponents[int(refType)].clear(); }
	void ClearAllUnitReferenceComponents() { _unitReferenceComponents = {}; }

private:
	std::array<Components, 5> _unitReferenceComponents;
};

} // namespace Tavro
