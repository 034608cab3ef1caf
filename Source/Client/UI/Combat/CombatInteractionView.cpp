#include "CombatInteractionView.h"

#include "Client/Game/Combat/TutorialCombatViewManager.h"
#include "Client/Game/Playback/TimeScaleManager.h"
#include "Client/Game/User/Loadouts/CombatSetting.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/Tools/TestFight.h"
#include "Client/UI/AutoHunting/AutoHuntingPopup.h"
#include "Client/UI/AutoHunting/AutoHuntingRewardPopup.h"
#include "Client/UI/Combat/CombatSettingPopup.h"
#include "Client/UI/Combat/GoalNotification.h"
#include "Client/UI/Combat/Results/AdventureChallengePopup.h"
#include "Client/UI/Combat/Results/ChapterClearPopup.h"
#include "Client/UI/Party/PartyInfoPopup.h"
#include "Client/UI/Popup/WaitForQuiet.h"
#include "Client/UI/Rankings/LeagueRewardReceivePopup.h"
#include "Client/UI/Rankings/RankingResultPopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Tooltip/TooltipSmall.h"
#include "Client/UI/Widgets/Effects/TavroConfig.h"
#include "Engine/Device/Device.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(CombatInteractionView, Component, SpeedText, OnClickSpeedToggleButton, OnClickChatButton, OnClickCombatLogButton,
         OnClickTestDungeonButton)
DESCRIBE(AdventureInteractionView, CombatInteractionView, BossInfoButton, CombatRecordButton, SkillInfoButton, ChallengeButton,
         AutoHuntingButton, PartyButton, CombatLogButton, TestDungeonButton, CombatLogText, TestDungeonText, ChallengeTouchGuide,
         BossPortrait, ChallengeCountText, StageInfoTooltip, OnClickCombatRecordButton, OnClickSkillInfoButton,
         OnClickChallengeButton, OnClickStageInfo)
DESCRIBE(InstanceInteractionView, CombatInteractionView, CombatRecordButton, PartyButton, ExitButton, CombatLogButton,
         OnClickCombatRecordButton, OnClickExitButton)
DESCRIBE(TutorialInteractionView, CombatInteractionView, ResumeButton, ExitButton, OnClickResumeButton, OnClickExitButton)

// ---- What all kinds have

static constexpr float speeds[] = {1, 1.5f, 2};

void CombatInteractionView::OnStart()
{
	_gameSpeedIndex = 0;
	IsAuto = false;
	InitButtons();
	InvalidateValue();
	InvalidateView();
}

float CombatInteractionView::GameSpeed() const
{
	return speeds[_gameSpeedIndex];
}

void CombatInteractionView::InvalidateValue()
{
	TimeScaleManager::Instance().SetCurrentTimeScale(GameSpeed());
	SpeedText.If([this](TavroText &label) { label.SetText(TavroString::Format("×{0}", GameSpeed())); });
}

void CombatInteractionView::OnClickSpeedToggleButton()
{
	_gameSpeedIndex = (_gameSpeedIndex + 1) % std::size(speeds);
	InvalidateValue();
	InvalidateView();
}

static Ref<CombatViewManager> ShownFight()
{
	return CombatSceneRoot::Instance ? CombatSceneRoot::Instance->CombatViewManager() : nullptr;
}

void CombatInteractionView::OnClickCombatLogButton()
{
	ShownFight().If([](CombatViewManager &fight) { fight.OpenCombatLogViewerPopup(); });
}

void CombatInteractionView::OnClickTestDungeonButton()
{
	TestFight::AskForDungeon({this, OnEnterTestDungeon});
}

void CombatInteractionView::OnEnterTestDungeon(const TestDungeonSetting &setting)
{
	TestFight::EnterDungeon(setting);
}

void CombatInteractionView::ShowButton(const Ref<TavroButton> &button, bool show)
{
	button.If([=](TavroButton &present) { present.Show(show); });
}

// ---- The adventure

