/*
 * Walks the tree of one combat-log step and turns its nodes into movement, animations, floating
 * numbers and timelines. PerformDungeonLogNode sets the step and the view flag that the handlers
 * read, so most handlers make sense only during that call. Timelines run on borrowed performers,
 * which report back when they load, start and complete and so move between the loading, playing
 * and waiting lists. Effects wait in one map until their object arrives, and lasting ones then sit
 * in a second map until they are hidden.
 */
#include "CombatLogPlayer.h"

#include "Client/Game/Combat/UnitModelView.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/Effects/VfxPilot.h"
#include "Client/Game/Playback/TavroResourceHelper.h"
#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/UI/Combat/UnitHpView.h"
#include "Engine/Time/GameTime.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

#include <algorithm>

namespace Tavro {

// ---- One step

uint64_t CombatLogPlayer::PerformDungeonLogNode(const Step &dungeonLogNode, bool isCombatViewUpdate)
{
	if(!dungeonLogNode) {
		TavroLog::LogError(">>> DungeonLogNode is null.");
		return 0;
	}
	// The root of a step must be a tick node. Its DeltaTime is handed down to the nodes and is
	// also the result; any other root plays nothing and gives 0.
	auto *tick = dungeonLogNode->CombatLogNode ? dungeonLogNode->CombatLogNode->As<TickLogNode>() : nullptr;
	if(!tick)
		return 0;
	_isCombatViewUpdate = isCombatViewUpdate;
	// Keep() shares this pointer, so a performer that outlives the call still has a valid node.
	// Outside the traversal Keep() would give a pointer that owns nothing.
	_step = dungeonLogNode;
	TraverseCombatLogNode(*tick, 0, tick->DeltaTime);
	_step = nullptr;
	return tick->DeltaTime;
}

const CombatLogNode *CombatLogPlayer::GetRootLogNode(const CombatLogNode *node)
{
	while(node && node->Parent)
		node = node->Parent;
	return node;
}

void CombatLogPlayer::TraverseCombatLogNode(Tavro::CombatLogNode &node, int step, uint64_t deltaTime)
{
	// Limit the depth: a peer could nest nodes until the stack overflows.
	if(step > 1024)
		return;
	// An exception in one node is logged, and the fight goes on.
	World::Guard("a node of the combat log", [&] { PerformCombatLogNode(node, deltaTime); });
	// Children come after their parent and in order, also when the parent's own handler threw,
	// because the guard covers that handler alone.
	for(size_t i = 0; i < node.Childs.size(); ++i) {
		Tavro::CombatLogNode *child = node.Childs[i];
		if(child == &node)
			TavroLog::LogError("logNode == childLogNode");
		else if(child)
			TraverseCombatLogNode(*child, step + 1, deltaTime);
	}
}

void CombatLogPlayer::PerformCombatLogNode(Tavro::CombatLogNode &node, uint64_t deltaTime)
{
	// The first type that fits wins and the rest are skipped. A node of another kind shows nothing
	// itself, but its children are still visited.
	if(auto *pause = node.As<PauseLogNode>())
		GuideManager::Instance().ExecuteTutorialDungeonGuide(pause->NextGuideUid);
	else if(auto *summon = node.As<SummonLogNode>())
		PerformSummonLogNode(*summon);
	else if(auto *action = node.As<SkillActionLogNode>())
		PerformSkillActionLogNode(*action);
	else if(auto *result = node.As<SkillCompLogNode>())
		PerformSkillCompLogNode(*result);
	else if(auto *death = node.As<DieLogNode>())
		PerformDieLogNode(death->DeadUnitId, deltaTime);
	else if(node.As<TickLogNode>())
		PerformTickLogNode(deltaTime);
}

void CombatLogPlayer::PerformTickLogNode(uint64_t deltaTime)
{
	// Cleared first, then set by any party member who still moves after this tick. Monsters are
	// moved as well but do not count.
	IsCharacterMoving = false;
	const DungeonManager &dungeons = DungeonManager::Instance();
	if(const auto *characters = dungeons.SharedCharList())
		for(const SharedCharacter &character : *characters)
			if(const Ref<UnitModelView> view = UnitReference::GetUnitModelView(character.objectId)) {
				view->PerformTick(character.Position, deltaTime);
				IsCharacterMoving = IsCharacterMoving || view->KeepMoving;
			}
	for(const SharedUnit *monster : dungeons.SharedMonsterList())
		UnitReference::GetUnitModelView(monster->objectId).If([&](UnitModelView &view) {
			view.PerformTick(monster->Position, deltaTime);
		});
}

void CombatLogPlayer::PerformSummonLogNode(SummonLogNode &node)
{
	UnitReference::GetUnitHpView(node.CasterId).If([&](UnitHpView &bar) { bar.PlaySctText(node.SctMessageInfo()); });
	// A caster who is not a SharedCharacter reaches SummonMinions as null.
	if(const Ref<CombatSceneRoot> root = CombatSceneRoot::Instance)
		root->SummonMinions(node.SummonedMonsters, dynamic_cast<const SharedCharacter *>(UnitReference::GetUnit(node.CasterId)));
}

// ---- Skills

/// A skill floats its name once: not again for the ticks of a channel, nor for what a relic adds.
static void ShowActiveSkillSct(const SkillActionLogNode &node)
{
	// The class type is compared exactly, since As also accepts the derived kinds of action node.
	if(node.GetClassType() != CombatLogNodeType::SkillAction || node.SkillType == SkillType::Attack ||
	   node.SkillType == SkillType::Passive)
		return;
	UnitReference::GetUnitHpView(node.CasterId).If([&](UnitHpView &bar) {
		bar.PlayActiveSkillSct(node.SkillUid, node.RelicLogNode ? node.RelicLogNode->SkillUid : 0);
	});
}

void CombatLogPlayer::PerformSkillActionLogNode(SkillActionLogNode &node)
{
	// These three are action nodes too, so they must be tested before the general case, or the end
	// of a cast would start a new one. They run even without a view update; only the start of a
	// skill depends on it.
	if(node.As<CompleteCastingLogNode>())
		PerformCompleteCasting(node);
	else if(node.As<CancelCastingLogNode>())
		PerformCancelCasting(node);
	else if(auto *invoke = node.As<SkillInvokeActionLogNode>())
		PerformSkillInvoke(*invoke);
	else if(_isCombatViewUpdate) {
		ShowActiveSkillSct(node);
		// With a casting time only the cast is shown here. The skill itself follows when its
		// CompleteCastingLogNode arrives.
		if(node.CastingTime)
			StartCasting(node);
		else
			PerformSkillActionNow(node);
	}
}

void CombatLogPlayer::StartCasting(SkillActionLogNode &node)
{
	const bool isCasting = node.SkillType == SkillType::Casting;
	// When the effect is refused, the bar does not start either.
	if((!isCasting && node.SkillType != SkillType::Channeling) || !StartCastingEffect(node))
		return;
	UnitReference::GetUnitHpView(node.CasterId).If([&](UnitHpView &bar) {
		// Milliseconds to seconds: a CastingTime of 1500 fills the bar in 1.5 seconds.
		const float seconds = float(node.CastingTime) * .001f;
		if(isCasting)
			bar.StartCasting(node.SkillUid, seconds);
		else
			bar.StartChanneling(node.SkillUid, seconds);
	});
}

bool CombatLogPlayer::StartCastingEffect(SkillActionLogNode &node)
{
	const Ref<UnitModelView> caster = UnitReference::GetUnitModelView(node.CasterId);
	// True, although nothing is played: the bar can run without a model.
	if(!caster)
		return true;
	const bool isCasting = node.SkillType == SkillType::Casting;
	if(isCasting) {
		// The elementals have a second way to do it.
		const std::string &key = GameDataManager::GetStringByUid(node.SkillUid);
		// Prefix and suffix may share a dot: "skill.adv.elemental.skill2.fire.1" passes both tests
		// and gives Casting2Start, while the same key ending in ".fire.2" gives CastingStart.
		const bool isSecond =
		    (key.starts_with("skill.adv.elemental.skill2.") || key.starts_with("skill.dgn.elemental.skill2.")) &&
		    (key.ends_with(".fire.1") || key.ends_with(".ice.1") || key.ends_with(".earth.1") || key.ends_with(".lightning.1"));
		caster->PlayActionAnimation(isSecond ? ActionType::Casting2Start : ActionType::CastingStart);
	}
	const std::string effect = TavroResourceHelper::GetCastingPlayableDirectorName(node.SkillAttribute());
	if(effect.empty())
		return true;
	const auto performer = GetCombatLogPerformer<StayingPlayablePerformer>();
	// Hold makes the performer turn the timeline's effects into lasting ones, which stay until
	// StopCastingEffect. A channel's effects keep their own duration.
	if(performer)
		performer->Perform(node.CasterId, effect, isCasting ? WrapMode::Hold : WrapMode::None);
	return bool(performer);
}

/// A skill without a timeline of its own looks like a plain blow or shot.
static std::string DirectorKeyOf(const SkillActionLogNode &node)
{
	// PerformCompleteCasting looks for running timelines by this key, so the same skill must give
	// the same key each time. Without a key of its own, range 1 means the blow and range 2 the
	// shot.
	const std::string key = node.PlayableDirectorName();
	if(!key.empty())
		return key;
	return UnitReference::GetUnitAttackRange(node.CasterId) >= 2 ? TavroResourceHelper::ProjectileAttackDirectorKey
	                                                             : TavroResourceHelper::AttackDirectorKey;
}

void CombatLogPlayer::PerformSkillActionNow(SkillActionLogNode &node)
{
	// The flag is tested again because PerformCompleteCasting gets here without looking at it. No
	// performer is then taken from the pool for nothing.
	const auto performer = _isCombatViewUpdate ? GetCombatLogPerformer<SkillActionPerformer>() : nullptr;
	if(!performer)
		return;
	if(node.SkillType == SkillType::Active)
		UnitReference::GetUnitHpView(node.CasterId).If([&](UnitHpView &bar) { bar.ActiveSkill(node.SkillUid); });
	performer->Perform(Keep(node), DirectorKeyOf(node));
}

void CombatLogPlayer::StopCastingEffect(SkillActionLogNode &node)
{
	// The key is derived from the attribute just as in StartCastingEffect; if the two differed,
	// the effect would not be found.
	StopPerformContinuousDirector(node.CasterId, TavroResourceHelper::GetCastingPlayableDirectorName(node.SkillAttribute()));
}

void CombatLogPlayer::PerformCompleteCasting(SkillActionLogNode &node)
{
	UnitReference::GetUnitHpView(node.CasterId).If([](UnitHpView &bar) { bar.CompleteCasting(); });
	if(const Ref<UnitModelView> caster = UnitReference::GetUnitModelView(node.CasterId)) {
		// The end of a channel starts nothing new: its running timelines are stopped. For a cast
		// this is the moment when the skill itself is performed.
		if(node.SkillType == SkillType::Channeling) {
			caster->PlayActionAnimation(ActionType::ChannelingEnd);
			return StopPlayingCombatLogPerformers(DirectorKeyOf(node), node.CasterId);
		}
		StopCastingEffect(node);
	}
	PerformSkillActionNow(node);
}

void CombatLogPlayer::PerformCancelCasting(SkillActionLogNode &node)
{
	// The bar is closed before the model is looked up, so it does not stay open for a caster
	// without one.
	UnitReference::GetUnitHpView(node.CasterId).If([](UnitHpView &bar) { bar.CompleteCasting(); });
	const Ref<UnitModelView> caster = UnitReference::GetUnitModelView(node.CasterId);
	if(!caster)
		return;
	if(node.SkillType == SkillType::Casting || node.SkillType == SkillType::Channeling)
		caster->PlayActionAnimation(ActionType::Interrupt);
	StopCastingEffect(node);
}

void CombatLogPlayer::PerformSkillInvoke(SkillInvokeActionLogNode &node)
{
	if(node.ResultType == GameData::SkillResult_Interrupted)
		return;
	// Bars and the enrage alert are brought up to date even when skills are not performed, hence
	// the test of the flag only further down.
	for(const ObjectId &unitId : {node.TargetId, node.CasterId})
		UnitReference::GetUnitHpView(unitId).If([](UnitHpView &bar) { bar.Invalidate(); });
	if(const Ref<CombatSceneRoot> root = CombatSceneRoot::Instance; root && TavroSkillHelper::IsCrazySkill(node.SkillUid))
		root->CombatViewManager().If([](CombatViewManager &manager) { manager.ShowEnrageAlertView(true); });
	if(!_isCombatViewUpdate)
		return;
	if(const auto performer = GetCombatLogPerformer<SkillInvokeActionPerformer>())
		performer->Perform(Keep(node), DirectorKeyOf(node));
}

void CombatLogPlayer::PerformSkillCompLogNode(SkillCompLogNode &node)
{
	const auto *interrupt = node.As<InterruptSkillCompLogNode>();
	// An attempt to interrupt that failed still shows its text, but leaves the target's cast
	// alone.
	const bool isInterrupted = interrupt && interrupt->IsSuccess;
	UnitReference::GetUnitHpView(node.TargetId).If([&](UnitHpView &bar) {
		bar.PlaySctText(node.SctMessageInfo());
		bar.Invalidate();
		if(isInterrupted)
			bar.CancelCasting();
	});
	const Ref<UnitModelView> target = UnitReference::GetUnitModelView(node.TargetId);
	if(!target)
		return;
	target->InvalidateUnitState();
	if(isInterrupted)
		target->PlayActionAnimation(ActionType::Interrupt);
}

void CombatLogPlayer::PerformDieLogNode(const ObjectId &unitId, uint64_t deltaTime)
{
	// The bar is told directly only when there is no model to play the death.
	if(const Ref<UnitModelView> view = UnitReference::GetUnitModelView(unitId))
		view->PerformDead(deltaTime);
	else
		UnitReference::GetUnitHpView(unitId).If([](UnitHpView &bar) { bar.PerformDead(); });
}

void CombatLogPlayer::PerformBossDeadForce()
{
	for(const SharedUnit *monster : DungeonManager::Instance().SharedMonsterList())
		PerformDieLogNode(monster->objectId, 0);
}

// ---- Timelines on one unit

bool CombatLogPlayer::PerformContinuousDirector(const ObjectId &targetId, const std::string &directorKey, WrapMode wrapMode)
{
	// Tested before a performer is taken: taking one removes it from the pool, and a refused one
	// would not come back.
	if(!targetId || directorKey.empty())
		return false;
	const auto performer = GetCombatLogPerformer<StayingPlayablePerformer>();
	return performer && performer->Perform(targetId, directorKey, wrapMode);
}

bool CombatLogPlayer::StopPerformContinuousDirector(const ObjectId &targetId, const std::string &directorKey)
{
	if(!targetId || directorKey.empty())
		return false;
	// This also finds a performer that is still loading; StopPerform then makes its timeline be
	// dropped on arrival. Only the newest match is stopped.
	const auto performer = GetPlayingCombatLogPerformer<StayingPlayablePerformer>(directorKey, targetId);
	if(performer)
		performer->StopPerform();
	return bool(performer);
}

bool CombatLogPlayer::PerformBossAppear(const ObjectId &targetId, const std::string &directorKey,
                                        StayingPlayablePerformer::OnReady callback)
{
	// True means that the request was accepted, not that the timeline has loaded. The callback
	// comes once it has.
	const auto performer = GetCombatLogPerformer<StayingPlayablePerformer>();
	return performer && performer->Perform(targetId, directorKey, WrapMode::None, std::move(callback));
}

// ---- Performers

void CombatLogPlayer::OnLoadTavroPlayablePerformer(const std::shared_ptr<TavroPlayablePerformer> &performer)
{
	// Taking the performer out first keeps it in the list once and makes it the newest, which
	// matters because searches start at the back. Expired entries go at the same time.
	std::erase_if(_loadingPerformers, [&](const auto &one) { return one.expired() || one.lock() == performer; });
	_loadingPerformers.push_back(performer);
}

void CombatLogPlayer::OnStartTavroPlayablePerformer(const std::shared_ptr<TavroPlayablePerformer> &performer)
{
	std::erase_if(_loadingPerformers, [&](const auto &one) { return one.expired() || one.lock() == performer; });
	// A performer that replays the timeline it still holds starts again without having completed,
	// so it may already be listed.
	if(std::ranges::find(_playingPerformers, performer) == _playingPerformers.end())
		_playingPerformers.push_back(performer);
}

void CombatLogPlayer::OnCompleteTavroPlayablePerformer(const std::shared_ptr<TavroPlayablePerformer> &performer)
{
	// The argument must not refer to an element of this list, as the erase would change it; the
	// caller passes a pointer of its own. An occupied performer is not pooled, and a second entry
	// in the pool would lend the same performer to two users.
	std::erase(_playingPerformers, performer);
	if(!performer->IsOccupied && std::ranges::find(_waitingPerformers, performer) == _waitingPerformers.end())
		_waitingPerformers.push_back(performer);
}

void CombatLogPlayer::StopPlayingCombatLogPerformers(const std::string &directorKey, const ObjectId &casterId)
{
	// A copy is walked, because stopping a performer can remove it from the list at once.
	for(const auto &performer : std::vector(_playingPerformers))
		if(performer->DirectorKey() == directorKey && performer->CasterId() == casterId)
			performer->StopPerform();
}

void CombatLogPlayer::StopAllPlayingCombatLogPerformers()
{
	const auto playing = _playingPerformers;
	for(size_t i = playing.size(); i-- > 0;)
		playing[i]->StopPerform();
}

// ---- Effects

std::string CombatLogPlayer::CreateAndShowVfx(Ref<UnitModelView> actor, Ref<UnitModelView> target,
                                              std::shared_ptr<const VfxBehaviour> input)
{
	if(!input || input->VfxAddressable.empty() || !actor)
		return {};
	// The effect may arrive synchronously, before its id is known here.
	auto arrived = std::make_shared<Ref<Object>>();
	const std::string id = AddressableManager::Instance().InstantiatePool(
	    input->VfxAddressable, 1, {}, true,
	    {this, [this, arrived](const std::string &, const std::string &handleId, Ref<Object> vfxGo) {
		     // If the object arrives later, its request is waiting in the map. If it arrives
		     // during InstantiatePool, there is no request yet, so it is put aside in `arrived`
		     // and shown below, once the id is known.
		     const auto request = _vfxRequests.extract(handleId);
		     if(request)
			     ShowVfx(handleId, request.mapped(), vfxGo);
		     else
			     *arrived = vfxGo;
	     }});
	if(*arrived)
		ShowVfx(id, {actor, target, input}, *arrived);
	else
		_vfxRequests[id] = {actor, target, input};
	return id;
}

void CombatLogPlayer::ShowVfx(const std::string &id, const VfxInstanceInfo &request, Ref<Object> vfxGo)
{
	VfxPilot &pilot = vfxGo->Require<VfxPilot>();
	// Pooled objects are used again, so the pilot is cleared before Init.
	pilot.Reset();
	// A lasting effect that was hidden while it was loading has lost its input.
	if(!request.Input || !pilot.Init(id, request.Actor, request.Target, request.Input)) {
		if(request.Input)
			TavroLog::LogError("Failed to init VfxPilot. : " + id);
		return AddressableManager::Instance().Destroy(vfxGo);
	}
	// A negative duration marks a lasting effect. Only these are registered, so HideVfx leaves the
	// others alone.
	if(request.Input->Duration < 0 && !_stayingVfxPilots.emplace(id, pilot).second)
		TavroLog::LogError("vfxId is duplicated. : {0} / {1}", id, float(GameTime::RealNow));
	pilot.ShowVfx();
}

bool CombatLogPlayer::HideVfx(const std::string &vfxId)
{
	if(const auto request = _vfxRequests.find(vfxId);
	   request != _vfxRequests.end() && request->second.Input && request->second.Input->Duration < 0) {
		// The entry must stay in the map: without it the arriving object would be put aside by the
		// callback and neither shown nor given back. With the input gone, ShowVfx returns it to
		// the pool.
		request->second.Input = nullptr;
		return false;
	}
	const auto staying = _stayingVfxPilots.extract(vfxId);
	if(!staying)
		return false;
	staying.mapped().If([](VfxPilot &pilot) { pilot.HideVfx(); });
	return true;
}

// ---- Chains

void CombatLogPlayer::AddChainAnchor(const std::string &chainKey, Ref<Object> chainAnchor)
{
	if(chainAnchor)
		_chainAnchors[chainKey].push_back(chainAnchor);
}

void CombatLogPlayer::RemoveChainAnchor(const std::string &chainKey, Ref<Object> chainAnchor)
{
	const auto chain = _chainAnchors.find(chainKey);
	if(chain == _chainAnchors.end())
		return;
	auto &anchors = chain->second;
	// Only the first match goes, so an anchor added twice remains once.
	if(const auto found = std::ranges::find(anchors, chainAnchor); found != anchors.end())
		anchors.erase(found);
	if(anchors.empty())
		_chainAnchors.erase(chain);
}

Ref<Object> CombatLogPlayer::GetLastChainAnchor(const std::string &chainKey, int &chainCount) const
{
	const auto chain = _chainAnchors.find(chainKey);
	// The count is set in every case. With two anchors it is 2 and the second is returned; once
	// that is removed, it is 1 and the first is returned.
	chainCount = chain == _chainAnchors.end() ? 0 : int(chain->second.size());
	return chainCount ? chain->second.back() : nullptr;
}

// ---- Shakes

std::shared_ptr<ShakeInstance> CombatLogPlayer::StartShakingCamera(const CameraShakeBehaviour &input)
{
	if(input.ShakeParams.Strength == 0)
		return nullptr;
	return Shake(input.ShakerIndex, input.Priority, input.ShakeParams, input.TerminatePreviousShake);
}

std::shared_ptr<ShakeInstance> CombatLogPlayer::StartShakingCamera(int shakerIndex, int priority,
                                                                   const ShakeParameters &parameters)
{
	// Other types are refused here. A one-shot replaces shakes of equal or lower priority.
	return parameters.Type == ShakeType::OneShot ? Shake(shakerIndex, priority, parameters, true) : nullptr;
}

std::shared_ptr<ShakeInstance> CombatLogPlayer::Shake(int shakerIndex, int priority, const ShakeParameters &parameters,
                                                      bool terminatePrevious)
{
	const Ref<Shaker> shaker = Shaker::Find(shakerIndex);
	if(!shaker)
		return nullptr;
	// This must precede the test below. If 5 and 10 are listed, a new shake of 10 ends both and
	// starts; if 20 is listed, it is refused. Without termination, shakes of equal priority run
	// side by side.
	if(terminatePrevious)
		TerminateShakeInstances(shakerIndex, priority);
	auto &shakes = _shakes[shakerIndex];
	if(std::ranges::any_of(shakes, [=](const auto &one) { return one->Priority > priority; }))
		return nullptr;
	const auto shake = shaker->Shake(parameters);
	shake->Priority = priority;
	shakes.push_back(shake);
	return shake;
}

void CombatLogPlayer::TerminateShakeInstances(int shakerIndex, int priority)
{
	std::erase_if(_shakes[shakerIndex], [=](const auto &shake) {
		if(shake->Priority > priority)
			return false;
		if(!shake->IsFinished()) {
			shake->Stop(0);
			shake->Advance(.01f);
		}
		return true;
	});
}

void CombatLogPlayer::StopShakingCamera(const std::shared_ptr<ShakeInstance> &instance, const CameraShakeBehaviour &input)
{
	// Removed before the fade-out, so a shake that is fading no longer holds back those of lower
	// priority. The instance may be null if the start was refused.
	std::erase(_shakes[input.ShakerIndex], instance);
	if(instance && !instance->IsFinished())
		instance->Stop(input.FadeOutOnLeave ? input.ShakeParams.FadeOut : 0);
}

} // namespace Tavro
