#pragma once

#include "Client/Game/Playback/TavroPlayablePerformer.h"

namespace Tavro {

class TextInput;
class Toggle;

/// Plays the timeline of a skill between unit views that it is handed, without a fight behind them.
class VfxTestPerformer : public TavroPlayablePerformer {
public:
	using OnComplete = Callback<VfxTestPerformer &>;

	/// Must be called before each performance.
	void Init(Ref<UnitModelView> caster, std::vector<Ref<UnitModelView>> targets);
	/// A copy of the asset plays below the caster. One that has no timeline is complete at once.
	void Perform(Ref<Object> timelineAsset, OnComplete onComplete);
	using TavroPlayablePerformer::StopPerform;
	void StopPerform(bool skipOnComplete);

	Ref<UnitModelView> CasterModelView() const override { return ExternalCasterModelView; }
	Ref<UnitModelView> TargetModelView() const override;
	void PerformUnitAnimationBehaviour(const UnitAnimationBehaviour &behaviour) override;
	void PerformActiveSkillCompBehaviour(const ActiveSkillCompBehaviour &behaviour) override;
	void PerformStartVfxBehaviour(const std::shared_ptr<VfxBehaviour> &behaviour) override;

	Ref<UnitModelView> ExternalCasterModelView;
	std::vector<Ref<UnitModelView>> ExternalTargetModelViews;
	Ref<Object> DirectorGo;
	/// For timelines that distinguish damage from healing: friends are healed, enemies damaged.
	bool AreTargetsFriends = false;

protected:
	void OnCompletePlayableDirector() override;
	void OnLoadFailed() override { Finish(); }

private:
	void Finish();

	OnComplete _onCompletePerform;
};

/// Plays a skill's effects on one of its targets.
class VfxTestActiveSkillCompPerformer : public ActiveSkillCompPerformer {
public:
	void Init(Ref<UnitModelView> caster, Ref<UnitModelView> target);
	Ref<UnitModelView> CasterModelView() const override { return ExternalCasterModelView; }
	Ref<UnitModelView> TargetModelView() const override { return ExternalTargetModelView; }
	void OnSignalEmit(const std::string &signal) override;

	Ref<UnitModelView> ExternalCasterModelView, ExternalTargetModelView;
};

/// The controls with which both testers play a skill again and again.
struct VfxRepetition {
	bool IsRepeating() const;
	/// In seconds; -1, which is no wait, when it can't be read.
	float RepeatDelay() const;

	Ref<Toggle> ToggleRepeat;
	Ref<TextInput> RepeatDelayInput;
};

} // namespace Tavro