void AdventureInteractionView::OnStart()
{
	CombatInteractionView::OnStart();
	if(!_isStateKnown)
		SetChallengeButtonState(ChallengeState::None, false, 0, true);
	TavroSceneManager::Instance().SetProgressViewerCallback({this, [this] { StartLoginPopupProcess(); }});
}

void AdventureInteractionView::OnEnable()
{
	if(UserManager::IsLoaded())
		UserManager::Instance()->OnAchievementUpdated.Add(
		    {WhileEnabled(), [this] {
			     if(TavroSceneManager::Instance().CurrentSceneType != SceneType::Combat)
				     return;
			     UserManager::Instance()->UpdateConditionalPackageItems("adventure");
			     _waitForGuide.Stop();
			     _waitForGuide = StartRoutine(WaitForGuide());
		     }});
}

void AdventureInteractionView::OnDestroy()
{
	TavroSceneManager::Instance().SetProgressViewerCallback({});
}

void AdventureInteractionView::InitButtons()
{
	const struct {
		Ref<TavroButton> button;
		const char *label, *refusal;
	} screens[] = {
	    {BossInfoButton, "lang.adventure.boss", "lang.boss.desc.button.block"},
	    {CombatRecordButton, "lang.adventure.timeline", "lang.timeline.desc.button.block"},
	    {SkillInfoButton, "lang.adventure.skill", "lang.skill.desc.button.block"},
	    {AutoHuntingButton, "lang.adventure.autohunting", "lang.autohunting.desc.button.block"},
	    {PartyButton, "lang.adventure.party", "lang.party.desc.button.block"},
	};
	for(const auto &screen : screens) {
		screen.button.If([&](TavroButton &button) {
			button.SetLabelText(TextDataManager::GetText(screen.label));
			button.UseDisabledClick = true;
			button.OnDisabledClick.Add(
			    {&button, [key = screen.refusal] { UIManager::Instance()->ShowToastPopupWithLangKey(key); }});
		});
	}
	BossInfoButton.If([](TavroButton &button) {
		button.Click.Add([] {
			UIManager::Instance()->OpenPopup<AdventureChallengePopup>().If(
			    [](AdventureChallengePopup &popup) { popup.Invalidate(UserManager::Instance()->PartyStageUid()); });
		});
	});
	AutoHuntingButton.If([this](TavroButton &button) {
		button.Click.Add({this, [this] {
			                  AutoHuntingButton->SaveRedDotState();
			                  UIManager::Instance()->OpenPopup<AutoHuntingPopup>().If(
			                      [](AutoHuntingPopup &popup) { popup.Init(); });
			                  RedDotManager::Instance()->CheckCombatScenes();
		                  }});
	});
	PartyButton.If([](TavroButton &button) {
		button.Click.Add(
		    [] { UIManager::Instance()->OpenPopup<PartyInfoPopup>().If([](PartyInfoPopup &popup) { popup.Invalidate(); }); });
	});
	ChallengeButton.If([this](TavroButton &button) {
		_challengeAnimator = button.Owner().Get<Animator>();
		button.SetFitToChildLabelText(TextDataManager::GetText("lang.adventure.challenge"));
		button.UseDisabledClick = true;
		button.OnDisabledClick.Add({this, [this] {
			                            if(_challengeAnimator && !_challengeAnimator->GetInteger(ChallengeStateKey))
				                            UIManager::Instance()->ShowToastPopupWithLangKey("lang.challenge.desc.button.block",
				                                                                             2, 0);
		                            }});
	});
	ShowButton(CombatLogButton, false);
	ShowButton(TestDungeonButton, false);
	for(const auto &text : {CombatLogText, TestDungeonText})
		SetActive(text, false);
}

void AdventureInteractionView::OnClickChallengeButton()
{
	CombatSceneRoot::Instance.If([](CombatSceneRoot &root) { root.AdventureChallengeStart(); });
}

void AdventureInteractionView::OnClickCombatRecordButton()
{
	if(auto *adventure = dynamic_cast<AdventureCombatViewManager *>(ShownFight().Get()))
		adventure->CheckAndOpenCombatRecordPopup();
}

