#include "AdventureCombatViewManager.h"

#include "Client/Game/Combat/AssetMaintenanceManager.h"
#include "Client/Game/Combat/CameraRay.h"
#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/DungeonBackground.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/Playback/TavroResourceHelper.h"
#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/User.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/AutoHunting/AutoHuntingRewardPopup.h"
#include "Client/UI/Combat/Alerts/AdventureRewardView.h"
#include "Client/UI/Combat/Alerts/BossAppearanceView.h"
#include "Client/UI/Combat/Alerts/CombatProgressInfoView.h"
#include "Client/UI/Combat/Alerts/DetectingEnemyView.h"
#include "Client/UI/Combat/CombatInteractionView.h"
#include "Client/UI/Combat/Records/CombatRecordPopup.h"
#include "Client/UI/Combat/Results/AdventureAdvanceRewardPopup.h"
#include "Client/UI/Combat/Results/AdventureRewardPopup.h"
#include "Client/UI/Combat/Results/ChapterClearPopup.h"
#include "Client/UI/Combat/UnitHpView.h"
#include "Client/UI/Popup/WaitForQuiet.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Effects/TavroConfig.h"
#include "Client/UI/Widgets/Text/TavroLangHelper.h"
#include "Engine/Rendering/Letters.h"
#include "Engine/Time/GameTime.h"
#include "Engine/Time/Tween.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Parties.h"
#include "Rules/Possessions.h"
#include "Rules/Stages.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroLog.h"

#include <protocol.pb.h>

#include <algorithm>

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(AdventureCombatViewManager, CombatViewManager)

/// The adventure's requests take no `Errand`: a stage's report must go out while the last one is still under way, and the
/// challenge button locks itself. A response without its record reaches `onAnswer` as an empty answer; `onFailure` is called for
/// a request that was refused or lost.
template <class Answer> static Reply<Answer> EvenIfEmpty(Callback<const Answer &> onAnswer, Callback<> onFailure = {})
{
	const auto hasRecord = std::make_shared<bool>();
	const auto answered = [=](const Answer &answer) {
		*hasRecord = true;
		onAnswer(answer);
	};
	const auto ended = [=](bool isAnswered) {
		if(!isAnswered)
			onFailure();
		else if(!*hasRecord)
			onAnswer(Answer());
	};
	return {Callback<const Answer &>(&User(), answered), Callback<bool>(&User(), ended)};
}

// ---- Setting up

void AdventureCombatViewManager::Init()
{
	CombatViewManager::Init();
	CameraRay.If([](Tavro::CameraRay &camera) { camera.SetFov(16.5f, 21); });
	if(const Ref<StageCamera> camera = StageCamera::Main(); camera && !_autoHuntingVfxGo)
		AddressableManager::Instance().Instantiate(TavroResourceHelper::FxAutoHuntingKey, camera->Owner(), false,
		                                           {this,
		                                            [this](const std::string &, const std::string &, Ref<Object> effect) {
			                                            if(!effect)
				                                            return TavroLog::LogError("Failed to Load AutoHuntingVfx");
			                                            _autoHuntingVfxGo = effect;
			                                            effect->SetLocalPosition({0, 0, 20});
			                                            effect->SetActive(false);
		                                            }},
		                                           true);
	_onResource = User().OnResourceChanged.Add({this, [this](const ResourceChanges &changes) {
		                                            if(changes.HasCharacter() && changes.Character().LevelUp() > 0 &&
		                                               User().CurrentCharacter())
			                                            CombatModelView.If([](Tavro::CombatModelView &view) {
				                                            view.ShowLevelUpEffect(User().CurrentCharacter()->Dbid());
			                                            });
	                                            }});
}

bool AdventureCombatViewManager::InitUiView(Ref<Object> uiCanvasGo)
{
	if(!CombatViewManager::InitUiView(uiCanvasGo))
		return false;
	_adventureRewardView = uiCanvasGo->Below<AdventureRewardView>(true);
	_detectingMobView = uiCanvasGo->Below<DetectingMobView>(true);
	_bossAppearanceView = uiCanvasGo->Below<BossAppearanceView>(true);
	for(const Ref<TavroView> &view :
	    {Ref<TavroView>(_adventureRewardView), Ref<TavroView>(_detectingMobView), Ref<TavroView>(_bossAppearanceView)})
		view.If([](TavroView &sign) { sign.Hide(); });
	_bossCombatRecorder->Clear();
	return true;
}

