#include "Client/Managers/UIManager.h"
#include "Client/UI/Popup/SlotMessagePopup.h"
#include "Client/UI/Popup/ToastLane.h"
#include "Client/UI/Popup/ToastPopup.h"
#include "Client/UI/Slots/GenericItemData.h"
#include "Engine/Device/Device.h"
#include "Engine/UI/Hand.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Chat/ChatView.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Currency/CurrencyLabel.h"
#include "SampleTables.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroTime.h"

namespace Tavro {

using GameData::AdventureStageInfoSpec, GameData::LevelInfoSpec, GameData::RewardDropInfoSpec, GameData::SkillInfoSpec;
using GameData::CurrencyType, GameData::Currency_BlueGem, GameData::Currency_RedGem, GameData::Currency_Gold;

/// A rich player, and the two bars around his screen.
class Bars : public InterfaceTest {
protected:
	Bars()
	{
		DeviceClock::Stop(DateTime(2026, 5, 1, 12));
		TavroSceneManager::InitSingleton(&_scenes);
		_scenes.Init();
		UserManager::Load();
		User().User = std::make_shared<DBUser>();
		Character->SetDbid("C1");
		Character->SetLevel(5);
		User().CharacterId = "C1";
		User().CharacterMap["C1"] = Character;
		User().Characters = {Character};
	}
	~Bars() override { DeviceClock::Resume(); }
	void TearDown() override
	{
		// Its root has left the scene behind.
		Scene::Unload(TavroSceneManager::GetSceneBuildIndex(SceneType::Gnb));
		InterfaceTest::TearDown();
	}

	static UserManager &User() { return *UserManager::Instance(); }
	GnbSceneRoot &Load()
	{
		_scenes.LoadScene(SceneType::Gnb, Scene::Additive);
		Frames(5);
		return *GnbSceneRoot::Instance;
	}
	/// The sections that can be seen.
	static std::string Riches()
	{
		std::string shown;
		for(const char *name : {"Gold", "Coin", "IronStone", "Mythril", "SoulStone", "Gem", "EquipTicket", "Ticket",
		                        "BindingStoneTicket", "Scroll", "ArenaToken"})
			if(Named(name + std::string("Section"))->IsActive())
				shown += name + std::string(" ");
		return shown;
	}
	/// The tree of a scene, for popups.
	static UIManager &Ui()
	{
		UIManager &ui = *UIManager::Instance();
		if(!ui.CurrentUiRootInfo())
			ui.RefreshSceneTree(Object::Make("Scene").Add<SceneRoot>());
		return ui;
	}
	static std::string TextOf(const std::string &name) { return Named(name)->Get<TavroText>()->Text(); }

