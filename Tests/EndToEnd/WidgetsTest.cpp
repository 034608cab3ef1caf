#include "EndToEnd/VisitTest.h"

#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/WorldSceneRoot.h"
#include "Client/UI/Models/ModelRenderTexture.h"
#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SkillTooltip.h"
#include "Client/UI/Slots/EquipSlot.h"
#include "Client/UI/Widgets/Buttons/SubMenuButton.h"
#include "Engine/Templates/Template.h"
#include "HttpConnection/AppVersionInfo.h"

namespace Tavro {
namespace {

using testing::ElementsAre, testing::IsEmpty, testing::Not;

struct WidgetsTest : VisitTest {
	~WidgetsTest() override { AppVersionInfo::Instance().Mode = ServerMode::Development; }

	template <class T> static Ref<T> Make(const std::string &part)
	{
		Template::Define("Test/Part", "<Object>" + part + "</Object>");
		return Template::Make("Test/Part", UIManager::Instance()->GetRootCanvas(UILayer::ModalLayer).Get())->template Below<T>();
	}
	/// From its plain template, and left open for some frames.
	template <class T> void Fill(const std::function<void(T &)> &fill)
	{
		SCOPED_TRACE(typeid(T).name());
		const Ref<T> popup = UIManager::Instance()->OpenPopup<T>();
		ASSERT_TRUE(popup);
		EXPECT_NO_THROW(fill(*popup));
		Player.Run(.3f);
		ASSERT_TRUE(popup);
		ClosePopupOf(*popup);
		Player.Run(.5f);
		EXPECT_FALSE(popup);
		Template::plain.clear();
	}
};

TEST_F(WidgetsTest, MithrilIsShownWithTheBonusOfWornSouls)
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

TEST_F(WidgetsTest, ARenderersLayersAreAddedAndTakenAway)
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

TEST_F(WidgetsTest, WidgetsAnswerTheirRarerForms)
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

TEST_F(WidgetsTest, ASmallTooltipCanBeFilled)
{
	Player.Arrive();
	Fill<SkillTooltipSmall>([](auto &popup) { popup.Invalidate("icon_mining", "Strikes twice"); });
}

} // namespace
} // namespace Tavro
