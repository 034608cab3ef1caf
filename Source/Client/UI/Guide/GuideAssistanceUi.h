#pragma once

#include "Client/UI/Slots/SkillSlot.h"

namespace Tavro {

/// A further piece of interface that a guide brings along, with steps of its own.
class GuideAssistanceUi : public Component {
public:
	void Describe(Description &d) override;
	virtual void Init() { StepIndex = 0; }
	virtual void NextStep() { ++StepIndex; }

	int StepIndex = 0;
};

/// The player's first skill, and at the first step a sign to touch it.
class TutorialSkillGuideUi : public GuideAssistanceUi {
public:
	void Describe(Description &d) override;
	void Init() override;
	void NextStep() override;

	Ref<UI::SkillSlot> SkillSlot;
	Ref<Object> TouchGuide;
};

} // namespace Tavro
