#pragma once

#include "Client/Game/Combat/UnitReference.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Layout/Aligner.h"
#include "Client/UI/Widgets/Text/TavroNumberText.h"
#include "Engine/Animation/Animator.h"

namespace Tavro {

/// One effect on a unit, with a clock of its time.
class UnitEffect : public Component {
public:
	void Describe(Description &d) override;

	void Init();
	void Show() { Owner().SetActive(true); }
	void Hide() { Owner().SetActive(false); }
	void SetUnremovableIcon(bool isShown);
	/// `ratio`: the elapsed share of the duration.
	void SetCooltimeClock(float ratio);
	void SetCooltimeText(uint64_t /*durationRemain*/) {}
	void SetStackCount(uint32_t count);
	/// Times are in milliseconds.
	void SetEffect(const std::string &iconName, const std::string &effectBenefitType, uint64_t durationRemain, uint64_t duration,
	               bool isDispel, uint32_t stackCount);

	Ref<TavroImage> EffectIcon, EffectFrameImage, UnremovableIcon, DurationClock;
	Ref<TavroNumberText> StackText;
	Ref<Animator> EffectAnimator;
};

/// A grid of the effects on a unit.
class UnitEffectGroup : public Aligner, public IUnitReferenceComponent {
public:
	void Describe(Description &d) override;
	void OnFrame(float seconds) override;

	const ObjectId &UnitId() const override { return _unitId; }
	bool BindUnit(const ObjectId &unitId) override;
	bool UnbindUnit() override;
	void HideAll();
	bool IsAnyShown() const { return _numActiveUnitEffect > 0; }
	void InvalidateNow() override;
	Ref<UnitEffect> GetUnitEffect(int index) const
	{
		return index >= 0 && index < int(_unitEffects.size()) ? _unitEffects[size_t(index)] : nullptr;
	}
	void SetUnitEffects(const TavroList<SharedSkillEffectInst> &effects);
	/// False when the effect is invisible or the grid is full.
	bool SetUnitEffect(int index, const SharedSkillEffectInst &effect) { return SetUnitEffect(GetUnitEffect(index), effect); }
	bool SetDangerUnitEffect(const SharedSkillEffectInst &effect) { return SetUnitEffect(DangerUnitEffect, effect); }

	Ref<UnitEffect> DangerUnitEffect;

protected:
	void OnInitComplete() override;
	void InitAlignee(int index, Object &item) override;
	/// The icons are placed by the row that contains them.
	void Align(int, int, int, float, float) override {}

private:
	static bool SetUnitEffect(const Ref<UnitEffect> &slot, const SharedSkillEffectInst &effect);

	std::vector<Ref<UnitEffect>> _unitEffects;
	int _numActiveUnitEffect = 0;
	float _deltaTime = 0;
	ObjectId _unitId;
};

} // namespace Tavro
