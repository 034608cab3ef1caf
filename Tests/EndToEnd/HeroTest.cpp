#include "Players/Visits/Hero.h"
#include "EndToEnd/VisitTest.h"

#include "Client/Game/LobbyCharacterController.h"
#include "Client/Game/User/Skills/UnitCombat.h"
#include "Client/SceneManagement/Scenes/CharacterSceneRoot.h"
#include "Client/UI/Character/CharacterBackground.h"
#include "Client/UI/Character/CharacterStatViewer.h"
#include "Client/UI/Character/StatSetupSection.h"
#include "Client/UI/Character/UserInfoSection.h"
#include "Client/UI/Collection/CollectionPage.h"
#include "Client/UI/Collection/CollectionPopup.h"
#include "Client/UI/Equipment/EquipChangePopup.h"
#include "Client/UI/Equipment/EquipInfoSection.h"
#include "Client/UI/Equipment/EquipSlotChoicePopup.h"
#include "Client/UI/Equipment/EquipmentsEquipPopup.h"
#include "Client/UI/Grids/EquipGridView.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/GenericItemSlot.h"
#include "Client/UI/Widgets/Effects/TavroPolygon.h"
#include "Engine/Animation/Animator.h"
#include "Rules/Collections.h"
#include "Rules/Talents.h"

using namespace Tavro;
using namespace Tavro::GameData;
using Protocol::ResponseInfo;
using testing::ElementsAre, testing::HasSubstr, testing::Not;

