/*
 * Plays a copy of a timeline with unit views from outside as its caster and targets. Init hands
 * over the views, Perform clones and loads the timeline, and the overrides for its behaviours act
 * on those views while it runs. A completed timeline and a failed load both end in Finish, which
 * lets go of the views and the copy and then calls back. For skill effects each target gets a
 * performer of its own.
 */
#include "VfxTestPerformer.h"

#include "Client/Game/Combat/UnitModelView.h"
#include "Client/Game/Playback/CombatLogPlayer.h"
#include "Client/UI/Combat/UnitHpView.h"
#include "Engine/UI/TextInput.h"
#include "Engine/UI/Toggle.h"

#include <charconv>
#include <cmath>

namespace Tavro {

void VfxTestPerformer::Init(Ref<UnitModelView> caster, std::vector<Ref<UnitModelView>> targets)
{
	ExternalCasterModelView = caster;
	ExternalTargetModelViews = std::move(targets);
	IsOccupied = true;
}

Ref<UnitModelView> VfxTestPerformer::TargetModelView() const
{
	// Where a single target is asked for, the first one stands for them all.
	return ExternalTargetModelViews.empty() ? nullptr : ExternalTargetModelViews[0];
}

void VfxTestPerformer::Perform(Ref<Object> timelineAsset, OnComplete onComplete)
{
	if(!timelineAsset || !ExternalCasterModelView)
		return;
	// Stored before the loading, which may end in Finish at once.
	_onCompletePerform = std::move(onComplete);
	DirectorGo = timelineAsset->Clone(&ExternalCasterModelView->Owner());
	DirectorGo->SetActive(true);
	LoadCompletePlayableDirector(DirectorGo);
}

void VfxTestPerformer::StopPerform(bool skipOnComplete)
{
	if(!IsPlaying())
		return;
	// Dropped first, so that an end brought about by the stop calls nobody.
	if(skipOnComplete)
		_onCompletePerform = {};
	// A timeline that is cut short tells of all its remaining clips; now they find nobody.
	Init({}, {});
	StopPerform();
}

void VfxTestPerformer::OnCompletePlayableDirector()
{
	// Keeps this performer alive until Finish returns, even if its owner lets go meanwhile.
	const auto self = shared_from_this();
	TavroPlayablePerformer::OnCompletePlayableDirector();
	Finish();
}

void VfxTestPerformer::Finish()
{
	Init({}, {});
	DirectorGo = nullptr;
	// Moved out before the call, so that a callback that performs again can set a new one.
	std::exchange(_onCompletePerform, {})(*this);
}

void VfxTestPerformer::PerformUnitAnimationBehaviour(const UnitAnimationBehaviour &behaviour)
{
	if(behaviour.UnitType == PlayableUnitType::Actor && ExternalCasterModelView)
		ExternalCasterModelView->PlayActionAnimation(behaviour.ActionType, behaviour.SubActionType);
}

void VfxTestPerformer::PerformStartVfxBehaviour(const std::shared_ptr<VfxBehaviour> &behaviour)
{
	if(behaviour->VfxAnchor.TargetType != VfxTargetType::None)
		behaviour->Id = CombatLogPlayer::Instance().CreateAndShowVfx(CasterModelView(), TargetModelView(), behaviour);
}

void VfxTestPerformer::PerformActiveSkillCompBehaviour(const ActiveSkillCompBehaviour &behaviour)
{
	// The etc flag is enough by itself; otherwise friends need the heal flag and enemies the
	// damage flag.
	if(!behaviour.ApplyToEtcActiveSkillComp &&
	   !(AreTargetsFriends ? behaviour.ApplyToHealSkillComp : behaviour.ApplyToDamageSkillComp))
		return;
	for(const Ref<UnitModelView> &target : ExternalTargetModelViews) {
		auto performer = CombatLogPlayer::Instance().GetCombatLogPerformer<VfxTestActiveSkillCompPerformer>();
		if(!performer)
			performer = std::make_shared<VfxTestActiveSkillCompPerformer>();
		performer->Init(ExternalCasterModelView, target);
		performer->Perform(nullptr, behaviour.PlayableKey);
	}
}

// ---- One target

void VfxTestActiveSkillCompPerformer::Init(Ref<UnitModelView> caster, Ref<UnitModelView> target)
{
	ExternalCasterModelView = caster;
	ExternalTargetModelView = target;
}

void VfxTestActiveSkillCompPerformer::OnSignalEmit(const std::string &signal)
{
	if(signal == "HitSignal" && ExternalTargetModelView)
		ExternalTargetModelView->HpView().If([](UnitHpView &bar) { bar.Invalidate(); });
}

// ---- Again and again

bool VfxRepetition::IsRepeating() const
{
	return ToggleRepeat && ToggleRepeat->IsOn();
}

float VfxRepetition::RepeatDelay() const
{
	const std::string text = RepeatDelayInput ? TavroString::Trim(RepeatDelayInput->Text()) : "";
	float seconds = 0;
	// The whole text must be a finite number: "1.5" gives 1.5, while "1.5s", "inf" and an empty
	// text give -1.
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), seconds);
	return error == std::errc() && end == text.data() + text.size() && std::isfinite(seconds) ? seconds : -1;
}

} // namespace Tavro
