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

	/// Prepares the view for another guide.
	void Init(bool enableSkip);
	/// Executes the step as soon as its scene is the current one.
	void ExecuteGuideStep(std::shared_ptr<const GuideStep> step);
	/// Also called by name, from templates and guides.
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
	/// Whether a touch can advance the guide.
	bool AwaitsTouch() const;

	std::shared_ptr<const GuideStep> _currentGuideStep;
	/// The current step waits for its scene.
	bool _isWaiting = false;
	bool _messageVisible = false, _storyVisible = false, _isClosing = false;
	/// The operations that a touch calls; when empty, a touch starts the next step.
	std::string _onClickMessageCommandName, _onClickHighlightCommandName;
	/// The named operations that are being executed, to stop recursion.
	std::set<std::string> _runningOperations;
	Ref<GuideAssistanceUi> _assistanceUi;
};

} // namespace Tavro