	SampleTables Tables;
	Record<DBCharacter> Character = std::make_shared<DBCharacter>();

private:
	TavroSceneManager _scenes;
};

TEST_F(Bars, TheUpperOneShowsWhatTheScreenIsAbout)
{
	Character->SetGold(12'345'678);
	Character->SetBlueGem(7);
	GnbSceneRoot &root = Load();
	EXPECT_EQ(Riches(), "Gold Gem ");
	EXPECT_EQ(TextOf("GoldText"), "12,345k");
	EXPECT_TRUE(root.TopInfoBar->BlueGem->IsActive());
	Character->SetRedGem(1);
	Character->SetGold(2'500'000'000);
	User().OnCharacterUpdate({Character});
	EXPECT_EQ(TextOf("GoldText"), "2,500m");
	EXPECT_TRUE(root.TopInfoBar->RedGem->IsActive() && !root.TopInfoBar->BlueGem->IsActive());

	root.TopInfoBar->OnGemTooltip();
	EXPECT_EQ(root.TopInfoBar->GemTooltip->BlueGem->Text(), "7");

	root.SetGnbCurrency(GnbCurrencyType::Refinery);
	EXPECT_EQ(Riches(), "Gold IronStone Mythril ");
	root.ResetGnbCurrency(GnbCurrencyType::ShopArena);
	root.Invalidate();
	EXPECT_EQ(Riches(), "Gold IronStone Mythril ") << "somebody else's screen closed";
	root.ResetGnbCurrency(GnbCurrencyType::Refinery);
	EXPECT_EQ(Riches(), "Gold Gem ");

	const Ref<Object> portrait = root.TopInfoBar->PortraitSection;
	root.PushPortrait();
	root.PushPortrait();
	root.PopPortrait();
	EXPECT_FALSE(portrait->IsActive());
	root.PopPortrait();
	root.PopPortrait();
	EXPECT_TRUE(portrait->IsActive());
}

TEST_F(Bars, TheyComeBackWhenEverybodyHasGivenThemBack)
{
	GnbSceneRoot &root = Load();
	const auto isShown = [&] { return root.GnbCanvas->IsEnabled() && root.GnbUI->Offset.y == 0; };
	root.PopGNB();
	root.PushGNB();
	root.PushGNB();
	root.PopGNB();
	Frames(20);
	EXPECT_FALSE(root.GnbCanvas->IsEnabled());
	root.PopGNB();
	Frames(20);
	EXPECT_TRUE(isShown());
	// Again, while it is on its way.
	root.PushGNB();
	root.PopGNB();
	root.PushGNB();
	Frames(20);
	EXPECT_FALSE(root.GnbCanvas->IsEnabled());
	root.PushTop();
	root.Reset();
	Frames(1);
	EXPECT_TRUE(isShown() && root.TopInfoBar->Owner().IsActive());

	root.ShowGnbVfx(SceneType::World);
	EXPECT_TRUE(root.GnbVfxs[3]->IsActive() && !root.GnbVfxs[2]->IsActive());
	root.ShowGnbVfx(SceneType::Connect);
	EXPECT_FALSE(root.GnbVfxs[3]->IsActive());
}

TEST_F(Bars, TheNextLevelIsAsFarAsTheStageIsPoor)
{
	SampleTexts texts{{"lang.expbar.level", "Level {0}"},
	                  {"lang.expbar.leveluptime", "in {0}"},
	                  {"lang.common.day", "{0}d"},
	                  {"lang.common.hour", "{0}h"},
	                  {"lang.common.minute", "{0}m"}};
	Tables.Add<LevelInfoSpec>("character_level.warrior.level.4").SetExp(1000);
	LevelInfoSpec &level = Tables.Add<LevelInfoSpec>("character_level.warrior.level.5");
	RewardDropInfoSpec &drop = Tables.Add<RewardDropInfoSpec>("reward.1");
	Tables.Add<AdventureStageInfoSpec>("stage.1").SetRewardUid(UidOf("reward.1"));
	User().AdventureStageUid = UidOf("stage.1");
	Character->SetExp(1000);
	GnbSceneRoot &root = Load();
	const Ref<TooltipSmall> tooltip = root.TopInfoBar->ExpTooltip;
	struct {
		int64_t left;
		const char *time;
	} cases[] = {{1000, "0h 25m"}, {240'000, "4d 4h 0m"}, {50, "0h 1m"}, {20, "0h 0m"}, {60, "0h 2m"}};
	for(const auto &one : cases) {
		level.SetExp(1000 + one.left);
		drop.SetRewardExp(10);
		root.TopInfoBar->OnClickExpButton();
		EXPECT_TRUE(tooltip->Owner().IsActive());
		EXPECT_EQ(tooltip->Message->Text(), TavroString::Format("Level 5. Exp 0 / {0:n0}\nin {1}", one.left, one.time));
	}
	Character->SetLevel(200);
	root.TopInfoBar->OnClickExpButton();
	EXPECT_EQ(tooltip->Message->Text(), "Level 200") << "the last one";
	Character->SetLevel(5);
	tooltip->Hide();
	drop.SetRewardExp(0);
	root.TopInfoBar->OnClickExpButton();
	EXPECT_FALSE(tooltip->Owner().IsActive()) << "there is nothing to learn here";
}

TEST_F(Bars, ABuffIsThereUntilItEnds)
{
	Tables.Add<SkillInfoSpec>("skill.haste").SetIconName("skill_haste");
	GnbSceneRoot &root = Load();
	const auto isShown = [&](uint64_t end, const char *skill) {
		User().OnPartyBuffChanged({end, skill ? UidOf(skill) : 0});
		return root.TopInfoBar->EventBuffSection->BuffIcons[0]->Owner().IsActive();
	};
	const uint64_t now = TavroTime::UtcNowULong();
	EXPECT_TRUE(isShown(now + 1000, "skill.haste"));
	Ui();
	root.TopInfoBar->EventBuffSection->OnClickPartyBuff();
	EXPECT_EQ(World::FindAll<EventBuffInfoElement>().size(), 1u);
	EXPECT_FALSE(isShown(now - 1000, "skill.haste"));
	EXPECT_FALSE(isShown(now + 1000, nullptr));
	EXPECT_FALSE(isShown(now + 1000, "skill.unknown"));
}

TEST_F(Bars, ATooltipGoesByItself)
{
	TooltipSmall &tooltip = *Show(R"xml(<TooltipSmall duration="1"/>)xml").Get<TooltipSmall>();
	int hidden = 0;
	EXPECT_FALSE(tooltip.Owner().IsActive());
	tooltip.Show({&tooltip, [&] { ++hidden; }});
	Frames(50);
	EXPECT_TRUE(tooltip.Owner().IsActive());
	Frames(20);
	EXPECT_FALSE(tooltip.Owner().IsActive());
	tooltip.Toggle();
	tooltip.Toggle();
	EXPECT_EQ(hidden, 1);
}

TEST_F(Bars, APriceIsPaidWithWhatThereIs)
{
	SampleTexts texts{{"lang.shop.free", "nothing"}, {"lang.character.talent.free", "free"}};
	Object &screen = Show("<Column><PayButton/><PriceTag/></Column>");
	CurrencyButton &button = *screen.Below<CurrencyButton>();
	CurrencyLabel &label = *screen.Below<CurrencyLabel>();
	Character->SetBlueGem(80);
	Character->SetGold(10);
	struct {
		std::vector<std::pair<CurrencyType, uint32_t>> price;
		int64_t redGems;
		const char *icon, *value;
		bool canPay;
	} cases[] = {
	    {{{Currency_BlueGem, 100}, {Currency_RedGem, 50}}, 60, "RedGem", "50", true},
	    {{{Currency_BlueGem, 100}, {Currency_RedGem, 50}}, 30, "RedGem", "50", false},
	    {{{Currency_BlueGem, 80}, {Currency_RedGem, 50}}, 60, "BlueGem", "80", true},
	    {{{Currency_BlueGem, 0}, {Currency_Gold, 1'234'567}}, 0, "GoldIcon", "1,234k", false},
	    {{{Currency_BlueGem, 100}, {Currency_Gold, 5}}, 0, "GoldIcon", "5", true},
	    {{{Currency_Gold, 0}}, 0, "", "nothing", true},
	    {{}, 0, "", "nothing", true},
	};
	for(const auto &one : cases) {
		PriceList list;
		for(const auto &[type, amount] : one.price) {
			list.Add()->SetType(type);
			list.rbegin()->SetValue(amount);
		}
		Character->SetRedGem(one.redGems);
		bool isPaid = false;
		button.Invalidate("Buy", list, {&button, [&](bool paid) { isPaid = paid; }});
		label.Invalidate("", list);
		for(PriceView *view : {static_cast<PriceView *>(&button), static_cast<PriceView *>(&label)}) {
			std::string icons;
			for(const Ref<TavroImage> &icon : {view->GoldIcon, view->RedGem, view->BlueGem, view->AncientCoinIcon,
			                                   view->IronStone, view->Mythril, view->SoulStone, view->ArenaToken})
				if(icon->Owner().IsActive())
					icons += icon->Owner().Name;
			EXPECT_EQ(icons, one.icon);
			EXPECT_EQ(view->Value->ChildText->Text(), one.value);
			EXPECT_EQ(view->HasEnoughCurrency(), one.canPay);
		}
		if(one.canPay) {
			button.OnButton();
			EXPECT_TRUE(std::exchange(isPaid, false));
			button.OnButton();
			EXPECT_FALSE(isPaid) << "a second tap at once";
			Frames(25);
		}
	}

	button.SetGold("Buy", 10);
	EXPECT_TRUE(button.HasEnoughCurrency());
	Character->SetGold(9);
	User().OnCharacterUpdate({Character});
	EXPECT_FALSE(button.HasEnoughCurrency());
	// While a shop covers them, neither hears of what is bought there.
	PriceList ten;
	ten.Add()->SetType(Currency_Gold);
	ten[0].SetValue(10);
	button.Invalidate("Buy", ten, {});
	label.Invalidate("", ten);
	EXPECT_FALSE(button.HasEnoughCurrency() || label.HasEnoughCurrency());
	screen.SetActive(false);
	Character->SetGold(10);
	User().OnCharacterUpdate({Character});
	screen.SetActive(true);
	EXPECT_TRUE(button.HasEnoughCurrency() && label.HasEnoughCurrency());
	label.IndicateLackOfCurrency = false;
	label.SetGold("", 11);
	EXPECT_TRUE(label.HasEnoughCurrency());
}

TEST_F(Bars, BothKeepClearOfCameraHoleAndHomeBar)
{
	GnbSceneRoot &root = Load();
	Device::Get().SafeArea = {.Bottom = 40, .Top = 100};
	Frames(2);
	const Ref<ToastPopup> toast = Ui().ShowToastPopup("said");
	Frames(2);
	Device::Get().SafeArea = {};
	EXPECT_EQ(root.TopInfoBar->Owner().Area.Top(), Layout::Screen.h - 100);
	EXPECT_EQ(root.GnbUI->Area.y, 40);
	// Otherwise it covers the controls that lie beside it.
	EXPECT_EQ(ChatView::Instance->Owner().Area.y, 40);
	EXPECT_EQ(toast->Owner().Area.Top(), World::Find<ToastPlace>()->Owner().Area.Top());
}

TEST_F(Bars, APressThatCannotBePaidSaysWhy)
{
	SampleTexts texts{{"lang.toast.gold.lack", "gold"}, {"lang.toast.mithril.lack", "mithril"}, {"lang.closed", "closed"}};
	Ui();
	CurrencyButton &button = *Show("<PayButton/>").Get<CurrencyButton>();
	const auto press = [&] {
		button.OnButton();
		Frames(25);
		return World::Find<ToastPopup>()->Message->Text();
	};
	button.SetGold("", 1);
	EXPECT_EQ(press(), "gold");
	button.SetMythril("", 1);
	EXPECT_EQ(press(), "mithril");
	button.DisableButton("lang.closed");
	Character->SetMithril(1);
	User().OnCharacterUpdate({Character});
	EXPECT_EQ(press(), "closed");

	// A screen may say it itself.
	int refusals = 0;
	button.Invalidate("", PriceList(), {&button, [&](bool) { ++refusals; }});
	button.SetEnabledUI(false);
	User().OnCharacterUpdate({Character});
	EXPECT_TRUE(button.DisabledCover->Owner().IsActive());
	button.OnButton();
	EXPECT_EQ(refusals, 1);
}

TEST_F(Bars, ABoxWithCostsShowsThemBelowItsMessage)
{
	PriceList costs;
	costs.Add()->SetType(Currency_Gold);
	costs[0].SetValue(70);
	const auto thing = std::make_shared<GenericItemData>(0, SlotDataType::Gold, "", 0);
	Ui().ShowCurrencyMessagePopup("Title", costs, "Pay?");
	Ui().ShowSlotMessageBox("Title", costs, "Pay?", thing);
	Ui().ShowSlotDialogBox("Title", costs, "Pay?", thing);
	const auto boxes = World::FindAll<MessagePopup>();
	ASSERT_EQ(boxes.size(), 3u);
	for(const Ref<MessagePopup> &box : boxes) {
		EXPECT_FALSE(box->Message->Owner().IsActive());
		EXPECT_TRUE(box->CurrencyLabel->GoldIcon->Owner().IsActive());
		EXPECT_EQ(box->CurrencyLabel->Message->ChildText->Text(), "Pay?");
		EXPECT_EQ(box->CurrencyLabel->Value->ChildText->Text(), "70");
	}
	EXPECT_TRUE(boxes[1]->BtnDualYes->Owner().IsActive());
	EXPECT_TRUE(boxes[2]->BtnDone->Owner().IsActive());
}

} // namespace Tavro
