#pragma once

#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Skills/Lab/SkillLabPage.h"

namespace Tavro {

class TavroButton;

/// Succession: a skill of level 1 takes over the level of its copy of a lower grade. Only skills with such a copy are listed.
class TrainingCampSuccessionPage : public SingleSkillLabPage {
public:
	void Describe(Description &d) override;

	void Invalidate() override;
	void OnClickSuccessionButton();
	void OnClickDisabledSuccessionButton();

	Ref<Object> Requirements;
	/// The copy that loses its level.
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
