#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Rows.h"

#include <messages.h>

namespace Tavro {

class MythrilBonusElem;
class SkillScrollItem;
class SoulEquipPassiveElem;

/// Lists the hero's passives: worn souls, grade passives and expert talents.
class CharacterPassiveInfoPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void Invalidate() override;

	Ref<Object> SoulEffectNone, PassiveNone, ExpertNone;
	Ref<MythrilBonusElem> MythrilBonus;
	Ref<SoulEquipPassiveElem> SoulPassiveElem;
	Ref<SkillScrollItem> PassiveElem, ExpertElem;

private:
	void ShowNothing();
	void AddSoulEffects();

	Rows<SoulEquipPassiveElem> _souls;
	Rows<SkillScrollItem> _passives, _talents;
};

} // namespace Tavro