Ref<AdventureInteractionView> AdventureCombatViewManager::InteractionView() const
{
	return dynamic_cast<AdventureInteractionView *>(CombatInteractionView.Get());
}

void AdventureCombatViewManager::InvalidateCombatProgressInfo(uint64_t chapterUid, uint64_t stageUid)
{
	InteractionView().If([=](AdventureInteractionView &view) {
		view.InvalidateBossPortrait(UnitReference::GetMonsterPortraitName(GetBossUid(stageUid)));
	});
	CombatProgressInfoView.If([&](Tavro::CombatProgressInfoView &view) {
		const auto *chapter = GameDataManager::GetData<GameData::ChapterInfoSpec>(chapterUid);
		view.SetChapterNameText(chapter ? chapter->name() : "");
		view.SetStageNameText(stageUid ? TavroLangHelper::GetStageName(stageUid) : "");
		const auto *stage = GameDataManager::GetData<GameData::AdventureStageInfoSpec>(stageUid);
		if(const auto *reward = stage ? GameDataManager::GetData<GameData::RewardDropInfoSpec>(stage->RewardUid()) : nullptr) {
			view.SetGold(uint32_t(reward->RewardGold() * 4));
			view.SetExp(uint32_t(reward->RewardExp() * 4));
		}
	});
}

void AdventureCombatViewManager::OnDestroy()
{
	AddressableManager::Instance().Destroy(std::exchange(_autoHuntingVfxGo, nullptr));
	CombatViewManager::OnDestroy();
	if(UserManager::IsLoaded())
		User().OnResourceChanged.Remove(_onResource);
}

const GameData::ArtAreaInfoSpec *AdventureCombatViewManager::GetAreaInfo() const
{
	return User().AdventureAreaInfo();
}
void AdventureCombatViewManager::PlayStageBgm(const GameData::ArtAreaInfoSpec *spec)
{
	User().PlayStageBgm(spec);
}

uint64_t AdventureCombatViewManager::CurrentStageUid()
{
	const uint64_t shown = CombatViewManager::CurrentStageUid();
	return shown ? shown : User().PartyStageUid();
}

static uint64_t FindChapterOfStage(uint64_t stageUid)
{
	const auto *road = FindDungeonOfStage<GameData::AdventureDungeonInfoSpec>(stageUid);
	for(const auto *chapter : GameDataManager::GetDataList<GameData::ChapterInfoSpec>())
		if(road && chapter->AdventureDungeonUid() == road->Uid())
			return chapter->Uid();
	return 0;
}

/// The chapter of the stage that is shown: the party may be in another one already.
std::string AdventureCombatViewManager::CurrentAdventureChapterName()
{
	return TextDataManager::GetText("lang." + GameDataManager::GetStringByUid(FindChapterOfStage(CurrentStageUid())) + ".name",
	                                "");
}

void AdventureCombatViewManager::ConnectToCombatServer()
{
	if(!Dm().DisableAutoReconnect)
		User().TryAutoReconnect(ConnectState::AutoReconnect);
}

void AdventureCombatViewManager::MoveToWorldmap()
{
	GnbSceneRoot::Instance.If([](GnbSceneRoot &bars) { bars.OnClickWorldButton(); });
}

// ---- The flow of the fight

bool AdventureCombatViewManager::IsValidDungeonLogNode(const Step &currentLog, const Step &lastLog) const
{
	return CombatViewManager::IsValidDungeonLogNode(currentLog, lastLog) &&
	       (currentLog == lastLog || (lastLog->CurStageId() && currentLog->CurStageId() == lastLog->CurStageId()));
}

void AdventureCombatViewManager::CheckStartingInCombat()
{
	if(Dm().State() == DungeonState::InCombat)
		EnterStage();
	GreetMissedChapter();
}

/// The party may have gone on while the player fought elsewhere, or had no connection.
void AdventureCombatViewManager::GreetMissedChapter()
{
	// After the login the greeting has its place among the other news.
	if(User().LoginPopupProcessDone && User().CurrentAdventure && User().CurrentAdventure->ChapterDelta() > 0)
		StartRoutine(AdvanceChapter());
}

