#pragma once

#include "Client/UI/Currency/HoldQueue.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Skills/Lab/SkillLabPage.h"

namespace Tavro {

class ItemSlot;

/// Raises a skill for pages and gold: one level at a tap, or, while the button is held, as many as can be paid, which are
/// asked for together.
class TrainingCampEnhancePage : public SingleSkillLabPage {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	void OnClickEnhanceButton(bool use);
	void OnClickDisabledEnhanceButton();
	void OnRepeatButton();
	void OnRepeatEnd() { _hold.Release(); }
	void OnRepeatCanceled() { _hold.Cancel(); }

	Ref<Object> Requirements;
	std::vector<Ref<ItemSlot>> Materials;
	Ref<CurrencyButton> EnhanceButton;
	Ref<Animator> EnhanceAnimator;

private:
	static constexpr float ToastPopupPosY = -150;
	using Cost = std::vector<HoldQueue::Amount>;

	void GenerateCells() override;
	void ClearSection() override;
	void OnChosen(const Record<DBSkill> &skill) override;

	/// The first time is free.
	static bool IsTutorialFirstAction();
	/// Of the step from this level on. None where there is no such step.
	static const GameData::SkillEnhanceSpec *GetStep(const DBSkill &skill, uint32_t level);
	static Cost GetCost(const DBSkill &skill, uint32_t level, const GameData::SkillEnhanceSpec &step);
	/// Shows the step that follows the queued ones; whether the materials and the character's level allow it.
	bool SetEnhanceSection();
	/// Whether there is enough of each.
	bool SetEnhanceMaterials(const DBSkill &skill, uint32_t level);
	bool QueueLevel();
	void Celebrate();
	void Request(uint32_t levels);
	void OnSkillEnhance(const std::string &skillId);

	HoldQueue _hold;
	Errand _raising;
	uint64_t _lastClickTimestamp = 0;
};

} // namespace Tavro
