#include "Client/UI/Widgets/Buttons/SubMenuButton.h"
#include "Client/UI/Widgets/Effects/GrayScaleEffect.h"
#include "Client/UI/Widgets/Effects/TavroShaderBridge.h"
#include "Client/UI/Widgets/Effects/TavroStyle.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Layout/LayoutAligner.h"
#include "Client/UI/Widgets/Layout/TavroScrollRect.h"
#include "Client/UI/Widgets/Text/LocalizedText.h"
#include "Engine/Assets/Assets.h"
#include "Engine/Device/Device.h"
#include "Engine/Time/GameTime.h"
#include "Engine/UI/Hand.h"
#include "GameLogic/ObjectId.h"

#include "Client/UI/Widgets/Buttons/LongPressHandler.h"
#include "Client/UI/Widgets/Buttons/TavroResourceButton.h"
#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "Client/UI/Widgets/Layout/Aligner.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Layout/FitToChildren.h"
#include "Client/UI/Widgets/Layout/RectTransformExtensions.h"
#include "Client/UI/Widgets/Text/TavroNumberText.h"
#include "Client/UI/Widgets/Text/TavroResourceText.h"

#include <messages.h>

namespace Tavro {

/// A page of tabs that writes down what it is asked to do.
class TestPage : public TavroView {
public:
	void Describe(Description &d) override;
	void Invalidate() override { Told += Owner().Name; }
	void OnLetter(std::string letter) { Told += letter; }

	static inline std::string Told;
};
DESCRIBE(TestPage, TavroView, OnLetter)

class Widgets : public InterfaceTest {
protected:
	Widgets() { TestPage::Told.clear(); }