void AdventureCombatViewManager::OnResumeWithConnection()
{
	PreExecute();
	CombatViewManager::OnResumeWithConnection();
	StartRoutine(PassOverMissedStages());
}

Routine AdventureCombatViewManager::PassOverMissedStages()
{
	// The steps fought meanwhile are still queued, and are read a few per frame.
	for(Step known; known != Dm().LastLog(FightKind()); co_await Seconds(.1f))
		known = Dm().LastLog(FightKind());
	PreExecute();
	// A boss's result that is still to come greets by itself.
	while(Dm().State() != DungeonState::Exploration)
		co_await NextFrame();
	GreetMissedChapter();
}

void AdventureCombatViewManager::OnDungeonStateChanged(DungeonState current, DungeonState previous)
{
	if(current == DungeonState::RewardCompleted)
		AssetMaintenanceManager::Instance().CheckMaintainability();
	else if(current == DungeonState::StageCompleted)
		StageCompleted();
	else if(current == DungeonState::OnChallengeFinish)
		_challengeFinishSuccess = true;
	CombatViewManager::OnDungeonStateChanged(current, previous);
}

uint64_t AdventureCombatViewManager::ApplyDungeonStateResult(const Step &result)
{
	if(!result)
		return 0;
	const DungeonState state = result->DungeonState;
	if(IsChallenging()) {
		BlockChallengeButton(state == DungeonState::InCombat ? ChallengeState::Challenging : ChallengeState::Searching,
		                     ChallengeCount() > 0, ChallengeCount());
		_tryingChallenge = false;
		_bossCombatRecorder->Update(result);
	}
	const uint64_t time = result->CombatLogNode ? result->CombatLogNode->CurTick : 0;
	if(state == DungeonState::Exploration)
		UpdateTalkingState();
	else if(state == DungeonState::EnterStage && _talkManager.IsPlaying())
		_talkManager.StopTalk();
	else if(state == DungeonState::EnterCombat)
		_bossCombatRecorder->EnterCombat(time);
	else if(state == DungeonState::RewardCompleted && !IsChallenging() && !_tryingChallenge)
		ResetChallengeButton();
	else if(state == DungeonState::OnChallengeFinish)
		_bossCombatRecorder->FinishStage(time);
	return CombatViewManager::ApplyDungeonStateResult(result);
}

void AdventureCombatViewManager::UpdateTalkingState()
{
	if(_talkManager.IsPlaying())
		_talkManager.Update();
	else if(DungeonBg() && DungeonBg()->IsMoving() && CombatResult != DungeonState::None)
		_talkManager.TryToTalk();
}

void AdventureCombatViewManager::EnterStage()
{
	CombatViewManager::EnterStage();
	InvalidateCombatProgressInfo(User().AdventureChapterUid, CurrentStageUid());
	_detectingMobView.If([](DetectingMobView &sign) { sign.Disappear(); });
	if(IsChallenging()) {
		_bossAppearanceView.If([](BossAppearanceView &sign) {
			sign.Show();
			sign.HideAfter(3);
		});
	}
	if(const auto stage = Dm().SharedStage(); stage && IsChallenging())
		_bossCombatRecorder->EnterStage(stage->uid);
}

void AdventureCombatViewManager::Exploration()
{
	_challengeFinishSuccess = false;
	if(!IsChallenging() && !_tryingChallenge)
		_detectingMobView.If([](DetectingMobView &sign) { sign.Appear(1); });
	CombatViewManager::Exploration();
}

// ---- The party

bool AdventureCombatViewManager::IsCharactersPartySetComplete() const
{
	return CombatModelView && CombatModelView->IsCharactersPartySetComplete();
}

bool AdventureCombatViewManager::IsAloneParty()
{
	return CombatSettingManager::Instance().PartyInfos.size() < 2;
}

bool AdventureCombatViewManager::InitCharacters()
{
	const std::string shown = User().ViewPartyId, now = User().Party ? User().Party->Dbid() : "";
	const bool hasCharacters = CombatViewManager::InitCharacters();
	if(std::exchange(User().IsExiled, false))
		UIManager::Instance()->ShowDialogPopupWithLangKey("lang.common.info.name", "lang.party.desc.exiled");
	else if(!shown.empty() && shown != now)
		TellPartyChange();
	User().ViewPartyId = now;
	return hasCharacters;
}

