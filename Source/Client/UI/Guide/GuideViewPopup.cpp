/*
 * Carries out the steps of a guide one at a time. A step is kept until it qualifies, and then its
 * commands call back into the popup to show messages, stories and highlights. A tap runs the
 * operation that a command has named, or else moves on with `NextStep`, which drops the state of
 * the step and asks `GuideManager` for the following one. Another step can start while a command
 * or an operation still runs, so state is reset before such calls, not after them.
 */
#include "GuideViewPopup.h"

#include "Client/Game/Combat/TutorialCombatViewManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/ResourceManager.h"
#include "Client/Managers/ShortCutManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Templates/Template.h"

namespace Tavro {

DESCRIBE(GuideViewPopup, TavroPopup, LeftMessage, RightMessage, HighlightSection, StoryView, TouchIndicatorSection,
         AssistanceUiAnchor, SkipButton, NextStep, ExecuteHideMessage, ExecuteHideStory, ExecutedHighlightOff,
         ExecuteShowTouchIndicator, ExecuteUnloadAssistanceUi, ExecuteNextStepAssistanceUi, EnableEmergencySkipButton,
         OnClickMessage, OnClickNextMessage, OnClickHighlightSection, OnClickTouchIndicatorSection, OnClickSkipButton)

template <class T> static void Hide(const Ref<T> &view)
{
	view.If([](T &present) { present.Hide(); });
}

void GuideViewPopup::Init(bool enableSkip)
{
	// A timer left from the guide before would otherwise advance this one.
	CancelInvoke();
	_currentGuideStep = nullptr;
	_isWaiting = _messageVisible = _storyVisible = false;
	_onClickMessageCommandName.clear();
	_onClickHighlightCommandName.clear();
	Tavro::Hide(LeftMessage);
	Tavro::Hide(RightMessage);
	Tavro::Hide(HighlightSection);
	Tavro::Hide(StoryView);
	SetActive(TouchIndicatorSection, false);
	SkipButton.If([=](TavroButton &button) { button.Show(enableSkip); });
	// A second tap was meant for the guide before.
	Modal().If([](ModalPopup &modal) { modal.AwaitSight(); });
}

void GuideViewPopup::Close()
{
	CancelInvoke();
	// Without a step `InvokeExecuteGuideStep` returns at once, so one that still waits can't start
	// while the popup closes.
	_currentGuideStep = nullptr;
	_isClosing = true;
	TavroPopup::Close();
}

// ---- Steps

void GuideViewPopup::ExecuteGuideStep(std::shared_ptr<const GuideStep> step)
{
	if(!step)
		return;
	_currentGuideStep = std::move(step);
	// The operation that led to this step may still be running; with the set emptied, the new step
	// can run one of the same name.
	_runningOperations.clear();
	_isWaiting = true;
	// The patience counts from here, also while the step still waits to qualify.
	InvokeAfter(&GuideViewPopup::EnableEmergencySkipButton, PatienceTime);
	if(Owner().IsActive())
		InvokeExecuteGuideStep();
}

void GuideViewPopup::OnFrame(float)
{
	if(_isWaiting)
		InvokeExecuteGuideStep();
}

void GuideViewPopup::InvokeExecuteGuideStep()
{
	// Until the step qualifies `_isWaiting` stays set, and `OnFrame` tries again in the next
	// frame.
	if(!_currentGuideStep || !_currentGuideStep->IsQualified())
		return;
	// Cleared before the commands run: one that starts another step sets it again, and that must
	// last.
	_isWaiting = false;
	// This copy keeps the commands alive when one of them ends the step and so resets the field.
	const std::shared_ptr<const GuideStep> step = _currentGuideStep;
	if(step->IsComplete)
		GuideManager::Instance().SetGuideDoneIntermediately(step->GuideUid);
	// A command may start the next step. One that throws is logged, and the others still run.
	for(const GuideCommand &command : step->Commands)
		if(_currentGuideStep == step)
			World::Guard(*this, command.UidString.c_str(), [&] { command.Execute(*this); });
}

void GuideViewPopup::NextStep()
{
	// A tap can come before a timed `NextStep`. Left pending, that timer would skip the following
	// step too.
	CancelInvoke(&GuideViewPopup::NextStep);
	CancelInvoke(&GuideViewPopup::EnableEmergencySkipButton);
	_currentGuideStep = nullptr;
	_isWaiting = false;
	_onClickMessageCommandName.clear();
	_onClickHighlightCommandName.clear();
	GuideManager::Instance().NextStep();
}

// Takes the name by value, because callers pass a field such as `_onClickMessageCommandName`,
// which the operation may clear or overwrite while it runs.
void GuideViewPopup::RunOperation(std::string name)
{
	// Data can name the very handler that runs it.
	const bool isRecursive = !_runningOperations.insert(name).second;
	if(isRecursive || !Owner().Send(name))
		TavroLog::LogError("A guide can't do this : {0}", name);
	// The entry belongs to the outer call. If a refused call erased it, the next recursion would
	// get through.
	if(!isRecursive)
		_runningOperations.erase(name);
}

// Runs when the patience with a step is over. During the first lesson it moves on by itself, but
// only if no touch can advance the guide and no timed `NextStep` is pending.
void GuideViewPopup::EnableEmergencySkipButton()
{
	// The first lesson can't be skipped, but nobody has to look at nothing either.
	if(!TutorialCombatViewManager::Running())
		SkipButton.If([](TavroButton &button) { button.Show(); });
	else if(!AwaitsTouch() && !IsInvoking(&GuideViewPopup::NextStep))
		NextStep();
}

// ---- Messages and stories

void GuideViewPopup::ExecutedShowMessage(const GuideCommand &command)
{
	// A placement without "Left" goes to the right box, so "TopMiddle" does as well.
	const bool isLeft = command.Param(0).find("Left") != std::string::npos;
	Tavro::Hide(isLeft ? RightMessage : LeftMessage);
	(isLeft ? LeftMessage : RightMessage).If([&](GuideMessageView &view) { view.Invalidate(command); });
	_messageVisible = true;
	_onClickMessageCommandName = command.Param(2);
}

void GuideViewPopup::ExecuteHideMessage()
{
	Tavro::Hide(LeftMessage);
	Tavro::Hide(RightMessage);
	_messageVisible = false;
	_onClickMessageCommandName.clear();
}

void GuideViewPopup::ExecuteSetStoryCharacter(const GuideCommand &command)
{
	StoryView.If([&](GuideStoryView &view) {
		view.SetLeftCharacter(command.Param(0), command.Param(1));
		view.SetRightCharacter(command.Param(2), command.Param(3));
	});
}

void GuideViewPopup::ExecutedShowStory(const GuideCommand &command)
{
	// Without the view nothing is recorded, so that no tap is awaited for a story that nobody
	// sees.
	if(!StoryView)
		return;
	SoundManager &sounds = SoundManager::Instance();
	sounds.SetMixerSnapshot("OutOfCombat");
	StoryView->SetMessage(command.Param(0), command.Message());
	std::string voice = "voice_" + command.UidString + (SettingManager::Instance().CurrentLanguage() == "ko" ? "_ko" : "_en");
	// A command with the uid "12.3" plays "voice_12_3_ko" in Korean and "voice_12_3_en" in every
	// other language.
	std::ranges::replace(voice, '.', '_');
	sounds.PlayVoice(voice, true);
	_storyVisible = true;
	// Messages and stories share this field, so the command that ran last decides what a tap does.
	_onClickMessageCommandName = command.Param(2);
}

void GuideViewPopup::ExecuteHideStory()
{
	if(!StoryView)
		return;
	StoryView->Close();
	_storyVisible = false;
	if(TavroSceneManager::Instance().CurrentSceneType == SceneType::Combat)
		SoundManager::Instance().SetMixerSnapshot("Combat");
	_onClickMessageCommandName.clear();
}

// ---- What is pointed at

void GuideViewPopup::ExecuteHighlightShortCut(const GuideCommand &command)
{
	_onClickHighlightCommandName = command.Param(2);
	HighlightSection.If([&](GuideHighlightSection &section) { section.Invalidate(command); });
}

void GuideViewPopup::ExecutedHighlightOff()
{
	// The operation's name stays stored, but `OnClickMessage` heeds it only while the highlight is
	// on its control.
	Tavro::Hide(HighlightSection);
}

void GuideViewPopup::ExecuteUseShortcut(const GuideCommand &command)
{
	ShortCutManager::Instance().If([&](ShortCutManager &manager) { manager.MoveTo(command.Param(0)); });
	const std::string &operation = command.Param(2);
	if(operation.empty())
		return;
	// A delayed operation is invoked by its name directly, without the recursion check of
	// `RunOperation`.
	if(command.Number(1) > 0)
		InvokeAfter(operation, command.Number(1));
	else
		RunOperation(operation);
}

void GuideViewPopup::ExecuteShowTouchIndicator()
{
	SetActive(TouchIndicatorSection, true);
}

void GuideViewPopup::ExecuteNextStep(const GuideCommand &command)
{
	if(command.Number(0) > 0)
		InvokeAfter(&GuideViewPopup::NextStep, command.Number(0));
	else
		NextStep();
}

// ---- Further help

void GuideViewPopup::ExecuteLoadAssistanceUi(const GuideCommand &command)
{
	const std::string path = "UI/GuideAssistance/" + command.Param(0);
	// The name comes from the data: only templates of the package may be instantiated.
	if(command.Param(0).find_first_of("/\\.") != std::string::npos || !Template::Exists(path))
		return TavroLog::LogError("There is no {0}", path);
	Object &parent = AssistanceUiAnchor ? *AssistanceUiAnchor : Owner();
	if(Ref<Object> made = ResourceManager::Instance()->Instantiate(path, false, parent)) {
		_assistanceUi = made->Get<GuideAssistanceUi>();
		_assistanceUi.If([](GuideAssistanceUi &ui) { ui.Init(); });
	}
}

void GuideViewPopup::ExecuteUnloadAssistanceUi()
{
	_assistanceUi.If([](GuideAssistanceUi &ui) { ResourceManager::Destroy(ui.Owner()); });
	_assistanceUi = nullptr;
}

void GuideViewPopup::ExecuteNextStepAssistanceUi()
{
	_assistanceUi.If([](GuideAssistanceUi &ui) { ui.NextStep(); });
}

// ---- Touches

bool GuideViewPopup::AwaitsTouch() const
{
	return _messageVisible || _storyVisible || !_onClickMessageCommandName.empty() ||
	       (HighlightSection && HighlightSection->IsOnTarget()) || (TouchIndicatorSection && TouchIndicatorSection->IsActive());
}

void GuideViewPopup::OnClickMessage()
{
	// A named operation replaces the advance: the guide moves on only if the operation itself
	// brings that about.
	if(!_onClickMessageCommandName.empty())
		return RunOperation(_onClickMessageCommandName);
	// Where there is something else to touch, that is what counts; when it has gone, the message does.
	const bool isElsewhere = !_onClickHighlightCommandName.empty() && HighlightSection && HighlightSection->IsOnTarget();
	if((_messageVisible || _storyVisible) && !isElsewhere)
		NextStep();
}

void GuideViewPopup::OnClickHighlightSection()
{
	// A highlight without an operation of its own falls back on that of the message, so a tap on
	// either does the same.
	const std::string &operation =
	    _onClickHighlightCommandName.empty() ? _onClickMessageCommandName : _onClickHighlightCommandName;
	if(!operation.empty())
		RunOperation(operation);
	else if(_messageVisible || _storyVisible)
		NextStep();
}

void GuideViewPopup::OnClickTouchIndicatorSection()
{
	// Hidden first, as the next step may show it again during the call.
	SetActive(TouchIndicatorSection, false);
	NextStep();
}

void GuideViewPopup::OnClickSkipButton()
{
	SoundManager::Instance().StopStoryVoice();
	// The popup stays open unless `FinishChapter` returns true; the voice is stopped in both
	// cases.
	if(GuideManager::Instance().FinishChapter())
		GuideManager::CloseGuideViewPopup(*this);
}

} // namespace Tavro
