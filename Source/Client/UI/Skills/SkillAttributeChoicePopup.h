#pragma once

#include "Client/UI/Equipment/ChoicePopup.h"

namespace Tavro {

/// Lets the player choose the attribute of the skill that a choice item gives.
class SkillAttributeChoicePopup : public ChoicePopup {
public:
	void Describe(Description &d) override;

protected:
	void Draw(BaseSlot &slot, int choice, GameData::EquipGradeType grade) override;
	std::string GuideFor(int choice, GameData::EquipGradeType grade) const override;
	void Report(const OnUse &callback, uint64_t itemUid, int choice) const override;
};

} // namespace Tavro
