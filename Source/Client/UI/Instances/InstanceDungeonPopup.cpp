#include "InstanceDungeonPopup.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/User.h"
#include "Client/Managers/SoundManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Combat/CombatSettingPopup.h"
#include "Client/UI/Combat/Records/DungeonMemberState.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Instances/LabyrinthStageListPopup.h"
#include "Client/UI/Instances/MineGradeListPopup.h"
#include "Client/UI/Models/ModelRenderTexture.h"
#include "Client/UI/Rankings/WorldBossRankingPopup.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SkillItemSlot.h"
#include "Client/UI/Slots/AffixItemSlot.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "Client/UI/World/MapNode.h"
#include "Engine/Time/GameTime.h"
#include "Engine/UI/StageView.h"
#include "Utils/PlatformLog.h"
#include "Utils/ReadNumber.h"
#include "Utils/TavroTime.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;
using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(InstanceDungeonPopup, Component, Body, ModelView, Title, Grade, RemainTime, DefaultBanner, MythrilBanner,
         WorldBossBanner, RiftBanner, HpBarObject, HpSlider, HpCaption, BossInfo, SkillSlots, WorldbossBlockNotice, Affixes,
         AffixSlots, MemberInfos, Members, ScoreSection, TodayBestScore, BestScore, RewardChapter, MainReward, SubReward,
         RewardParty, PartyReward, MythrilWeeklyObject, MythrilWeeklyReward, MythrilBonusObject, MythrilBonus, RewardWorld,
         WorldRewardCaption, WorldRewards, ListButton, ListButtonCaption, RankButton, ChallengeButton, ChallengeButtonCaption,
         PaidChallengeButton, OnChallengeButton, OnChallengeButtonDisabled, OnCloseButton, OnInfoButton, OnStageList,
         OnRankingList, OnClickSkillInfoButton, OnGuideButton)

static void LogRefusal(ErrorCode code)
{
	TavroLog::LogError("Fail to challenge : {0}", ResponseInfo::ErrorCode_Name(code));
}

void InstanceDungeonPopup::OnCreate()
{
	_around.EnterEnvironment();
	// A new week may begin while the player looks at a mine.
	User().OnCharacterUpdate.Add({this, [this](const auto &) { ShowMythrilLimit(); }});
}

void InstanceDungeonPopup::OnDestroy()
{
	_modelRender.If([](ModelRenderTexture &renderer) { renderer.Dispose(); });
	_around.Restore();
}

int InstanceDungeonPopup::StageIndexFromUid(uint64_t uid)
{
	const std::string &key = GameDataManager::GetStrByUid(uid);
	const size_t dot = key.rfind('.');
	return dot == std::string::npos ? 0 : ReadNumber<int>(key.substr(dot + 1)).value_or(0);
}

void InstanceDungeonPopup::DoShowAnimation()
{
	if(Body)
		_popAnimation = Tween::Offset(*Body, {}, AnimationDuration).SetEase(Ease::OutQuad);
}

void InstanceDungeonPopup::OnCloseButton()
{
	WritePlatformLog(LogChannel::Info, "Close InstanceDungeonPopup...");
	CancelInvoke(&InstanceDungeonPopup::DoShowAnimation);
	_popAnimation.Cancel();
	if(Body)
		_popAnimation = Tween::Offset(*Body, {0, Layout::Screen.h}, AnimationDuration).SetEase(Ease::OutQuad);
	ClosePopupOf(*this);
}

void InstanceDungeonPopup::OnFixedStep()
{
	if((_elapse += GameTime::FixedStep) < 60)
		return;
	_elapse -= 60;
	UpdateRemainTime();
	// A rift is short-lived enough to end while the player looks at it.
	if(_type == DCT_Rift && TavroTime::UtcNowULong() >= _endTimestamp)
		RequestCheck();
}

// ---- The way in

