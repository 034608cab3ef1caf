#pragma once

#include "Engine/Objects/Ref.h"
#include "Utils/EnumNames.h"

#include <optional>
#include <string>

namespace Tavro {

namespace GameData {
class GuideStepInfoSpec;
}
class GuideViewPopup;

NAMED_ENUM(GuideCommandsType, Unknown = 0, Tag = 1, HighlightShortCut = 2, HighlightOff = 3, UseShortcut = 4,
           SetStoryCharacter = 5, ShowStory = 6, HideStory = 7, ShowMessage = 8, HideMessage = 9, LoadAsset = 10,
           UnloadAsset = 11, NextStep = 12, TerritoryFocus = 13, EnterTutorialDungeon = 14, ResumeTutorialCombat = 15,
           SetTutorialCameraOption = 16, ShowTutorialBalloonMessage = 17, ClearAllTutorialBalloonMessages = 18,
           ShowTouchIndicator = 19, LoadAssistanceUi = 20, UnloadAssistanceUi = 21, NextStepAssistanceUi = 22,
           ExitTutorialDungeon = 23, CloseModalPopup = 24, SetWorldScrollIndex = 25, CloseAllOpenedPopups = 26)

/// As the data writes it, in letters of any case.
NAMED_ENUM(GuideSide, None = 0, Left = 1, Right = 2)

/// One command of a guide: it shows a text, highlights something, or advances the game. Visible commands are executed by the
/// view; the others execute by themselves.
class GuideCommand {
public:
	/// Logs an error and returns nothing for an invalid record.
	static std::optional<GuideCommand> Create(const GameData::GuideStepInfoSpec &spec);

	/// `view` may be null for commands that show nothing.
	void Execute(Ref<GuideViewPopup> view) const;

	const std::string &Param(int index) const;
	/// The parameter as a number, or `otherwise` if it is none.
	float Number(int index, float otherwise = 0) const;
	/// The command's text in the player's language.
	std::string Message() const;
	/// For the log.
	std::string LogText() const;

	GuideCommandsType Type;
	/// The key of its record.
	std::string UidString;

private:
	struct Kind;
	static const Kind Kinds[];

	GuideCommand(const Kind &kind, const GameData::GuideStepInfoSpec &spec);

	const Kind *_kind;
	const GameData::GuideStepInfoSpec *_spec;
};

/// As the data names commands: with or without "GuideCommand_".
GuideCommandsType GetCommandType(std::string text);

} // namespace Tavro