	template <class T> static T &Get(const std::string &name) { return *Named(name)->Get<T>(); }
};

TEST_F(Widgets, NumbersStandAsTheyAreWritten)
{
	Show(R"xml(<Object><TavroNumberText name="Number" prefixText="x"/><TavroResourceText name="Price"/></Object>)xml");
	TavroNumberText &number = Get<TavroNumberText>("Number");
	struct {
		bool comma, percent;
		uint32_t places;
		double value;
		const char *text;
	} cases[] = {{true, false, 2, 1234.5, "x1,234.50"},
	             {false, true, 0, .25, "x25%"},
	             {false, false, 0, 3.99, "x3"},
	             {false, false, 1, 3.99, "x4.0"}};
	for(const auto &one : cases) {
		number.UseComma = one.comma;
		number.UsePercent = one.percent;
		number.DecimalPlace = one.places;
		number.SetNumber(one.value);
		EXPECT_EQ(number.Text(), one.text);
	}
	number.UseComma = true;
	number.DecimalPlace = 0;
	number.SetNumber(123456789.f);
	EXPECT_EQ(number.Text(), "x123,456,800") << "a float has seven digits";
	number.SetNumber(UINT64_MAX);
	EXPECT_EQ(number.Text(), "x18,446,744,073,709,551,615");

	TavroResourceText &price = Get<TavroResourceText>("Price");
	price.SetNumber(.1f);
	EXPECT_EQ(price.Text(), "0.1");
	price.SetRequirement(100, 1050);
	EXPECT_EQ(price.Text(), "100");
	price.SetRequirement(100, -50);
	EXPECT_EQ(price.Text(), "<color=#d94e34>100</color>");
	price.SetShowOwnResourceProp(true);
	EXPECT_EQ(price.Text(), "<color=#d94e34>-50</color>\n/100");
}

TEST_F(Widgets, PicturesAreChosenByGradeAndKind)
{
	using Helper = TavroSpriteHelper;
	using namespace GameData;
	std::pair<SpriteAtlasInfo, const char *> cases[] = {
	    {Helper::GetClassInfo(CT_Mage, 0), "class3_mage_1"},
	    {Helper::GetClassInfo(CT_Warrior, 7), "class1_warrior_2"},
	    {Helper::GetClassInfo(CT_Druid, 100), "class4_druid_4"},
	    {Helper::GetClassInfo(CT_Druid, INT_MIN), "class4_druid_1"},
	    {Helper::GetClassInfo(CT_None, 3), ""},
	    {Helper::GetSkillGradeSpriteInfo(EGT_None), "slot_skillT01"},
	    {Helper::GetSkillGradeSpriteInfo(EGT_MythologyPlus), "slot_skillT06"},
	    {Helper::GetSlotBgGradeSpriteInfo(EGT_Rare), "slot_itemT02"},
	    {Helper::GetSlotBgGradeSpriteInfo(EGT_None, true), "slot_itemT00_relic"},
	    {Helper::GetSkillAttributeSpriteInfo(SAT_Ice), "icon_eleWater"},
	    {Helper::GetSkillElementCategorySpriteInfo(SAT_Lightning), "icon_eleCategory03"},
	    {Helper::GetAttributeAdvantageInfo(AttributeRelationType::VeryAdvantage), "icon_compareAtt01"},
	    {Helper::GetDamageMeterGraphSpriteInfo(DamageMeterType(9)), ""},
	};
	for(const auto &[info, name] : cases)
		EXPECT_EQ(info.SpriteName, name);

	Show(R"xml(<TavroImage name="Image"/>)xml");
	TavroImage &image = Get<TavroImage>("Image");
	image.SetSprite(TavroSpriteAtlasType::Common, "icon_redDot", {255, 0, 0});
	image.SetIcon("items_potion");
	Frames(2);
	EXPECT_EQ(image.AtlasType, TavroSpriteAtlasType::IconItem);
	EXPECT_EQ(image.Color, (Color{255, 0, 0})) << "a tint stays until another is given";
	image.SetIcon("itemx");
	Frames(2);
	EXPECT_EQ(image.AtlasType, TavroSpriteAtlasType::IconEtc);
	image.SetIcon("");
	EXPECT_FALSE(image.IsEnabled());
}

TEST_F(Widgets, AButtonAnswersEvenWhileItIsOff)
{
	Show(R"xml(<Object is="TestPage">
		<Image name="Buy" is="TavroResourceButton" at="0.5 0.5" pivot="0 1" width="200" height="100" click="OnLetter(c)" onDisabledClick="OnLetter(d)" useDisabledClick="true"/>
		<Image name="BtnClose" is="TavroButton" at="top" width="100" height="100" click="OnLetter(o)" disabledAfterClick="true"/>
	</Object>)xml");
	TavroResourceButton &buy = Get<TavroResourceButton>("Buy");
	static std::string sounds;
	sounds.clear();
	TavroButton::PlaySound = [](const std::string &key) { sounds += key + " "; };
	buy.SetRequirement(100, 50);
	Tap("Buy");
	buy.SetRequirement(100, 100);
	Tap("Buy");
	buy.SetExternalCondition(false);
	buy.SetExternalCondition(true);
	Tap("Buy");
	Tap("BtnClose");
	Tap("BtnClose");
	EXPECT_EQ(TestPage::Told, "dcdo");
	EXPECT_EQ(sounds, "Snd_UI_Button_Touch_In Snd_UI_Button_Touch_Out ");
	TavroButton::PlaySound = nullptr;

	// It grows about its middle, and is exactly as before however the press ends.
	Object &object = buy.Owner();
	const Rect rest = object.ScreenArea();
	Press(rest.Center());
	Frames(20);
	EXPECT_NEAR(object.ScreenArea().w, rest.w * 1.15f, .1f);
	EXPECT_NEAR(object.ScreenArea().Center().x, rest.Center().x, .1f);
	object.SetActive(false);
	Frames(2);
	object.SetActive(true);
	Frames(1);
	EXPECT_EQ(object.ScreenArea(), rest);
	EXPECT_EQ(object.Pivot, (Vec2{0, 1}));
}

TEST_F(Widgets, ATabShowsItsPageAndFillsItAgain)
{
	Show(R"xml(<Object is="TestPage">
		<Row name="Tabs" is="TavroToggleGroup" dock="top" height="100">
			<Image name="A" is="TavroToggle" target="PageA"/> <Image name="B" is="TavroToggle" target="PageB" id="second"/>
		</Row>
		<Object name="PageA" is="TestPage" active="false"/> <Object name="PageB" active="false"/>
	</Object>)xml");
	TavroToggleGroup &tabs = Get<TavroToggleGroup>("Tabs");
	int told = -1;
	tabs.OnToggled = {&tabs, [&](int index, TavroToggle &) { told = index; }};
	EXPECT_EQ(tabs.SelectedIndex(), -1);
	Tap("A");
	EXPECT_EQ(told, 0);
	EXPECT_TRUE(Named("PageA")->IsActive());
	EXPECT_NE(TestPage::Told.find("PageA"), std::string::npos);
	tabs.SetSelectedId("second");
	EXPECT_FALSE(Named("PageA")->IsActive());
	EXPECT_TRUE(Named("PageB")->IsActive());
	EXPECT_EQ(told, 1);
	told = -1;
	Tap("B");
	EXPECT_EQ(told, -1) << "it was chosen already";
	tabs.SetSelectedIndex(7);
	EXPECT_EQ(tabs.SelectedId(), "");
	EXPECT_FALSE(Named("PageB")->IsActive());
}

TEST_F(Widgets, AHeldButtonRepeatsUntilTheFingerLeaves)
{
	Show(
	    R"xml(<Object is="TestPage"><Image name="Hold" is="LongPressHandler" at="center" width="200" height="200" supportLongClick="true"
		onClick="OnLetter(c)" onRepeatPress="OnLetter(r)" onRepeatFinished="OnLetter(f)" onRepeatCanceled="OnLetter(x)"/>
		<Image name="Cover" at="cover" active="false"/></Object>)xml");
	const Vec2 on = Middle("Hold"), off = on + Vec2{0, 400};
	struct {
		float seconds;
		Vec2 end;
		const char *told;
		float speed = 1;
	} cases[] = {{.3f, on, "c"},     {.3f, off, ""},       {1.2f, on, "rrf"},
	             {1.2f, off, "rrx"}, {1.2f, on, "rrf", 2}, {5.35f, on, "rrrrrrrrrrrrrf"}};
	for(const auto &one : cases) {
		TestPage::Told.clear();
		Press(on);
		GameTime::Scale = one.speed;
		World::Run(one.seconds);
		GameTime::Scale = 1;
		if(one.end != on)
			Move(one.end);
		Release(one.end);
		EXPECT_EQ(TestPage::Told, one.told) << one.seconds;
	}
	// Between the two presses of a double tap an answer has come.
	for(const auto &[frames, told] : {std::pair(25, "c"), {60, "crf"}}) {
		Frames(20);
		TestPage::Told.clear();
		Press(on);
		Release(on);
		Named("Cover")->SetActive(true);
		Frames(2);
		Named("Cover")->SetActive(false);
		Press(on);
		Frames(frames);
		Release(on);
		EXPECT_EQ(TestPage::Told, told) << frames;
	}
}

TEST_F(Widgets, FramesFollowWhatIsInThem)
{
	Show(R"xml(<Object>
		<Column name="Stack" is="FitToChildren" at="top" width="300" padding="10 0 5 0" gap="8">
			<Object height="40"/> <Object height="60" active="false"/> <Object height="50"/>
		</Column>
		<Object name="Frame" is="FitToChildText" at="center" width="100" height="60" horizontal="true" vertical="true" maxWidth="300" FitToChildText.margin="20">
			<Label name="ChildText"/>
		</Object>
		<Aligner name="Grid" at="center" width="10" height="10" marginX="50" marginY="20"><Object name="SampleGo" at="center" width="5" height="5"/></Aligner>
	</Object>)xml");
	Get<FitToChildren>("Stack").Invalidate();
	EXPECT_EQ(Named("Stack")->Height, Length(113));

	FitToChildText &frame = Get<FitToChildText>("Frame");
	int fitted = 0;
	frame.SetText("wide enough", {&frame, [&] { ++fitted; }});
	const float width = frame.Owner().Width.units;
	EXPECT_GT(width, 150);
	frame.SetText("short");
	EXPECT_EQ(frame.Owner().Width, Length(width)) << "it only grows";
	EXPECT_EQ(frame.Owner().Height, Length(60));
	frame.SetText("a text that is far too long for a single line of this frame");
	EXPECT_GT(frame.Owner().Height.units, 80);
	EXPECT_EQ(fitted, 1);

	Aligner &grid = Get<Aligner>("Grid");
	grid.Init(2, 1);
	grid.Init(3, 2);
	EXPECT_EQ(grid.GetAlignee(0)->LocalPosition(), Vec3(0, 0));
	EXPECT_EQ(grid.GetAlignee(7)->Name, "SampleGo");
	EXPECT_FALSE(grid.GetAlignee(8));
	EXPECT_EQ(grid.GetAlignee(5)->LocalPosition(), Vec3(100, 20));
}

TEST_F(Widgets, ThingsArePlacedAtOthers)
{
	Show(
	    R"xml(<Object><Object name="Target" at="0 0" pivot="0 0" width="400" height="200"/><Object name="Mark" at="top" width="50" height="50"/></Object>)xml");
	Ref<Object> mark = Named("Mark"), parent = mark->Parent();
	RectTransformExtensions::SetRelatedPosition(mark, Named("Target"), AnchorPresets::TopRight, PivotPresets::BottomLeft, 10, -5);
	Frames(1);
	EXPECT_EQ(mark->Parent(), parent);
	EXPECT_EQ(mark->ScreenArea(), (Rect{410, 195, 50, 50}));

	const Anchors before = mark->At;
	RectTransformExtensions::SetAnchor(*mark, AnchorPresets(16), 0, 0);
	EXPECT_EQ(mark->At, before);
}

TEST_F(Widgets, AnAlignerListsEveryItemThatItHasMade)
{
	Aligner &aligner = *Show(R"xml(<Aligner><Image name="SampleGo"/></Aligner>)xml").Get<Aligner>();
	aligner.Init(2, 1);
	aligner.Init(3, 1);
	EXPECT_EQ(aligner.GetAlignees<Image>().size(), 5u);
}

TEST_F(Widgets, TheReturnKeyTogglesWhatWasTouchedLastUnlessItIsCovered)
{
	Show(R"xml(<Object><Image name="Box" is="TavroToggle"/><Image name="Veil" active="false"/></Object>)xml");
	Tap("Box");
	Strike(SDLK_RETURN);
	EXPECT_FALSE(Get<TavroToggle>("Box").IsOn());
	Named("Veil")->SetActive(true);
	Frames(1);
	Strike(SDLK_RETURN);
	EXPECT_FALSE(Get<TavroToggle>("Box").IsOn());
}

TEST_F(Widgets, ALateSpriteNeitherReplacesALaterOneNorShowsAHiddenImage)
{
	TavroImage &image = *Show("<TavroImage/>").Get<TavroImage>();
	image.SetCommonSprite("icon_redDot");
	Frames(5);
	const Sprite dot = image.Sprite;
	ASSERT_TRUE(dot);
	image.SetSprite(TavroSpriteAtlasType::ShopNpc, "keeper");
	image.SetCommonSprite("icon_redDot");
	image.Hide();
	EXPECT_FALSE(image.SetPortraitWithUnitId({}));
	Frames(5);
	EXPECT_EQ(image.Sprite.Picture, dot.Picture);
	EXPECT_FALSE(image.IsEnabled());
}

TEST_F(Widgets, ThaiLettersDoNotGrowFromCopyToCopy)
{
	TextDataManager::Instance().InitLanguageCode("th");
	const Object *label = &Show(R"(<TavroText fontSize="20"/>)");
	for(int copies = 0; copies < 3; ++copies) {
		EXPECT_EQ(label->Get<TavroText>()->Look().Size, 22);
		label = &label->Clone();
	}
	TextDataManager::Instance().InitLanguageCode("en");
}

TEST_F(Widgets, TheGallerysHelpersDoWhatTheyAreFor)
{
	Drawing::Use(Graphics::Open(1080, 1920, true));
	Show("<Object/>");
	const int mistakes = Template::mistakes;
	const Ref<Object> page = Template::Make("UI/Gallery/3-Effects", Named("Canvas").Get());
	Frames(3);
	ASSERT_EQ(Template::mistakes, mistakes);

	Get<TavroShaderBridge>("Bridged").Multiplier = .5f;
	Frames(3);
	Painter &painter = Drawing::Get().Painter;
	painter.Begin();
	GameLoop::Draw();
	const Pixels pixels = painter.Capture();
	const auto seen = [&](const char *name) {
		const Vec2 at = Middle(name);
		return pixels.At(int(at.x * painter.Scale()), int((Layout::Screen.h - at.y) * painter.Scale()));
	};
	EXPECT_NEAR(seen("Bridged").r, seen("Plain").r / 2, 10) << "its own red, half as bright";
	EXPECT_LT(seen("Bridged").g, 20);
	EXPECT_GT(seen("Polygon").b, 200);
	for(const char *name : {"GreyPicture", "GreyLabel"})
		EXPECT_NEAR(seen(name).r, seen(name).g, 8) << name;
	for(const char *name : {"FlatPicture", "FlatLabel"})
		EXPECT_GT(seen(name).g, seen(name).r + 150) << name;

	EXPECT_NEAR(Named("Cover")->ScreenArea().h, 1920, 1);
	EXPECT_EQ(Get<LocalizedText>("ByUid").Text(), "$Not translated");
	Get<TavroStyle>("Styled").SetFontSize(50);
	EXPECT_EQ(Get<Label>("Styled").Fit, 40);
	Get<TavroNestedView>("Nest").Hide();
	EXPECT_FALSE(Named("ChildViews")->IsActiveSelf());
	Get<LayoutAligner>("Copies").Init();
	const auto copies = Get<LayoutAligner>("Copies").GetAlignees<Object>();
	ASSERT_EQ(copies.size(), 3u);
	EXPECT_EQ(copies[2]->Scale.x, 1);

	Frames(1);
	TavroScrollRect &scroll = Get<TavroScrollRect>("Scroll");
	scroll.BeginDragCallback = [](const PointerEvent &) { TestPage::Told += "("; };
	scroll.EndDragCallback = [](const PointerEvent &) { TestPage::Told += ")"; };
	Drag(Middle("Scroll"), {0, 80});
	Release(Middle("Scroll"));
	EXPECT_EQ(TestPage::Told, "()");

	Device::Get().SafeArea = {.Bottom = 40, .Top = 100};
	Frames(2);
	Device::Get().SafeArea = {};
	EXPECT_NEAR(page->Area.y, 40, .1);
	EXPECT_NEAR(page->Area.Top(), 1820, .1);
}

} // namespace Tavro
