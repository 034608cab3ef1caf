#pragma once

#include "Client/UI/Currency/HoldQueue.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Skills/Lab/SkillLabPage.h"

namespace Tavro {

class ItemSlot;

/// Enhancement: a tap raises a skill by one level; holding the button adds as many levels as can be paid, in one request.
class TrainingCampEnhancePage : public SingleSkillLabPage {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;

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

	/// True for the first, guided enhancement, which is free.
	static bool IsTutorialFirstAction();
	/// The record of the step from this level to the next. Null at the maximum level.
	static const GameData::SkillEnhanceSpec *GetStep(const DBSkill &skill, uint32_t level);
	static Cost GetCost(const DBSkill &skill, uint32_t level, const GameData::SkillEnhanceSpec &step);
	/// Shows the step after the queued ones. False when the materials or the character's level don't allow it.
	bool SetEnhanceSection();
	/// False when a material is short.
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