/// The screen on which the player joined or left can't say it: the fight is loaded anew, and all that lies on the old one goes.
void AdventureCombatViewManager::TellPartyChange()
{
	constexpr float duration = 5;
	UIManager &screens = *UIManager::Instance();
	if(IsAloneParty()) {
		screens.ShowPartyToastPopup(TextDataManager::GetText("lang.toast.party.quit.success"), duration);
		return;
	}
	const std::string name = User().Party ? GetName(*User().Party) : "";
	screens.ShowToastPopup(TextDataManager::GetFormattedText("lang.party.desc.join", Letters::Plain(name)), duration);
	ShowPartyToast();
}

void AdventureCombatViewManager::ShowPartyToast()
{
	const char *key = IsCharactersPartySetComplete() ? "lang.toast.party.join.new" : "lang.toast.party.join.combat.wait";
	UIManager::Instance()->ShowPartyToastPopup(TextDataManager::GetText(key), 5);
}

void AdventureCombatViewManager::CheckAndOpenCombatRecordPopup()
{
	UIManager &screens = *UIManager::Instance();
	if(_bossCombatRecorder->StageUid())
		screens.OpenPopup<CombatRecordPopup>().If([this](CombatRecordPopup &popup) { popup.Init(_bossCombatRecorder); });
	else
		screens.ShowToastPopupWithLangKey("lang.timeline.desc.boss.challenge");
}

void AdventureCombatViewManager::UpdatePartyView(const MemberInfoList &newMemberInfos)
{
	CombatViewManager::UpdatePartyView(newMemberInfos);
	InvalidateCombatProgressInfo(User().AdventureChapterUid, User().AdventureStageUid);
	if(newMemberInfos.empty())
		return;
	if(User().Party && User().ViewPartyId != User().Party->Dbid())
		return ShowPartyToast();
	auto names = std::make_shared<std::vector<std::string>>();
	for(const auto &member : newMemberInfos)
		if(member && member->HasCharacter() && member->Character().Dbid() != User().CharacterId &&
		   !member->Character().Nickname().empty())
			names->push_back(member->Character().Nickname());
	StartRoutine(Welcome(names));
}

Routine AdventureCombatViewManager::Welcome(std::shared_ptr<std::vector<std::string>> names)
{
	for(const std::string &name : *names) {
		UIManager::Instance()->ShowPartyToastPopup(
		    TextDataManager::GetFormattedText("lang.toast.party.welcome.new", Letters::Plain(name)), 5);
		co_await Seconds(5 * GameTime::Scale);
	}
}

void AdventureCombatViewManager::OnPartyUnitUpdate(const std::string &joinUnitObjectId, const std::string &leaveUnitObjectId)
{
	WritePlatformLog(LogChannel::Warning, "OnPartyUnitUpdate characters.");
	_talkManager.StopTalk();
	_talkManager.Refresh();
	const auto handOver = [&](const auto &view) {
		if(!view)
			return TavroLog::LogError("Can't find a unit model view : " + leaveUnitObjectId);
		view->UnbindUnit();
		view->BindUnitReserve(ObjectId(joinUnitObjectId));
	};
	if(!leaveUnitObjectId.empty()) {
		handOver(UnitReference::GetUnitHpView(ObjectId(leaveUnitObjectId)));
		handOver(UnitReference::GetUnitModelView(ObjectId(leaveUnitObjectId)));
	}
	FollowChapter();
}

/// Loads the background of another chapter.
void AdventureCombatViewManager::FollowChapter()
{
	if(ChapterUid == User().AdventureChapterUid)
		return;
	ChapterUid = User().AdventureChapterUid;
	StageUid = User().AdventureStageUid;
	LoadDungeonBgScene(true);
}

// ---- The boss of the stage

void AdventureCombatViewManager::BlockChallengeButton(ChallengeState state, bool serialChallenge, int challengeCount)
{
	if(state == ChallengeState::None)
		return;
	_challengeState = state;
	InteractionView().If(
	    [=](AdventureInteractionView &view) { view.BlockChallenge(state, serialChallenge, uint32_t(challengeCount)); });
}

