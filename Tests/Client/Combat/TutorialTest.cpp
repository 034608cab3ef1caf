#include "../Game/PlayerTest.h"

#include "Client/Game/Combat/AdventureCombatViewManager.h"
#include "Client/Game/Combat/TutorialCombatViewManager.h"
#include "Client/Game/Dungeon/DungeonProxyLocal.h"
#include "Client/Managers/GuideManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Guide/GuideViewPopup.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/UI/GameLoop.h"

namespace Tavro {

/// A new player comes to the packed world for the first time. With GUIDE_PICTURES=folder the test leaves pictures there,
/// in the language that GUIDE_LANGUAGE names.
class FirstEvening : public PlayerTest, public testing::WithParamInterface<int> {
protected:
	FirstEvening()
	{
		const char *wanted = std::getenv("GUIDE_LANGUAGE");
		const std::string language = wanted ? wanted : "en";
		if(const char *folder = std::getenv("GUIDE_PICTURES"); folder && !Pictures) {
			Pictures = folder;
			Drawing::Use(Graphics::Open(1080, 1920, true));
		}
		GameDataManager::Instance().LoadLocalGameDataFilesFromPath(PackedWorld() + "/GameData", 1);
		GameDataManager::Instance().GameDataReady = true;
		TextDataManager &texts = TextDataManager::Instance();
		texts.InitLanguageCode(language);
		texts.InitLoad();
		texts.LoadTextDataAsset(PackedWorld() + "/Lang", "text_" + language + ".pb");
		texts.LangDataReady = true;
		Drawing::Get().Letters.SetLanguage(language);
		GuideManager::Instance().Reset();
		Scenes = std::make_unique<TavroSceneManager>();
		TavroSceneManager::InitSingleton(Scenes.get());
		Scenes->Init();
		const auto hero = MakeHero();
		SignIn([&](auto &answer) {
			*answer.MutableCharacter() = hero->Character();
			*answer.MutableSkills() = hero->Skills();
			*answer.MutableCharacterSetting() = hero->CharacterSetting();
		});
		User().MemberInfos = {hero};
		DungeonManager::Instance().SetProxy(std::make_shared<DungeonProxyLocal>());
		DungeonManager::Instance().JoinAdventure("room", "C1", false);
	}
	~FirstEvening() override
	{
		TextDataManager::Instance().InitLoad();
		TextDataManager::Instance().LangDataReady = false;
		DungeonManager::Instance().ExitAdventure();
		GuideManager::Instance().Reset();
	}

	static std::shared_ptr<Protocol::MemberInfo> MakeHero()
	{
		auto member = std::make_shared<Protocol::MemberInfo>();
		const auto &spec = *GameDataManager::GetData<GameData::CharacterInfoSpec>(UidOf("character.pc.", GetParam()));
		member->MutableUser()->SetDbid("U1");
		DBCharacter &character = *member->MutableCharacter();
		character.SetDbid("C1");
		character.SetUid(spec.Uid());
		character.SetUserId("U1");
		character.SetNickname("C1");
		character.SetLevel(1);
		character.SetGrade(1);
		auto &setting = *member->MutableCharacterSetting();
		for(const uint64_t uid : spec.InitialSkillUids()) {
			DBSkill &skill = *member->AddSkills();
			skill.SetUid(uid);
			skill.SetBaseUid(GameDataManager::GetData<GameData::SkillItemSpec>(uid)->BaseUid());
			skill.SetDbid("S" + std::to_string(member->Skills().size()));
			skill.SetCharacterId("C1");
			skill.SetLevel(1);
			skill.SetGrade(1);
			const std::string slot = "skill" + std::to_string(member->Skills().size() - 1) + "Uid";
			setting.GetReflection()->SetUInt64(&setting, setting.GetDescriptor()->FindFieldByName(slot), skill.BaseUid());
		}
		return member;
	}

	bool PlayUntil(const std::function<bool()> &holds, float seconds)
	{
		for(int frames = int(seconds * 30); frames > 0 && !holds(); --frames) {
			GameLoop::Frame(1 / 30.f);
			Network::Get().Update(1 / 30.f);
		}
		return holds();
	}
	/// Plays until this guide speaks, and looks at it.
	bool Hear(const std::string &guide, float seconds)
	{
		if(!PlayUntil([&] { return GuideManager::Instance().IsCurrentGuide(guide); }, seconds))
			return false;
		Look(guide);
		return true;
	}
	void Look(const std::string &name)
	{
		PlayUntil([] { return false; }, .5f);
		if(!Pictures)
			return;
		Painter &painter = Drawing::Get().Painter;
		painter.Begin();
		GameLoop::Draw();
		painter.Capture().Save(std::string(Pictures) + "/" + std::to_string(10 + Count++) + "-" + name + ".png");
		painter.End();
	}
	static void Touch()
	{
		GuideManager::Instance().ActiveGuideViewPopup().If([](GuideViewPopup &view) { view.OnClickMessage(); });
	}

	static inline const char *Pictures = nullptr;
	static inline int Count = 0;
	/// Whoever comes after these tests goes on with the last one.
	static inline std::unique_ptr<TavroSceneManager> Scenes;
};

TEST_P(FirstEvening, LeadsThroughTheYardToTheRoad)
{
	ASSERT_TRUE(Hear("guide_tutorial.begin", 20));
	Touch();
	Look("begin");
	Touch();
	Touch();
	ASSERT_TRUE(PlayUntil([] { return bool(TutorialCombatViewManager::Running()); }, 20));
	EXPECT_FALSE(GuideManager::Instance().IsGuideDone(UidOf("guide_tutorial.begin"))) << "whoever leaves now comes again";
	for(const char *lesson : {"first", "friends", "skill", "last"}) {
		ASSERT_TRUE(Hear("guide_tutorial.lesson." + std::string(lesson), 40))
		    << lesson << ": " << GuideManager::Instance().CurrentChapterInfo();
		Touch();
		Look(lesson);
	}
	ASSERT_TRUE(Hear("guide_tutorial.welcome", 30));
	EXPECT_EQ(DungeonManager::Instance().CurDungeonType(), DungeonType::Adventure);
	Touch();
	Look("welcome");
	EXPECT_TRUE(GuideManager::Instance().ActiveGuideViewPopup()->HighlightSection->IsOnTarget()) << "the button for the boss";
	Touch();
	EXPECT_FALSE(GuideManager::Instance().IsPlayingGuide());
	EXPECT_EQ(Failures(), 0);
}
INSTANTIATE_TEST_SUITE_P(Classes, FirstEvening, testing::Range(1, 5));

} // namespace Tavro