void InstanceDungeonPopup::OnChallengeButton()
{
	if(std::exchange(_blocked, true))
		return;
	InvokeAfter(&InstanceDungeonPopup::ReleaseChallengeButton, ReleaseDelay);
	switch(_type) {
	case DCT_Labyrinth:
	case DCT_Bastion:
	case DCT_Chapter:
		return SendInstanceStart();
	case DCT_Mine:
		return ChallengeMine();
	case DCT_WorldBoss:
		if(_worldBossState != WorldBossState::Active)
			return Toast("lang.toast.worldboss.challenge.fail.today");
		return SendBossStart<ResInstanceWorldBossStart>(&UserManager::InstanceWorldBossStart, &DungeonManager::JoinWorldBoss,
		                                                Tavro::SceneType::WorldBoss);
	case DCT_Rift:
		if(int64_t(ElapsedMs(_endTimestamp, TavroTime::UtcNowULong())) <=
		   int64_t{60'000} * GameDataManager::GetConfigNumber("config.rift.enter.limit.time.minute", 2))
			return Toast("lang.error_code.er_rift_challenge_block");
		return SendBossStart<ResInstanceRiftStart>(&UserManager::InstanceRiftStart, &DungeonManager::JoinRift,
		                                           Tavro::SceneType::Combat);
	default:
		return;
	}
}

void InstanceDungeonPopup::OnChallengeButtonDisabled()
{
	// What was cleared or beaten yesterday has a successor today.
	if(_type != DCT_Rift && TavroTime::UtcNowULong() >= _endTimestamp)
		return RequestCheck();
	if(_type == DCT_Rift)
		Toast(_instanceRift->Complete() ? Key("lang.error_code.er_rift_closed") : Key("lang.error_code.er_rift_challenge_block"));
	else if(_type == DCT_WorldBoss)
		Toast("lang.toast.worldboss.challenge.fail.today");
}

/// Warns when the yield would exceed the weekly mining limit.
void InstanceDungeonPopup::ChallengeMine()
{
	const auto *stage = GameDataManager::GetData<InstanceMineInfoSpec>(_currentStageUid);
	const auto character = User().CurrentCharacter();
	const int64_t count = character ? character->MithrilLimitCount() : 0;
	const int64_t max = GameDataManager::GetConfigNumber("config.mithril.weekly.max.count", 10);
	if(count < max && count + (stage ? GetMithrilYield(*stage, User().MythrilMiningBonus()) : 0) <= max)
		return SendInstanceStart();
	Confirm(Lang("lang.mithril.desc.weekly.max", count, max),
	        count >= max ? Lang("lang.dungeon.desc.mithril.max") : Lang("lang.dungeon.desc.mithril.little"),
	        {this, [this] { SendInstanceStart(); }});
}

void InstanceDungeonPopup::SendInstanceStart()
{
	auto request = OwnRequest<ReqInstanceStart>();
	request.SetInstanceSettingId(_settingId);
	request.SetInstanceDungeonType(_type);
	if(_type == DCT_Mine)
		request.SetStageUid(_currentStageUid);
	const auto onAnswer = [this](const ResInstanceStart &answer) {
		if(!answer.HasInstanceProcess())
			return RequestCheck();
		const auto join = [run = answer.InstanceProcess()] {
			DungeonManager::Instance().JoinInstance2(run.Dbid(), User().RoomId(), User().CharacterId,
			                                         {run.DungeonSettingId(),
			                                          run.DungeonUid(),
			                                          run.StageUid(),
			                                          run.DungeonType(),
			                                          run.Grade(),
			                                          run.Level(),
			                                          {run.Affix1(), run.Affix2(), run.Affix3(), run.Affix4()}});
		};
		EnterFight(join, &answer.InstanceProcess(), Tavro::SceneType::Combat);
	};
	_request.Send(request, onAnswer, [this] { RequestCheck(); }, {.OnError = [](ErrorCode code) { LogRefusal(code); }});
}

template <class Answer> void InstanceDungeonPopup::SendBossStart(auto start, auto join, Tavro::SceneType scene)
{
	const auto onAnswer = [=, this](const Answer &answer) {
		if constexpr(std::is_same_v<Answer, ResInstanceWorldBossStart>) {
			User().WorldBossBestScore = answer.WorldBossBestScore();
			User().WorldBossTodayBestScore = answer.WorldBossTodayBestScore();
		}
		const auto joinWithKey = [join, key = answer.DungeonKey(), processId = answer.InstanceProcess().Dbid()] {
			(DungeonManager::Instance().*join)(User().RoomId(), User().CharacterId, key, processId);
		};
		EnterFight(joinWithKey, answer.HasInstanceProcess() ? &answer.InstanceProcess() : nullptr, scene);
	};
	if(const auto reply = _request.Begin<Answer>(onAnswer, [this] { RequestCheck(); }))
		(User().*start)(User().CharacterId, _settingId, *reply, [](ErrorCode code) { LogRefusal(code); });
}

void InstanceDungeonPopup::EnterFight(const std::function<void()> &join, const DBInstanceProcess *process, Tavro::SceneType scene)
{
	// Until then a second press would pay again.
	CancelInvoke(&InstanceDungeonPopup::ReleaseChallengeButton);
	_blocked = true;
	const auto enter = [=, run = process ? std::make_shared<DBInstanceProcess>(*process) : nullptr, popup = Ref(Owner())] {
		join();
		SoundManager::Instance().PlaySound("Snd_UI_Button_ChallengeDngn");
		User().TryingInstanceProcess = run;
		TavroSceneManager &scenes = TavroSceneManager::Instance();
		scenes.ResetPrimarySceneRoot();
		scenes.LoadScene(scene, Scene::Single, true);
		popup.If([](Object &present) { present.Destroy(); });
	};
	const auto onFailure = [this] {
		ReleaseChallengeButton();
		RequestCheck();
	};
	// The popup may be gone before there is a connection again.
	User().BeginPaidFight({&User(), enter}, {this, onFailure});
}

void InstanceDungeonPopup::RequestCheck()
{
	_request.Send(OwnRequest<ReqInstanceCheck>(), [this](const ResInstanceCheck &answer) { OnInstanceCheck(answer); });
}

void InstanceDungeonPopup::OnInstanceCheck(const ResInstanceCheck &answer)
{
	// Of the kinds that have one at a time, another may have taken the place of the one that is shown.
	const auto find = [this]<class T>(const google::protobuf::RepeatedPtrField<T> &settings, bool orFirst) -> Record<T> {
		for(const T &setting : settings)
			if(setting.Dbid() == _settingId && !HasProc(setting, "delete"))
				return std::make_shared<T>(setting);
		return orFirst && !settings.empty() ? std::make_shared<T>(settings[0]) : nullptr;
	};
	const auto show = [this](const auto &setting, auto... scores) {
		if(setting)
			Invalidate(setting, scores..., _modelRender);
		else
			UpdateRemainTime();
	};
	switch(_type) {
	case DCT_Labyrinth:
		return show(find(answer.InstanceLabyrinths(), true));
	case DCT_Bastion: {
		// On some days it has none, and the record of such a day has no gate.
		const auto bastion = find(answer.InstanceBastions(), true);
		return show(bastion && GetState(*bastion, nullptr) == InstanceState::Closed ? nullptr : bastion);
	}
	case DCT_Chapter:
		return show(find(answer.InstanceChapters(), false));
	case DCT_Mine:
		// The next press must not lead to another floor.
		if(const auto mine = find(answer.InstanceMines(), false))
			return Invalidate(mine, _modelRender, _currentStageUid);
		return UpdateRemainTime();
	case DCT_WorldBoss:
		return show(find(answer.InstanceWorldBosses(), true), answer.WorldBossBestScore(), answer.WorldBossTodayBestScore());
	case DCT_Rift:
		return show(find(answer.InstanceRifts(), true));
	default:
		return;
	}
}

// ---- Beside it

void InstanceDungeonPopup::OnInfoButton()
{
	switch(_type) {
	case DCT_Labyrinth:
		return ShowHelp("lang.labyrinth.desc.info");
	case DCT_Bastion:
		return ShowHelp("lang.bastion.desc.info");
	case DCT_Mine:
		return ShowHelp("lang.mine.desc.info");
	case DCT_WorldBoss:
		return ShowHelp("lang.worldboss.desc.info");
	case DCT_Rift:
		return ShowHelp("lang.rift.desc.info");
	default:
		return ShowHelp("lang.dungeon.desc.info");
	}
}

void InstanceDungeonPopup::OnStageList()
{
	if(_type == DCT_Mine)
		PopUp<MineGradeListPopup>(_instanceMine->DungeonUid(), _currentStageUid,
		                          Callback<uint64_t>{this, [this](uint64_t stageUid) { OnStageChanged(stageUid); }});
	else
		PopUp<LabyrinthStageListPopup>();
}

void InstanceDungeonPopup::OnStageChanged(uint64_t newStageUid)
{
	if(newStageUid != _currentStageUid)
		Invalidate(_instanceMine, _modelRender, newStageUid);
}

void InstanceDungeonPopup::OnRankingList()
{
	PopUp<WorldBossRankingPopup>();
}

void InstanceDungeonPopup::OnClickSkillInfoButton()
{
	const auto open = [this](const ResCharacterGetSetting &) {
		const auto popup = PopUp<CombatSettingPopup>(_currentStageUid, CombatSettingType::SoloParty, _type, _bossInfo, _areaInfo);
		if(popup && _type == DCT_WorldBoss)
			popup->HideAdvantageTag();
	};
	if(const auto reply = _request.Begin<ResCharacterGetSetting>(open))
		User().CharacterGetSetting(*reply);
}

} // namespace Tavro
