#pragma once

#include "Client/Game/Combat/CombatViewManager.h"
#include "Client/Game/Combat/TalkManager.h"

namespace Tavro {

class AdventureInteractionView;
class AdventureRewardView;
class BossAppearanceView;
class DetectingMobView;

/// The state of the button that challenges the stage's boss.
NAMED_ENUM(ChallengeState, None = 0, Searching = 1, Challenging = 2)

/// Shows the adventure: the party's endless run through a chapter's stages. The fight is simulated elsewhere; this class displays
/// it and claims the rewards. Defeating a challenged boss opens the next stage.
class AdventureCombatViewManager : public CombatViewManager {
public:
	void Describe(Description &d) override;

	/// The chapter and stage being shown; the player's records may be ahead.
	uint64_t ChapterUid = 0, StageUid = 0;

	Tavro::CombatViewType CombatViewType() const override { return Tavro::CombatViewType::Adventure; }
	DungeonType FightKind() const override { return DungeonType::Adventure; }
	uint64_t CurrentStageUid() override;
	void Init() override;
	bool InitUiView(Ref<Object> uiCanvasGo) override;
	void UpdatePartyView(const MemberInfoList &newMemberInfos) override;
	const GameData::ArtAreaInfoSpec *GetAreaInfo() const override;
	void PlayStageBgm(const GameData::ArtAreaInfoSpec *spec) override;
	void ConnectToCombatServer() override;
	bool IsDmConnected() const override { return IsRunning && CombatViewManager::IsDmConnected(); }
	/// Also requires both steps to be of the same stage.
	bool IsValidDungeonLogNode(const Step &currentLog, const Step &lastLog) const override;
	void CheckStartingInCombat() override;
	void OnResumeWithConnection() override;
	void OnDungeonStateChanged(DungeonState current, DungeonState previous) override;
	uint64_t ApplyDungeonStateResult(const Step &result) override;
	void EnterStage() override;
	void OnPartyUnitUpdate(const std::string &joinUnitObjectId, const std::string &leaveUnitObjectId) override;
	void Exploration() override;
	bool InitCharacters() override;
	void RewardComplete() override;
	void GetStageReward() override;
	void MoveToWorldmap() override;

	// The boss of the stage

	void ChallengeStart();
	void AutoHuntingStart(bool serialBoss);
	static bool IsChallenging() { return Dm().IsChallenging(); }
	static int ChallengeCount() { return int(Dm().ChallengeCount()); }
	ChallengeState Challenge() const { return _challengeState; }
	void ResetChallengeButton();
	bool IsCharactersPartySetComplete() const;
	static bool IsAloneParty();
	std::string CurrentAdventureChapterName();
	/// Shows a stage's name, its boss, and what the party earns there.
	void InvalidateCombatProgressInfo(uint64_t chapterUid, uint64_t stageUid);
	/// Opens the popup for a new chapter, once. False when none is due.
	bool CheckAndOpenChapterClearPopup();
	/// Opens the record of the last boss fight, or says that there is none.
	void CheckAndOpenCombatRecordPopup();
	/// Opens the offline reward popup, once.
	bool CheckAndOpenIdleAdventureRewardPopup();

	void OnDestroy() override;

private:
	Routine PassOverMissedStages();
	void GreetMissedChapter();
	void BlockChallengeButton(ChallengeState state, bool serialChallenge, int challengeCount);
	void OnAdventureChallengeStart(const Protocol::ResAdventureChallengeStart &answer);
	void OnAdventureAutoHuntingStart(const Protocol::ResAdventureAutoHuntingStart &answer);
	/// `result`: that of the stage that was reported. The next one may have begun when the answer comes.
	void OnAdventureStageFinish(const Protocol::ResAdventureStageFinish &answer, DungeonState result);
	void OnAdventureChallengeFinish(const Protocol::ResAdventureChallengeFinish &answer, DungeonState result);
	void GetChallengeReward();
	/// Logs an error and returns false when there is no result.
	bool CheckResult(DungeonState result);
	void ShowDefeat(const std::string &guideText);
	Routine AdvanceChapter();
	void FollowChapter();
	void UpdateTalkingState();
	void TellPartyChange();
	void ShowPartyToast();
	Routine Welcome(std::shared_ptr<std::vector<std::string>> names);
	void ShowSpoils(const Protocol::ResAdventureAutoHuntingStart &answer);

	Ref<AdventureInteractionView> InteractionView() const;

	Ref<AdventureRewardView> _adventureRewardView;
	Ref<DetectingMobView> _detectingMobView;
	Ref<BossAppearanceView> _bossAppearanceView;
	Ref<Object> _autoHuntingVfxGo;
	const std::shared_ptr<Tavro::CombatRecorder> _bossCombatRecorder = std::make_shared<Tavro::CombatRecorder>();
	TalkManager _talkManager;
	ChallengeState _challengeState = ChallengeState::None;
	bool _tryingChallenge = false, _challengeFinishSuccess = false;
	Event<const Protocol::ResourceChanges &>::Token _onResource = 0;
};

} // namespace Tavro
