#pragma once

#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Skills/Lab/SkillLabPage.h"

namespace Tavro {

class TavroButton;

/// Lets a fresh skill take over the level of a copy of a lower grade. Only skills that have such a copy are listed.
class TrainingCampSuccessionPage : public SingleSkillLabPage {
public:
	void Describe(Description &d) override;

	void Invalidate() override;
	void OnClickSuccessionButton();
	void OnClickDisabledSuccessionButton();

	Ref<Object> Requirements;
	/// The copy that gives its level.
	Ref<UI::SkillSlot> Material;
	Ref<TavroButton> SuccessionButton;
	Ref<Animator> SuccessionAnimator;

private:
	void GenerateCells() override;
	void ClearSection() override;
	void OnChosen(const Record<DBSkill> &skill) override;

	Errand _succession;
};

} // namespace Tavro
