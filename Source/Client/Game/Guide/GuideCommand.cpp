/*
 * Turns guide records into commands and runs them. Create translates the command's name into a
 * type, looks up the row of that type in `Kinds` and checks the first parameter if the row demands
 * it. The command then keeps pointers to the row and to its record, and reads its parameters from
 * the record when they are needed. Execute calls the row's function, which works either on the
 * view or on a manager or scene.
 */
#include "GuideCommand.h"

#include "Client/Game/Combat/TutorialCombatViewManager.h"
#include "Client/Game/Combat/TutorialTalkManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Guide/GuideViewPopup.h"
#include "Rules/Guides.h"
#include "Utils/ReadNumber.h"
#include "Utils/TavroEnum.h"

#include <google/protobuf/util/json_util.h>

namespace Tavro {

/// A command is either shown by the view or executes by itself.
struct GuideCommand::Kind {
	// A row sets `Show`, `Act` or neither; with neither, Execute does nothing.
	GuideCommandsType Type;
	const char *Name;
	void (*Show)(GuideViewPopup &, const GuideCommand &) = nullptr;
	void (*Act)(const GuideCommand &) = nullptr;
	/// The first parameter must be a whole number.
	bool WantsNumber = false;
};

/// Calls an operation of a scene by its name.
template <class T>
static void TellScene(SceneType scene, const char *root, const char *operation, T argument, const GuideCommand &command)
{
	// A missing scene root and an operation that nobody there accepts end in the same log entry;
	// the guide itself goes on.
	const Ref<SceneRoot> found = TavroSceneManager::Instance().GetSceneRoot(scene);
	if(!found || !found->Owner().Send(operation, argument))
		TavroLog::LogError("{0}.Instance is null. : {1}", root, command.LogText());
}

using Type = GuideCommandsType;
using Command = const GuideCommand &;
using View = GuideViewPopup;
/// Calls an operation of the view, with the command if it takes one.
template <auto Operation> static void ByView(View &view, Command command)
{
	// Decided at compile time for each operation, so view methods with and without a command
	// parameter fit the one signature of `Show`.
	if constexpr(std::is_invocable_v<decltype(Operation), View &>)
		(view.*Operation)();
	else
		(view.*Operation)(command);
}

static bool FocusLeft(Command command)
{
	// A plain yes or no: "Right" gives false, just like None.
	return TavroEnum::ParseEnum<GuideSide>(command.Param(0)) == GuideSide::Left;
}

// Create searches by `Type`, so the order of the rows does not matter, but a type without a row
// cannot be created. Commands point into this table, which is static and therefore outlives them.
const GuideCommand::Kind GuideCommand::Kinds[] = {
    // These do nothing: tags are notes for the guide's author, and assets are loaded on demand.
    {Type::Tag, "GuideCommandTag"},
    {Type::LoadAsset, "GuideCommandLoadAsset"},
    {Type::UnloadAsset, "GuideCommandUnloadAsset"},

    {Type::HighlightShortCut, "GuideCommandHighlightShortCut", ByView<&View::ExecuteHighlightShortCut>},
    {Type::HighlightOff, "GuideCommandHighlightOff", ByView<&View::ExecutedHighlightOff>},
    {Type::UseShortcut, "GuideCommandUseShortcut", ByView<&View::ExecuteUseShortcut>},
    {Type::SetStoryCharacter, "GuideCommandSetStoryCharacter", ByView<&View::ExecuteSetStoryCharacter>},
    {Type::ShowStory, "GuideCommandShowStory", ByView<&View::ExecutedShowStory>},
    {Type::HideStory, "GuideCommandHideStory", ByView<&View::ExecuteHideStory>},
    {Type::ShowMessage, "GuideCommandShowMessage", ByView<&View::ExecutedShowMessage>},
    {Type::HideMessage, "GuideCommandHideMessage", ByView<&View::ExecuteHideMessage>},
    {Type::ShowTouchIndicator, "GuideCommandShowTouchIndicator", ByView<&View::ExecuteShowTouchIndicator>},
    {Type::NextStep, "GuideCommandNextStep", ByView<&View::ExecuteNextStep>},
    {Type::LoadAssistanceUi, "GuideCommandLoadAssistanceUi", ByView<&View::ExecuteLoadAssistanceUi>},
    {Type::UnloadAssistanceUi, "GuideCommandUnloadAssistanceUi", ByView<&View::ExecuteUnloadAssistanceUi>},
    {Type::NextStepAssistanceUi, "GuideCommandNextStepAssistanceUi", ByView<&View::ExecuteNextStepAssistanceUi>},

    {Type::TerritoryFocus, "GuideCommandTerritoryFocus", nullptr,
     [](Command command) {
	     TellScene(SceneType::Lobby, "TerritorySceneRoot", "SetExternalFocusLeft", FocusLeft(command), command);
     }},
    {Type::SetWorldScrollIndex, "GuideCommandSetWorldScrollIndex", nullptr,
     [](Command command) {
	     // Create has already refused a first parameter that is no whole number, because this row
	     // sets `WantsNumber`. Without that flag an empty optional could be dereferenced here.
	     TellScene(SceneType::World, "WorldSceneRoot", "SetWorldScrollIndex", *ReadNumber<int32_t>(command.Param(0)), command);
     },
     true},
    {Type::CloseModalPopup, "GuideCommandCloseModalPopup", nullptr,
     [](Command command) { UIManager::Instance()->CloseModalPopup(command.Param(0)); }},
    {Type::CloseAllOpenedPopups, "GuideCommandCloseAllOpenedPopups", nullptr,
     [](Command) { UIManager::Instance()->CloseAllOpenedPopups(); }},

    {Type::EnterTutorialDungeon, "GuideCommandEnterTutorialDungeon", nullptr,
     [](Command command) {
	     DungeonManager::Instance().JoinTutorial(UserManager::Instance()->CharacterId, ReadUid(command.Param(0)));
     }},
    {Type::ResumeTutorialCombat, "GuideCommandResumeTutorialCombat", nullptr,
     [](Command) { TutorialCombatViewManager::Running().If([](auto &fight) { fight.ResumeCombat(); }); }},
    {Type::ExitTutorialDungeon, "GuideCommandExitTutorialDungeon", nullptr,
     [](Command) { TutorialCombatViewManager::Running().If([](auto &fight) { fight.MoveToAdventure(); }); }},
    {Type::SetTutorialCameraOption, "GuideCommandSetTutorialCameraOption", nullptr,
     [](Command command) {
	     // Each parameter that is not a number falls back on its own default: 15, 18 and 1.
	     TutorialCombatViewManager::Running().If(
	         [&](auto &fight) { fight.SetCameraScale(command.Number(0, 15), command.Number(1, 18), command.Number(2, 1)); });
     }},
    {Type::ShowTutorialBalloonMessage, "GCShowTutorialBalloonMessage", nullptr,
     [](Command command) { TutorialTalkManager::Instance().AddTalk(command.Param(0), command.Message(), command.Number(1)); }},
    {Type::ClearAllTutorialBalloonMessages, "GCClearAllTutorialBalloonMessages", nullptr,
     [](Command) { TutorialTalkManager::Instance().StopTalk(); }},
};

std::optional<GuideCommand> GuideCommand::Create(const GameData::GuideStepInfoSpec &spec)
{
	// A name that cannot be parsed becomes Unknown, which has no row, so it ends in the error
	// below.
	const GuideCommandsType type = GetCommandType(spec.Command());
	const Kind *kind = std::ranges::find(Kinds, type, &Kind::Type);
	if(kind == std::end(Kinds)) {
		TavroLog::LogError("Failed to Create a guide command : {0} / {1}", NamesOf<GuideCommandsType>().NameOf(int(type)),
		                   spec.Command());
		return std::nullopt;
	}
	// Checked here, before the command exists, so that the row's function can rely on the number
	// when it runs.
	if(kind->WantsNumber && !ReadNumber<int32_t>(spec.Param0())) {
		// The whole record goes into the log, so that the faulty data can be found from the entry
		// alone.
		std::string json;
		(void)google::protobuf::util::MessageToJsonString(spec, &json);
		TavroLog::LogError("Failed to Init a {0} instance : {1}", kind->Name, json);
		return std::nullopt;
	}
	return GuideCommand(*kind, spec);
}

// Keeps the address of `spec` and no copy, so the record must live as long as the command.
GuideCommand::GuideCommand(const Kind &kind, const GameData::GuideStepInfoSpec &spec)
    : Type(kind.Type), UidString(GameDataManager::GetStringByUid(spec.Uid())), _kind(&kind), _spec(&spec)
{
}

void GuideCommand::Execute(Ref<GuideViewPopup> view) const
{
	// `Act` takes precedence and ignores the view. Only a command that needs the view reports its
	// absence; a row with neither function passes silently.
	if(_kind->Act)
		_kind->Act(*this);
	else if(_kind->Show && view)
		_kind->Show(*view, *this);
	else if(_kind->Show)
		TavroLog::LogError("viewPopup is null. : {0}", LogText());
}

const std::string &GuideCommand::Param(int index) const
{
	// `index` must be from 0 to 3. The array holds pointers, so the returned reference leads into
	// the record and stays valid after this local array is gone.
	const std::string *params[] = {&_spec->Param0(), &_spec->Param1(), &_spec->Param2(), &_spec->Param3()};
	return *params[index];
}

float GuideCommand::Number(int index, float otherwise) const
{
	// An empty parameter is no number either, so optional parameters can be left blank in the
	// data.
	return ReadNumber<float>(Param(index)).value_or(otherwise);
}

std::string GuideCommand::Message() const
{
	// Without a message of its own, the key comes from the record's key: "intro.first" becomes
	// "lang.intro.first.desc".
	return TextDataManager::GetText(Key(_spec->Message().empty() ? "lang." + UidString + ".desc" : _spec->Message()), "");
}

std::string GuideCommand::LogText() const
{
	// Types without a case here give an empty text.
	switch(Type) {
	case GuideCommandsType::Tag:
		return TavroString::Format("{0} : {1}", _kind->Name, _spec->Desc());
	case GuideCommandsType::LoadAsset:
	case GuideCommandsType::UnloadAsset:
		return TavroString::Format("{0} : {1}", _kind->Name, Param(0));
	case GuideCommandsType::NextStep:
		return TavroString::Format("{0} : {1}", _kind->Name, Number(0));
	case GuideCommandsType::TerritoryFocus:
		return TavroString::Format("{0} : {1} / {2}", _kind->Name, Param(0), FocusLeft(*this) ? "True" : "False");
	default:
		return "";
	}
}

GuideCommandsType GetCommandType(std::string text)
{
	constexpr std::string_view prefix = "GuideCommand_";
	// Removes the prefix wherever it occurs, so "GuideCommand_NextStep" becomes "NextStep". Each
	// pass shortens the text, so the loop ends. `text` is a copy, and the caller's string stays as
	// it is.
	for(size_t at; (at = text.find(prefix)) != text.npos;)
		text.erase(at, prefix.size());
	// The fallback of 0 is Unknown.
	return static_cast<GuideCommandsType>(NamesOf<GuideCommandsType>().Parse(text, true).value_or(0));
}

} // namespace Tavro
