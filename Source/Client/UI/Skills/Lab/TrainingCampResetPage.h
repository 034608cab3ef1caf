#pragma once

#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Skills/Lab/SkillLabPage.h"

namespace Tavro {

class CurrencyButton;
class ItemSlot;

/// Resets a skill to level 1, which returns the materials of its enhancements.
class TrainingCampResetPage : public SingleSkillLabPage {
public:
	void Describe(Description &d) override;

	void OnClickResetButton(bool use);

	Ref<Object> ReturnItems;
	std::vector<Ref<ItemSlot>> ReturnMaterials;
	Ref<UI::SkillSlot> ResetSkill;
	Ref<Animator> ResetAnimator;
	Ref<CurrencyButton> OkButton;

private:
	void GenerateCells() override;
	void ClearSection() override;
	void OnChosen(const Record<DBSkill> &skill) override;
	bool CoversMaxLevel() const override { return false; }
	void Request(const std::string &skillId);

	Errand _reset;
};

} // namespace Tavro
