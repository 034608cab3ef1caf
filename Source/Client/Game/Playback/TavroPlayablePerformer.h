#pragma once

#include "Client/Game/Playback/TimelineTracks.h"
#include "Engine/Animation/TimelinePlayer.h"
#include "GameLogic/Log/SkillLogNodes.h"

namespace Tavro {

class PlayableDirectorCallback;
class UnitModelView;

/// Plays one timeline for something that the log tells, between the one who did it and the one it was done to. The
/// timeline is borrowed from its pool; what its clips say comes back here, and the performer does it. When the timeline
/// ends, it is given back, and the performer is free for the next.
class TavroPlayablePerformer : public Mortal, public std::enable_shared_from_this<TavroPlayablePerformer> {
public:
	virtual ObjectId CasterId() const { return {}; }
	virtual ObjectId TargetId() const { return {}; }
	virtual Ref<UnitModelView> CasterModelView() const;
	virtual Ref<UnitModelView> TargetModelView() const;

	/// The node must hold its step. A performer that still holds a timeline plays that again, whatever the key.
	void Perform(std::shared_ptr<Tavro::CombatLogNode> logNode, const std::string &directorKey);
	/// Also while its timeline is on its way; then that goes back when it comes.
	virtual void StopPerform();

	const std::shared_ptr<Tavro::CombatLogNode> &CombatLogNode() const { return _combatLogNode; }
	Ref<TimelinePlayer> PlayableDirector() const { return _playableDirector; }
	const std::string &DirectorKey() const { return _directorKey; }
	bool IsPlaying() const { return _isPlaying; }
	/// Whoever sets it keeps the performer for himself.
	bool IsOccupied = false;

	// What the clips say.
	virtual void PerformUnitAnimationBehaviour(const UnitAnimationBehaviour &) {}
	virtual void PerformActiveSkillCompBehaviour(const ActiveSkillCompBehaviour &) {}
	virtual void PerformStartVfxBehaviour(const std::shared_ptr<VfxBehaviour> &behaviour);
	virtual void PerformEndVfxBehaviour(VfxBehaviour &behaviour);
	/// Its timeline has passed a signal.
	virtual void OnSignalEmit(const std::string & /*signal*/) {}

	static void PlayAtSpeed(TimelinePlayer &director, float speed);

protected:
	/// Its timeline is there, and belongs to it.
	virtual void OnLoadCompletePlayableDirector(TimelinePlayer &director);
	/// Its timeline has ended.
	virtual void OnCompletePlayableDirector();
	virtual void OnLoadFailed() {}
	/// Plays a timeline that is there already, and takes it over.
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
	/// A timeline that comes for an earlier one is not wanted any more.
	unsigned _request = 0;
};

/// A skill or a blow: who acts moves, and each result gets its own timeline in its moment.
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
};

/// One result: the blow lands, the wound closes.
class ActiveSkillCompPerformer : public TavroPlayablePerformer {
public:
	ObjectId CasterId() const override;
	ObjectId TargetId() const override;
	void PerformUnitAnimationBehaviour(const UnitAnimationBehaviour &behaviour) override;
};

/// Something on one unit that may last: a spell that gathers, a stun, a barrier, the entrance of a boss.
class StayingPlayablePerformer : public TavroPlayablePerformer {
public:
	/// Hears which object the timeline is; none when there is none.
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

/// On the object of a timeline: whose it is now.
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
