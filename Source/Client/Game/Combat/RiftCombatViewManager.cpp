#include "RiftCombatViewManager.h"

#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/User/User.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Combat/CombatHpView.h"
#include "Client/UI/Instances/InstanceRewardPopup.h"
#include "Client/UI/Instances/RiftBuffView.h"
#include "Client/UI/Instances/RiftJoinView.h"
#include "Client/UI/Instances/RiftPartyDamageSection.h"
#include "Client/UI/Instances/RiftRankView.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Rendering/Letters.h"
#include "Rules/Instances.h"
#include "Utils/TavroLog.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(RiftCombatViewManager, InstanceCombatViewManager)

bool RiftCombatViewManager::InitUiView(Ref<Object> uiCanvasGo)
{
	if(!InstanceCombatViewManager::InitUiView(uiCanvasGo))
		return false;
	RiftRankView = uiCanvasGo->Below<DynamicRiftRankView>(true);
	RiftBuffView = uiCanvasGo->Below<Tavro::RiftBuffView>(true);
	RiftJoinView = uiCanvasGo->Below<Tavro::RiftJoinView>(true);
	RiftPartyDamage = uiCanvasGo->Below<RiftPartyDamageSection>(true);
	RiftRankView.If([](DynamicRiftRankView &ranking) { ranking.Init(); });
	Fill(RiftBuffView);
	SetActive(RiftRankView, false);
	SetActive(RiftBuffView, false);
	SetActive(RiftJoinView, false);
	RiftPartyDamage.If([](RiftPartyDamageSection &section) { section.Hide(); });
	return true;
}

int RiftCombatViewManager::GetBossHpStackCount(uint64_t bossUid) const
{
	const auto rift = User().GetLastRift();
	return GameDataManager::GetData<MonsterInfoSpec>(bossUid) ? GetBarCount(rift ? *rift : DBInstanceRift::default_instance())
	                                                          : 0;
}

Tavro::SceneType RiftCombatViewManager::GetBgSceneType(const ArtAreaInfoSpec *areaInfoSpec) const
{
	return areaInfoSpec ? InstanceCombatViewManager::GetBgSceneType(areaInfoSpec) : Tavro::SceneType::CombatBgRiftPlain;
}

void RiftCombatViewManager::PlayStageBgm(const ArtAreaInfoSpec *)
{
	SoundManager::Instance().PlayBgm("Snd_BGM_CrackFight");
}

std::optional<uint64_t> RiftCombatViewManager::FindBoss() const
{
	const auto stage = Dm().SharedStage();
	return BossOf(stage ? GameDataManager::GetData<InstanceRiftInfoSpec>(stage->uid) : nullptr);
}

void RiftCombatViewManager::InitMonsters()
{
	InstanceCombatViewManager::InitMonsters();
	// A rift has no affixes.
	CombatHpView.If([](Tavro::CombatHpView &bars) { bars.SetAffixList({}); });
	UpdateRiftBuff();
}

void RiftCombatViewManager::EnterCombat()
{
	InitMonsters();
	InstanceCombatViewManager::EnterCombat();
}

// ---- The others

uint64_t RiftCombatViewManager::ApplyDungeonStateResult(const Step &result)
{
	if(result && !IsOver()) {
		Fill(RiftRankView);
		TraverseRiftOnlyLogNode(result->CombatLogNode, 0);
	}
	return InstanceCombatViewManager::ApplyDungeonStateResult(result);
}

void RiftCombatViewManager::TraverseRiftOnlyLogNode(const CombatLogNode *logNode, int step)
{
	if(!logNode || step > DeepestStep)
		return;
	PerformRiftOnlyLogNode(*logNode);
	for(const CombatLogNode *child : logNode->Childs)
		if(child == logNode)
			TavroLog::LogError("logNode == childLogNode");
		else
			TraverseRiftOnlyLogNode(child, step + 1);
}

void RiftCombatViewManager::PerformRiftOnlyLogNode(const CombatLogNode &logNode)
{
	if(const auto *entry = dynamic_cast<const PartyMemberDungeonEnterLogNode *>(&logNode)) {
		Fill(RiftJoinView, Lang("lang.rift.desc.challenge.welcome", Letters::Plain(entry->Nickname)),
		     Lang("lang.rift.desc.challenge.buff"));
		ShowRiftBuffEffect(entry->Nickname);
		UpdateRiftBuff();
	}
	else if(const auto *sum = dynamic_cast<const CumulativeDamageLogNode *>(&logNode); sum && sum->DBId != User().CharacterId) {
		Fill(RiftPartyDamage, sum->DBId, sum->Damage);
		UpdateRiftBuff();
	}
}

void RiftCombatViewManager::ShowRiftBuffEffect(const std::string &nickName)
{
	for(const auto &member : User().MemberInfos)
		if(CombatModelView && member->HasCharacter() && member->Character().Nickname() == nickName)
			CombatModelView->ShowRiftBuffEffect(member->Character().Dbid());
}

void RiftCombatViewManager::UpdateRiftBuff()
{
	if(const auto dungeon = std::dynamic_pointer_cast<SharedDungeon>(Dm().Dungeon()); dungeon && RiftBuffView)
		RiftBuffView->SetBuffList(dungeon->PartyBuffList);
}

// ---- Its end

void RiftCombatViewManager::GetStageReward()
{
	CombatModelView.If([](Tavro::CombatModelView &view) { view.InvalidateMonstersState(); });
	const auto show = [this](const Protocol::ResInstanceRiftFinish &answer) {
		OnFinish(answer.InstanceProcess(), answer.Skills()).If([&](InstanceRewardPopup &popup) {
			popup.Invalidate(answer, CombatResult == DungeonState::Win);
			popup.SetVictoryTitleKey("lang.rift.clear");
			SetActive(popup.RiftRankView, HasSeenEnd());
		});
		SetActive(RiftRankView, false);
	};
	const auto hasWon = [](const auto &answer) { return HasWon(answer.InstanceProcess()); };
	if(const auto reply = AwaitResult<Protocol::ResInstanceRiftFinish>(show, hasWon, "Fail to OnInstanceFinish"))
		User().InstanceRiftFinish(User().CharacterId, _instanceProcessId, *reply);
}

void RiftCombatViewManager::RequestStop()
{
	if(const auto reply = _stop.Begin<Protocol::ResInstanceRiftStop>([this](const auto &) { OnStopped(); }))
		User().InstanceRiftStop(User().CharacterId, Dm().CurInstanceProcessId(), Dm().CurDungeonKey(), *reply);
}

} // namespace Tavro