void AdventureCombatViewManager::ResetChallengeButton()
{
	_tryingChallenge = false;
	_challengeState = ChallengeState::None;
	InteractionView().If([](AdventureInteractionView &view) { view.ResetChallenge(); });
}

void AdventureCombatViewManager::ChallengeStart()
{
	if(IsChallenging())
		return;
	if(CurrentStageUid() == TavroConfig::LastStageUid())
		return UIManager::Instance()->ShowDialogPopupWithLangKey("", "lang.error.challenge.last_stage");
	_tryingChallenge = true;
	BlockChallengeButton(ChallengeState::Searching, ChallengeCount() > 0, ChallengeCount());
	User().AdventureChallengeStart(
	    User().CharacterId, CurrentStageUid(),
	    EvenIfEmpty<ResAdventureChallengeStart>({this, [this](const auto &answer) { OnAdventureChallengeStart(answer); }},
	                                            {this, [this] { ResetChallengeButton(); }}));
}

static void SayInfo(const char *textKey)
{
	UIManager::Instance()->ShowMessageBoxWithLangKey("lang.common.info.name", textKey);
}

void AdventureCombatViewManager::OnAdventureChallengeStart(const ResAdventureChallengeStart &answer)
{
	if(!answer.Success()) {
		SayInfo("lang.adventure.challenge.fail");
		World::Warn("Fail to AdventureChallengeStart");
		return ResetChallengeButton();
	}
	User().UpdatePartyMemberStatus(UserAction::AdventureChallenge);
	Dm().ChallengeStart(User().RoomId(), User().CharacterId, CurrentStageUid());
	_detectingMobView.If([](DetectingMobView &sign) { sign.Hide(); });
}

void AdventureCombatViewManager::AutoHuntingStart(bool serialBoss)
{
	if(serialBoss)
		BlockChallengeButton(ChallengeState::Searching, true, 0);
	User().AutoHuntingStart(
	    User().CharacterId, serialBoss,
	    EvenIfEmpty<ResAdventureAutoHuntingStart>({this, [this](const auto &answer) { OnAdventureAutoHuntingStart(answer); }},
	                                              {this, [this] { ResetChallengeButton(); }}));
}

void AdventureCombatViewManager::OnAdventureAutoHuntingStart(const ResAdventureAutoHuntingStart &answer)
{
	if(!answer.HasAdventure()) {
		ResetChallengeButton();
		SayInfo("lang.autohunting.desc.use.fail");
		return WritePlatformLog(LogChannel::Error, "Fail to AutoHuntingStart");
	}
	User().UpdatePartyMemberStatus(UserAction::AutoHunting);
	SoundManager::Instance().PlaySound("Snd_UI_Popup_SandGlass");
	SetActive(_autoHuntingVfxGo, true);
	// Not a routine, which would end with the visit of another screen.
	Tween::Call(*this, 4.5f, {this, [this, answer] { ShowSpoils(answer); }});
}

void AdventureCombatViewManager::ShowSpoils(const ResAdventureAutoHuntingStart &answer)
{
	const DBAdventure &spoils = answer.Adventure();
	PlaySctGoldAndExp(spoils.GoldDelta(), spoils.ExpDelta(), spoils.LevelDelta());
	SetActive(_autoHuntingVfxGo, false);
	const auto popup = UIManager::Instance()->OpenPopup<AutoHuntingRewardPopup>(UILayer::ModalLayer, SceneType::Combat);
	if(!popup)
		return;
	const int minutes = GameDataManager::GetConfigNumber("config.auto_hunting.reward.time", 0);
	const auto brought = [&](Key item) { return std::max<int64_t>(GetHolding(answer.Items(), item.Uid).Delta, 0); };
	popup->SetTitleLangKey("lang.autohunting.battlereward");
	popup->SetStageName(CurrentAdventureChapterName() + " " + CurrentStageName());
	popup->RewardTotalMinutes = minutes;
	popup->SetRewards(User().CharacterId, TextDataManager::GetFormattedText("lang.common.hour", minutes / 60), spoils.GoldDelta(),
	                  spoils.ExpDelta(), answer.Equips().size(), answer.Skills().size(), brought("item.scroll.normal"),
	                  brought("item.stone.iron"));
}