namespace {

struct Hero : VisitTest {
	static const DBCharacter &Character() { return *User().CurrentCharacter(); }
	static uint32_t Stat(StatType type)
	{
		UnitCombat unit;
		unit.Load(User().CharacterId);
		return unit.GetStat(type);
	}
	void Press(const std::string &name, int place = 0, float wait = .5f)
	{
		Player.Tap(name, place);
		Player.Run(wait);
	}
	void OpenRank(int grade)
	{
		ArriveSeasoned(Player, grade);
		Press("GrowthButton");
		Press("TabUpgrade");
	}
};

TEST_F(Hero, WearsWhatIsPickedOnceTheServerAgrees)
{
	ArriveSeasoned(Player);
	const std::string sword = Character().WeaponId();
	Press("EquipSlot", 1);
	EXPECT_FALSE(Player.CanTap("EquipButton"));
	Press("Equip", 2);

	Player.Refusals["/character/equip"] = ResponseInfo::ER_ITEM_NOT_ENOUGH;
	Press("EquipButton");
	Press("BtnDone");
	EXPECT_EQ(Character().WeaponId(), sword);

	Player.Refusals.clear();
	// The button to take it off comes to the same place.
	Player.Net.Delay = .4f;
	TapImpatiently(Player.Find("EquipButton")->ScreenArea().Center());
	EXPECT_EQ(Player.Asked["/character/equip"], 2);
	EXPECT_EQ(Player.Asked["/character/unequip"], 0);
	EXPECT_NE(Character().WeaponId(), sword);
	const auto places = CharacterSceneRoot::Instance->EquipLeft->AllBelow<EquipSelectSlot>();
	EXPECT_EQ(places[1]->EquipAnimator->State(), "Equipped");
}

TEST_F(Hero, GoesOnChoosingWhenAStageEnds)
{
	Player.Arrive([this](StandIn::Hero &hero) {
		for(int copy = 0; copy < 40; ++copy)
			Player.Server.Game.Gifts.AddEquip(hero, UidOf("equip.warrior.road.weapon.1"));
	});
	Player.GoTo(Tavro::SceneType::Character);
	Press("EquipSlot", 1);
	const Ref<EquipGridView> spares = CharacterSceneRoot::Instance->EquipInfoSection->GridView;
	spares->SetPushed({0, 300});
	Player.Run(.1f);
	Press("Equip", 9);
	const int ends = Player.Asked["/adventure/stagefinish"];
	Player.WaitUntil("the end of a stage", [&] { return Player.Asked["/adventure/stagefinish"] > ends; });
	Player.Run(1);
	EXPECT_TRUE(Player.CanTap("EquipButton"));
	EXPECT_EQ(spares->Pushed().y, 300);
}

TEST_F(Hero, ShowsTheStatsOfAPieceThatWasJustRaised)
{
	ArriveSeasoned(Player);
	const uint32_t power = Stat(ST_AttackPower);
	Press("EquipSlot", 1);
	Press("EnhanceButton", 0, 1);
	Press("OkButton", 0, 4);
	Player.PressBackKey();
	Player.Run(3);
	Press("ExitButton");
	EXPECT_GT(Stat(ST_AttackPower), power);
	EXPECT_THAT(Player.Words(), HasSubstr(TavroString::NumberFormat(Stat(ST_AttackPower))));
}

TEST_F(Hero, FindsMithrilWithASoulThatHeWears)
{
	ArriveSeasoned(Player);
	EXPECT_THAT(Player.Words(), HasSubstr("Mithril +20%"));
	Press("PassiveSkillsButton");
	EXPECT_THAT(Player.Words(), HasSubstr("Soul equipment finds more mithril."));
	Press("CloseButton");
	Press("EquipSlot", 4);
	EXPECT_THAT(Player.Words(), HasSubstr("0/5 Soul Forgings"));
}

TEST_F(Hero, ComparesOnePieceAfterAnotherAndWearsTheLast)
{
	ArriveSeasoned(Player);
	const std::string sword = Character().WeaponId();
	Press("WardrobeButton");
	const Ref<EquipmentsEquipPopup> wardrobe = UIManager::Instance()->GetModalOpened<EquipmentsEquipPopup>();
	const auto compared = [&] {
		return wardrobe->SelectedEquip->Owner().IsActive() ? wardrobe->SelectedEquip->EquipDetail->EquipSlot->EquipId : "";
	};
	const Vec2 piece = Player.Find("Equip")->ScreenArea().Center();
	Press("Equip", 0, .3f);
	// The buttons of the worn piece have come to its place.
	Player.TapAtOnce(piece);
	Player.Run(.5f);
	const std::string first = compared();
	Press("Equip", 1);
	const std::string second = compared();
	EXPECT_THAT(second, Not(testing::AnyOf("", first, sword)));
	Press("Equip", 1);
	EXPECT_EQ(compared(), "");
	Press("Equip", 1);
	// The tabs and the spares come to the button's place.
	const Vec2 place = Player.Find("EquipButton")->ScreenArea().Center();
	for(int i = 0; i < 2; ++i) {
		Player.TapAtOnce(place);
		Player.Run(.4f);
	}
	EXPECT_EQ(Character().WeaponId(), second);
	EXPECT_EQ(compared(), "");
}

TEST_F(Hero, ShowsWhatTheWardrobeChangedHoweverItIsLeft)
{
	ArriveSeasoned(Player);
	Player.GoTo(Tavro::SceneType::Combat);
	Player.GoTo(Tavro::SceneType::Character);
	Press("WardrobeButton");
	Press("TabHelmet");
	Press("UnequipButton", 0, 3);
	EXPECT_EQ(Character().HelmetId(), "");
	Player.PressBackKey();
	Player.Run(.6f);

	std::vector<bool> isWorn;
	for(const auto &slot : CharacterSceneRoot::Instance->Owner().AllBelow<EquipSelectSlot>())
		isWorn.push_back(!slot->EquipId().empty());
	EXPECT_THAT(isWorn, ElementsAre(false, true, true, true, true, true));
	EXPECT_TRUE(Player.CanTap("CombatButton"));
}

TEST_F(Hero, ComesBackFromTheRefineryWithWhatWasDoneThere)
{
	ArriveSeasoned(Player);
	const auto raise = [&] {
		Press("EnhanceButton", 0, 1);
		Press("OkButton", 0, 4);
		Player.PressBackKey();
		Player.Run(3);
	};
	const auto shownLevel = [](Object &screen) { return screen.Below<EquipSlot>()->Equip->Level(); };
	Press("EquipSlot");
	raise();
	EXPECT_EQ(shownLevel(*CharacterSceneRoot::Instance->EquipLeft), 2u);
	Press("ExitButton");

	Press("WardrobeButton");
	Press("TabHelmet");
	raise();
	EXPECT_EQ(shownLevel(UIManager::Instance()->GetModalOpened<EquipmentsEquipPopup>()->CurrentEquip->Owner()), 3u);
	Press("BackButton");
	EXPECT_TRUE(Player.CanTap("CombatButton"));
}

TEST_F(Hero, LearnsThePicksThatAreConfirmed)
{
	ArriveSeasoned(Player, 20);
	const uint32_t power = Stat(ST_AttackPower);
	Press("GrowthButton");
	const auto tapTwice = [&](const char *button) {
		Player.DoubleTap(button);
		Player.Run(.5f);
		EXPECT_THAT(Player.Words(), Not(HasSubstr(Lang("lang.toast.talent.select.none")))) << button;
	};
	Press("StatCard", 0, 1.3f);
	tapTwice("CancelButton");

	// As soon as one card is taken, the others are disabled.
	Press("StatCard", 1, .1f);
	Press("StatCard", 0, .1f);
	// The next ones are dealt even while the gem shop covers them.
	UIManager::Instance()->OpenGemShop();
	Player.Run(1.3f);
	Player.PressBackKey();
	Player.Run(.5f);
	Press("StatCard", 2, .1f);
	EXPECT_EQ(Character().CommonTalentPoint(), 2);
	tapTwice("LearnButton");
	EXPECT_EQ(Character().CommonTalentPoint(), 0);
	EXPECT_EQ(Character().STAttackPower(), 24);
	EXPECT_EQ(Stat(ST_AttackPower), power + 20);
	// No rank above his brings more.
	EXPECT_THAT(Player.Words(), HasSubstr("All points are spent."));
}

TEST_F(Hero, GetsHisStatPointsBackOnceTheServerAgrees)
{
	ArriveSeasoned(Player);
	Press("GrowthButton");
	const Ref<TavroPolygon> graph = World::FindAll<StatSetupSection>().at(0)->Graph;
	const float attack = graph->VerticesDistances[0];
	Press("ResetButton");
	Player.Refusals["/character/resetcommontalent"] = ResponseInfo::ER_ITEM_NOT_ENOUGH;
	Press("ResetButton");
	Press("BtnDone");
	Player.Refusals.clear();
	Press("ResetButton");
	Press("BtnDone");
	EXPECT_EQ(Character().CommonTalentPoint(), 52);
	// The axis of attack power begins at 70, and each of its 22 points had added 10.
	EXPECT_FLOAT_EQ(attack / graph->VerticesDistances[0], 290 / 70.f);

	const Ref<StatCard> card = Player.Find("StatCard")->Get<StatCard>();
	card->Abandoned();
	card->Deactivate();
	Player.Run(2.1f);
	EXPECT_FALSE(card->Owner().IsActive());
}

TEST_F(Hero, AsksWhatHeHasWhenLearningIsRefused)
{
	ArriveSeasoned(Player);
	Press("GrowthButton");
	Press("StatCard", 0, 1.3f);
	Player.Refusals["/character/commontalent"] = ResponseInfo::ER_COMMONTALENT_COUNT_WRONG;
	const int checks = Player.Asked["/character/check"];
	Press("LearnButton");
	Press("BtnDone");
	EXPECT_EQ(Player.Asked["/character/check"], checks + 1);
	EXPECT_THAT(Player.Words(), HasSubstr("Points left: 2"));
}

TEST_F(Hero, ForgetsForFreeOnceAndThenForGems)
{
	OpenRank(5);
	const int64_t gems = Character().BlueGem();
	const auto forget = [&] {
		Press("ResetButton");
		Press("ResetButton");
		Press("BtnDone");
	};
	forget();
	EXPECT_EQ(Character().ExpertTalentPoint(), 3);
	EXPECT_EQ(Character().BlueGem(), gems);

	Press("StatCard", 1, 1.3f);
	Press("StatCard", 0, 1.3f);
	Press("LearnButton", 0, 2.5f);
	EXPECT_THAT(GetExpertTalents(Character()), ElementsAre(ExpertTalent{UidOf("skill.warrior.habit.grudge"), 2}));
	forget();
	EXPECT_EQ(Character().BlueGem(), gems - 200);
}

TEST_F(Hero, RisesOnceAndKeepsHisLooksBetweenTheFifthGrades)
{
	OpenRank(4);
	Player.Refusals["/character/upgrade"] = ResponseInfo::ER_ITEM_NOT_ENOUGH;
	Press("UpgradeButton");
	Press("BtnDone");
	Player.Refusals.clear();
	Player.DoubleTap("UpgradeButton");
	Player.Run(1);
	EXPECT_FALSE(TavroSceneManager::Instance().GetSceneRoot(Tavro::SceneType::ClassTransferring));
	Player.PressBackKey();
	EXPECT_FALSE(LobbyCharacterController::EnableTouch);
	Press("TouchScreenButton");
	EXPECT_TRUE(LobbyCharacterController::EnableTouch);
	EXPECT_EQ(Character().Grade(), 5);
	EXPECT_THAT(Player.Words(), HasSubstr("Choose a habit"));
	// The button for the next rank comes under the finger.
	Press("StatCard");
	Press("LearnButton", 0, .2f);
	EXPECT_FALSE(Player.CanTap("UpgradeButton"));
	Player.Run(.5f);
	EXPECT_TRUE(Player.CanTap("UpgradeButton"));
}

TEST_F(Hero, GetsNewLooksAndHisBarsBack)
{
	OpenRank(5);
	Press("UpgradeButton");
	Press("TouchScreenButton");
	EXPECT_FALSE(TavroSceneManager::Instance().GetSceneRoot(Tavro::SceneType::ClassTransferring));
	EXPECT_THAT(CharacterSceneRoot::Instance->ModelView->ModelAnimator()->Owner().Name, HasSubstr("warrior.2"));
	EXPECT_THAT(GetGradePassives(Character()), ElementsAre(UidOf("skill.warrior.habit.patience")));

	// The next grade has conditions that the hero doesn't meet.
	Press("StatCard");
	Press("LearnButton");
	EXPECT_FALSE(Player.CanTap("UpgradeButton"));
	Player.PressBackKey();
	Player.Run(2.5f);
	EXPECT_TRUE(Player.CanTap("CombatButton"));
	EXPECT_TRUE(Player.CanTap("PortraitSection"));
}

TEST_F(Hero, IsPaidForWhatHeHasCollected)
{
	Player.Arrive();
	const int64_t gems = Character().BlueGem();
	const uint32_t power = Stat(ST_AttackPower);
	PopUp<CollectionPopup>();
	Player.Run(.5f);
	Press("EquipTab");
	const auto set = [] { return User().GetAlmanacCollection(UidOf("equip_set.warrior.road")); };
	const uint32_t reward = GetCollectionReward(EquipCollection, set()->CollectionItems()[0]);
	ASSERT_GT(reward, 0u);
	Player.DoubleTap("RewardSection");
	Player.Run(3);
	EXPECT_EQ(Character().BlueGem(), gems + reward);
	EXPECT_EQ(set()->CollectionStatValue(), 0);

	Press("RewardButton");
	EXPECT_FALSE(User().HasAlmanacCollectionReward(EquipCollection));
	EXPECT_TRUE(User().HasAlmanacCollectionReward(SkillCollection));
	EXPECT_GT(set()->CollectionStatValue(), 0);
	EXPECT_EQ(Stat(ST_AttackPower), power + set()->CollectionStatValue() + GetMembersBonus(*set()));

	// A book closed by the back key ignores later answers.
	Player.PressBackKey();
	Player.Run(.5f);
	User().AlmanacInfo();
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), Not(HasSubstr("All Bonuses")));
}

