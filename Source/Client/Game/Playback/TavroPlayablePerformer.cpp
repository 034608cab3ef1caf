/*
 * Plays pooled timelines on units, for a node of the combat log or for a bare unit id. Perform
 * requests the timeline's object under a number, and an answer with an outdated number is given
 * back. Once loaded, a PlayableDirectorCallback on the object passes signals and the end of the
 * timeline to its performer, which reports to CombatLogPlayer and disposes of itself. Clips of a
 * skill's timeline start further performers for the results below its node. Performers must be
 * owned by a shared_ptr, since they hand out shares of themselves.
 */
#include "TavroPlayablePerformer.h"

#include "Client/Game/Combat/UnitModelView.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/Playback/CombatLogPlayer.h"
#include "Client/Managers/AddressableManager.h"

namespace Tavro {

DESCRIBE(PlayableDirectorCallback, Component)

void PlayableDirectorCallback::Init(std::shared_ptr<TavroPlayablePerformer> performer, TimelinePlayer &director)
{
	Performer = std::move(performer);
	// The object is pooled and may still carry the subscriptions of its last use; without the
	// removal, signals would arrive twice.
	director.Signalled.Remove(_signalled);
	_signalled = director.Signalled.Add({this, [this](const std::string &signal) { OnSignalEmit(signal); }});
	director.Stopped.Remove(_stopped);
	_stopped = director.Stopped.Add({this, [this, &director] {
		                                 director.Stopped.Remove(_stopped);
		                                 // The exchange lets the end be reported once per Init and
		                                 // drops this share of the performer.
		                                 if(const auto finished = std::exchange(Performer, nullptr))
			                                 finished->OnCompletePlayableDirector();
	                                 }});
}

void PlayableDirectorCallback::OnSignalEmit(const std::string &signal)
{
	// The local copy keeps the performer alive if the signal ends the timeline and clears the
	// member.
	if(const auto performer = Performer)
		performer->OnSignalEmit(signal);
}

// ---- Common to all performers

Ref<UnitModelView> TavroPlayablePerformer::CasterModelView() const
{
	return UnitReference::GetUnitModelView(CasterId());
}
Ref<UnitModelView> TavroPlayablePerformer::TargetModelView() const
{
	return UnitReference::GetUnitModelView(TargetId());
}

void TavroPlayablePerformer::Perform(std::shared_ptr<Tavro::CombatLogNode> logNode, const std::string &directorKey)
{
	// The node is stored first because skill performers read their caster from it.
	_combatLogNode = std::move(logNode);
	// A timeline that is still held is played again for the new node, and the key is not looked
	// at.
	if(_playableDirector)
		return LoadCompletePlayableDirector(_playableDirector->Owner());
	_directorKey = directorKey;
	_isPlaying = !directorKey.empty();
	const Ref<UnitModelView> caster = CasterModelView();
	if(!_isPlaying || !caster) {
		Dispose();
		return OnLoadFailed();
	}
	// Registered before the request, since the object may arrive during the call. In the other
	// order a performer already playing would be listed as loading.
	CombatLogPlayer::Instance().OnLoadTavroPlayablePerformer(shared_from_this());
	AddressableManager::Instance().InstantiatePool(
	    directorKey, 1, caster->Owner(), true,
	    {shared_from_this(), [this, request = ++_request](const std::string &, const std::string &, Ref<Object> directorGo) {
		     LoadCompletePlayableDirector(request, directorGo);
	     }});
}

void TavroPlayablePerformer::LoadCompletePlayableDirector(Ref<Object> directorGo)
{
	_isPlaying = true;
	// The new number also outdates a load that is still pending.
	LoadCompletePlayableDirector(++_request, directorGo);
}

void TavroPlayablePerformer::LoadCompletePlayableDirector(unsigned request, Ref<Object> directorGo)
{
	const Ref<TimelinePlayer> director = directorGo ? directorGo->Get<TimelinePlayer>() : nullptr;
	// If Perform asked with number 1 and StopPerform raised it to 2, answer 1 is only given back.
	// The performer's own state is cleared just for the current number, so a late answer cannot
	// disturb a newer request.
	if(request != _request || !director || !CasterModelView()) {
		AddressableManager::Instance().Destroy(directorGo);
		if(request == _request) {
			Dispose();
			OnLoadFailed();
		}
		return;
	}
	_playableDirector = director;
	// The last user of the pooled object may have left another mode.
	director->WrapMode = WrapMode::None;
	directorGo->Require<PlayableDirectorCallback>().Init(shared_from_this(), *director);
	// This must come before the hook: SkillInvokeActionPerformer completes inside it, and a later
	// registration would leave a finished performer in the playing list.
	CombatLogPlayer::Instance().OnStartTavroPlayablePerformer(shared_from_this());
	OnLoadCompletePlayableDirector(*director);
}

void TavroPlayablePerformer::OnLoadCompletePlayableDirector(TimelinePlayer &director)
{
	PlayAtSpeed(director, 1);
}

void TavroPlayablePerformer::PlayAtSpeed(TimelinePlayer &director, float speed)
{
	director.Speed = speed;
	director.Time = 0;
	director.Play();
}

void TavroPlayablePerformer::StopPerform()
{
	_isPlaying = false;
	// Pending loads are released when they arrive.
	++_request;
	// Stopping a timeline reports its end through the callback, which disposes. Without one
	// nothing would report, so it is done here. The local Ref is needed because the member is
	// cleared meanwhile.
	if(const Ref<TimelinePlayer> director = _playableDirector)
		director->Stop();
	else
		Dispose();
}

void TavroPlayablePerformer::OnCompletePlayableDirector()
{
	// Leaving the playing list may release the last other share, and Dispose still needs the
	// object.
	const auto self = shared_from_this();
	CombatLogPlayer::Instance().OnCompleteTavroPlayablePerformer(self);
	Dispose();
}

void TavroPlayablePerformer::Dispose()
{
	_combatLogNode = nullptr;
	_directorKey.clear();
	_isPlaying = false;
	// The member is emptied first and the callback loses its performer before the object is given
	// back, so a stop caused by that is not reported again.
	if(const Ref<TimelinePlayer> director = std::exchange(_playableDirector, nullptr)) {
		director->Owner().Get<PlayableDirectorCallback>().If(
		    [](PlayableDirectorCallback &callback) { callback.Performer = nullptr; });
		AddressableManager::Instance().Destroy(director->Owner());
	}
}

void TavroPlayablePerformer::PerformStartVfxBehaviour(const std::shared_ptr<VfxBehaviour> &behaviour)
{
	// A behaviour can be played again; an old id would let the end of the clip hide the wrong
	// effect.
	behaviour->Id.clear();
	if(behaviour->VfxAnchor.TargetType != VfxTargetType::None && TargetModelView())
		behaviour->Id = CombatLogPlayer::Instance().CreateAndShowVfx(CasterModelView(), TargetModelView(), behaviour);
}

void TavroPlayablePerformer::PerformEndVfxBehaviour(VfxBehaviour &behaviour)
{
	CombatLogPlayer::Instance().HideVfx(behaviour.Id);
}

// ---- Skills

void TavroPlayablePerformer::PickOutSkillCompLogNode(std::vector<ActiveSkillCompLogNode *> &results,
                                                     const ActiveSkillCompBehaviour &behaviour)
{
	// True removes a result. If only ApplyToHealSkillComp is set, a list of damage, heal and
	// another kind keeps just the heal.
	std::erase_if(results, [&behaviour](const ActiveSkillCompLogNode *result) {
		if(result->As<DamageSkillCompLogNode>())
			return !behaviour.ApplyToDamageSkillComp;
		if(result->As<HealSkillCompLogNode>())
			return !behaviour.ApplyToHealSkillComp;
		return !behaviour.ApplyToEtcActiveSkillComp;
	});
}

template <class T> static const T *As(const std::shared_ptr<CombatLogNode> &node)
{
	// Null after Dispose or for another kind of node; the ids below are then empty.
	return node ? node->As<T>() : nullptr;
}

ObjectId SkillActionPerformer::CasterId() const
{
	const auto *action = As<SkillActionLogNode>(CombatLogNode());
	return action ? action->CasterId : ObjectId();
}
ObjectId SkillActionPerformer::TargetId() const
{
	const auto *action = As<SkillActionLogNode>(CombatLogNode());
	return action ? action->TargetId : ObjectId();
}

void SkillActionPerformer::PerformUnitAnimationBehaviour(const UnitAnimationBehaviour &behaviour)
{
	// What the target does belongs to the results.
	if(behaviour.UnitType == PlayableUnitType::Actor)
		CasterModelView().If(
		    [&](UnitModelView &view) { view.PlayActionAnimation(behaviour.ActionType, behaviour.SubActionType); });
}

void SkillActionPerformer::PerformActiveSkillCompBehaviour(const ActiveSkillCompBehaviour &behaviour)
{
	const auto node = CombatLogNode();
	if(!As<SkillActionLogNode>(node))
		return;
	std::vector<ActiveSkillCompLogNode *> results;
	node->GetCombatLogNodesInChildren(results);
	PickOutSkillCompLogNode(results, behaviour);
	for(ActiveSkillCompLogNode *result : results) {
		// A skill that has begun is seen to its end, also when nothing new may start.
		auto performer = CombatLogPlayer::Instance().GetCombatLogPerformer<ActiveSkillCompPerformer>();
		if(!performer)
			performer = std::make_shared<ActiveSkillCompPerformer>();
		// The pointer aims at the result but shares ownership of the whole step, so the result
		// stays valid after this performer has let go of its node.
		performer->Perform({node, result}, behaviour.PlayableKey);
	}
}

void SkillInvokeActionPerformer::OnLoadCompletePlayableDirector(TimelinePlayer &director)
{
	// The timeline serves only as a list of clips: the results of all of them are performed at
	// once, whatever their times.
	const auto timeline = director.Timeline();
	for(const Timeline::Track &track : timeline ? timeline->Tracks : std::vector<Timeline::Track>())
		for(const Timeline::Clip &clip : track.Clips)
			if(const auto *behaviour = dynamic_cast<const ActiveSkillCompBehaviour *>(clip.Template.get()))
				PerformActiveSkillCompClip(*behaviour);
	// The timeline was never played, so nothing else reports its end.
	OnCompletePlayableDirector();
}

void SkillInvokeActionPerformer::PerformActiveSkillCompClip(const ActiveSkillCompBehaviour &behaviour)
{
	const auto *action = As<SkillActionLogNode>(CombatLogNode());
	if(!action)
		return;
	const bool isSkill = action->SkillType == SkillType::Active || action->SkillType == SkillType::Casting ||
	                     action->SkillType == SkillType::Channeling;
	// Plain attacks and passives do not shake the camera. A further clip of the same skill
	// replaces the shake, as equal priority gives way.
	if(isSkill && UnitReference::IsBossMonster(action->CasterId))
		CombatLogPlayer::Instance().StartShakingCamera(0, 999, CameraShake::Explosion);
	SkillActionPerformer::PerformActiveSkillCompBehaviour(behaviour);
}

// ---- Results

ObjectId ActiveSkillCompPerformer::CasterId() const
{
	const auto *result = As<ActiveSkillCompLogNode>(CombatLogNode());
	return result ? result->CasterId : ObjectId();
}
ObjectId ActiveSkillCompPerformer::TargetId() const
{
	const auto *result = As<ActiveSkillCompLogNode>(CombatLogNode());
	return result ? result->TargetId : ObjectId();
}

void ActiveSkillCompPerformer::PerformUnitAnimationBehaviour(const UnitAnimationBehaviour &behaviour)
{
	// Any unit type other than Target means the caster, while SkillActionPerformer ignores what is
	// not the actor.
	const Ref<UnitModelView> view = behaviour.UnitType == PlayableUnitType::Target ? TargetModelView() : CasterModelView();
	view.If([&](UnitModelView &present) { present.PlayActionAnimation(behaviour.ActionType, behaviour.SubActionType); });
}

// ---- Lasting effects

bool StayingPlayablePerformer::Perform(const ObjectId &targetId, const std::string &directorKey, Tavro::WrapMode wrapMode,
                                       OnReady callback)
{
	if(!targetId || directorKey.empty())
		return false;
	// Without the stop, the base class would replay the timeline it holds instead of loading the
	// new key. With a callback, the running one is kept.
	if(IsPlaying() && !callback)
		StopPerform();
	// Set before the base call, which looks up the unit at once and gets no node to read it from.
	_unitId = targetId;
	_wrapMode = wrapMode;
	_callback = std::move(callback);
	TavroPlayablePerformer::Perform(nullptr, directorKey);
	return true;
}

void StayingPlayablePerformer::OnLoadCompletePlayableDirector(TimelinePlayer &director)
{
	// The base class has just reset the mode, so it is set here, before play begins.
	director.WrapMode = _wrapMode;
	TavroPlayablePerformer::OnLoadCompletePlayableDirector(director);
	_callback(director.Owner());
}

void StayingPlayablePerformer::PerformStartVfxBehaviour(const std::shared_ptr<VfxBehaviour> &behaviour)
{
	// Must happen before the effect is created, because CombatLogPlayer reads the duration to
	// decide whether to keep it until HideVfx.
	if(_wrapMode == WrapMode::Hold)
		behaviour->Duration = -1;
	TavroPlayablePerformer::PerformStartVfxBehaviour(behaviour);
}

void StayingPlayablePerformer::PerformEndVfxBehaviour(VfxBehaviour &behaviour)
{
	// A lasting effect outlives its clip: its id is kept until the timeline ends. After a stop it
	// is hidden straight away.
	if(behaviour.Duration < 0 && IsPlaying())
		_stayingVfxIds.push_back(behaviour.Id);
	else
		TavroPlayablePerformer::PerformEndVfxBehaviour(behaviour);
}

void StayingPlayablePerformer::OnCompletePlayableDirector()
{
	// Done before the base call, which returns the performer to the pool; the next user must not
	// inherit these ids.
	for(const std::string &id : std::exchange(_stayingVfxIds, {}))
		CombatLogPlayer::Instance().HideVfx(id);
	TavroPlayablePerformer::OnCompletePlayableDirector();
}

} // namespace Tavro
