#pragma once

#include "Rules/Chains.h"

namespace Tavro {

// Parses the scripts of guides and content locks in the data. The guide and lock managers evaluate them.

NAMED_ENUM(GuideEventType, Unknown = 0, Click = 1, UiOpen = 2, UiClose = 3, SceneChange = 4, GetCombatReward = 5,
           EnterExploration = 6, EnterStage = 7, HaveNewMail = 8, WorldmapOpenComplete = 9, UiInvalidate = 10, GuideFinished = 11,
           ChallengeFinished = 12, GameLockUnlocking = 13, CombatViewReady = 14)

/// Unknown and Enable always hold, and so does a name that none of these has; Disable and Test never do.
NAMED_ENUM(GuideConditionType, Unknown = 0, CurrentDungeonClear = 1, CurrentDungeonSelect = 2, DungeonProcessClear = 3,
           GuideDone = 4, GuideNotDone = 5, ChapterDone = 6, StageDone = 7, CharacterLevel = 8, RecentInstanceDungeonResult = 9,
           EverBeenFailedForChallenge = 10, InMainServer = 11, InLeague = 12, PartyDangerGrade = 13, PartyDangerGradeGe = 14,
           PartyMemberCount = 15, PartyMemberCountGe = 16, InstanceDungeonPopupChapterGrade = 17,
           InstanceDungeonPopupChapterGradeGe = 18, OwnGoldGe = 19, AdventureChapterUid = 20, InAdventureDungeon = 21,
           InInstanceDungeon = 22, InTutorialDungeon = 23, IsCombatViewRunning = 24, Enable = 25, Disable = 26, Test = 27)

/// One term of a script, such as ["CharacterLevel", 10].
template <class E> struct GuideTerm {
	E Type;
	std::vector<std::string> Params;
};
using GuideCondition = GuideTerm<GuideConditionType>;
using GuideEvent = GuideTerm<GuideEventType>;

/// The events that offer a guide, from a list of one or a list of several.
std::vector<GuideEvent> ReadGuideEvents(std::string_view json);
/// The conditions of a guide: all of them must hold.
std::vector<GuideCondition> ReadGuideConditions(std::string_view json);
/// The one condition of a game lock; nothing for a broken text, and the lock stays closed.
std::optional<GuideCondition> ReadLockCondition(std::string_view json);

/// The steps of a guide in their order; the commands of one step run together.
std::vector<std::vector<const GameData::GuideStepInfoSpec *>> GetGuideSteps(uint64_t guideUid);
/// What two characters say to each other.
std::vector<const GameData::TalkTextInfoSpec *> GetTalkLines(const GameData::TalkInfoSpec &talk);
/// The lock that guards a button; null when it is free.
const GameData::GameLockInfoSpec *FindGameLock(std::string_view shortCutKey);

enum class OpenConditionType { None = 0, Level = 1, Chapter = 2, Achievement = 3, League = 4, Stage = 5 };
/// The condition under which a time-limited package appears in the shop.
struct OpenCondition {
	OpenConditionType Type;
	/// The level, the chapter, the day of the league or the achievement's step that must be reached.
	int Value;
	/// The stage of that chapter.
	int Value2 = 0;
	/// The achievement's uid.
	uint64_t Uid = 0;
};
/// The first condition of a text such as "[level:20]": the others don't count.
std::optional<OpenCondition> ParseCondition(std::string_view text);

} // namespace Tavro
