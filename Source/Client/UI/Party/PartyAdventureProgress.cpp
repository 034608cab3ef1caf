/*
 * Writes a place in the adventure as text and marks with an icon whether it is ahead of or behind
 * the player's own. The overloads of Invalidate all go through ShowPlace, which checks the place
 * against the game data and sets the text. They touch the icons only after it has returned true.
 * The player's own place is read from UserManager at that moment, so the icons don't follow later
 * changes until Invalidate runs again.
 */
#include "PartyAdventureProgress.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Screens/Fill.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Stages.h"

namespace Tavro {

DESCRIBE(PartyAdventureProgress, Component, BetterIcon, WorseIcon, Progress, OnClickAdventureProgress)

void PartyAdventureProgress::ShowIcons(bool isBetter, bool isWorse)
{
	SetActive(BetterIcon, isBetter);
	SetActive(WorseIcon, isWorse);
}

void PartyAdventureProgress::Clear()
{
	ShowIcons(false, false);
	SetActive(Progress, false);
}

bool PartyAdventureProgress::ShowPlace(uint64_t chapterUid, uint64_t dungeonUid, uint64_t stageUid)
{
	const auto *chapter = GameDataManager::GetData<GameData::ChapterInfoSpec>(chapterUid);
	// One unknown uid is enough to give up, because chapter->Name() below needs a real record.
	if(!chapter || !GameDataManager::GetData<GameData::AdventureDungeonInfoSpec>(dungeonUid) ||
	   !GameDataManager::GetData<GameData::AdventureStageInfoSpec>(stageUid)) {
		Clear();
		return false;
	}
	const UserManager &user = *UserManager::Instance();
	Progress.If([&](FitToChildText &text) {
		text.SetText(TavroString::Format("{0} {1}-{2}", chapter->Name(), user.AdventureDungeonIndex(dungeonUid),
		                                 user.AdventureStageIndex(stageUid)));
	});
	return true;
}

void PartyAdventureProgress::Invalidate(const DBParty *party)
{
	if(!party)
		return Clear();
	if(!ShowPlace(party->ChapterUid(), party->DungeonUid(), party->StageUid()))
		return;
	const UserManager &user = *UserManager::Instance();
	// GetAdventureProgress makes one number of dungeon and stage, so two parties compare with a
	// single test. Equal numbers show neither icon.
	const uint32_t theirs = GetAdventureProgress(party->DungeonUid(), party->StageUid());
	const uint32_t mine = GetAdventureProgress(user.AdventureDungeonUid, user.AdventureStageUid);
	ShowIcons(theirs > mine, theirs < mine);
}

void PartyAdventureProgress::Invalidate(const DBAdventure &adventure)
{
	if(!ShowPlace(adventure.MaxChapterUid(), adventure.MaxDungeonUid(), adventure.MaxStageUid()))
		return;
	const UserManager &user = *UserManager::Instance();
	const auto theirs = user.AdventureStageIndex(adventure.MaxStageUid()),
	           mine = user.AdventureStageIndex(user.AdventureStageUid);
	// A stage without an index counts as behind the player, whatever the player's own index is.
	// With 7 against 5 the better icon shows, with 5 against 5 neither.
	ShowIcons(theirs && mine < theirs, !theirs || mine > theirs);
}

void PartyAdventureProgress::Invalidate(uint64_t chapterUid, uint64_t dungeonUid, uint64_t stageUid)
{
	if(ShowPlace(chapterUid, dungeonUid, stageUid))
		ShowIcons(false, false);
}

void PartyAdventureProgress::OnClickAdventureProgress()
{
	UIManager::Instance()->ShowToastPopupWithLangKey("lang.toast.personal.stage.progress.best");
}

} // namespace Tavro
