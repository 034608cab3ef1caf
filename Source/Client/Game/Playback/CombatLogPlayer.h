#pragma once

#include "Client/Game/Playback/TavroPlayablePerformer.h"
#include "Utils/Singleton.h"

#include <map>

namespace Tavro {

class VfxPilot;

/// Plays one step of the combat log. It walks the step's tree from top to bottom: moves and animates units, shows floating
/// numbers and starts timelines. It also owns what these share: performers, lasting effects, chains and camera shakes. Missing
/// units are skipped.
class CombatLogPlayer : public Singleton<CombatLogPlayer>, public Mortal {
public:
	using Step = std::shared_ptr<DungeonLogNode>;

	/// Gives the length of the step in milliseconds; 0 when there is nothing to show. `isCombatViewUpdate`: whether skills
	/// are performed, too.
	uint64_t PerformDungeonLogNode(const Step &dungeonLogNode, bool isCombatViewUpdate);
	static const CombatLogNode *GetRootLogNode(const CombatLogNode *node);
	/// One of the party was still walking after the last step.
	bool IsCharacterMoving = false;
	bool IsPaused = false;
	/// Blocks new timelines, between the end of a stage and the next fight.
	bool HoldPerform = false;

	// Timelines on one unit
	bool PerformContinuousDirector(const ObjectId &targetId, const std::string &directorKey, WrapMode wrapMode);
	bool StopPerformContinuousDirector(const ObjectId &targetId, const std::string &directorKey);
	bool PerformBossAppear(const ObjectId &targetId, const std::string &directorKey, StayingPlayablePerformer::OnReady callback);
	/// Every monster falls, for a boss that others have killed.
	void PerformBossDeadForce();
	void StopAllPlayingCombatLogPerformers();

	// Performers. Idle ones are reused.
	/// None while `HoldPerform`.
	template <class T> std::shared_ptr<T> GetCombatLogPerformer();
	/// The newest of that key on that unit, even if its timeline is still loading.
	template <class T>
	std::shared_ptr<T> GetPlayingCombatLogPerformer(const std::string &directorKey, const ObjectId &casterId) const;
	void StopPlayingCombatLogPerformers(const std::string &directorKey, const ObjectId &casterId);
	void OnLoadTavroPlayablePerformer(const std::shared_ptr<TavroPlayablePerformer> &performer);
	void OnStartTavroPlayablePerformer(const std::shared_ptr<TavroPlayablePerformer> &performer);
	void OnCompleteTavroPlayablePerformer(const std::shared_ptr<TavroPlayablePerformer> &performer);
	size_t PlayingPerformerCount() const { return _playingPerformers.size(); }

	// Effects between two units
	/// Its id; empty when there is none.
	std::string CreateAndShowVfx(Ref<UnitModelView> actor, Ref<UnitModelView> target, std::shared_ptr<const VfxBehaviour> input);
	/// Ends a lasting effect. False for one that is still loading, which is then never shown.
	bool HideVfx(const std::string &vfxId);

	// Chains: where the next link begins
	void AddChainAnchor(const std::string &chainKey, Ref<Object> chainAnchor);
	void RemoveChainAnchor(const std::string &chainKey, Ref<Object> chainAnchor);
	Ref<Object> GetLastChainAnchor(const std::string &chainKey, int &chainCount) const;

	// Camera shakes. One of higher priority is not interrupted by others.
	std::shared_ptr<ShakeInstance> StartShakingCamera(const CameraShakeBehaviour &input);
	std::shared_ptr<ShakeInstance> StartShakingCamera(int shakerIndex, int priority, const ShakeParameters &parameters);
	void StopShakingCamera(const std::shared_ptr<ShakeInstance> &instance, const CameraShakeBehaviour &input);

private:
	struct VfxInstanceInfo {
		Ref<UnitModelView> Actor, Target;
		std::shared_ptr<const VfxBehaviour> Input;
	};

	void TraverseCombatLogNode(CombatLogNode &node, int step, uint64_t deltaTime);
	void PerformCombatLogNode(CombatLogNode &node, uint64_t deltaTime);
	void PerformTickLogNode(uint64_t deltaTime);
	void PerformSummonLogNode(SummonLogNode &node);
	void PerformSkillActionLogNode(SkillActionLogNode &node);
	void PerformSkillActionNow(SkillActionLogNode &node);
	void StartCasting(SkillActionLogNode &node);
	/// False while `HoldPerform` refuses the effect.
	bool StartCastingEffect(SkillActionLogNode &node);
	void PerformCompleteCasting(SkillActionLogNode &node);
	void PerformCancelCasting(SkillActionLogNode &node);
	void PerformSkillInvoke(SkillInvokeActionLogNode &node);
	void PerformSkillCompLogNode(SkillCompLogNode &node);
	static void PerformDieLogNode(const ObjectId &unitId, uint64_t deltaTime);
	void StopCastingEffect(SkillActionLogNode &node);
	/// A pointer to the node that keeps its step alive.
	std::shared_ptr<CombatLogNode> Keep(CombatLogNode &node) const { return {_step, &node}; }

	void ShowVfx(const std::string &id, const VfxInstanceInfo &request, Ref<Object> vfxGo);

	std::shared_ptr<ShakeInstance> Shake(int shakerIndex, int priority, const ShakeParameters &parameters,
	                                     bool terminatePrevious);
	void TerminateShakeInstances(int shakerIndex, int priority);

	Step _step;
	bool _isCombatViewUpdate = false;
	std::vector<std::shared_ptr<TavroPlayablePerformer>> _playingPerformers, _waitingPerformers;
	/// The performers whose timeline is still loading.
	std::vector<std::weak_ptr<TavroPlayablePerformer>> _loadingPerformers;
	std::map<std::string, VfxInstanceInfo> _vfxRequests;
	std::map<std::string, Ref<VfxPilot>> _stayingVfxPilots;
	std::map<std::string, std::vector<Ref<Object>>> _chainAnchors;
	std::map<int, std::vector<std::shared_ptr<ShakeInstance>>> _shakes;
};

template <class T> std::shared_ptr<T> CombatLogPlayer::GetCombatLogPerformer()
{
	if(HoldPerform)
		return nullptr;
	for(size_t i = _waitingPerformers.size(); i-- > 0;)
		if(const TavroPlayablePerformer &waiting = *_waitingPerformers[i]; typeid(waiting) == typeid(T)) {
			const auto free = std::static_pointer_cast<T>(_waitingPerformers[i]);
			_waitingPerformers.erase(_waitingPerformers.begin() + ptrdiff_t(i));
			return free;
		}
	return std::make_shared<T>();
}

template <class T>
std::shared_ptr<T> CombatLogPlayer::GetPlayingCombatLogPerformer(const std::string &directorKey, const ObjectId &casterId) const
{
	const auto fit = [&](const std::shared_ptr<TavroPlayablePerformer> &one) {
		return one && one->DirectorKey() == directorKey && one->CasterId() == casterId ? std::dynamic_pointer_cast<T>(one)
		                                                                               : nullptr;
	};
	for(size_t i = _playingPerformers.size(); i-- > 0;)
		if(auto found = fit(_playingPerformers[i]))
			return found;
	for(size_t i = _loadingPerformers.size(); i-- > 0;)
		if(auto found = fit(_loadingPerformers[i].lock()))
			return found;
	return nullptr;
}

} // namespace Tavro
