#include "../Game/PlayerTest.h"

#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Client/UI/Rewards/RewardDetailPopup.h"
#include "Client/UI/Rewards/RewardPopup.h"
#include "Client/UI/Rewards/RewardToastPopup.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "Engine/Assets/Assets.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/GameLoop.h"
#include "GameDataManager/Tables/GameDataListFile.h"
#include "Utils/TavroFile.h"

namespace Tavro {

namespace {

class RewardsRoot : public SceneRoot {
public:
	void Describe(Description &d) override;
	Tavro::SceneType SceneType() const override { return Tavro::SceneType::Lobby; }
};
DESCRIBE(RewardsRoot, SceneRoot)

} // namespace

/// A player in the packed world who gets things. With REWARD_PICTURES=folder the tests leave pictures there.
class Rewards : public PlayerTest {
protected:
	Rewards()
	{
		if(const char *folder = std::getenv("REWARD_PICTURES"); folder && !Pictures)
		{
			Pictures = folder;
			Drawing::Use(Graphics::Open(1080, 1920, true));
		}
		Drawing::Get();
		EventSystem::Drop();
		TavroSceneManager::InitSingleton(&_scenes);
		Speak("en");
		Object &object = Object::Make("Scene");
		Object::Make("UIScene", &Object::Make("UI Root", &object)).Add<Canvas>();
		_scenes.CurrentSceneType = SceneType::Lobby;
		Ui().RefreshSceneTree(object.Add<RewardsRoot>());
		SignIn([](Protocol::ResCharacterSelect &answer) {
			answer.MutableCharacter()->SetUid("character.pc.1"_uid);
			answer.MutableCharacter()->SetMithrilLimitCount(4);
		});
	}

	static void Speak(const std::string &language)
	{
		TextDataManager &texts = TextDataManager::Instance();
		texts.InitLanguageCode(language);
		texts.InitLoad();
		for(const std::string &name : GameDataListFile::LoadFromFile(TAVRO_WORLD "/Lang", "text_file_list_" + language + ".json")->FileList)
		{
			GameData::MsgText file;
			file.ParseFromString(TavroFile::ReadFile(TAVRO_WORLD "/Lang", name).value());
			texts.CurrentText = &texts.LoadLang(file.lang().at(language));
		}
		texts.LangDataReady = true;
		Drawing::Get().Letters.SetLanguage(language);
		GameDataManager::Instance().LoadLocalGameDataFilesFromPath(TAVRO_WORLD "/GameData", 1);
	}
	static UIManager &Ui() { return *UIManager::Instance(); }
	static void Play(float seconds)
	{
		for(int frames = int(seconds * 30); frames > 0; --frames)
			GameLoop::Frame(1 / 30.f);
	}

	/// Looks at everything that can be read.
	void Look(const std::string &name)
	{
		for(const Ref<Label> &label : World::FindAll<Label>())
			EXPECT_TRUE(label->IsWhole() && !label->Text().starts_with("lang.") && !label->Text().starts_with(TextDataManager::MissingMark)) << name << ": " << label->Text();
		if(!Pictures)
			return;
		Painter &painter = Drawing::Get().Painter;
		painter.Begin();
		painter.Fill(painter.Screen(), Drawing::Get().Theme.Color("ink").Mix({74, 44, 66}, .5f), Drawing::Get().Theme.Color("ink"));
		GameLoop::Draw();
		painter.Capture().Save(std::string(Pictures) + "/" + name + ".png");
		painter.End();
	}

	/// An answer that brings a bit of everything.
	static Protocol::ResItemUse Purse()
	{
		Protocol::ResItemUse answer;
		Protocol::ResourceChanges &changes = *answer.MutableResourceChange();
		changes.MutableGold()->SetDelta(12500);
		changes.MutableBlueGem()->SetDelta(50);
		changes.MutableRedGem()->SetDelta(-10);
		changes.MutableMithril()->SetDelta(3);
		DBEquip &sword = *Give(*answer.AddEquips(), "equip.warrior.road.weapon.5");
		sword.SetGrade(5);
		sword.SetLevel(12);
		Give(*answer.AddSkills(), GameDataManager::GetStrByUid(GameDataManager::GetData<GameData::CharacterInfoSpec>("character.pc.1"_uid)->InitialSkillUids()[0]))->SetLevel(3);
		Give(*answer.AddItems(), "item.stone.iron")->SetCountDelta(20);
		Give(*answer.AddItems(), "item.ticket.skill")->SetCountDelta(1);
		Give(*answer.AddItems(), "item.scroll.normal")->SetProc("Delete");
		return answer;
	}
	template <class T> static T *Give(T &record, std::string_view key)
	{
		record.SetUid(UidOf(key));
		record.SetDbid(std::string(key));
		record.SetProc("add");
		return &record;
	}

	static inline const char *Pictures = nullptr;
	TavroSceneManager _scenes;
};

static constexpr const char *LANGUAGES[] = {"en", "ko", "zh", "tw", "de", "fr", "th", "id", "pt"};

TEST_F(Rewards, AreToldInEveryLanguage)
{
	for(const std::string language : LANGUAGES)
	{
		Speak(language);
		const Protocol::ResItemUse purse = Purse();

		Ref<RewardPopup> list = Ui().OpenPopup<RewardPopup>();
		list->Invalidate(purse, TextDataManager::GetText("lang.equip.desc.reward.get"));
		Play(.5f);
		Look("list_" + language);
		list->Close();
		Play(.3f);

		for(const auto &[name, item] : std::initializer_list<std::pair<const char *, CommonItem>>{{"equip", CommonItem(purse.Equips()[0])},
		        {"skill", CommonItem(purse.Skills()[0])}, {"item", {SlotDataType::Item, "item.hunt.4"_uid, 3}}, {"mythril", {SlotDataType::Mythril, 0, 30}},
		        {"relic", {SlotDataType::Relic, "relic.common.lantern.5"_uid, 1}}})
		{
			Ref<RewardDetailPopup> detail = Ui().OpenPopup<RewardDetailPopup>();
			detail->Invalidate(item);
			Play(.4f);
			Look("detail_" + std::string(name) + "_" + language);
			detail->Close();
			Play(.3f);
		}

		RewardToastPopup::Show(std::make_shared<DBItem>(purse.Items()[0]));
		Play(.4f);
		Look("toast_" + language);
		Play(2);

		Ref<ItemAcquirementPopup> popup = Ui().OpenPopup<ItemAcquirementPopup>();
		popup->Invalidate(purse);
		Play(2.5f);
		Look("acquired_" + language);
		popup->Invalidate(purse.Equips());
		Play(1.5f);
		Look("acquired_one_" + language);
		popup->Close();
		Play(1.2f);
	}
	EXPECT_TRUE(Assets::Get().Catalogue.Fallbacks().empty());
	EXPECT_EQ(Failures(), 0);
}

} // namespace Tavro
