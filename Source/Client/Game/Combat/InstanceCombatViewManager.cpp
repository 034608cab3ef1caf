#include "InstanceCombatViewManager.h"

#include "Client/Game/Combat/CameraRay.h"
#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Playback/CombatLogPlayer.h"
#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/User.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Combat/CombatHpView.h"
#include "Client/UI/Combat/Records/CombatRecordPopup.h"
#include "Client/UI/Combat/Records/InstanceCombatRecordBar.h"
#include "Client/UI/Instances/BossHpView.h"
#include "Client/UI/Instances/InstanceRewardPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "GameDataManager/Tables/GameDataManager.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(InstanceCombatViewManager, SpecialCombatViewManager)
DESCRIBE(RaidCombatViewManager, CombatViewManager)

void InstanceCombatViewManager::Init()
{
	SpecialCombatViewManager::Init();
	// A party that surrounds one large boss needs more room than one on the road.
	CameraRay.If([](Tavro::CameraRay &camera) { camera.Owner().SetLocalPosition(camera.Owner().LocalPosition() * 1.3f); });
}

bool InstanceCombatViewManager::InitUiView(Ref<Object> uiCanvasGo)
{
	if(!SpecialCombatViewManager::InitUiView(uiCanvasGo))
		return false;
	_instanceProcessId = Dm().CurInstanceProcessId();
	InstanceCombatRecordBar = uiCanvasGo->Below<Tavro::InstanceCombatRecordBar>(true);
	BossHpView = uiCanvasGo->Below<Tavro::BossHpView>(true);
	Fill(InstanceCombatRecordBar);
	BossHpView.If([](Tavro::BossHpView &bar) {
		bar.Init();
		bar.Hide();
	});
	return true;
}

const ArtAreaInfoSpec *InstanceCombatViewManager::GetAreaInfo() const
{
	return User().InstanceAreaInfo();
}

void InstanceCombatViewManager::PlayStageBgm(const ArtAreaInfoSpec *)
{
	SoundManager::Instance().PlayBgm("Snd_BGM_BossBattle");
}

// ---- The fight

void InstanceCombatViewManager::OnDungeonStateChanged(DungeonState current, DungeonState previous)
{
	// Somebody else has struck the last blow at a boss that many fight.
	if(current == DungeonState::FinishStageByOther)
		CombatLogPlayer::Instance().PerformBossDeadForce();
	SpecialCombatViewManager::OnDungeonStateChanged(current, previous);
}

void InstanceCombatViewManager::EnterStage()
{
	SpecialCombatViewManager::EnterStage();
	_instanceProcessId = Dm().CurInstanceProcessId();
	Fill(InstanceCombatRecordBar);
}

std::optional<uint64_t> InstanceCombatViewManager::FindBoss() const
{
	const auto &process = User().TryingInstanceProcess;
	if(!process)
		return 0;
	const uint64_t stage = process->StageUid();
	switch(process->DungeonType()) {
	case DCT_Labyrinth:
		return BossOf(GameDataManager::GetData<InstanceLabyrinthInfoSpec>(stage));
	case DCT_Bastion:
		return BossOf(GameDataManager::GetData<InstanceBastionInfoSpec>(stage));
	case DCT_Chapter:
		return BossOf(GameDataManager::GetData<InstanceChapterInfoSpec>(stage));
	case DCT_Mine:
		return BossOf(GameDataManager::GetData<InstanceMineInfoSpec>(stage));
	default:
		return WrongCriteriaType(*process);
	}
}

uint64_t InstanceCombatViewManager::WrongCriteriaType(const DBInstanceProcess &process)
{
	TavroLog::LogError("InstanceDungeon criteriaType error : {0}", NamesOf<DungeonCriteriaType>().NameOf(process.DungeonType()));
	return 0;
}

void InstanceCombatViewManager::InitMonsters()
{
	const auto bossUid = FindBoss();
	if(!bossUid)
		return;
	const auto monsters = Dm().SharedMonsterList();
	CombatModelView.If([&](Tavro::CombatModelView &view) { view.SetMonsterList(monsters, HidesBossOnLoad()); });
	CombatHpView.If([&](Tavro::CombatHpView &bars) {
		bars.InitMonsterList(monsters, *bossUid);
		if(const auto &run = User().TryingInstanceProcess)
			bars.SetAffixList({run->Affix1(), run->Affix2(), run->Affix3(), run->Affix4()});
	});
}

