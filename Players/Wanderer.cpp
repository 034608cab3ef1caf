#include "Players/Wanderer.h"

#include "Client/Game/Combat/TutorialCombatViewManager.h"
#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/TerritorySceneRoot.h"
#include "Client/UI/Attendance/AttendancePopup.h"
#include "Client/UI/Attendance/AttendanceRewardSelectPopup.h"
#include "Client/UI/AutoHunting/AutoHuntingRewardPopup.h"
#include "Client/UI/Combat/Results/AdventureAdvanceRewardPopup.h"
#include "Client/UI/Combat/Results/AdventureRewardPopup.h"
#include "Client/UI/Combat/Results/ChapterClearPopup.h"
#include "Client/UI/Guide/GuideHighlightSection.h"
#include "Engine/UI/Interface.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

static DungeonManager &Fights()
{
	return DungeonManager::Instance();
}

std::string Wanderer::Stage()
{
	return GameDataManager::GetStringByUid(UserManager::Instance()->AdventureStageUid);
}

/// A view that gets a screenshot when it first appears, after a delay in seconds.
static const struct Sight {
	const char *Name;
	float After;
	bool (*IsThere)();
} sights[] = {
    {"fight", 3, [] { return Fights().State() == DungeonState::InCombat && !Fights().IsChallenging(); }},
    {"boss-comes", 1.2f, [] { return Fights().State() == DungeonState::InBossScene; }},
    {"boss", 3, [] { return Fights().State() == DungeonState::InCombat && Fights().IsChallenging(); }},
    {"way-on", 1, [] { return UIManager::Instance()->IsModalOpened<AdventureAdvanceRewardPopup>(SceneType::Combat); }},
    {"defeat", 1, [] { return UIManager::Instance()->IsModalOpened<AdventureRewardPopup>(SceneType::Combat); }},
    {"chapter", 1,
     [] { return UIManager::Instance()->IsModalOpened<ChapterClearPopup>(SceneType::Combat, UILayer::TopModalLayer); }},
};

void Wanderer::PutAwayNews()
{
	UIManager &ui = *UIManager::Instance();
	const bool hasSpoils = ui.IsModalOpened<AutoHuntingRewardPopup>();
	const char *way = hasSpoils ? "CollectButton" : "CloseButton";
	if((hasSpoils || ui.IsModalOpened<AttendanceRewardSelectPopup>() || ui.IsModalOpened<AttendancePopup>()) &&
	   _player.CanTap(way)) {
		_player.Look(hasSpoils ? "spoils" : "calendar");
		_player.Tap(way);
		_player.Run(1.2f);
	}
}

void Wanderer::LookAround()
{
	if(TavroSceneManager::Instance().IsProgressViewerEnabled())
		return;
	for(const Sight &sight : sights)
		if(!_seen.contains(sight.Name) && sight.IsThere()) {
			_seen.insert(sight.Name);
			_player.Run(sight.After);
			_player.Picture(sight.Name);
		}
	PutAwayNews();
	if(UIManager::Instance()->IsModalOpened<ChapterClearPopup>(SceneType::None, UILayer::TopModalLayer))
		return _player.TapAt(Layout::Screen.Center());
	const GuideManager &guides = GuideManager::Instance();
	if(!guides.IsPlayingGuide() || (_patience -= AutoPlayer::FrameTime) > 0)
		return;
	// "guide_tutorial.begin  (2 / 5)"
	const std::string said = guides.CurrentChapterInfo();
	if(const auto light = World::Find<GuideHighlightSection>(); light && !light->IsHidden() && !light->IsOnTarget()) {
		_player.WaitUntil(
		    "what is pointed at in " + said, [&] { return !light || light->IsHidden() || light->IsOnTarget(); }, 5);
		return;
	}
	if(_seen.insert(said).second) {
		const size_t start = said.find('.') + 1;
		_player.Picture(said.substr(start, said.find(' ') - start));
	}
	if(_player.CanTap("HighlightSectionTrans"))
		_player.Tap("HighlightSectionTrans");
	else
		_player.TapAt(Layout::Screen.Center());
	_patience = .8f;
}

void Wanderer::PlayUntil(const std::string &what, const std::function<bool()> &hasCome, float seconds)
{
	_player.WaitUntil(
	    what,
	    [&] {
		    LookAround();
		    return hasCome();
	    },
	    seconds);
}

void Wanderer::TakeLesson()
{
	PlayUntil("the lesson", [] { return bool(TutorialCombatViewManager::Running()); });
	_player.Run(2);
	_player.Picture("lesson");
	PlayUntil("the road", [] {
		return DungeonManager::Instance().CurDungeonType() == DungeonType::Adventure &&
		       !GuideManager::Instance().IsPlayingGuide();
	});
}

void Wanderer::Listen()
{
	float silence = 0;
	PlayUntil(
	    "silence",
	    [&] { return (silence = GuideManager::Instance().IsPlayingGuide() ? 0 : silence + AutoPlayer::FrameTime) > 2; }, 60);
}

void Wanderer::Visit(const std::string &button, const std::string &picture)
{
	Listen();
	PlayUntil(button, [&] { return _player.CanTap(button); });
	_player.Tap(button);
	Listen();
	if(_seen.insert(picture).second)
		_player.Look(picture, 3);
}

void Wanderer::FindDoor(const std::string &door)
{
	if(!_player.CanTap(door)) {
		const bool isLeft = TerritorySceneRoot::Instance->Angle() < 0;
		_player.Drag({isLeft ? 800.f : 300.f, 1640}, {isLeft ? 300.f : 800.f, 1640});
		_player.Run(.8f);
	}
}

void Wanderer::LookIn(const std::string &door)
{
	FindDoor(door);
	_player.Tap(door);
	_player.WaitUntil(
	    "what is behind " + door, [] { return UIManager::Instance()->ModalOpened(); }, 5);
	Listen();
	_player.Picture(door);
	_player.WaitUntil(
	    "the way out of " + door,
	    [&] {
		    _player.PressBackKey();
		    _player.Run(.5f);
		    return !UIManager::Instance()->ModalOpened();
	    },
	    .2f);
}

void Wanderer::GoOnTo(const std::string &stage)
{
	const UserManager &user = *UserManager::Instance();
	const auto isThere = [&] {
		return user.GetAdventureWholeStageIndex(user.AdventureStageUid) >= user.GetAdventureWholeStageIndex(UidOf(stage));
	};
	for(int tries = 0; tries < 9; ++tries) {
		PlayUntil("a boss to challenge", [&] { return _player.CanTap("ChallengeButton"); });
		if(isThere())
			return;
		_player.Tap("ChallengeButton");
		PlayUntil("a boss", [] { return Fights().IsChallenging(); });
		PlayUntil("the end of a challenge", [] { return !Fights().IsChallenging(); });
	}
	throw AutoPlayer::Stuck("no way from " + Stage() + " to " + stage);
}

} // namespace Tavro
