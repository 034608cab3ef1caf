#pragma once

#include "Client/UI/Combat/UnitReferenceBehaviour.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"
#include "Engine/Animation/ClipPlayer.h"

namespace Tavro {

/// One effect on a unit, which blinks before it ends.
class UnitContinuous : public Component {
public:
	enum class UnitContinuousState { None = 0, Open = 1, Close = 2, CloseWarning = 3, Normal = 10 };

	void Describe(Description &d) override;

	void Init();
	void Clear();
	void Show();
	/// Hides with an animation; a second call hides at once.
	void Hide();
	void SetAnimatorState(UnitContinuousState state);
	void SetStackCount(uint32_t count);
	/// Times are in milliseconds.
	void SetEffect(const std::string &iconName, const std::string &effectBenefitType, uint64_t durationRemain, uint64_t duration,
	               bool isDispel, uint32_t stackCount);
	/// Shows a party buff of a rift; a touch opens its tooltip.
	void ShowRiftBuff(uint64_t uid);
	void OnClickRiftBuff();

	Ref<TavroImage> Icon, BuffBg, BuffEffect, DebuffBg, DebuffEffect;
	Ref<Object> DangerEffectGo;
	Ref<TavroText> StackText;
	Ref<ClipPlayer> ContinuousAnimation;

private:
	void SetBenefit(bool isBuff, bool isDebuff);

	UnitContinuousState _state = UnitContinuousState::None;
	uint64_t _closeWarningTime = 2000, _riftBuffUid = 0;
};

/// The effects on a unit, the most important first. One that endangers it has a place of its own.
class UnitContinuousGroup : public UnitReferenceBehaviour {
public:
	void Describe(Description &d) override;
	void OnFixedStep() override;

	void Init();
	bool BindUnit(const ObjectId &unitId) override;
	bool UnbindUnit() override;
	void HideAll();
	bool IsAnyShown() const { return _isAnyShown; }
	/// Refreshes once in the next frame, however often it is called.
	void Invalidate() override;
	void InvalidateNow();
	/// Also sorts the list, by priority.
	void SetUnitEffects(TavroList<SharedSkillEffectInst> &effects);

	std::vector<Ref<UnitContinuous>> UnitEffects;
	Ref<UnitContinuous> DangerUnitEffect;

private:
	static bool SetUnitEffectUi(const Ref<UnitContinuous> &slot, const SharedSkillEffectInst &effect,
	                            const GameData::SkillContinuousInfoSpec &spec);

	bool _isAnyShown = false;
	float _deltaTime = 0;
};

} // namespace Tavro