bool AdventureCombatViewManager::CheckAndOpenIdleAdventureRewardPopup()
{
	const Record<DBAdventure> idle = User().IdleAdventure;
	const uint64_t equips = User().GetUncheckedEquipCount(), skills = User().IdleSkills, scrolls = User().IdleScrolls,
	               iron = User().IdleIron;
	if(!idle || !idle->IdleStartTimestamp() || !User().Party ||
	   (idle->GoldDelta() < 1 && idle->ExpDelta() < 1 && !equips && !skills && !scrolls && !iron))
		return false;
	const auto popup = UIManager::Instance()->OpenPopup<AutoHuntingRewardPopup>(UILayer::ModalLayer, SceneType::Combat);
	if(!popup)
		return false;
	const uint64_t away = ElapsedMs(TavroTime::UtcNowULong(), idle->IdleStartTimestamp()) / 1000;
	const auto text = [](Key unit, uint64_t count) { return TextDataManager::GetFormattedText(unit, count); };
	popup->SetBlockCloseButton(true);
	popup->SetTitleLangKey("lang.adventure.auto_hunting.reward");
	popup->SetStageName(CurrentAdventureChapterName() + " " + CurrentStageName());
	popup->RewardTotalMinutes = double(away) / 60;
	popup->SetRewards("",
	                  text("lang.common.day", away / 86400) + " " + text("lang.common.hour", away / 3600 % 24) + " " +
	                      text("lang.common.minute", away / 60 % 60) + " " + text("lang.common.second", away % 60),
	                  idle->GoldDelta(), idle->ExpDelta(), equips, skills, scrolls, iron);
	User().IdleAdventure = nullptr;
	return true;
}

// ---- Rewards

void AdventureCombatViewManager::RewardComplete()
{
	if(std::exchange(_challengeFinishSuccess, false))
		GetChallengeReward();
	else
		GetStageReward();
	ShowEnrageAlertView(false);
}

void AdventureCombatViewManager::GetStageReward()
{
	if(!CurrentStageUid())
		return;
	ChapterUid = User().AdventureChapterUid;
	StageUid = User().AdventureStageUid;
	const auto onAnswer = [this, result = CombatResult](const auto &answer) { OnAdventureStageFinish(answer, result); };
	User().AdventureStageFinish(User().CharacterId, CurrentStageUid(), EvenIfEmpty<ResAdventureStageFinish>({this, onAnswer}));
}

void AdventureCombatViewManager::GetChallengeReward()
{
	if(!CurrentStageUid())
		return;
	// The party's record may be at the next stage already: the server has moved on, and any answer brings it.
	StageUid = CurrentStageUid();
	ChapterUid = FindChapterOfStage(StageUid);
	const auto onAnswer = [this, result = CombatResult](const auto &answer) { OnAdventureChallengeFinish(answer, result); };
	User().AdventureChallengeFinish(User().CharacterId, CurrentStageUid(),
	                                EvenIfEmpty<ResAdventureChallengeFinish>({this, onAnswer}));
}

bool AdventureCombatViewManager::CheckResult(DungeonState result)
{
	const bool hasResult = result != DungeonState::None;
	if(!hasResult)
		TavroLog::LogError("CombatResult should be win or lose. \nStateLog : <None> / " + StateLog);
	StateLog.clear();
	return hasResult;
}

/// Nothing may come between the player and his skills.
static bool IsTraining()
{
	return UIManager::Instance()->IsPopupOpened("TrainingCampPopup");
}

void AdventureCombatViewManager::ShowDefeat(const std::string &guideText)
{
	if(IsTraining())
		return;
	UIManager::Instance()
	    ->OpenPopup<AdventureRewardPopup>(UILayer::ModalLayer, SceneType::Combat)
	    .If([&](AdventureRewardPopup &popup) {
		    popup.Invalidate(false);
		    popup.SetStageName(CurrentAdventureChapterName() + " " + CurrentStageName());
		    popup.SetGuideText(guideText);
		    popup.CloseAfter(2);
	    });
}

