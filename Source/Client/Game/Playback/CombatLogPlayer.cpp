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
	auto *tick = dungeonLogNode->CombatLogNode ? dungeonLogNode->CombatLogNode->As<TickLogNode>() : nullptr;
	if(!tick)
		return 0;
	_isCombatViewUpdate = isCombatViewUpdate;
	_step = dungeonLogNode;
	TraverseCombatLogNode(*tick, 0, tick->DeltaTime);
	_step = nullptr;
	return tick->DeltaTime;
}

void CombatLogPlayer::TraverseCombatLogNode(Tavro::CombatLogNode &node, int step, uint64_t deltaTime)
{
	// A peer could nest nodes until the stack ends.
	if(step > 1024)
		return;
	// What goes wrong with one of them is told, and the fight goes on.
	World::Guard("a node of the combat log", [&] { PerformCombatLogNode(node, deltaTime); });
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
	if(auto *summon = node.As<SummonLogNode>())
		PerformSummon(*summon);
	else if(auto *action = node.As<SkillActionLogNode>())
		PerformSkillAction(*action);
	else if(auto *result = node.As<SkillCompLogNode>())
		PerformSkillComp(*result);
	else if(auto *death = node.As<DieLogNode>())
		PerformDead(death->DeadUnitId, deltaTime);
	else if(node.As<TickLogNode>())
		PerformTick(deltaTime);
}