TEST_F(Hero, SeesFaintlyWhatHisBookStillLacks)
{
	Player.Arrive();
	const Ref<CollectionPopup> book = PopUp<CollectionPopup>();
	Player.Run(.5f);
	EXPECT_EQ(Player.Find("SkillTab")->Below<TavroText>()->Text(), Lang("lang.common.skill"));
	std::set<float> alphas;
	for(const Ref<CollectionSlot> &place : book->Owner().AllBelow<CollectionSlot>())
		alphas.insert(place->Slot->Owner().Alpha);
	EXPECT_THAT(alphas, ElementsAre(.7f, 1));

	const Ref<CollectionScrollView> rows = book->Owner().Below<CollectionScrollView>();
	Player.TapAt(rows->RowOf(2)->Get<CollectionCell>()->GroupName->Owner().ScreenArea().Center());
	EXPECT_EQ(rows->Shared.SelectedIndex, 2);
}

TEST_F(Hero, SaysWhatAParcelShallHold)
{
	Player.Arrive();
	std::vector<EquipType> chosen;
	const auto open = [&] {
		PopUp<EquipSlotChoicePopup>(UidOf("item.choice.equip.rare"),
		                            ChoicePopup::OnUse(&User(), [&](uint64_t, bool, uint64_t, SkillAttributeType,
		                                                            EquipType type) { chosen.push_back(type); }));
		Player.Run(.5f);
	};
	open();
	Press("ReceiveButton");
	Press("EquipSlots", 1);
	Press("CloseButton");
	open();
	Press("EquipSlots", 3);
	EXPECT_THAT(Player.Words(), HasSubstr("Rare: Cloak"));
	Player.DoubleTap("ReceiveButton");
	EXPECT_THAT(chosen, ElementsAre(ET_Cloak));
}

TEST_F(Hero, ThePlayerIsDressedFromAListAndFromHisOwnCard)
{
	Player.Arrive();
	const auto weapon = [] { return User().GetCurrentEquipIdForSlot(ET_Weapon); };
	const std::string first = weapon();
	PopUp<EquipChangePopup>(ET_Weapon, nullptr);
	Player.Tap("InventoryElem", 1);
	Player.Tap("OkButton");
	Player.Run(3);
	const std::string second = weapon();
	EXPECT_NE(second, first);

	User().RequestCharacterInfo(User().CharacterId);
	Player.Run(1);
	World::FindAll<UserInfoSection>().at(0)->Invalidate();
	Player.Tap("EquipSlot", 1);
	Player.Tap("Equip");
	Player.Look("own-card");
	Player.Tap("EquipButton");
	Player.Tap("ExitButton");
	Player.Run(3);
	EXPECT_NE(weapon(), second);
	EXPECT_TRUE(Player.CanTap("DetailButton"));
}

} // namespace
