#include "EndToEnd/VisitTest.h"
#include "Players/Visits/Skills.h"

#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/WorldSceneRoot.h"
#include "Client/UI/Binding/BindingCubeSection.h"
#include "Client/UI/Binding/HallOfBindingPopup.h"
#include "Client/UI/Models/ModelRenderTexture.h"
#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/EquipSlot.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Client/UI/Widgets/Buttons/SubMenuButton.h"
#include "Engine/Rendering/StageCamera.h"
#include "Engine/Templates/Template.h"
#include "HttpConnection/AppVersionInfo.h"
#include "HttpConnection/WebText.h"
#include "Utils/TavroTime.h"

// Widgets and answers that normal play does not reach.

namespace Tavro {
namespace {

using namespace testing;

struct SmallPartsTest : VisitTest {
	~SmallPartsTest() override { AppVersionInfo::Instance().Mode = ServerMode::Development; }

	template <class T> static Ref<T> Make(const std::string &part)
	{
		Template::Define("Test/Part", "<Object>" + part + "</Object>");
		return Template::Make("Test/Part", UIManager::Instance()->GetRootCanvas(UILayer::ModalLayer).Get())->template Below<T>();
	}
};

TEST_F(SmallPartsTest, MithrilIsShownWithTheBonusOfWornSouls)
{
	Player.Arrive([&](StandIn::Hero &hero) {
		Player.Server.Game.Gifts.AddEquip(hero, UidOf("equip.warrior.forged.cloak.8"));
		hero.State.MutableCharacter()->SetCloakId(hero.State.Equips().rbegin()->Dbid());
	});
	const auto slot = Make<RewardSlot>("<RewardBox/>");
	for(const auto &[withBonus, count] : {std::pair(true, "72"), {false, "60"}}) {
		slot->Invalidate("reward.mithril.60"_uid, withBonus);
		EXPECT_EQ(slot->Count->Text(), count);
		EXPECT_EQ(slot->MythrilBonus->IsActive(), withBonus);
	}
}

TEST_F(SmallPartsTest, ASkillAtItsHighestLevelIsCoveredAndSaysWhy)
{
	Player.Arrive([&](StandIn::Hero &hero) { Study(Player, hero); });
	OpenSkillLab(Player);
	Player.Run(1);
	const auto slots = World::FindAll<UI::SkillSlot>();
	const auto covered = std::ranges::find_if(slots, [](const auto &slot) { return slot->IsCovered(); });
	ASSERT_NE(covered, slots.end());
	Player.TapAt((*covered)->Owner().Area.Center());
	Player.Run(.3f);
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.toast.enhance.skill.level.grade.max")));
}

TEST_F(SmallPartsTest, ADominationRewardOfMithrilAloneIsShown)
{
	Player.Arrive();
	Player.Net.Serve(Player.Server.Address() + "/api/bindingstone/reward", [](const WebRequest &) {
		Protocol::ResMultiItems envelope;
		envelope.MutableResInfo()->SetResTimestamp(TavroTime::UtcNowULong());
		auto &mithril = *envelope.AddResponses()->MutableBindingstoneReward()->MutableResourceChange()->MutableMithril();
		mithril.SetDelta(4321);
		return WebAnswer{200, ToWebText(envelope.SerializeAsString())};
	});
	const auto hall = PopUp<HallOfBindingPopup>();
	Player.Tap("CubeToggle");
	hall->CubeSection->OnDominationReward();
	Player.Run(2);
	EXPECT_THAT(Player.Words(), HasSubstr("4,321"));
}

TEST_F(SmallPartsTest, ARenderersLayersAreAddedAndTakenAway)
{
	Player.Arrive();
	Player.GoTo(SceneType::World);
	ModelRenderTexture &renderer = *WorldSceneRoot::Instance->MonsterRenderer;
	const auto layers = std::exchange(Object::LayerNames, {"Default", "Second", "Third"});
	renderer.SetCullingMask(0b001);
	renderer.AddCullingMask(0b110);
	renderer.RemoveCullingMask(0b010);
	EXPECT_THAT(renderer.Camera->Sees, ElementsAre("Default", "Third"));
	// A camera with an empty list would see everything.
	renderer.RemoveCullingMask(0b101);
	EXPECT_THAT(renderer.Camera->Sees, Not(IsEmpty()));
	Object::LayerNames = layers;
}

TEST_F(SmallPartsTest, WidgetsAnswerTheirRarerForms)
{
	Player.Arrive();
	const auto reward = Make<RewardSlot>("<RewardBox/>");
	reward->Invalidate(std::string("item.stone.iron"), 7);
	EXPECT_EQ(reward->Count->Text(), "7");

	const auto equip = Make<EquipSlot>("<PieceBox/>");
	equip->Invalidate(std::string("equip.warrior.road.weapon.5"), 3);
	std::string presses;
	equip->SetPressListener({&User(), [&](BaseSlot &, bool) { presses += "old"; }});
	equip->SetPressListener({&User(), [&](BaseSlot &, bool isDown) { presses += isDown ? "down " : "up"; }});
	equip->OnPress();
	equip->OnRelease();
	EXPECT_EQ(presses, "down up");
	equip->Invalidate(std::string("no.such.piece"), 3);
	EXPECT_FALSE(equip->Owner().IsActive());

	const auto menu = Make<SubMenuButton>(R"(<SubMenuButton icon="cancel"><Image name="Button" is="Button"/></SubMenuButton>)");
	menu->ApplyCustom();
	EXPECT_EQ(menu->Button->Owner().Get<Image>()->Icon, "cancel");

	EXPECT_TRUE(UIManager::GetSprite("Common", "slot_skillT01").Picture);

	// A dialog that opens before the texts are loaded has built-in captions.
	AppVersionInfo::Instance().Mode = ServerMode::Xarn;
	TextDataManager::Instance().LangDataReady = false;
	UIManager::Instance()->ShowDialogPopup("Title", "Message");
	TextDataManager::Instance().LangDataReady = true;
	Player.TapWords("Done");
}

} // namespace
} // namespace Tavro
