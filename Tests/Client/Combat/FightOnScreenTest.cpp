#include "../Game/PlayerTest.h"

#include "Client/Game/Combat/AdventureCombatViewManager.h"
#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/Dungeon/DungeonProxyLocal.h"
#include "Client/Game/Playback/CombatLogPlayer.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/GameLoop.h"

namespace Tavro {

/// A party of companions on the first road of the packed world, fought on the device and seen on the screen. With
/// FIGHT_PICTURES=folder the tests leave pictures there.
class FightOnScreen : public PlayerTest {
protected:
	FightOnScreen()
	{
		if(const char *folder = std::getenv("FIGHT_PICTURES"); folder && !Pictures) {
			Pictures = folder;
			Drawing::Use(Graphics::Open(1080, 1920, true));
		}
		GameDataManager::Instance().LoadLocalGameDataFilesFromPath(TAVRO_WORLD "/GameData", 1);
		Scenes = std::make_unique<TavroSceneManager>();
		TavroSceneManager::InitSingleton(Scenes.get());
		Scenes->Init();
		for(int hero = 1; hero <= 4; ++hero)
			User().MemberInfos.push_back(MakeMember(hero));
		DungeonManager::Instance().SetProxy(std::make_shared<DungeonProxyLocal>());
		DungeonManager::Instance().JoinAdventure("room", "C1", false);
	}
	~FightOnScreen() override
	{
		DungeonManager::Instance().ExitAdventure();
		for(int i = 0; i < 30; ++i)
			Scene::Unload(i);
		Play(.5f);
	}

	/// One of each class, with the skills that everybody begins with.
	static std::shared_ptr<Protocol::MemberInfo> MakeMember(int hero)
	{
		auto member = std::make_shared<Protocol::MemberInfo>();
		const std::string id = "C" + std::to_string(hero);
		const auto &spec = *GameDataManager::GetData<GameData::CharacterInfoSpec>(UidOf("character.pc.", hero));
		member->MutableUser()->SetDbid("U" + std::to_string(hero));
		DBCharacter &character = *member->MutableCharacter();
		character.SetDbid(id);
		character.SetUid(spec.Uid());
		character.SetNickname(id);
		character.SetLevel(8);
		character.SetGrade(1);
		for(const uint64_t uid : spec.InitialSkillUids()) {
			const auto *item = GameDataManager::GetData<GameData::SkillItemSpec>(uid);
			DBSkill &skill = *member->AddSkills();
			skill.SetUid(uid);
			skill.SetBaseUid(item->BaseUid());
			skill.SetCharacterId(id);
			skill.SetLevel(4);
			skill.SetGrade(1);
		}
		auto &setting = *member->MutableCharacterSetting();
		setting.SetSkill0Uid(member->Skills()[0].BaseUid());
		setting.SetSkill1Uid(member->Skills()[1].BaseUid());
		setting.SetSkill2Uid(member->Skills()[2].BaseUid());
		setting.SetSkill3Uid(member->Skills()[3].BaseUid());
		return member;
	}

	void Play(float seconds)
	{
		for(int frames = int(seconds * 30); frames > 0; --frames)
			GameLoop::Frame(1 / 30.f);
	}
	bool PlayUntil(const std::function<bool()> &holds, float seconds)
	{
		for(int frames = int(seconds * 30); frames > 0 && !holds(); --frames)
			GameLoop::Frame(1 / 30.f);
		return holds();
	}
	bool PlayUntil(DungeonState state, float seconds)
	{
		return PlayUntil([=] { return View() && View()->PreviousDungeonState() == state; }, seconds);
	}
	static Ref<CombatViewManager> View() { return CombatSceneRoot::Instance ? CombatSceneRoot::Instance->CombatViewManager() : nullptr; }
	static CombatModelView &Models() { return *View()->CombatModelView; }

	void Picture(const std::string &name)
	{
		if(!Pictures)
			return;
		Painter &painter = Drawing::Get().Painter;
		painter.Begin();
		GameLoop::Draw();
		painter.End();
		painter.Capture().Save(std::string(Pictures) + "/" + name + ".png");
	}

	static inline const char *Pictures = nullptr;
	/// Whoever comes after these tests goes on with the last one.
	static inline std::unique_ptr<TavroSceneManager> Scenes;
};

TEST_F(FightOnScreen, AStageFromTheWayThereToTheWayOn)
{
	ASSERT_TRUE(PlayUntil(DungeonState::Exploration, 10));
	Play(3);
	Picture("1-way");
	ASSERT_TRUE(PlayUntil(DungeonState::InCombat, 40));
	Play(1);
	Picture("2-approach");
	for(int i = 3; i < 7; ++i) {
		Play(1.7f);
		Picture(std::to_string(i) + "-busy");
	}
	ASSERT_TRUE(PlayUntil([] { return View()->CombatResult == DungeonState::Win; }, 60));
	Play(.8f);
	Picture("8-win");
	ASSERT_TRUE(PlayUntil(DungeonState::Exploration, 20));
	EXPECT_EQ(Failures(), 0);
}

} // namespace Tavro
