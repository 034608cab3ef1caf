#include "UnitHpView.h"

#include "Client/UI/Arena/ArenaPartyView.h"
#include "Client/UI/Combat/UnitUIOffset.h"
#include "Client/UI/Screens/Fill.h"
#include "GameDataManager/Tables/GameDataManager.h"

#include <algorithm>

namespace Tavro {

using GameData::SkillInfoSpec;

DESCRIBE(UnitHpView, UnitBaseView, UnitHud, ContinuousGroup, UnitEffectGroup, HpDoubleBar, HpBar, HpEffectBar, ManaBar, ManaFull,
         ManaCastBar, ImmuneManaCastBar, ShieldBar, ShieldSecondBar, HpText, CastingIndicator, RootAnimation, HpBarAnimation,
         GaugeClips, RootAnimator, HpBarAnimator, OnClick)

static void SetAmount(const Ref<Image> &bar, float amount)
{
	bar.If([=](Image &image) { image.Amount = std::clamp(amount, 0.f, 1.f); });
}

static void Enable(const Ref<Image> &bar, bool enabled)
{
	bar.If([=](Image &image) { image.SetEnabled(enabled); });
}

static float Share(int64_t part, int64_t whole)
{
	return whole >= 1 ? float(double(part) / double(whole)) : 0;
}

// ---- The unit

void UnitHpView::Init()
{
	Clear();
	UnitHud.If([](Tavro::UnitHud &hud) { hud.Dispose(); });
	UnitEffectGroup.If([](Tavro::UnitEffectGroup &group) { group.Init(); });
	ContinuousGroup.If([](UnitContinuousGroup &group) { group.Init(); });
	CastingIndicator.If([](SkillCastingIndicator &indicator) { indicator.Hide(); });
}

void UnitHpView::Clear()
{
	UnitBaseView::Clear();
	ClearHpBar();
	SetMana(0, 0);
	ClearCastingBar();
}

void UnitHpView::Leave()
{
	UnitReferenceManager::Instance().RemoveUnitReferenceComponent(UnitReferenceType::UnitHpView, *this);
}

void UnitHpView::OnDestroy()
{
	Leave();
}

bool UnitHpView::BindUnit(const ObjectId &unitId)
{
	Leave();
	if(!UnitBaseView::BindUnit(unitId)) {
		UnitBaseView::UnbindUnit();
		return false;
	}
	UnitEffectGroup.If([&](Tavro::UnitEffectGroup &group) { group.BindUnit(unitId); });
	ContinuousGroup.If([&](UnitContinuousGroup &group) { group.BindUnit(unitId); });
	UnitReferenceManager::Instance().AddUnitReferenceComponent(UnitReferenceType::UnitHpView, *this);
	CancelInvoke(&UnitHpView::RetryBindUnit);
	_isRootOpened = false;
	return true;
}

void UnitHpView::BindUnitReserve(const ObjectId &unitId)
{
	if(!unitId)
		return;
	_reservedUnitId = unitId;
	if(!IsInvoking(&UnitHpView::RetryBindUnit))
		RetryBindUnit();
}

void UnitHpView::RetryBindUnit()
{
	if(UnitReference::IsValid(_reservedUnitId) && BindUnit(_reservedUnitId)) {
		_reservedUnitId = {};
		Show();
	}
	else if(!IsInvoking(&UnitHpView::RetryBindUnit))
		InvokeRepeating(&UnitHpView::RetryBindUnit, .1f, .1f);
}

bool UnitHpView::UnbindUnit()
{
	CancelInvoke(&UnitHpView::RetryBindUnit);
	Clear();
	Leave();
	UnitEffectGroup.If([](Tavro::UnitEffectGroup &group) { group.UnbindUnit(); });
	ContinuousGroup.If([](UnitContinuousGroup &group) { group.UnbindUnit(); });
	return UnitBaseView::UnbindUnit();
}

float UnitHpView::Width() const
{
	return Owner().Area.w * Owner().Scale.x;
}

float UnitHpView::Height() const
{
	float effects = 0;
	if(ContinuousGroup && ContinuousGroup->IsAnyShown())
		effects += ContinuousGroup->Owner().Area.h;
	if(UnitEffectGroup && UnitEffectGroup->IsAnyShown())
		effects += UnitEffectGroup->Owner().Area.h;
	return (Owner().Area.h + effects + 6) * Owner().Scale.y;
}

void UnitHpView::Show()
{
	UnitBaseView::Show();
	Enable(ManaBar, true);
	if(_isRootOpened)
		return;
	SetRootAnimatorState(RootState::Open);
	// Hiding emptied it.
	if(!IsVacant())
		Invalidate();
}

void UnitHpView::Hide()
{
	Clear();
	Enable(ManaBar, false);
	if(IsVacant())
		UnitBaseView::Hide();
	else
		SetRootAnimatorState(RootState::Close);
}

void UnitHpView::Invalidate()
{
	UnitBaseView::Invalidate();
	SetHp(CurrentHp(), MaxHp(), CurrentBarrier());
	SetMana(CurrentMana(), MaxMana());
	UnitEffectGroup.If([](Tavro::UnitEffectGroup &group) { group.Invalidate(); });
	ContinuousGroup.If([](UnitContinuousGroup &group) { group.Invalidate(); });
}

bool UnitHpView::CheckUnitAlive()
{
	const SharedUnit *unit = Unit();
	const bool isLive = unit && unit->IsLive();
	if(isLive)
		Show();
	else
		Hide();
	return isLive;
}

void UnitHpView::PerformDead()
{
	SetHp(0, MaxHp(), 0);
	UnitReference::GetArenaUnitView(UnitId()).If([](ArenaUnitView &card) { card.PerformDead(); });
	Hide();
}

void UnitHpView::OnClick()
{
	if(IsAlive())
		OnClickListeners(UnitId());
}

// ---- Health and mana

void UnitHpView::SetHp(int64_t currentHp, int64_t maxHp, int64_t shieldAmount)
{
	SetHpBar(currentHp, maxHp, shieldAmount);
	SetHpText(currentHp, maxHp);
	SetLevel(UnitLevel());
}

void UnitHpView::SetHpBar(int64_t currentHp, int64_t maxHp, int64_t shieldAmount)
{
	const float ratio = std::clamp(Share(currentHp, maxHp), 0.f, 1.f);
	SetAmount(HpBar, ratio);
	SetTrail(ratio);
	if(!ShieldBar || !ShieldSecondBar)
		return;
	const bool isMore = MaxHp() - CurrentHp() < shieldAmount;
	Enable(ShieldBar, shieldAmount >= 1);
	Enable(ShieldSecondBar, shieldAmount >= 1 && isMore);
	SetAmount(ShieldBar, isMore ? 1 : Share(currentHp + shieldAmount, maxHp));
	SetAmount(ShieldSecondBar, Share(currentHp + shieldAmount - maxHp, maxHp));
}

void UnitHpView::SetTrail(float ratio)
{
	const auto show = [this](float value) {
		SetAmount(HpDoubleBar, value);
		SetAmount(HpEffectBar, value);
	};
	if(!HpDoubleBar || ratio >= HpDoubleBar->Amount) {
		_trail.Cancel();
		return show(ratio);
	}
	// Bars are refreshed more often than units are hit.
	if(_trail.IsRunning() && _trailEnd == ratio)
		return;
	_trail.Cancel();
	_trailEnd = ratio;
	_trail = Tween::Value(*HpDoubleBar, HpDoubleBar->Amount, ratio, .4f, show).SetDelay(.2f).SetEase(Ease::OutQuart);
}

void UnitHpView::ClearHpBar()
{
	_trail.Cancel();
	for(const auto &bar : {ShieldBar, ShieldSecondBar})
		Enable(bar, false);
	for(const auto &bar : {HpBar, HpDoubleBar, HpEffectBar})
		SetAmount(bar, 0);
}

void UnitHpView::SetMana(int64_t currentMana, int64_t maxMana)
{
	SetAmount(ManaBar, Share(currentMana, maxMana));
	SetActive(ManaFull, maxMana > 0 && currentMana >= maxMana);
}

// ---- Casting

void UnitHpView::SetManaCastBarRatio(float ratio)
{
	SetAmount(ManaCastBar, ratio);
	SetAmount(ImmuneManaCastBar, ratio);
}

void UnitHpView::SelectManaCastBar(bool isImmune)
{
	Enable(ManaCastBar, !isImmune);
	Enable(ImmuneManaCastBar, isImmune);
}

void UnitHpView::FillCastBar(uint64_t skillUid, float from, float to, float seconds)
{
	const SkillInfoSpec *skill = GameDataManager::GetData<SkillInfoSpec>(skillUid);
	SelectManaCastBar(skill && skill->IsImmune());
	_cast.Cancel();
	// The skill has taken its mana already.
	SetMana(CurrentMana(), MaxMana());
	SetManaCastBarRatio(from);
	_cast = Tween::Value(*this, from, to, seconds, [this](float ratio) { SetManaCastBarRatio(ratio); }).SetEase(Ease::Linear);
}

void UnitHpView::StartCasting(uint64_t skillUid, float castingTime)
{
	FillCastBar(skillUid, 0, 1, castingTime);
	const SkillInfoSpec *skill = GameDataManager::GetData<SkillInfoSpec>(skillUid);
	if(CastingIndicator && skill && !skill->IconName().empty()) {
		CastingIndicator->Invalidate(skill->IconName(), "", 0, false);
		CastingIndicator->Show();
	}
	SetRootAnimatorState(RootState::CastingStart);
}

void UnitHpView::StartChanneling(uint64_t skillUid, float castingTime)
{
	FillCastBar(skillUid, 1, 0, castingTime);
	SetRootAnimatorState(RootState::Channeling);
}

void UnitHpView::ClearCastingBar()
{
	_cast.Cancel();
	SetManaCastBarRatio(0);
	SelectManaCastBar(false);
	CastingIndicator.If([](SkillCastingIndicator &indicator) { indicator.Hide(); });
}

void UnitHpView::ActiveSkill(uint64_t)
{
	ClearCastingBar();
}

void UnitHpView::CompleteCasting()
{
	ClearCastingBar();
	SetRootAnimatorState(RootState::CastingComplete);
}

void UnitHpView::CancelCasting()
{
	ClearCastingBar();
	SetRootAnimatorState(RootState::CastingInterrupt);
}

// ---- Movement

void UnitHpView::SetRootAnimatorState(RootState state)
{
	static constexpr const char *clips[] = {nullptr, "Normal", "Close", "SkillCasting", "Channeling", "Normal", "SkillCut"};
	const bool isCasting = state >= RootState::CastingStart;
	if(state == RootState::Open || state == RootState::Close)
		_isRootOpened = state == RootState::Open;
	if(RootAnimation) {
		if(state != RootState::None && (!isCasting || _isRootOpened)) {
			const bool isFirst = state == RootState::Open && _prevRootState == RootState::None;
			RootAnimation->Play(GaugeClips + (isFirst ? "Open" : clips[int(state)]));
			if(state == RootState::CastingInterrupt)
				RootAnimation->Queue(GaugeClips + "Normal");
		}
	}
	else
		RootAnimator.If([=](Animator &animator) { animator.SetInteger("State", int(state)); });
	_prevRootState = state;
}

void UnitHpView::PlaySctHpBarAnimation(const SctMessageInfo &info)
{
	HpBarState state;
	switch(info.SctMessageType) {
	case SctMessageType::Damage:
		state = HpBarState::Damage;
		break;
	case SctMessageType::DamageCritical:
		state = HpBarState::CriticalDamage;
		break;
	case SctMessageType::Heal:
	case SctMessageType::HealCritical:
		state = HpBarState::Heal;
		break;
	case SctMessageType::Shield:
		state = HpBarState::Shield;
		break;
	default:
		return;
	}
	static constexpr const char *clips[] = {"HPBarNor", "Damage", "CriDamage", "Heal", "Shield"};
	if(HpBarAnimation)
		HpBarAnimation->Play(GaugeClips + clips[int(state)]);
	else
		HpBarAnimator.If([=](Animator &animator) {
			animator.SetInteger("State", int(state));
			animator.SetTrigger("action");
		});
}

// ---- Floating texts

void UnitHpView::PlaySctText(const SctMessageInfo &info)
{
	PlaySctHpBarAnimation(info);
	if(!info.IsNull())
		UnitHud.If([&](Tavro::UnitHud &hud) { hud.AddSct(info); });
}

void UnitHpView::PlaySctTextIcon(SctMessageType messageType, const std::string &iconName, const std::string &text,
                                 const std::string &relicIconName)
{
	if(!UnitHud)
		return;
	SctMessageInfo info(messageType, false, false, text);
	info.IconName = iconName;
	info.RelicIconName = relicIconName;
	UnitHud->AddSct(info);
}

void UnitHpView::PlayActiveSkillSct(uint64_t skillUid, uint64_t relicSkillUid)
{
	const SkillInfoSpec *skill = GameDataManager::GetData<SkillInfoSpec>(skillUid);
	const SkillInfoSpec *relic = relicSkillUid ? GameDataManager::GetData<SkillInfoSpec>(relicSkillUid) : nullptr;
	if(skill)
		PlaySctTextIcon(SctMessageType::ActiveSkill, skill->IconName(), skill->name(), relic ? relic->IconName() : "");
}

void UnitHpView::PlaySctGoldAndExp(int goldDelta, int expDelta, int levelDelta)
{
	const auto gain = [this](SctMessageType type, const char *icon, int amount, const char *of) {
		if(amount > 0)
			PlaySctTextIcon(type, icon, "+" + std::to_string(amount) + of);
	};
	gain(SctMessageType::Gold, "gold_icon", goldDelta, " Gold");
	gain(SctMessageType::Exp, "exp_icon", expDelta, " Exp");
	gain(SctMessageType::Level, "level_icon", levelDelta, " Level");
}

// ---- Its place

void UnitHpView::InitOffset(Ref<StageCamera> uiCamera, Ref<Object> modelObject)
{
	if(modelObject)
		Owner().Get<UnitUIOffset>().If([&](UnitUIOffset &place) { place.Init(uiCamera, modelObject); });
}

void UnitHpView::InvalidatePosition()
{
	Owner().Get<UnitUIOffset>().If([](UnitUIOffset &place) { place.SetOffset(); });
}

} // namespace Tavro