void CombatLogPlayer::PerformTick(uint64_t deltaTime)
{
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

void CombatLogPlayer::PerformSummon(SummonLogNode &node)
{
	UnitReference::GetUnitHpView(node.CasterId).If([&](UnitHpView &bar) { bar.PlaySctText(node.SctMessageInfo()); });
	if(const Ref<CombatSceneRoot> root = CombatSceneRoot::Instance)
		root->SummonMinions(node.SummonedMonsters, dynamic_cast<const SharedCharacter *>(UnitReference::GetUnit(node.CasterId)));
}

// ---- Skills

/// What a caster's bar shows of it.
static void ShowOnBar(const SkillActionLogNode &node)
{
	const Ref<UnitHpView> bar = UnitReference::GetUnitHpView(node.CasterId);
	if(!bar)
		return;
	if(node.SkillType != SkillType::Attack && node.SkillType != SkillType::Passive)
		bar->PlayActiveSkillSct(node.SkillUid, node.RelicLogNode ? node.RelicLogNode->SkillUid : 0);
	const float seconds = float(node.CastingTime) * .001f;
	if(node.CastingTime && node.SkillType == SkillType::Casting)
		bar->StartCasting(node.SkillUid, seconds);
	else if(node.CastingTime && node.SkillType == SkillType::Channeling)
		bar->StartChanneling(node.SkillUid, seconds);
	else if(!node.CastingTime && node.SkillType == SkillType::Active)
		bar->ActiveSkill(node.SkillUid);
}

void CombatLogPlayer::PerformSkillAction(SkillActionLogNode &node)
{
	if(node.As<CompleteCastingLogNode>())
		CompleteCasting(node);
	else if(node.As<CancelCastingLogNode>())
		CancelCasting(node);
	else if(auto *invoke = node.As<SkillInvokeActionLogNode>())
		PerformSkillInvoke(*invoke);
	else {
		ShowOnBar(node);
		if(_isCombatViewUpdate)
			node.CastingTime ? StartCasting(node) : PerformSkillActionNow(node);
	}
}

void CombatLogPlayer::StartCasting(SkillActionLogNode &node)
{
	const Ref<UnitModelView> caster = UnitReference::GetUnitModelView(node.CasterId);
	const bool isCasting = node.SkillType == SkillType::Casting;
	if(!caster || (!isCasting && node.SkillType != SkillType::Channeling))
		return;
	if(isCasting) {
		// The elementals have a second way to do it.
		const std::string &key = GameDataManager::GetStringByUid(node.SkillUid);
		const bool isSecond =
		    (key.starts_with("skill.adv.elemental.skill2.") || key.starts_with("skill.dgn.elemental.skill2.")) &&
		    (key.ends_with(".fire.1") || key.ends_with(".ice.1") || key.ends_with(".earth.1") || key.ends_with(".lightning.1"));
		caster->PlayActionAnimation(isSecond ? ActionType::Casting2Start : ActionType::CastingStart);
	}
	const std::string effect = TavroResourceHelper::GetCastingPlayableDirectorName(node.SkillAttribute());
	if(effect.empty())
		return;
	if(const auto performer = GetCombatLogPerformer<StayingPlayablePerformer>())
		performer->Perform(node.CasterId, effect, isCasting ? WrapMode::Hold : WrapMode::None);
}

/// A skill without a timeline of its own looks like a plain blow or shot.
static std::string DirectorKeyOf(const SkillActionLogNode &node)
{
	const std::string key = node.PlayableDirectorName();
	if(!key.empty())
		return key;
	return UnitReference::GetUnitAttackRange(node.CasterId) >= 2 ? TavroResourceHelper::ProjectileAttackDirectorKey
	                                                             : TavroResourceHelper::AttackDirectorKey;
}

void CombatLogPlayer::PerformSkillActionNow(SkillActionLogNode &node)
{
	if(!_isCombatViewUpdate)
		return;
	if(const auto performer = GetCombatLogPerformer<SkillActionPerformer>())
		performer->Perform(Keep(node), DirectorKeyOf(node));
}

void CombatLogPlayer::StopCastingEffect(SkillActionLogNode &node)
{
	StopPerformContinuousDirector(node.CasterId, TavroResourceHelper::GetCastingPlayableDirectorName(node.SkillAttribute()));
}

void CombatLogPlayer::CompleteCasting(SkillActionLogNode &node)
{
	UnitReference::GetUnitHpView(node.CasterId).If([](UnitHpView &bar) { bar.CompleteCasting(); });
	if(const Ref<UnitModelView> caster = UnitReference::GetUnitModelView(node.CasterId)) {
		if(node.SkillType == SkillType::Channeling) {
			caster->PlayActionAnimation(ActionType::ChannelingEnd);
			return StopPlayingCombatLogPerformers(DirectorKeyOf(node), node.CasterId);
		}
		StopCastingEffect(node);
	}
	PerformSkillActionNow(node);
}

void CombatLogPlayer::CancelCasting(SkillActionLogNode &node)
{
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
	for(const ObjectId &unitId : {node.TargetId, node.CasterId})
		UnitReference::GetUnitHpView(unitId).If([](UnitHpView &bar) { bar.Invalidate(); });
	if(node.ResultType == GameData::SkillResult_Interrupted)
		return;
	if(const Ref<CombatSceneRoot> root = CombatSceneRoot::Instance; root && TavroSkillHelper::IsCrazySkill(node.SkillUid))
		root->CombatViewManager().If([](CombatViewManager &manager) { manager.ShowEnrageAlertView(true); });
	if(!_isCombatViewUpdate)
		return;
	if(const auto performer = GetCombatLogPerformer<SkillInvokeActionPerformer>())
		performer->Perform(Keep(node), DirectorKeyOf(node));
}

/// A blow is written in the colour of its skill's element.
static SctMessageInfo FloatingText(SkillCompLogNode &node)
{
	static constexpr const char *colors[] = {"", "#ff9c50", "#90d8ff", "#e0b878", "#fff070", "#fffbd0", "#cfa0ff"};
	SctMessageInfo text = node.SctMessageInfo();
	if(text.SctMessageType != SctMessageType::Damage && text.SctMessageType != SctMessageType::DamageCritical)
		return text;
	const auto *action = node.GetCombatLogNodesInParents<SkillActionLogNode>();
	const size_t element = action ? size_t(action->SkillAttribute()) : 0;
	if(element && element < std::size(colors))
		text.MainMessage = std::string("<color=") + colors[element] + ">" + text.MainMessage + "</color>";
	return text;
}

void CombatLogPlayer::PerformSkillComp(SkillCompLogNode &node)
{
	const auto *interrupt = node.As<InterruptSkillCompLogNode>();
	const bool isInterrupted = interrupt && interrupt->IsSuccess;
	UnitReference::GetUnitHpView(node.TargetId).If([&](UnitHpView &bar) {
		bar.PlaySctText(FloatingText(node));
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

void CombatLogPlayer::PerformDead(const ObjectId &unitId, uint64_t deltaTime)
{
	if(const Ref<UnitModelView> view = UnitReference::GetUnitModelView(unitId))
		view->PerformDead(deltaTime);
	else
		UnitReference::GetUnitHpView(unitId).If([](UnitHpView &bar) { bar.PerformDead(); });
}

void CombatLogPlayer::PerformBossDeadForce()
{
	for(const SharedUnit *monster : DungeonManager::Instance().SharedMonsterList())
		PerformDead(monster->objectId, 0);
}

// ---- Timelines on one unit

bool CombatLogPlayer::PerformContinuousDirector(const ObjectId &targetId, const std::string &directorKey, WrapMode wrapMode)
{
	if(!targetId || directorKey.empty())
		return false;
	const auto performer = GetCombatLogPerformer<StayingPlayablePerformer>();
	return performer && performer->Perform(targetId, directorKey, wrapMode);
}

bool CombatLogPlayer::StopPerformContinuousDirector(const ObjectId &targetId, const std::string &directorKey)
{
	if(!targetId || directorKey.empty())
		return false;
	const auto performer = GetPlayingCombatLogPerformer<StayingPlayablePerformer>(directorKey, targetId);
	if(performer)
		performer->StopPerform();
	return bool(performer);
}

bool CombatLogPlayer::PerformBossAppear(const ObjectId &targetId, const std::string &directorKey,
                                        StayingPlayablePerformer::OnReady callback)
{
	const auto performer = GetCombatLogPerformer<StayingPlayablePerformer>();
	return performer && performer->Perform(targetId, directorKey, WrapMode::None, std::move(callback));
}

// ---- Performers

void CombatLogPlayer::OnLoadTavroPlayablePerformer(const std::shared_ptr<TavroPlayablePerformer> &performer)
{
	std::erase_if(_loadingPerformers, [&](const auto &one) { return one.expired() || one.lock() == performer; });
	_loadingPerformers.push_back(performer);
}

void CombatLogPlayer::OnStartTavroPlayablePerformer(const std::shared_ptr<TavroPlayablePerformer> &performer)
{
	std::erase_if(_loadingPerformers, [&](const auto &one) { return one.expired() || one.lock() == performer; });
	if(std::ranges::find(_playingPerformers, performer) == _playingPerformers.end())
		_playingPerformers.push_back(performer);
}

void CombatLogPlayer::OnCompleteTavroPlayablePerformer(const std::shared_ptr<TavroPlayablePerformer> &performer)
{
	std::erase(_playingPerformers, performer);
	if(!performer->IsOccupied && std::ranges::find(_waitingPerformers, performer) == _waitingPerformers.end())
		_waitingPerformers.push_back(performer);
}

void CombatLogPlayer::StopPlayingCombatLogPerformers(const std::string &directorKey, const ObjectId &casterId)
{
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
	// It may come inside the call, before its id is known here.
	auto arrived = std::make_shared<Ref<Object>>();
	const std::string id = AddressableManager::Instance().InstantiatePool(
	    input->VfxAddressable, 1, {}, true,
	    {this, [this, arrived](const std::string &, const std::string &handleId, Ref<Object> vfxGo) {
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

void CombatLogPlayer::ShowVfx(const std::string &id, const Request &request, Ref<Object> vfxGo)
{
	// Of those that would stay for good, the ended ones were forgotten meanwhile.
	VfxPilot &pilot = vfxGo->Require<VfxPilot>();
	pilot.Reset();
	if(!request.Input || !pilot.Init(id, request.Actor, request.Target, request.Input)) {
		if(request.Input)
			TavroLog::LogError("Failed to init VfxPilot. : " + id);
		return AddressableManager::Instance().Destroy(vfxGo);
	}
	if(request.Input->Duration < 0)
		_stayingVfxPilots[id] = pilot;
	pilot.Show();
}

bool CombatLogPlayer::HideVfx(const std::string &vfxId)
{
	if(const auto request = _vfxRequests.find(vfxId);
	   request != _vfxRequests.end() && request->second.Input && request->second.Input->Duration < 0) {
		request->second.Input = nullptr;
		return true;
	}
	const auto staying = _stayingVfxPilots.extract(vfxId);
	if(!staying)
		return false;
	staying.mapped().If([](VfxPilot &pilot) { pilot.Hide(); });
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
	if(const auto found = std::ranges::find(anchors, chainAnchor); found != anchors.end())
		anchors.erase(found);
	if(anchors.empty())
		_chainAnchors.erase(chain);
}

Ref<Object> CombatLogPlayer::GetLastChainAnchor(const std::string &chainKey, int &chainCount) const
{
	const auto chain = _chainAnchors.find(chainKey);
	chainCount = chain == _chainAnchors.end() ? 0 : int(chain->second.size());
	return chainCount ? chain->second.back() : nullptr;
}

// ---- Shakes

std::shared_ptr<ShakeInstance> CombatLogPlayer::StartShakingCamera(const CameraShakeBehaviour &input)
{
	return Shake(input.ShakerIndex, input.Priority, input.ShakeParams, input.TerminatePreviousShake);
}

std::shared_ptr<ShakeInstance> CombatLogPlayer::StartShakingCamera(int shakerIndex, int priority,
                                                                   const ShakeParameters &parameters)
{
	return parameters.Type == ShakeType::OneShot ? Shake(shakerIndex, priority, parameters, true) : nullptr;
}

std::shared_ptr<ShakeInstance> CombatLogPlayer::Shake(int shakerIndex, int priority, const ShakeParameters &parameters,
                                                      bool terminatePrevious)
{
	const Ref<Shaker> shaker = Shaker::Find(shakerIndex);
	if(!shaker)
		return nullptr;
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
	std::erase(_shakes[input.ShakerIndex], instance);
	if(instance && !instance->IsFinished())
		instance->Stop(input.FadeOutOnLeave ? input.ShakeParams.FadeOut : 0);
}

} // namespace Tavro
