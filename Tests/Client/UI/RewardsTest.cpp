#include "../Game/PlayerTest.h"

#include "Client/Game/User/Skills/SkillDescType.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Arena/ArenaRewardPopup.h"
#include "Client/UI/Combat/Results/AdventureAdvanceRewardPopup.h"
#include "Client/UI/Combat/Results/AdventureChallengePopup.h"
#include "Client/UI/Combat/Results/AdventureRewardPopup.h"
#include "Client/UI/Combat/Results/ChapterClearPopup.h"
#include "Client/UI/Combat/SlotCoolTimeCover.h"
#include "Client/UI/Instances/InstanceStageListPopup.h"
#include "Client/UI/Rewards/AcquireItemEffect.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Client/UI/Rewards/RewardDetailPopup.h"
#include "Client/UI/Rewards/RewardPopup.h"
#include "Client/UI/Rewards/RewardToastPopup.h"
#include "Client/UI/Rewards/RewardVfxPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/BindingStoneSlot.h"
#include "Client/UI/Slots/ItemMaterial.h"
#include "Client/UI/Slots/ItemSlotGroup.h"
#include "Client/UI/Slots/RiftStoneSlot.h"
#include "Client/UI/Tooltip/ItemTooltip.h"
#include "Client/UI/World/MysteryBox.h"
#include "Engine/Animation/ClipPlayer.h"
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
		const auto list = GameDataListFile::LoadFromFile(PackedWorld() + "/Lang", "text_file_list_" + language + ".json");
		for(const std::string &name : list->FileList) {
			GameData::MsgText file;
			file.ParseFromString(TavroFile::ReadFile(PackedWorld() + "/Lang", name).value());
			texts.CurrentText = &texts.LoadLang(file.lang().at(language));
		}
		texts.LangDataReady = true;
		Drawing::Get().Letters.SetLanguage(language);
		GameDataManager::Instance().SetPostProcess([](GameDataLang &text) {
			for(auto &place : text.ParamInfos)
				place.ParamTypeInt = int(NamesOf<SkillDescType>().Parse(place.ParamType, true).value_or(0));
		});
		GameDataManager::Instance().LoadLocalGameDataFilesFromPath(PackedWorld() + "/GameData", 1);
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

	/// A part of the interface by itself: `Make<RewardSlot>("<RewardBox/>")`.
	template <class T> static Ref<T> Make(const std::string &part)
	{
		Template::Define("Test/Part", "<Object>" + part + "</Object>");
		return Template::Make("Test/Part", Ui().GetRootCanvas(UILayer::ModalLayer).Get())->template Below<T>();
	}

	static inline const char *Pictures = nullptr;
	TavroSceneManager _scenes;
};

static constexpr const char *LANGUAGES[] = {"en", "ko", "zh", "tw", "de", "fr", "th", "id", "pt"};

