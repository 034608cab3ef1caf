#pragma once

#include "Client/Game/Guide/GuideChapter.h"
#include "Client/UI/Guide/GuideAssistanceUi.h"
#include "Client/UI/Guide/GuideHighlightSection.h"
#include "Client/UI/Guide/GuideMessageView.h"
#include "Client/UI/Guide/GuideStoryView.h"
#include "Client/UI/Popup/TavroPopup.h"

#include <set>

namespace Tavro {

/// Shows a guide over the whole screen: executes each step, and advances on the player's taps. What a step shows stays until a
/// later step removes it.
class GuideViewPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;
	void Close() override;
	bool IsClosing() const { return _isClosing; }

	/// Another guide begins.
	void Init(bool enableSkip);
	/// As soon as its scene is the current one.
	void ExecuteGuideStep(std::shared_ptr<const GuideStep> step);
	/// Templates and guides may name it.
	void NextStep();

	// The commands

	void ExecutedShowMessage(const GuideCommand &command);
	void ExecuteHideMessage();
	void ExecuteSetStoryCharacter(const GuideCommand &command);
	void ExecutedShowStory(const GuideCommand &command);
	void ExecuteHideStory();
	void ExecuteHighlightShortCut(const GuideCommand &command);
	void ExecutedHighlightOff();
	void ExecuteUseShortcut(const GuideCommand &command);
	void ExecuteShowTouchIndicator();
	void ExecuteNextStep(const GuideCommand &command);
	void ExecuteLoadAssistanceUi(const GuideCommand &command);
	void ExecuteUnloadAssistanceUi();
	void ExecuteNextStepAssistanceUi();

	// The touches

	void OnClickMessage();
	void OnClickNextMessage() { NextStep(); }
	void OnClickHighlightSection();
	void OnClickTouchIndicatorSection();
	void OnClickSkipButton();

	Ref<GuideMessageView> LeftMessage, RightMessage;
	Ref<GuideHighlightSection> HighlightSection;
	Ref<GuideStoryView> StoryView;
	Ref<Object> TouchIndicatorSection, AssistanceUiAnchor;
	Ref<TavroButton> SkipButton;

private:
	/// Seconds after which a stuck player is offered a way out.
	static constexpr float PatienceTime = 10;

	void InvokeExecuteGuideStep();
	void RunOperation(std::string name);
	void EnableEmergencySkipButton();
	/// The player can go on by touching something.
	bool AwaitsTouch() const;

	std::shared_ptr<const GuideStep> _currentGuideStep;
	/// It has not run yet.
	bool _isWaiting = false;
	bool _messageVisible = false, _storyVisible = false, _isClosing = false;
	/// What a touch does, when it is not to go on.
	std::string _onClickMessageCommandName, _onClickHighlightCommandName;
	/// The named operations that the current step is inside of.
	std::set<std::string> _runningOperations;
	Ref<GuideAssistanceUi> _assistanceUi;
};

} // namespace Tavro
