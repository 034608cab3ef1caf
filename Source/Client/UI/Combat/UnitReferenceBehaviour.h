#pragma once

#include "Client/Game/Combat/UnitReference.h"
#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

/// The base of whatever shows one unit of the fight. It knows only the unit's id and asks for everything else anew.
class UnitReferenceBehaviour : public TavroView, public IUnitReferenceComponent {
public:
	void Describe(Description &d) override;

	const ObjectId &UnitId() const override { return _unitId; }
	/// False for an unknown unit.
	bool BindUnit(const ObjectId &unitId) override;
	bool UnbindUnit() override;
	void Invalidate() override {}

	const SharedUnit *Unit() const { return UnitReference::GetUnit(_unitId); }
	std::string UnitName() const { return UnitReference::GetUnitName(_unitId); }
	uint32_t UnitLevel() const { return UnitReference::GetUnitLevel(_unitId); }
	std::string UnitPortrait() const { return UnitReference::GetUnitPortrait(_unitId); }
	bool IsValid() const { return UnitReference::IsValid(_unitId); }
	bool IsAlive() const { return UnitReference::IsAlive(_unitId); }
	// -1 for an unknown unit.
	int64_t CurrentHp() const { return UnitReference::GetCurHp(_unitId); }
	int64_t MaxHp() const { return UnitReference::GetMaxHp(_unitId); }
	int64_t CurrentMana() const { return UnitReference::GetCurMana(_unitId); }
	int64_t MaxMana() const { return UnitReference::GetMaxMana(_unitId); }
	int64_t CurrentBarrier() const { return UnitReference::GetBarrier(_unitId); }
	bool IsBossMonster() const { return UnitReference::IsBossMonster(_unitId); }

private:
	ObjectId _unitId;
};

class ApBar : public UnitReferenceBehaviour {
public:
	void Describe(Description &d) override;
};

class SkillBar : public UnitReferenceBehaviour {
public:
	void Describe(Description &d) override;
};

} // namespace Tavro