bool AdventureCombatViewManager::CheckAndOpenChapterClearPopup()
{
	const int64_t chapter = User().AdventureChapterIndex(User().AdventureChapterUid);
	const auto greeted = User().GetSettingItem("EnterNewChapterIndex");
	if(chapter < 2 || (greeted && greeted->Value() >= chapter))
		return false;
	const auto popup = UIManager::Instance()->OpenPopup<ChapterClearPopup>(UILayer::TopModalLayer, SceneType::Combat);
	if(!popup)
		return false;
	User().SetSettingItem("EnterNewChapterIndex", chapter, "");
	popup->Invalidate(User().AdventureChapterUid);
	return true;
}

/// The new place is loaded behind the greeting.
Routine AdventureCombatViewManager::AdvanceChapter()
{
	if(!CheckAndOpenChapterClearPopup()) {
		LoadDungeonBgScene(true);
		co_return;
	}
	do {
		co_await Seconds(1);
		LoadDungeonBgScene(false);
		do
			co_await Seconds(.5f);
		while(UIManager::Instance()->IsModalOpened<ChapterClearPopup>(SceneType::Combat, UILayer::TopModalLayer));
	} while(CheckAndOpenChapterClearPopup());
}

void AdventureCombatViewManager::OnAdventureStageFinish(const ResAdventureStageFinish &answer, DungeonState result)
{
	if(!answer.HasAdventure())
		return TavroLog::LogError("Fail to OnAdventureStageFinish");
	const auto &adventure = answer.Adventure();
	PlaySctGoldAndExp(int(adventure.GoldDelta()), int(adventure.ExpDelta()), int(adventure.LevelDelta()));
	if(!CheckResult(result))
		return;
	if(result == DungeonState::Lose) {
		const auto *stage = GameDataManager::GetData<GameData::AdventureStageInfoSpec>(answer.Party().StageUid());
		const std::string chapter =
		    TextDataManager::GetText("lang." + GameDataManager::GetStringByUid(answer.Party().ChapterUid()) + ".name", "");
		ShowDefeat(stage ? TextDataManager::GetFormattedText("lang.adventure.stage.move", chapter + " " + stage->Name()) : "");
		return FollowChapter();
	}
	_adventureRewardView.If([&](AdventureRewardView &view) {
		view.Invalidate(int(adventure.GoldDelta()), int(adventure.ExpDelta()));
		view.Show();
		view.HideAfter(2);
	});
}

/// They speak once the result has been read.
static Routine TellGuidesOfChallenge()
{
	co_await WaitForQuiet(.2f);
	GuideManager::Instance().DispatchGuideEvent(GuideEventType::ChallengeFinished);
}

void AdventureCombatViewManager::OnAdventureChallengeFinish(const ResAdventureChallengeFinish &answer, DungeonState result)
{
	if(!answer.HasAdventure())
		return TavroLog::LogError("Fail to AdventureChallengeFinish");
	CheckResult(result);
	const auto &adventure = answer.Adventure();
	PlaySctGoldAndExp(int(adventure.GoldDelta()), int(adventure.ExpDelta()), int(adventure.LevelDelta()));
	if(result == DungeonState::Win) {
		InvalidateCombatProgressInfo(User().AdventureChapterUid, User().AdventureStageUid);
		if(!IsTraining())
			UIManager::Instance()
			    ->OpenPopup<AdventureAdvanceRewardPopup>(UILayer::ModalLayer, SceneType::Combat)
			    .If([this](AdventureAdvanceRewardPopup &popup) {
				    popup.Invalidate(ChapterUid, StageUid, User().AdventureChapterUid, User().AdventureStageUid);
				    popup.CloseAfter(4);
			    });
		const auto shown = User().GetSettingItem("StaffRollShown");
		if(User().AdventureStageUid == TavroConfig::LastStageUid() && User().AdventureStageUid && (!shown || shown->Value() <= 0))
			return TavroSceneManager::Instance().LoadCreditScene();
		if(ChapterUid != User().AdventureChapterUid) {
			ChapterUid = User().AdventureChapterUid;
			StageUid = User().AdventureStageUid;
			StartRoutine(AdvanceChapter());
		}
	}
	else {
		ShowDefeat("");
		// The player may be elsewhere, and would wait while it is saved.
		if(!User().EverBeenFailedForChallenge())
			User().SetEverBeenFailedForChallenge(true);
	}
	StartRoutine(TellGuidesOfChallenge());
}

} // namespace Tavro