void InstanceCombatViewManager::OpenCombatRecordPopup()
{
	SetActive(InstanceCombatRecordBar, true);
	if(_instanceCombatRecordPopup)
		return;
	_instanceCombatRecordPopup = UIManager::Instance()->OpenPopup<InstanceCombatRecordPopup>();
	_instanceCombatRecordPopup.If([this](InstanceCombatRecordPopup &popup) {
		popup.Init(CombatRecorder);
		// The result has led here and is closed: there is nothing left to see.
		popup.SetCloseCallback({this, [this] {
			                        if(IsOver() && !UIManager::Instance()->IsModalOpened<InstanceRewardPopup>())
				                        MoveToWorldmap();
		                        }});
	});
}

// ---- Its end

void InstanceCombatViewManager::GetStageReward()
{
	const auto show = [this](const Protocol::ResInstanceFinish &answer) {
		User().SetRecentInstanceDungeonResult(CombatResult);
		OnFinish(answer.InstanceProcess(), answer.Skills()).If([&](InstanceRewardPopup &popup) {
			popup.Invalidate(answer, CombatResult == DungeonState::Win);
			popup.SetCloseCallback({this, [this] { SetActive(InstanceCombatRecordBar, !HasLeft()); }});
		});
	};
	const auto hasWon = [](const auto &answer) { return HasWon(answer.InstanceProcess()); };
	if(const auto reply = AwaitResult<Protocol::ResInstanceFinish>(show, hasWon, "Fail to OnInstanceFinish"))
		User().InstanceFinish(User().CharacterId, _instanceProcessId, *reply);
}

bool InstanceCombatViewManager::HasWon(const DBInstanceProcess &process)
{
	// Each floor of a labyrinth but the last leads to the next.
	const auto &tried = User().TryingInstanceProcess;
	return process.Complete() || (tried && process.StageUid() != tried->StageUid());
}

Ref<InstanceRewardPopup> InstanceCombatViewManager::OnFinish(const DBInstanceProcess &process,
                                                             const google::protobuf::RepeatedPtrField<DBSkill> &skills)
{
	PlaySctGoldAndExp(process.GoldDelta(), 0, 0);
	if(std::any_of(skills.begin(), skills.end(),
	               [](const DBSkill &skill) { return bool(TavroSkillHelper::GetSuccessionMaterial(&skill)); }))
		Toast("lang.toast.skill.succession.info");
	const auto popup = UIManager::Instance()->OpenPopup<InstanceRewardPopup>();
	popup.If([](InstanceRewardPopup &result) { result.SetStageName(User().GetTryingInstanceStageName()); });
	// The bar is the only other way out.
	SetActive(InstanceCombatRecordBar, !popup);
	return popup;
}

void InstanceCombatViewManager::RequestStop()
{
	// No `Errand`: the dungeon's proxy sends this one, and reports only its answer.
	Dm().StopInstance(User().CharacterId, Dm().CurInstanceProcessId(),
	                  {this, [this](const Protocol::ResInstanceStop &) { OnStopped(); }});
}

void InstanceCombatViewManager::PutAway()
{
	// After the first mine is a good moment to ask what the player thinks of the game.
	constexpr std::string_view wasAsked = "LIVE_REVIEW_SHOWN";
	if(const auto &run = User().TryingInstanceProcess;
	   run && run->DungeonType() == DCT_Mine && !User().GetUserInfoLong(wasAsked)) {
		QornSDKManager::ShowReviewPopup();
		User().SetUserInfo(wasAsked, int64_t{1});
	}
	SetActive(InstanceCombatRecordBar, false);
	_instanceCombatRecordPopup.If([](InstanceCombatRecordPopup &popup) { popup.Close(); });
	CombatLogPlayer::Instance().StopAllPlayingCombatLogPerformers();
}

} // namespace Tavro
