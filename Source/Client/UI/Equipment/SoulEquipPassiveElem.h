#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Equipment/SoulInfoElem.h"
#include "Client/UI/Equipment/SoulNameElem.h"
#include "Engine/Objects/Component.h"

namespace Tavro {

/// The soul of one piece with both of its skills.
class SoulEquipPassiveElem : public Component {
public:
	void Describe(Description &d) override;
	/// False for a piece without one.
	bool Invalidate(const Record<DBEquip> &equip);

	Ref<SoulNameElem> SoulName;
	Ref<SoulInfoElem> MainSkillElem, SubSkillElem;
};

} // namespace Tavro