void AdventureInteractionView::OnClickSkillInfoButton()
{
	const auto open = [](const Protocol::ResCharacterGetSetting &) {
		UIManager &screens = *UIManager::Instance();
		if(!screens.IsModalOpened<CombatSettingPopup>(SceneType::Combat))
			screens.OpenPopup<CombatSettingPopup>(UILayer::ModalLayer, SceneType::Combat).If([](CombatSettingPopup &popup) {
				popup.Invalidate(UserManager::Instance()->PartyStageUid(), CombatSettingType::CoParty);
			});
	};
	// No `Errand`: the request only reads, and a second answer finds the popup open.
	UserManager::Instance()->CharacterGetSetting({this, open});
}

void AdventureInteractionView::OnClickStageInfo()
{
	StageInfoTooltip.If([](TooltipSmall &tooltip) {
		tooltip.Invalidate(TextDataManager::GetText("lang.adventure.desc.reward"));
		tooltip.Show();
	});
}

void AdventureInteractionView::SetChallengeButtonState(ChallengeState state, bool serialChallenge, uint32_t challengeCount,
                                                       bool forceUpdate)
{
	if(!Owner().IsActive() || !_challengeAnimator)
		return;
	_isStateKnown = true;
	if(!forceUpdate && int(state) == _challengeAnimator->GetInteger(ChallengeStateKey))
		return;
	static constexpr const char *labels[][2] = {{"lang.adventure.challenge", "lang.adventure.challenge"},
	                                            {"lang.adventure.searching", "lang.adventure.searching.auto"},
	                                            {"lang.adventure.challenging", "lang.adventure.challenging.auto"}};
	const bool isIdle = state == ChallengeState::None;
	ChallengeCountText.If([=](TavroText &label) {
		label.SetText(
		    isIdle || !challengeCount ? "" : TextDataManager::GetFormattedText("lang.adventure.challenging.num", challengeCount));
	});
	_noneChallenge = _noneChallenge && isIdle;
	InvalidateChallengeTouchGuide(state);
	ChallengeButton.If([=](TavroButton &button) {
		button.Interactable = isIdle;
		button.SetFitToChildLabelText(TextDataManager::GetText(labels[int(state)][serialChallenge]));
	});
	_challengeAnimator->SetInteger(ChallengeStateKey, int(state));
}

void AdventureInteractionView::InvalidateChallengeTouchGuide(ChallengeState state)
{
	if(!ChallengeTouchGuide)
		return;
	const UserManager &user = *UserManager::Instance();
	const uint64_t known = GameDataManager::GetConfigUid("config.challenge.button.touch.stage", 0);
	const bool isNew = user.GetAdventureWholeStageIndex(user.AdventureStageUid) < user.GetAdventureWholeStageIndex(known);
	const bool isLast = user.AdventureStageUid == TavroConfig::LastStageUid();
	ChallengeTouchGuide->SetActive(state == ChallengeState::None && (_noneChallenge || isNew) && !isLast);
}

void AdventureInteractionView::InvalidateBossPortrait(const std::string &portraitName)
{
	BossPortrait.If([&](TavroImage &image) { image.SetPortrait(portraitName.empty() ? "troll.ice" : portraitName); });
}

// ---- After the login

bool AdventureInteractionView::CheckAndOpenChapterClearPopup()
{
	auto *adventure = dynamic_cast<AdventureCombatViewManager *>(ShownFight().Get());
	return adventure && adventure->CheckAndOpenChapterClearPopup();
}

static void ActivateGoal()
{
	GoalNotification::Instance.If(
	    [](GoalNotification &notice) { notice.Activate(UserManager::Instance()->GetGameLockInfo("game_lock.test.29")); });
}

void AdventureInteractionView::StartLoginPopupProcess()
{
	const UserManager &user = *UserManager::Instance();
	if(!user.LoginPopupProcessDone)
		StartRoutine(CrtLoginPopupProcess());
	// Another fight, such as the first lesson, took the place of this one while the popups were shown.
	else if(!user.GoalActivated)
		ActivateGoal();
}

