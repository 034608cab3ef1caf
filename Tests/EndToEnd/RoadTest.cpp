#include "Players/FirstSteps.h"
#include "Players/Wanderer.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Popup/ToastPopup.h"
#include "Engine/Templates/Template.h"
#include "Utils/DeviceClock.h"

#include <gmock/gmock.h>

namespace Tavro {
namespace {

/// Counts the defects of this test only, without those of earlier ones.
struct Road : testing::Test {
	const int Mistakes = Template::mistakes, Failures = World::failures;
	~Road() override
	{
		EXPECT_EQ(Template::mistakes, Mistakes);
		EXPECT_EQ(World::failures, Failures);
		EXPECT_TRUE(Template::plain.empty()) << Template::plain[0];
	}
};

TEST_F(Road, FromTheFirstLessonToTheNextDay)
{
	AutoPlayer player(PackedWorld());
	PlayToFirstHero(player, "Hilde", "Bramwell");
	UserManager &user = *UserManager::Instance();
	const int weak = user.CurrentCharacter()->CombatPoint();
	EXPECT_GT(weak, 0);
	Wanderer hero(player);
	hero.TakeLesson();
	EXPECT_EQ(Wanderer::Stage(), "adventure_stage.chapter1.1");
	hero.GoOnTo("adventure_stage.chapter1.5");
	const int64_t gold = user.CurrentCharacter()->Gold();
	EXPECT_GT(gold, 10'000);
	EXPECT_GT(user.CurrentCharacter()->CombatPoint(), weak);
	EXPECT_TRUE(user.GoalActivated) << "the lesson's fight came between";

	DeviceClock::Advance(std::chrono::hours(20));
	SettingManager::RestartGame();
	player.Tap("SurimakCI");
	SignIn(player, "Hilde");
	player.WaitForScene(SceneType::CharacterSelect);
	player.Tap("CharacterStartButton");
	player.WaitForScene(SceneType::Combat);
	hero.PlayUntil("the spoils of the night", [] { return !UserManager::Instance()->IdleAdventure; });
	hero.PlayUntil("the next fight", [&] { return player.CanTap("ChallengeButton"); });
	EXPECT_EQ(Wanderer::Stage(), "adventure_stage.chapter1.5");
	EXPECT_GT(UserManager::Instance()->CurrentCharacter()->Gold(), gold);
	EXPECT_TRUE(GuideManager::Instance().IsGuideDone(UidOf("guide_tutorial.welcome")));
	EXPECT_THAT(player.Blemishes, testing::IsEmpty());
}

TEST_F(Road, DoorsOpenOneByOneAndEveryGuideIsHeardOut)
{
	const struct {
		const char *Stage;
		std::vector<const char *> Doors;
	} openings[] = {
	    {"chapter1.2", {"WarehouseButton"}},
	    {"chapter1.3", {"SkillLabButton"}},
	    {"chapter1.4", {"BlackSmithButton"}},
	    {"chapter1.5", {"TowerButton", "MissionButton"}},
	    {"chapter1.6", {"RefineryButton", "ShopButton"}},
	    {"chapter1.7", {"InnButton"}},
	    {"chapter1.9", {"ArcheologyButton"}},
	    // The second guide of the smithy starts with the second visit.
	    {"chapter1.15", {"RefineryButton"}},
	    {"chapter2.1", {}},
	};
	AutoPlayer player(PackedWorld());
	PlayToFirstHero(player, "Hilde", "Bramwell");
	Wanderer hero(player);
	hero.TakeLesson();
	hero.Visit("TerritoryButton", "home");
	hero.FindDoor("RefineryButton");
	player.Tap("RefineryButton");
	player.Look("locked");
	EXPECT_FALSE(UIManager::Instance()->ModalOpened());
	EXPECT_TRUE(World::Find<ToastPopup>());
	hero.Visit("CharacterButton", "hero");
	hero.Visit("WorldButton", "map");

	for(const auto &[stage, doors] : openings) {
		hero.Visit("CombatButton", "road");
		hero.GoOnTo(std::string("adventure_stage.") + stage);
		hero.Visit("TerritoryButton", stage);
		for(const char *door : doors)
			hero.LookIn(door);
	}
	for(const auto *guide : GameDataManager::GetDataList<GameData::GuideInfoSpec>()) {
		const std::string name = GameDataManager::GetStringByUid(guide->Uid());
		EXPECT_TRUE(GuideManager::Instance().IsGuideDone(guide->Uid()) || name.find("boss.lost") != name.npos) << name;
	}
	EXPECT_THAT(player.Blemishes, testing::IsEmpty());
}

TEST_F(Road, EveryLanguageFits)
{
	for(const std::string_view language : SettingManager::SupportLanguages) {
		AutoPlayer player(PackedWorld());
		SettingManager::Instance().SetCurrentLanguage(language);
		PlayToFirstHero(player, "Hilde", "Bramwell");
		Wanderer hero(player);
		hero.TakeLesson();
		hero.GoOnTo("adventure_stage.chapter1.6");
		player.Picture("road");
		EXPECT_THAT(player.Blemishes, testing::IsEmpty()) << language;
	}
}

} // namespace
} // namespace Tavro
