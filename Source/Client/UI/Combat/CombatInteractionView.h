#pragma once

#include "Client/Game/Combat/AdventureCombatViewManager.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Engine/Animation/Animator.h"

namespace Tavro {

class TestDungeonSetting;
class TooltipSmall;

/// The player's controls during a fight. All kinds have the speed button: 1x, 1.5x, 2x.
class CombatInteractionView : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override;

	virtual void InitButtons() {}
	virtual void InvalidateView() {}
	virtual void InvalidateValue();
	void OnClickSpeedToggleButton();
	void OnClickChatButton() {}
	void OnClickCombatLogButton();
	void OnClickTestDungeonButton();
	static void OnEnterTestDungeon(const TestDungeonSetting &setting);
	void ShowExitButton(bool /*show*/) {}
	float GameSpeed() const;

	bool IsAuto = false;
	/// The label of the speed button.
	Ref<TavroText> SpeedText;

protected:
	static void ShowButton(const Ref<TavroButton> &button, bool show);

private:
	size_t _gameSpeedIndex = 0;
};

/// The adventure's controls: the boss challenge button, and the buttons to the party's screens.
class AdventureInteractionView : public CombatInteractionView {
public:
	void Describe(Description &d) override;
	void OnStart() override;
	void OnEnable() override;
	void OnDestroy() override;

	void InitButtons() override;
	/// `serialChallenge`: one boss after the other; `challengeCount`: how many are left.
	void SetChallengeButtonState(ChallengeState state, bool serialChallenge, uint32_t challengeCount, bool forceUpdate);
	void BlockChallenge(ChallengeState state, bool serialChallenge, uint32_t challengeCount)
	{
		SetChallengeButtonState(state, serialChallenge, challengeCount, false);
	}
	void ResetChallenge() { SetChallengeButtonState(ChallengeState::None, false, 0, false); }
	void InvalidateBossPortrait(const std::string &portraitName);
	/// False when no new chapter is to be announced.
	static bool CheckAndOpenChapterClearPopup();
	/// Shows the popups after sign-in, once, one after the other, and then the goal.
	void StartLoginPopupProcess();
	void OnClickChallengeButton();
	void OnClickCombatRecordButton();
	/// The party's loadouts, as the server has them now.
	void OnClickSkillInfoButton();
	/// What the numbers below the stage's name mean.
	void OnClickStageInfo();

	Ref<TavroButton> BossInfoButton, CombatRecordButton, SkillInfoButton, ChallengeButton, AutoHuntingButton, PartyButton,
	    CombatLogButton, TestDungeonButton;
	Ref<Object> CombatLogText, TestDungeonText;
	/// Points to the button for those who never called a boss.
	Ref<Object> ChallengeTouchGuide;
	Ref<TavroImage> BossPortrait;
	Ref<TavroText> ChallengeCountText;
	Ref<TooltipSmall> StageInfoTooltip;

private:
	static constexpr ParameterName ChallengeStateKey = "State";

	void InvalidateChallengeTouchGuide(ChallengeState state);
	Routine CrtLoginPopupProcess();
	Routine WaitForGuide();

	Ref<Animator> _challengeAnimator;
	bool _isStateKnown = false, _noneChallenge = true;
	RoutineHandle _waitForGuide;
};

class InstanceInteractionView : public CombatInteractionView {
public:
	void Describe(Description &d) override;
	void InitButtons() override;
	void OnClickCombatRecordButton();
	/// Leaves the fight after a confirmation.
	void OnClickExitButton();
	void StopInstance();

	Ref<TavroButton> CombatRecordButton, PartyButton, ExitButton, CombatLogButton;
};

class TutorialInteractionView : public CombatInteractionView {
public:
	void Describe(Description &d) override;
	void InitButtons() override;
	void OnClickResumeButton();
	void OnClickExitButton();

	Ref<TavroButton> ResumeButton, ExitButton;
};

} // namespace Tavro