Routine AdventureInteractionView::CrtLoginPopupProcess()
{
	UserManager &user = *UserManager::Instance();
	user.LoginPopupProcessDone = true;
	co_await Seconds(.5f);
	user.UpdateConditionalPackageItems("adventure");
	if(Device::Get().IsPhone()) {
		co_await QornSDKManager::ShowPromotionsOnLoginAsync(false);
		co_await user.CheckReceipt();
	}
	co_await Seconds(.5f);
	UIManager &ui = *UIManager::Instance();
	while(CheckAndOpenChapterClearPopup())
		co_await ui.WaitForPopupCloseAvoidingGuide<ChapterClearPopup>(SceneType::Combat, UILayer::TopModalLayer);
	co_await ui.WaitForGuidePopupClose(SceneType::Combat);
	if(user.GetGameLockInfo("game_lock.test.10") && UIManager::Instance()->CheckAndOpenLeagueReward())
		co_await ui.WaitForPopupCloseAvoidingGuide<LeagueRewardReceivePopup>(SceneType::Combat);
	co_await ui.WaitForGuidePopupClose(SceneType::Combat);
	if(user.GetGameLockInfo("game_lock.test.34") && UIManager::Instance()->CheckAndOpenAttendancePopup(SceneType::Combat))
		co_await UIManager::Instance()->WaitForAttendancePopupCloseAvoidingGuide(SceneType::Combat);
	co_await ui.WaitForGuidePopupClose(SceneType::Combat);
	if(user.GetGameLockInfo("game_lock.test.10") && UIManager::Instance()->CheckAndOpenRankingResultPopup())
		co_await ui.WaitForPopupCloseAvoidingGuide<RankingResultPopup>(SceneType::Combat);
	co_await ui.WaitForGuidePopupClose(SceneType::Combat);
	if(user.GetGameLockInfo("game_lock.test.1") && CombatSceneRoot::Instance &&
	   CombatSceneRoot::Instance->CheckAndOpenIdleAdventureRewardPopup())
		co_await ui.WaitForPopupCloseAvoidingGuide<AutoHuntingRewardPopup>(SceneType::Combat);
	ActivateGoal();
	co_await WaitForGuide();
}

Routine AdventureInteractionView::WaitForGuide()
{
	do
		co_await WaitForQuiet(1);
	while(GuideManager::Instance().IsPlayingGuide());
	if(TavroSceneManager::Instance().CurrentSceneType == SceneType::Combat)
		UserManager::Instance()->ShowLatestConditionalPopup("adventure");
}

// ---- Other fights

void InstanceInteractionView::InitButtons()
{
	ShowButton(CombatLogButton, false);
}

void InstanceInteractionView::OnClickCombatRecordButton()
{
	ShownFight().If([](CombatViewManager &fight) { fight.OpenCombatRecordPopup(); });
}

void InstanceInteractionView::OnClickExitButton()
{
	UIManager::Instance()->ShowMessageBoxWithLangKey("lang.common.exit", "lang.instance.desc.dungeon.exit",
	                                                 {this, [this](MessagePopupResult answer) {
		                                                  if(answer == MessagePopupResult::Yes)
			                                                  StopInstance();
	                                                  }});
}

void InstanceInteractionView::StopInstance()
{
	CombatSceneRoot::Instance.If([](CombatSceneRoot &root) { root.StopDungeon(); });
}

static Ref<TutorialCombatViewManager> Tutorial()
{
	return dynamic_cast<TutorialCombatViewManager *>(ShownFight().Get());
}

void TutorialInteractionView::InitButtons()
{
	ShowButton(ResumeButton, false);
	ShowButton(ExitButton, false);
}

void TutorialInteractionView::OnClickResumeButton()
{
	Tutorial().If([](TutorialCombatViewManager &view) { view.ResumeCombat(); });
}

void TutorialInteractionView::OnClickExitButton()
{
	Tutorial().If([](TutorialCombatViewManager &view) { view.MoveToAdventure(); });
}

} // namespace Tavro
