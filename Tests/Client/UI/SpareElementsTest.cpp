#include "Client/Managers/TavroAddressable.h"
#include "Client/Tools/Trials/SkillAssetBase.h"
#include "Client/Tools/Trials/UnitStatAsset.h"
#include "Client/UI/Chat/ChatView.h"
#include "Client/UI/Equipment/EquipDetailInfoSection.h"
#include "Client/UI/Equipment/PassiveEffectElem.h"
#include "Client/UI/Widgets/Effects/TavroCurlyUI.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Layout/TavroCanvasScaler.h"
#include "Client/UI/Widgets/Text/SubTitleElem.h"
#include "Client/UI/Widgets/Text/TitleBanner.h"
#include "Engine/UI/Hand.h"
#include "SampleTables.h"

namespace Tavro {

/// Small components that no screen of the game holds at present.
class SpareElements : public InterfaceTest {
protected:
	void TearDown() override
	{
		EXPECT_EQ(Template::mistakes, _mistakes);
		EXPECT_EQ(Failures(), 0);
		InterfaceTest::TearDown();
	}

private:
	int _mistakes = Template::mistakes;
};

TEST_F(SpareElements, HeadingsShowWhatTheyAreGiven)
{
	Object &page = Show(R"(<Column>
		<SubTitleElem> <Image name="Background"/> <Label name="Title"/> </SubTitleElem>
		<TitleBanner> <Image name="BannerGreen"/> <Image name="BannerBlue"/> <Label name="Title" is="TavroCurlyUI"/> </TitleBanner>
		<PassiveEffectElem> <TavroImage name="Symbol"/> <TavroText name="Title"/> <TavroText name="Desc"/> </PassiveEffectElem>
	</Column>)");
	SubTitleElem &heading = *page.Below<SubTitleElem>();
	heading.SetTitle("Weapons", {1, 2, 3});
	EXPECT_EQ(heading.Title->Text(), "Weapons");
	TitleBanner &banner = *page.Below<TitleBanner>();
	banner.Invalidate(false, "Guests");
	EXPECT_TRUE(banner.BannerBlue->IsEnabled() && !banner.BannerGreen->IsEnabled());
	EXPECT_EQ(page.Below<TavroCurlyUI>()->UiGraphic->Text(), "Guests");
	PassiveEffectElem &effect = *page.Below<PassiveEffectElem>();
	effect.Invalidate("Thorns", "Hurts back");
	EXPECT_EQ(effect.Desc->Text(), "Hurts back");
}

TEST_F(SpareElements, ASetIsAsWideAsItsName)
{
	SampleTables tables;
	tables.Add<GameData::EquipSetSpec>("equip_set.oak").SetName("Oak");
	Object &row = Show(R"(<EquipSetPassiveElem is="FitToChildTextWidth" canShrink="true" at="center" width="900" height="50">
		<Label name="ChildText" wrap="false"/> </EquipSetPassiveElem>)");
	const Label &name = *row.Below<Label>();
	int fitted = 0;
	for(const uint64_t set : {UidOf("equip_set.oak"), uint64_t(7)}) {
		row.Get<EquipSetPassiveElem>()->Invalidate(set, 2, {&row, [&fitted] { ++fitted; }});
		Frames(5);
		EXPECT_NEAR(row.Area.w, name.PreferredSize().x, 1) << name.Text();
	}
	EXPECT_EQ(name.Text(), "Invalid Set Spec 7");
	EXPECT_GT(fitted, 0);
}

TEST_F(SpareElements, ALongChatJumpsToItsLastLine)
{
	ChatScrollView &chat =
	    *Show(R"(<ChatScrollView at="center" width="600" height="400"> <Image height="50"/> </ChatScrollView>)")
	         .Get<ChatScrollView>();
	chat.JumpToToLast();
	chat.UpdateContents(std::vector<ChattingMessage>(200));
	chat.JumpToToLast();
	Frames(2);
	EXPECT_TRUE(chat.RowOf(199));
	EXPECT_FALSE(chat.RowOf(0));
}

TEST_F(SpareElements, AScalerMatchesTheHeightOfAWiderScreen)
{
	TavroCanvasScaler &scaler = *Show(R"(<TavroCanvasScaler referenceResolution="500 1920"/>)").Get<TavroCanvasScaler>();
	EXPECT_EQ(scaler.MatchWidthOrHeight(), 1);
	scaler.ReferenceResolution = {1920, 1080};
	EXPECT_EQ(scaler.MatchWidthOrHeight(), 0);
}

TEST_F(SpareElements, AnAddressableTellsOfItsEnd)
{
	Object &object = Show(R"(<TavroAddressable name="sword"/>)");
	std::string gone;
	object.Get<TavroAddressable>()->DestroyCallback = {&Object::Make("listener"), [&gone](Object &one) { gone = one.Name; }};
	object.DestroyNow();
	EXPECT_EQ(gone, "sword");
}

TEST_F(SpareElements, DataAssetsAreReadFromText)
{
	Object &assets = Show(R"(<Object> <UnitStatAsset moveSpeed="7"/> <SkillAssetTest specUid="9"/>
		<SkillAssetTest2 arrayStat1="a b" listStat2="-1 2" listStat3="3 4"/> </Object>)");
	EXPECT_EQ(assets.Below<UnitStatAsset>()->UnitStatTest().MoveSpeed, 7);
	EXPECT_EQ(assets.Below<SkillAssetTest>()->SpecUid, 9u);
	EXPECT_EQ(assets.Below<SkillAssetTest2>()->ListStat2, (std::vector{-1, 2}));
	EXPECT_EQ(assets.Below<SkillAssetTest2>()->ListStat3, (std::vector{3u, 4u}));
}

/// These have no behaviour of their own, so all that can fail is that a template cannot name them.
TEST_F(SpareElements, MarkersCanStandInATemplate)
{
	for(const std::string name :
	    {"ApBar", "SkillBar", "CombatCameraEventListener", "DetectingBossView", "DifficultyElem", "EquipCraftSection",
	     "MoveControl", "SctMeshProText", "SkillTrainingSuccess", "StoneScrollItem", "TavroDragHandler"}) {
		const int mistakes = Template::mistakes;
		Show("<" + name + "/>");
		EXPECT_EQ(Template::mistakes, mistakes) << name;
	}
}

} // namespace Tavro
