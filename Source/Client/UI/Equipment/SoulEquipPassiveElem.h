#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Equipment/SoulInfoElem.h"
#include "Client/UI/Equipment/SoulNameElem.h"
#include "Engine/Objects/Component.h"

namespace Tavro {

/// The soul of a piece of equipment: its name and both of its skills.
class SoulEquipPassiveElem : public Component {
public:
	void Describe(Description &d) override;
	/// Hides itself and returns false for a piece without a soul.
	bool Invalidate(const Record<DBEquip> &equip);

	Ref<SoulNameElem> SoulName;
	Ref<SoulInfoElem> MainSkillElem, SubSkillElem;
};

} // namespace Tavro
