#include "../Game/PlayerTest.h"

#include "Client/Game/User/Skills/SkillDescType.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Combat/Results/AdventureAdvanceRewardPopup.h"
#include "Client/UI/Combat/Results/AdventureChallengePopup.h"
#include "Client/UI/Combat/Results/AdventureRewardPopup.h"
#include "Client/UI/Combat/Results/ChapterClearPopup.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Client/UI/Rewards/RewardDetailPopup.h"
#include "Client/UI/Rewards/RewardPopup.h"
#include "Client/UI/Rewards/RewardToastPopup.h"
#include "Client/UI/Rewards/RewardVfxPopup.h"
#include "Engine/Assets/Assets.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Templates/Template.h"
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
		if(const char *folder = std::getenv("REWARD_PICTURES"); folder && !Pictures) {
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
		const auto list = GameDataListFile::LoadFromFile(TAVRO_WORLD "/Lang", "text_file_list_" + language + ".json");
		for(const std::string &name : list->FileList) {
			GameData::MsgText file;
			file.ParseFromString(TavroFile::ReadFile(TAVRO_WORLD "/Lang", name).value());
			texts.CurrentText = &texts.LoadLang(file.lang().at(language));
		}
		texts.LangDataReady = true;
		Drawing::Get().Letters.SetLanguage(language);
		GameDataManager::Instance().SetPostProcess([](GameDataLang &text) {
			for(auto &place : text.ParamInfos)
				place.ParamTypeInt = int(NamesOf<SkillDescType>().Parse(place.ParamType, true).value_or(0));
		});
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
			EXPECT_TRUE(label->IsWhole() && !label->Text().starts_with("lang.") &&
			            !label->Text().starts_with(TextDataManager::MissingMark))
			    << name << ": " << label->Text();
		if(!Pictures)
			return;
		Painter &painter = Drawing::Get().Painter;
		painter.Begin();
		painter.Fill(painter.Screen(), Drawing::Get().Theme.Color("ink").Mix({74, 44, 66}, .5f),
		             Drawing::Get().Theme.Color("ink"));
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
		Give(*answer.AddSkills(),
		     GameDataManager::GetStrByUid(
		         GameDataManager::GetData<GameData::CharacterInfoSpec>("character.pc.1"_uid)->InitialSkillUids()[0]))
		    ->SetLevel(3);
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
	for(const std::string language : LANGUAGES) {
		Speak(language);
		const Protocol::ResItemUse purse = Purse();

		Ref<RewardPopup> list = Ui().OpenPopup<RewardPopup>();
		list->Invalidate(purse, TextDataManager::GetText("lang.equip.desc.reward.get"));
		Play(.5f);
		Look("list_" + language);
		list->Close();
		Play(.3f);

		for(const auto &[name, item] : std::initializer_list<std::pair<const char *, CommonItem>>{
		        {"equip", CommonItem(purse.Equips()[0])},
		        {"skill", CommonItem(purse.Skills()[0])},
		        {"item", {SlotDataType::Item, "item.hunt.4"_uid, 3}},
		        {"mythril", {SlotDataType::Mythril, 0, 30}},
		        {"relic", {SlotDataType::Relic, "relic.warrior.hinge.5"_uid, 1}}}) {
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

TEST_F(Rewards, OfAFightAreToldInEveryLanguage)
{
	for(const std::string language : LANGUAGES) {
		Speak(language);
		const auto stages = GameDataManager::GetDataList<GameData::AdventureStageInfoSpec>();
		const auto chapters = GameDataManager::GetDataList<GameData::ChapterInfoSpec>();
		const std::vector<const GameData::AdventureStageInfoSpec *> stage(stages.begin(), stages.end());
		const std::vector<const GameData::ChapterInfoSpec *> chapter(chapters.begin(), chapters.end());
		User().AdventureChapterUid = chapter[1]->Uid();

		Ref<AdventureRewardPopup> defeat = Ui().OpenPopup<AdventureRewardPopup>();
		defeat->Invalidate(false);
		defeat->SetStageName(chapter[0]->Name() + " " + stage[4]->Name());
		defeat->SetGuideText(
		    TextDataManager::GetFormattedText("lang.adventure.stage.move", chapter[0]->Name() + " " + stage[3]->Name()));
		Play(.5f);
		Look("defeat_" + language);
		defeat->Close();
		Play(.3f);

		Ref<AdventureAdvanceRewardPopup> advance = Ui().OpenPopup<AdventureAdvanceRewardPopup>();
		advance->Invalidate(chapter[0]->Uid(), stage[4]->Uid(), chapter[1]->Uid(), stage[5]->Uid());
		Play(.5f);
		Look("advance_" + language);
		advance->Close();
		Play(.3f);

		Ref<AdventureChallengePopup> challenge = Ui().OpenPopup<AdventureChallengePopup>();
		challenge->Invalidate(stage[4]->Uid());
		Play(.5f);
		Look("challenge_" + language);
		challenge->Close();
		Play(.3f);

		// A touch before everything was shown changes nothing.
		Ref<ChapterClearPopup> clear = Ui().OpenPopup<ChapterClearPopup>();
		clear->Invalidate(chapter[1]->Uid());
		Play(.5f);
		clear->OnClickBackCover();
		Play(3);
		ASSERT_TRUE(clear);
		Look("chapter_" + language);
		clear->OnClickBackCover();
		Play(.3f);
		EXPECT_FALSE(clear);
	}
	EXPECT_EQ(Failures(), 0);
}

TEST_F(Rewards, LeaveNothingBehindInASlot)
{
	Template::Define("Test/Slot", R"xml(<Object><RewardBox name="Box" names="true"/></Object>)xml");
	Ref<RewardSlot> slot = Template::Make("Test/Slot", Ui().GetRootCanvas(UILayer::ModalLayer).Get())->Below<RewardSlot>();
	const Protocol::ResItemUse purse = Purse();
	const Sprite plain = slot->GradeBG->Sprite;

	slot->Invalidate(CommonItem(purse.Equips()[0]), true);
	EXPECT_NE(slot->GradeBG->Sprite, plain);
	EXPECT_FALSE(slot->Name->Text().empty());
	slot->SetCheck(true);
	slot->Invalidate(CommonItem(purse.Skills()[0]));
	EXPECT_FALSE(slot->GradeBG->IsEnabled());
	slot->SetGold(500);
	EXPECT_TRUE(slot->GradeBG->IsEnabled() && slot->GradeBG->Sprite == plain);
	EXPECT_FALSE(slot->SkillGradeBG->IsEnabled() || slot->PlusTier->IsEnabled() || slot->CheckMark->IsActive() ||
	             slot->ManaTag->IsActive());
	EXPECT_EQ(slot->Name->Text() + slot->Count->Text(), "500");

	// A touch tells of the last thing that could be shown, and of nothing after one that could not.
	slot->OnClick();
	Play(.3f);
	EXPECT_EQ(Ui().GetModalOpened<RewardDetailPopup>()->Title->Text(), "Gold");
	Ui().CloseAllModalPopups();
	slot->InvalidateItem("no.such.thing"_uid, 1);
	slot->OnClick();
	EXPECT_FALSE(Ui().ModalOpened());
}

TEST_F(Rewards, AreClosedOnceHoweverOftenThePlayerTouches)
{
	for(const bool isBackKey : {false, true}) {
		int closed = 0;
		Ref<ItemAcquirementPopup> popup = Ui().OpenPopup<ItemAcquirementPopup>();
		popup->Invalidate(Purse(), {Keep(popup.Get()), [&closed] { ++closed; }});
		Play(.5f);
		isBackKey ? popup->Modal()->HandleClose() : popup->OnClickClose();
		Play(.1f);
		popup.If([](ItemAcquirementPopup &popup) { popup.OnClickClose(); });
		Play(1.5f);
		EXPECT_EQ(closed, 1) << isBackKey;
		EXPECT_FALSE(popup);
	}
}

TEST_F(Rewards, TakeTheirTooltipWithThem)
{
	Ref<ItemAcquirementPopup> popup = Ui().OpenPopup<ItemAcquirementPopup>();
	popup->Invalidate(Purse());
	Play(.5f);
	popup->Owner().Below<GenericItemSlot>()->OnClick();
	Play(.5f);
	ASSERT_FALSE(popup->Modal()->Top());
	popup->Close();
	Play(1.5f);
	EXPECT_FALSE(Ui().ModalOpened());
}

TEST_F(Rewards, FlyToTheirPlaceAndAreGone)
{
	Template::Define(
	    "Test/Places",
	    R"xml(<Object><Image name="From" at="bottom left" width="80" height="80"/><Image name="To" at="top right" width="80" height="80"/></Object>)xml");
	Ref<Object> places = Template::Make("Test/Places", Ui().GetRootCanvas(UILayer::LowerLayer).Get());
	Play(.1f);
	const auto fly = [&](uint32_t count) {
		Ref<RewardVfxPopup> popup = Ui().OpenPopup<RewardVfxPopup>(UILayer::TopModalLayer);
		popup->Init();
		popup->AddRewardVfxInfo({SlotDataType::Gold, places->Child("From"), count}, places->Child("To"));
		popup->Invalidate();
		return popup;
	};
	Ref<RewardVfxPopup> popup = fly(5);
	Play(.8f);
	Look("flight");
	Play(.9f);
	EXPECT_TRUE(popup);
	Play(2.5f);
	EXPECT_FALSE(popup);
	// With nothing to fly nobody would ever close it.
	popup = fly(0);
	Play(.5f);
	EXPECT_FALSE(popup);
}

} // namespace Tavro