TEST_F(Rewards, AreToldInEveryLanguage)
{
	const auto fallbacks = Assets::Get().Catalogue.Fallbacks();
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

		Ui().ShowToastPopup(purse.Items()[0]);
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
	EXPECT_EQ(Assets::Get().Catalogue.Fallbacks(), fallbacks);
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
	// The atlas is loaded at its first use.
	Play(.2f);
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

TEST_F(Rewards, WithoutARecordShowTheirCountAlone)
{
	using namespace GameData;
	const auto slot = Make<RewardSlot>("<RewardBox/>");
	const auto shown = [&] {
		return !slot->Owner().IsActive() ? "hidden" : slot->Icon->IsEnabled() ? "icon" : slot->Count->Text();
	};
	for(const auto &[type, expected] : {std::pair(Reward_EquipSet, "7"), {Reward_Jewell, "hidden"}, {Reward_Item, "7"}}) {
		MailRewardType attachment;
		attachment.SetType(type);
		attachment.SetCount(7);
		slot->Invalidate(&attachment, false);
		EXPECT_EQ(shown(), expected) << type;
	}
	slot->Invalidate("reward.set.road"_uid);
	EXPECT_EQ(shown(), "6");
	slot->Invalidate("reward.jewel"_uid);
	EXPECT_EQ(shown(), "3");

	// The detail knows neither of them as a reward, and names both as entries.
	const auto refused = PopUp<RewardDetailPopup>("reward.jewel"_uid);
	const auto named = PopUp<RewardDetailPopup>(CommonItem(SlotDataType::Jewell, 0, 1));
	Play(.5f);
	EXPECT_FALSE(refused);
	EXPECT_EQ(named->RewardTypeInfo->Text(), "Jewel");
}

TEST_F(Rewards, OfTheDataAreShownAtTheirGradeOrNotAtAll)
{
	const auto slot = Make<RewardSlot>("<RewardBox/>");
	GameData::RewardItemInfoSpec reward = *GameDataManager::GetData<GameData::RewardItemInfoSpec>("reward.equip.epic"_uid);
	EXPECT_EQ(RewardSlot::GetRewardItem(reward).Uid, "equip.warrior.road.weapon.5"_uid);
	slot->Invalidate(&reward);
	EXPECT_EQ(slot->RandomItem->Text() + slot->Count->Text(), "?1");
	reward.MutableRewardGradeWeights()->Clear();
	slot->Invalidate(&reward);
	EXPECT_FALSE(slot->Icon->IsEnabled());
	EXPECT_EQ(slot->Count->Text(), "");

	slot->InvalidateRift(GameData::InstanceReward_Gold, 1, 1, 0);
	const auto amount = [&] {
		std::string digits = slot->Count->Text();
		std::erase(digits, ',');
		return std::stoi(digits);
	};
	const int whole = amount();
	slot->InvalidateRift(GameData::InstanceReward_Gold, 1, 1, 30);
	EXPECT_EQ(amount(), (whole * 70 + 99) / 100);
}

TEST_F(Rewards, ThatAreStonesAreDrawnByTheirOwnSlots)
{
	const auto slot = Make<RewardSlot>("<RewardBox/>");
	slot->Invalidate("reward.riftstone.fire.3"_uid);
	EXPECT_TRUE(slot->RiftSlot->Portrait->Owner().IsActive());

	const auto stone = std::make_shared<DBBindingStone>();
	Give(*stone, "binding_stone.egg")->SetLevel(4);
	stone->SetCount(1);
	stone->SetCountDelta(1);
	slot->Invalidate(CommonItem(stone));
	EXPECT_FALSE(slot->RiftSlot->Owner().IsActive());
	EXPECT_EQ(slot->BindingSlot->Level->Text(), "4");
	EXPECT_TRUE(slot->BindingSlot->NewTag->Owner().IsActive());

	const auto cube = Make<BindingStoneSlot>("<BindingStoneBox gauge=\"true\"/>");
	stone->SetCount(0);
	cube->InvalidateCube(stone);
	EXPECT_TRUE(cube->Count->Text().starts_with("0/") && !cube->Upgradable);
	stone->SetLevel(99);
	cube->InvalidateCube(stone);
	EXPECT_EQ(cube->Count->Text(), "--");
	cube->ShowUpgradeEffect();
	EXPECT_TRUE(cube->LevelUpAnimation->IsPlaying());
}

TEST_F(Rewards, TellTheirTypeInATooltip)
{
	for(const auto &[item, type] :
	    {std::pair(CommonItem(SlotDataType::Item, "item.token.season"_uid, 1), Lang("lang.mission.medal.reward")),
	     {{SlotDataType::Item, "item.choice.equip.rare"_uid, 1}, ""},
	     {{SlotDataType::Item, "item.coin.ancient"_uid, 1}, Lang("lang.item.ancient_coin.name")},
	     {{SlotDataType::RiftStone, "rift_stone.fire.3"_uid, 1}, Lang("lang.item.type.riftstone")}})
		EXPECT_EQ(ItemTooltip::Open(item)->ItemTypeText->Text(), type);

	const auto material = Make<ItemMaterial>("<MaterialBox/>");
	material->InvalidateMythril(1234, 10'000'000);
	EXPECT_EQ(material->Count->Text(), "<color=#ff0000>1,234\n/10,000,000</color>");
}

TEST_F(Rewards, OnlyAPreviewIsYellowAtTheHerosLevel)
{
	User().CurrentCharacter()->SetLevel(12);
	const auto slot = Make<EquipSlot>("<PieceBox/>");
	const auto level = [&] { return slot->EnhanceText->Owner().Below<TavroText>(true)->Text(); };
	const auto sword = std::make_shared<DBEquip>(Purse().Equips()[0]);
	slot->SetEquip(sword, false);
	EXPECT_EQ(level(), "12");
	slot->SetEquip(sword, 12u);
	EXPECT_EQ(level(), "<color=#ffe243>12</color>");
}

TEST_F(Rewards, OfMithrilAloneArePresentedTooExceptWhereTheyAreAByProduct)
{
	Protocol::ResourceChanges changes;
	changes.MutableMithril()->SetDelta(3);
	ShowAcquiredIfReward(changes);
	EXPECT_FALSE(Ui().ModalOpened());
	ShowAcquired(changes);
	EXPECT_TRUE(Ui().IsModalOpened<ItemAcquirementPopup>());
}

TEST_F(Rewards, OfADuelHaveALayoutForEveryNumber)
{
	for(const int count : {1, 5, 9, 10, 11, 26}) {
		Protocol::ResArenaFinishBattle answer;
		for(int i = 0; i < count; ++i)
			Give(*answer.AddRiftStones(), "rift_stone.fire." + std::to_string(5 - i % 5))->SetCountDelta(i + 1);
		const auto popup = PopUp<ArenaRewardPopup>(answer, true, 20);
		Play(3);
		Look("duel_" + std::to_string(count));
		const auto slots = popup->Owner().AllBelow<RiftStoneSlot>();
		EXPECT_GE(std::ranges::count_if(slots, [](const auto &slot) { return slot->Owner().IsActive(); }), std::min(count, 10));
		// A single stone of a high grade shines.
		const auto parts = popup->Owner().AllBelow<Object>();
		EXPECT_EQ(std::ranges::any_of(parts, [](const auto &part) { return part->Name == "Shine" && part->IsActive(); }),
		          count == 1);
		for(const auto &slot : popup->Owner().AllBelow<GenericItemSlot>())
			EXPECT_FALSE(slot->ThingName->Text().empty());
		// However long the list is, the way out stays on the screen.
		EXPECT_GE((*std::ranges::find(parts, "ExitButton", [](const auto &part) { return part->Name; }))->Area.y, 0);
		popup->Close();
		Play(.5f);
	}
}

TEST_F(Rewards, ComeInTheOrderOfTheirPopup)
{
	Protocol::ResItemUse purse = Purse();
	purse.MutableResourceChange()->MutableRedGem()->SetDelta(7);
	purse.MutableResourceChange()->MutableCharacter()->SetDelta(99);
	std::string listed;
	for(const auto &slot : PopUp<RewardPopup>(purse)->Content->AllBelow<RewardSlot>())
		listed += slot->Count->Text() + ";";
	EXPECT_EQ(listed, "12,500;50;7;3;;;20;1;");

	using enum SlotDataType;
	std::vector<SlotDataType> presented;
	for(const auto &entry : PopUp<ItemAcquirementPopup>(purse)->AcquirementPage->GridView->Entries())
		presented.push_back(entry->DataType);
	EXPECT_EQ(presented, (std::vector{Gold, RedGem, BlueGem, Mythril, Exp, Skill, Equip, Item, Item}));

	const auto label = Make<MysteryBoxReward>("<MysteryBoxReward><TavroText name=\"Quantity\"/></MysteryBoxReward>");
	Protocol::ResMysteryReward box;
	*box.MutableResourceChange() = purse.ResourceChange();
	box.MutableResourceChange()->MutableGold()->SetDelta(0);
	label->Invalidate(box);
	EXPECT_EQ(label->Quantity->Text(), "+50");
}

TEST_F(Rewards, TheSlotPartsOfTheGalleryWork)
{
	const Ref<Object> page = Template::Make("UI/Gallery/5-SlotParts", Ui().GetRootCanvas(UILayer::ModalLayer).Get());
	const auto earnings = page->Below<ItemSlotGroup>();
	earnings->Init();
	earnings->SetRewards(100, 50);
	EXPECT_EQ(earnings->GetItemSlot(0)->DataType, SlotDataType::Exp);
	earnings->SetRewards(100, 0);
	EXPECT_EQ(earnings->GetItemSlot(0)->DataType, SlotDataType::Gold);
	EXPECT_FALSE(earnings->GetItemSlot(1)->Owner().IsActive());

	const auto cooling = page->Below<SkillCoolTimeSlot>();
	cooling->SetCoolTime(1500, 6000);
	EXPECT_EQ(cooling->CoolTimeCover->Cover->Amount, .25f);
	EXPECT_EQ(cooling->CoolTimeCover->CoolTimeText->Text(), "1.5");
	cooling->ClearCoolTime();
	EXPECT_FALSE(cooling->CoolTimeCover->Owner().IsActive());

	const auto trails = page->Below<AcquireItemEffect>();
	for(const auto &[asked, lit] : {std::pair(2, 2), {9, 3}, {0, 0}}) {
		trails->SetItemTrackEffectCount(asked);
		EXPECT_EQ(std::ranges::count_if(trails->itemTrackEffects, [](const auto &trail) { return trail->IsActive(); }), lit);
	}
}

TEST_F(Rewards, OfAStageStandOnItsCardWithoutGaps)
{
	GameData::InstanceStageInfoSpec stage;
	stage.AddBossUids("monster.adv.rat.1"_uid);
	stage.AddBossLevels(17);
	for(const uint64_t uid : {"no.such.reward"_uid, "reward.gold.1000"_uid})
		stage.AddRewardItemUids(uid);
	const auto row = Ui().OpenPopup<InstanceStageListPopup>()->StageElem;
	row->Owner().SetActive(true);
	row->Invalidate(3, &stage);
	const MonsterCard &card = *row->MonsterInfo;
	EXPECT_EQ(row->Stage->Text() + "|" + card.Level->Text() + "|" + card.Rewards[0]->Count->Text(), "Stage 3|17|1,000");
	EXPECT_FALSE(card.Rewards[1]->Owner().IsActive());
}

TEST_F(Rewards, AreClosedOnceHoweverOftenThePlayerTouches)
{
	for(const bool isBackKey : {false, true}) {
		int closed = 0;
		Ref<ItemAcquirementPopup> popup = Ui().OpenPopup<ItemAcquirementPopup>();
		popup->Invalidate(Purse(), {Keep(popup.Get()), [&closed] { ++closed; }});
		Play(.5f);
		if(isBackKey)
			popup->Modal()->HandleClose();
		else
			popup->OnClickClose();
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
