#pragma once

#include "Client/UI/Combat/SkillCastingIndicator.h"
#include "Client/UI/Combat/UnitBaseView.h"
#include "Client/UI/Combat/UnitContinuousGroup.h"
#include "Client/UI/Combat/UnitEffectGroup.h"
#include "Client/UI/Combat/UnitHud.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Animation/ClipPlayer.h"
#include "Engine/Time/Tween.h"

namespace Tavro {

/// The bar of one unit: its health with what it just lost, its barrier and mana, what it is casting, its effects, and the
/// numbers that fly up from it. It reads the unit's snapshot whenever it is told to.
class UnitHpView : public UnitBaseView {
public:
	enum class RootState { None, Open, Close, CastingStart, Channeling, CastingComplete, CastingInterrupt };
	enum class HpBarState { Normal, Damage, CriticalDamage, Heal, Shield };

	void Describe(Description &d) override;
	void OnDestroy() override;

	// The unit

	void Init() override;
	void Clear() override;
	bool BindUnit(const ObjectId &unitId) override;
	/// Binds and shows the bar as soon as the unit exists.
	void BindUnitReserve(const ObjectId &unitId);
	bool UnbindUnit() override;
	bool IsVacant() const { return !UnitId(); }
	/// True while the bar is shown for a living unit.
	bool IsOpen() const { return _isRootOpened && !IsVacant(); }
	/// The size on the screen, including a boss's name and the effect icons.
	virtual float Width() const;
	float Height() const;
	using UnitBaseView::Show;
	void Show() override;
	/// Hides with an animation, unless the bar is unbound.
	void Hide() override;
	/// Refreshes everything.
	void Invalidate() override;
	virtual void Refresh() {}
	/// Shows it for the living, hides it for all others.
	virtual bool CheckUnitAlive();
	virtual void PerformDead();

	// Its bars

	void SetHp(int64_t currentHp, int64_t maxHp, int64_t shieldAmount);
	virtual void SetHpBar(int64_t currentHp, int64_t maxHp, int64_t shieldAmount);
	virtual void SetHpText(int64_t /*currentHp*/, int64_t /*maxHp*/) {}
	virtual void SetMana(int64_t currentMana, int64_t maxMana);
	virtual void SetManaCastBarRatio(float ratio);
	/// Shows the dungeon's affixes. Only large bars have room for them.
	virtual void SetAffixList(const std::vector<uint64_t> & /*affixes*/) {}

	// What it does. Times are in seconds.

	virtual void ActiveSkill(uint64_t skillUid);
	virtual void StartCasting(uint64_t skillUid, float castingTime);
	virtual void CompleteCasting();
	virtual void CancelCasting();
	virtual void StartChanneling(uint64_t skillUid, float castingTime);
	void ClearCastingBar();
	virtual void SetCurrentActionUnit(bool /*show*/) {}

	// Floating texts

	virtual void PlaySctText(const SctMessageInfo &info);
	virtual void PlaySctTextIcon(SctMessageType messageType, const std::string &iconName, const std::string &text,
	                             const std::string &relicIconName = "");
	void PlayActiveSkillSct(uint64_t skillUid, uint64_t relicSkillUid);
	void PlaySctGoldAndExp(int goldDelta, int expDelta, int levelDelta);

	// Its place

	virtual void InitOffset(Ref<StageCamera> uiCamera, Ref<Object> modelObject);
	virtual void InvalidatePosition();

	/// The player touches the bar of a living unit.
	Event<const ObjectId &> OnClickListeners;
	void OnClick();

	Ref<Tavro::UnitHud> UnitHud;
	Ref<UnitContinuousGroup> ContinuousGroup;
	Ref<Tavro::UnitEffectGroup> UnitEffectGroup;
	/// `HpDoubleBar` and `HpEffectBar` lie behind `HpBar` and show the health that was just lost.
	Ref<Image> HpDoubleBar, HpBar, HpEffectBar, ManaBar, ManaCastBar, ImmuneManaCastBar;
	/// `ShieldSecondBar` shows the part of a barrier that exceeds the missing health.
	Ref<Image> ShieldBar, ShieldSecondBar;
	/// Shown while there is enough mana: the unit is about to use its skill.
	Ref<Object> ManaFull;
	Ref<Label> HpText;
	Ref<SkillCastingIndicator> CastingIndicator;
	/// A template has clip players or animators; clip players take precedence.
	Ref<ClipPlayer> RootAnimation, HpBarAnimation;
	/// What the names of its clips begin with.
	std::string GaugeClips = "ani_ui_hpGauge";
	Ref<Animator> RootAnimator, HpBarAnimator;

protected:
	void SetRootAnimatorState(RootState state);

private:
	void RetryBindUnit();
	void Leave();
	void ClearHpBar();
	void SetTrail(float ratio);
	void SelectManaCastBar(bool isImmune);
	void FillCastBar(uint64_t skillUid, float from, float to, float seconds);
	void PlaySctHpBarAnimation(const SctMessageInfo &info);

	ObjectId _reservedUnitId;
	Tween _trail, _cast;
	float _trailEnd = 0;
	bool _isRootOpened = false;
	RootState _prevRootState = RootState::None;
};

} // namespace Tavro
