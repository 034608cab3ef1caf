#pragma once

#include "Client/UI/Equipment/ChoicePopup.h"

namespace Tavro {

/// Chooses the equipment slot for which a choice item gives a piece.
class EquipSlotChoicePopup : public ChoicePopup {
public:
	void Describe(Description &d) override;

protected:
	void Draw(BaseSlot &slot, int choice, GameData::EquipGradeType grade) override;
	std::string GuideFor(int choice, GameData::EquipGradeType grade) const override;
	void Report(const OnUse &callback, uint64_t itemUid, int choice) const override;
};

} // namespace Tavro
