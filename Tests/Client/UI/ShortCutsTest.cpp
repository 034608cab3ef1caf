#include "Client/Game/PlayerTest.h"
#include "Client/UI/Grids/ItemGridView.h"
#include "Client/UI/RedDot/AutoHuntingRedDot.h"
#include "Client/UI/RedDot/TerritoryNotiElm.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Layout.h"

#include "Client/Managers/GuideConditions.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/ShortCutManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Popup/ToastPopup.h"
#include "Client/UI/Popup/WaitIndicator.h"
#include "Client/UI/RedDot/RedDotWidget.h"
#include "Client/UI/ShortCut/TavroLockedShortCut.h"
#include "Client/UI/Widgets/Text/RemainTime.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Templates/Template.h"

#include <protocol.pb.h>

namespace Tavro {

/// Controls of a player who has signed in.
class Controls : public PlayerTest {
protected:
	Controls()
	{
		Drawing::Get();
		TavroSceneManager::InitSingleton(&_scenes);
		UIManager::Instance()->RefreshSceneTree(Object::Make("Scene").Add<SceneRoot>());
	}

	static Object &Make(const std::string &text)
	{
		Template::Define("Test/Control", text);
		return *Template::Make("Test/Control");
	}

	TavroSceneManager _scenes;
};

TEST_F(Controls, APathIsPressedAsItsScreensOpen)
{
	std::string told;
	auto press = [&](const std::string &tag, std::string letter) -> Object & {
		Object &button = Make("<TavroButton is=\"TavroShortCut\" shortcutTag=\"" + tag + "\"/>");
		button.Get<TavroButton>()->Click.Add({&button, [&told, letter] { told += letter; }});
		return button;
	};
	Object &camp = press("camp", "a");
	ShortCutManager &manager = *ShortCutManager::Instance();
	int clicks = 0;
	GuideManager::Instance().OnGuideEvent.Add(
	    {&manager, [&](GuideEventType type, auto &) { clicks += type == GuideEventType::Click; }});
	manager.MoveTo(" Camp.camp_compose");
	World::Run(1);
	EXPECT_EQ(told, "a");
	EXPECT_TRUE(manager.IsMoving());
	Object &page = press("camp_compose", "b");
	World::Run(.5f);
	EXPECT_EQ(told, "ab");
	EXPECT_FALSE(manager.IsMoving());
	EXPECT_EQ(clicks, 0) << "only the player's own touches count";
	camp.Get<TavroButton>()->Press();
	EXPECT_EQ(clicks, 1);

	// A page that was opened anew before the old one has gone.
	Object &again = press("camp_compose", "c");
	page.DestroyNow();
	EXPECT_EQ(manager.GetShortCut("camp_compose"), again.Get<TavroShortCut>());
	again.SetActive(false);
	EXPECT_FALSE(manager.GetShortCut("camp_compose"));
}

TEST_F(Controls, ALockOpensOnceItsConditionHolds)
{
	GameData::GameLockInfoSpec lock;
	lock.SetUid(UidOf("game_lock.lab"));
	lock.SetCondition(R"(["CharacterLevel", "12"])");
	lock.SetShortCutKey("lab");
	GameDataManager::Instance().LoadData<GameData::GameLockInfoSpec>({lock});
	GameDataManager::Instance().AddUid(lock.Uid(), "game_lock.lab");
	SignIn();

	const std::string text = R"xml(<TavroButton is="TavroLockedShortCut" shortcutTag="lab"/>)xml";
	Object &button = Make(text);
	EXPECT_FALSE(button.IsActive());
	button.Get<TavroLockedShortCut>()->Trigger();
	EXPECT_TRUE(World::Find<ToastPopup>());

	std::string opened;
	GuideManager::Instance().OnGuideEvent.Add({&button, [&](GuideEventType type, auto &arguments) {
		                                           if(type == GuideEventType::GameLockUnlocking)
			                                           opened += arguments[0];
	                                           }});
	User().CurrentCharacter()->SetLevel(12);
	World::Run(1.1f);
	EXPECT_TRUE(button.IsActive());
	EXPECT_EQ(opened, "game_lock.lab");
	EXPECT_TRUE(User().GetGameLockInfo("game_lock.lab"));
	User().CurrentCharacter()->SetLevel(1);
	EXPECT_TRUE(Make(text).IsActive());

	using Type = GuideConditionType;
	struct {
		GuideCondition condition;
		std::optional<bool> holds;
	} cases[] = {{{Type::Unknown, {}}, true},
	             {{Type::Disable, {}}, false},
	             {{Type::CharacterLevel, {"one"}}, {}},
	             {{Type::CharacterLevel, {}}, {}},
	             {{Type::InMainServer, {}}, true},
	             {{Type::PartyMemberCountGe, {"0"}}, true},
	             {{Type::GuideNotDone, {"nobody.knows.it"}}, false},
	             {{Type::EverBeenFailedForChallenge, {"False"}}, true},
	             {{Type::OwnGoldGe, {"1"}}, false}};
	for(const auto &[condition, holds] : cases)
		EXPECT_EQ(IsQualified(condition), holds) << int(condition.Type);
}

TEST_F(Controls, ADotThatWasClickedAwayWaitsForNews)
{
	Object &mail = Make(
	    R"xml(<TavroButton><RedDotWidget name="Dot" monitorTags="Mail Note" clickToClear="true"><Image name="RedDot"/></RedDotWidget></TavroButton>)xml");
	Ref<RedDotWidget> dot = mail.Below<RedDotWidget>();
	RedDotManager &manager = *RedDotManager::Instance();
	const auto isShown = [&] { return dot->RedDot->IsEnabled(); };
	EXPECT_FALSE(isShown());
	manager.UpdateTag(RedDotTag::Achievement, TagStatus(true));
	EXPECT_FALSE(isShown());
	manager.UpdateTag(RedDotTag::Note, TagStatus(true));
	EXPECT_TRUE(isShown());
	DeviceClock::Advance(std::chrono::seconds(1));
	// The press has opened a screen that covers the button.
	mail.SetActive(false);
	mail.Get<TavroButton>()->Click.Fire(*mail.Get<TavroButton>());
	mail.SetActive(true);
	manager.UpdateTag(RedDotTag::Mail, TagStatus(true, Now));
	EXPECT_FALSE(isShown());
	manager.UpdateTag(RedDotTag::Mail, TagStatus(true));
	EXPECT_TRUE(isShown());
	mail.SetActive(false);
	manager.UpdateTags({{RedDotTag::Mail, TagStatus(false)}, {RedDotTag::Note, TagStatus(false)}});
	mail.SetActive(true);
	EXPECT_FALSE(isShown());
}

TEST_F(Controls, TheHuntsDotRemembersWhatWasSeen)
{
	SignIn();
	User().CurrentAdventure = std::make_shared<DBAdventure>();
	const auto isShown = [] { return Make("<AutoHuntingRedDot/>").Get<AutoHuntingRedDot>()->IsVisible; };
	User().CurrentAdventure->SetAutoHuntingResetTimestamp(Now);
	EXPECT_TRUE(isShown());
	World::Find<AutoHuntingRedDot>()->SaveState();
	EXPECT_FALSE(isShown());
	User().CurrentAdventure->SetAutoHuntingResetTimestamp(Now + Day);
	EXPECT_TRUE(isShown());
}

TEST_F(Controls, TheMarkerOfAFacilityOutOfSightKeepsToTheEdge)
{
	Object &sheet = Make(R"xml(<Canvas><Object name="Facility" at="center" width="10" height="10">
		<TerritoryNotiElm at="center" width="60" height="60"><Image name="Frame"/></TerritoryNotiElm></Object></Canvas>)xml");
	Layout::Now(sheet);
	const Ref<TerritoryNotiElm> marker = sheet.Below<TerritoryNotiElm>();
	for(const auto &[x, pinned] : {std::pair(10.f, 30.f), {500, 0}, {2000, Layout::Screen.w - 30}}) {
		sheet.Child("Facility")->SetPosition({x, 900, 0});
		World::Run(.1f);
		EXPECT_EQ(marker->Frame->IsEnabled(), pinned != 0) << x;
		if(pinned) {
			EXPECT_NEAR(marker->Owner().Position().x, pinned, .1);
		}
	}
}

TEST_F(Controls, AnItemHasADotOnceWhenNewAndAlwaysWithEnoughFragments)
{
	GameData::ItemSpec &spec = Tables.Add<GameData::ItemSpec>("item.shard");
	spec.SetItemType(GameData::Item_Fragment);
	spec.SetUseParameter(R"({"count": 5})");
	SignIn();
	const auto item = User().Items["I1"] = std::make_shared<DBItem>();
	item->SetCountDelta(1);
	ItemGridCell &cell = *Make(R"xml(<ItemGridCell><Image name="RedDot"/></ItemGridCell>)xml").Get<ItemGridCell>();
	for(const auto &[count, hasDot] : {std::pair(4, true), {4, false}, {5, true}}) {
		item->SetCount(count);
		cell.UpdateRedDot({0, "I1", spec.Uid()});
		EXPECT_EQ(cell.RedDot->IsEnabled(), hasDot) << count;
	}
}

TEST_F(Controls, DotsAskTheServerNowAndThen)
{
	SignIn([](auto &answer) { answer.MutableCharacter()->SetActive(true); });
	User().IsSoloParty = true;
	RedDotManager &manager = *RedDotManager::Instance();
	const auto asked = [this](const char *what) { return std::ranges::count(Asked, what); };
	const auto isSet = [&](RedDotTag tag) { return manager.GetStatus(tag) && manager.GetStatus(tag)->Check(false, 0); };
	Asked.clear();
	World::Run(700);
	EXPECT_TRUE(Asked.empty()) << "nobody is asked while it is blocked";

	manager.BlockCheck = false;
	Protocol::Response &letters = *Envelope.AddResponses();
	letters.MutableMailList()->AddMails()->SetRead(true);
	letters.MutableMailList()->AddMails()->SetReward(true);
	auto &shop = *Envelope.AddResponses()->MutableShopItemList();
	GameData::ShopResetInfo &market = *shop.MutableShopInfo()->AddResetInfo();
	market.SetShopType(GameData::Shop_Market);
	market.SetResetTimestamp(Now + 2 * Hour);
	for(int i = 0; i < 10; ++i)
		Run();
	for(const char *what : {"/mail/list", "/shop/itemlist", "/party/requestinvite", "/friend/list"})
		EXPECT_EQ(asked(what), 1) << what << " of " << ::testing::PrintToString(Asked);
	EXPECT_TRUE(isSet(RedDotTag::Mail));

	// Calls at their time, one in each frame.
	std::string told;
	const uint64_t now = TavroTime::UtcNowULong();
	manager.CallAt(now + 1000, {&manager, [&] { told += "a"; }});
	manager.CallAt(now + 1001, {&manager, [&] { told += "b"; }});
	World::Frame(.001f);
	EXPECT_EQ(told, "");
	DeviceClock::Advance(std::chrono::seconds(2));
	World::Frame(.001f);
	EXPECT_EQ(told, "a");
	World::Frame(.001f);
	EXPECT_EQ(told, "ab");
}

TEST_F(Controls, TimesAreRoundedUp)
{
	GameData::LangData data;
	data.set_language("en");
	for(const std::string name : {"min", "hr", "day", "none"}) {
		GameData::LangText &text = *data.add_array();
		text.set_uid(UidOf("lang.instance.dungeon.respawn.time." + name));
		text.set_text(name + " {0}");
	}
	TextDataManager &texts = TextDataManager::Instance();
	texts.CurrentText = &texts.LoadLang(data);
	RemainTime &label = *Make("<RemainTime><TavroText name=\"Caption\"/></RemainTime>").Get<RemainTime>();
	const std::pair<uint64_t, const char *> cases[] = {{30 * Minute + 1000, "min 31"},
	                                                   {30 * Minute, "min 30"},
	                                                   {2 * Hour + 20'000, "hr 2"},
	                                                   {Day + 40 * Minute, "day 1"},
	                                                   {Day + 3 * Hour, "day 2"},
	                                                   // More than a TimeSpan holds.
	                                                   {UINT64_MAX - Now, "day 10675200"}};
	for(const auto &[left, text] : cases) {
		label.InvalidateRespawn(Now + left);
		EXPECT_EQ(label.Caption->Text(), text);
	}
	label.InvalidateRespawn(Now - Hour);
	EXPECT_EQ(label.Caption->Text(), "min 0");
	label.InvalidateElapse(Now - 8 * Day);
	EXPECT_EQ(label.Caption->Text(), "2024-09-26 00:00");
	label.Invalidate(0);
	EXPECT_FALSE(label.Owner().IsActive());
	texts.CurrentText = nullptr;
}

TEST_F(Controls, EachRefusalOfTheServerIsTold)
{
	using Protocol::ResponseInfo;
	UIManager &ui = *UIManager::Instance();
	PacketInfo request;
	request.Api = "/test";
	struct {
		ErrorCode code;
		const char *shown;
	} cases[] = {{ResponseInfo::ER_SERVER_ERROR, "MessagePopup"},
	             {ResponseInfo::ER_PURCHASE_RECEIPT_CHECK_FAIL, "MessagePopup"},
	             {ResponseInfo::ER_AUTH_NOT_MATCH, "SystemMessagePopup"},
	             {ResponseInfo::ER_NO_AUTH, "SystemMessagePopup"},
	             {ResponseInfo::ER_CHARACTER_DELETE_MAIL, "CharacterDeletePopup"},
	             {ResponseInfo::ER_FRIEND_ALREADY_FRIEND, "ToastPopup"}};
	for(const auto &[code, shown] : cases) {
		ui.OnTavroError(request, code);
		Ref<Object> popup;
		for(UILayer layer : {UILayer::ModalLayer, UILayer::TopModalLayer}) {
			Ref<Object> root = ui.GetRootCanvas(layer);
			if(root->ChildCount())
				popup = root->Child(root->ChildCount() - 1);
		}
		ASSERT_TRUE(popup);
		EXPECT_EQ(popup->Name, shown) << int(code);
		popup->Get<MessagePopup>().If([](MessagePopup &box) { EXPECT_TRUE(box.IsForceToAnswer); });
		popup->DestroyNow();
	}
	const auto countBoxes = [] { return World::FindAll<MessagePopup>().size(); };
	for(const auto &[code, boxes] : {std::pair(ResponseInfo::ER_PURCHASE_RECEIPT_CHECK_FAIL, 1u),
	                                 {ResponseInfo::ER_ITEM_NOT_ENOUGH, 1u},
	                                 {ResponseInfo::ER_NO_AUTH, 2u},
	                                 {ResponseInfo::ER_NO_AUTH, 2u}}) {
		ui.OnTavroError(request, code);
		EXPECT_EQ(countBoxes(), boxes) << "only one that restarts the game comes on top of another";
	}
	ui.CloseAllModalPopups();

	// Without a network the question comes again until it is back; then play goes on.
	Device::Get().IsNetworkReachable = false;
	ui.OnNetworkError(request, ResponseInfo::ER_NETWORK_ERROR);
	for(int i = 0; i < 2; ++i) {
		Ref<MessagePopup> box = World::Find<MessagePopup>();
		ASSERT_TRUE(box);
		Device::Get().IsNetworkReachable = i;
		box->OnDone();
		World::Run(.5f);
		EXPECT_FALSE(box);
	}
	EXPECT_FALSE(World::Find<MessagePopup>());

	ui.OnStartConnection();
	EXPECT_TRUE(World::Find<WaitIndicator>());
	ui.OnEndConnection();
	EXPECT_FALSE(World::Find<WaitIndicator>());
	EXPECT_EQ(Failures(), 0);
}

} // namespace Tavro
