#pragma once

#include "Client/Game/Playback/TimelineTracks.h"
#include "Engine/Animation/TimelinePlayer.h"
#include "GameLogic/Log/SkillLogNodes.h"

namespace Tavro {

class PlayableDirectorCallback;
class UnitModelView;

/// Plays one timeline for a log node, between its actor and its target. The timeline is taken from a pool, and its clips call
/// back into the performer. When it ends, it is returned and the performer can be reused.
class TavroPlayablePerformer : public Mortal, public std::enable_shared_from_this<TavroPlayablePerformer> {
public:
	virtual ObjectId CasterId() const { return {}; }
	virtual ObjectId TargetId() const { return {}; }
	virtual Ref<UnitModelView> CasterModelView() const;
	virtual Ref<UnitModelView> TargetModelView() const;

	/// The node must hold its step. A performer that still holds a timeline plays that again, whatever the key.
	void Perform(std::shared_ptr<Tavro::CombatLogNode> logNode, const std::string &directorKey);
	/// Also works while the timeline is loading; it is then released on arrival.
	virtual void StopPerform();

	const std::shared_ptr<Tavro::CombatLogNode> &CombatLogNode() const { return _combatLogNode; }
	Ref<TimelinePlayer> PlayableDirector() const { return _playableDirector; }
	const std::string &DirectorKey() const { return _directorKey; }
	bool IsPlaying() const { return _isPlaying; }
	/// Reserves the performer, so that it is not reused.
	bool IsOccupied = false;

	// Called by the timeline's clips.
	virtual void PerformUnitAnimationBehaviour(const UnitAnimationBehaviour &) {}
	virtual void PerformActiveSkillCompBehaviour(const ActiveSkillCompBehaviour &) {}
	virtual void PerformStartVfxBehaviour(const std::shared_ptr<VfxBehaviour> &behaviour);
	virtual void PerformEndVfxBehaviour(VfxBehaviour &behaviour);
	/// Its timeline has passed a signal.
	virtual void OnSignalEmit(const std::string & /*signal*/) {}

	static void PlayAtSpeed(TimelinePlayer &director, float speed);
	/// Removes the results that the clip doesn't apply to.
	static void PickOutSkillCompLogNode(std::vector<ActiveSkillCompLogNode *> &results,
	                                    const ActiveSkillCompBehaviour &behaviour);

protected:
	/// The timeline is loaded and bound to this performer.
	virtual void OnLoadCompletePlayableDirector(TimelinePlayer &director);
	/// Its timeline has ended.
	virtual void OnCompletePlayableDirector();
	virtual void OnLoadFailed() {}
	/// Plays a timeline that exists already, and takes ownership of it.
	void LoadCompletePlayableDirector(Ref<Object> directorGo);
	/// Back to idle.
	void Dispose();

private:
	friend class PlayableDirectorCallback;
	void LoadCompletePlayableDirector(unsigned request, Ref<Object> directorGo);

	std::shared_ptr<Tavro::CombatLogNode> _combatLogNode;
	Ref<TimelinePlayer> _playableDirector;
	std::string _directorKey;
	bool _isPlaying = false;
	/// Counts the load requests, so that a stale timeline is ignored.
	unsigned _request = 0;
};

/// Performs a skill or an attack: animates the actor, and starts a timeline for each result at its moment.
class SkillActionPerformer : public TavroPlayablePerformer {
public:
	ObjectId CasterId() const override;
	ObjectId TargetId() const override;
	void PerformUnitAnimationBehaviour(const UnitAnimationBehaviour &behaviour) override;
	void PerformActiveSkillCompBehaviour(const ActiveSkillCompBehaviour &behaviour) override;
};

/// The moment in which a skill that took its time takes effect. Its timeline is already playing, so here it is only read:
/// all its results are shown at once.
class SkillInvokeActionPerformer : public SkillActionPerformer {
public:
	void PerformUnitAnimationBehaviour(const UnitAnimationBehaviour &) override {}
	void PerformStartVfxBehaviour(const std::shared_ptr<VfxBehaviour> &) override {}
	void PerformEndVfxBehaviour(VfxBehaviour &) override {}
	void PerformActiveSkillCompBehaviour(const ActiveSkillCompBehaviour &) override {}

protected:
	void OnLoadCompletePlayableDirector(TimelinePlayer &director) override;

private:
	void PerformActiveSkillCompClip(const ActiveSkillCompBehaviour &behaviour);
};

/// Performs one result, such as a hit or a heal.
class ActiveSkillCompPerformer : public TavroPlayablePerformer {
public:
	ObjectId CasterId() const override;
	ObjectId TargetId() const override;
	void PerformUnitAnimationBehaviour(const UnitAnimationBehaviour &behaviour) override;
};

/// Performs a lasting effect on one unit: casting, a stun, a barrier, a boss's entrance.
class StayingPlayablePerformer : public TavroPlayablePerformer {
public:
	/// Receives the timeline's object; absent when there is none.
	using OnReady = Callback<Ref<Object>>;

	ObjectId CasterId() const override { return _unitId; }
	ObjectId TargetId() const override { return _unitId; }
	/// In place of whatever it plays, unless there is a callback: then a timeline that it holds is used again. False without a
	/// unit or a key.
	bool Perform(const ObjectId &targetId, const std::string &directorKey, WrapMode wrapMode, OnReady callback = {});
	void PerformStartVfxBehaviour(const std::shared_ptr<VfxBehaviour> &behaviour) override;
	void PerformEndVfxBehaviour(VfxBehaviour &behaviour) override;

protected:
	void OnLoadCompletePlayableDirector(TimelinePlayer &director) override;
	void OnCompletePlayableDirector() override;
	void OnLoadFailed() override { _callback({}); }

private:
	ObjectId _unitId;
	WrapMode _wrapMode = WrapMode::None;
	OnReady _callback;
	/// They end with the timeline.
	std::vector<std::string> _stayingVfxIds;
};

/// Links a timeline's object to its current performer.
class PlayableDirectorCallback : public Component {
public:
	void Describe(Description &d) override;

	std::shared_ptr<TavroPlayablePerformer> Performer;
	void Init(std::shared_ptr<TavroPlayablePerformer> performer, TimelinePlayer &director);
	void OnSignalEmit(const std::string &signal);

private:
	BoundEvent<>::Token _stopped = 0;
	BoundEvent<std::string>::Token _signalled = 0;
};

} // namespace Tavro
