/*
 * Sends taps, presses and drags to buttons, scroll areas and toggles, and compares what they hear.
 * Ear adds a letter for each pointer event it gets and a sign for each call bound in a template,
 * so a string such as "du!c" shows that the bound call comes between the release and the click.
 * Since Heard is shared by all Ears, it also shows when two controls answer or none does. Time
 * matters as well: a second press soon after a tap is treated as part of a double tap.
 */
#include "Hand.h"

#include "Engine/UI/Button.h"
#include "Engine/UI/CanvasGroup.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/ScrollArea.h"
#include "Engine/UI/ToggleGroup.h"

namespace Tavro {

/// Records its events, as one letter each.
class Ear : public Component, public PointerListener {
public:
	void Describe(Description &d) override;

	void OnPointerDown(const PointerEvent &) override { Heard += 'd'; }
	void OnPointerUp(const PointerEvent &) override { Heard += 'u'; }
	void OnPointerClick(const PointerEvent &) override { Heard += 'c'; }
	void OnPointerExit(const PointerEvent &) override { Heard += 'x'; }
	void OnBound() { Heard += '!'; }
	void OnNumber(int number) { Heard += std::to_string(number); }
	void OnHide() { Owner().SetActive(false); }
	void OnDestroy() override {}
	void OnEnd() { Owner().DestroyNow(); }

	// Static, so it outlives an Ear that ends itself; the fixture clears it for each test.
	static inline std::string Heard;
};
DESCRIBE(Ear, Component, OnBound, OnNumber, OnHide, OnEnd)

class Touches : public InterfaceTest {
protected:
	Touches() { Ear::Heard.clear(); }
	/// A press that comes sooner may be the rest of a double tap.
	void Pause() { Frames(20); }
};

TEST_F(Touches, AClickNeedsBothEndsOnTheSameControl)
{
	Show(R"xml(<Object>
		<Image name="Button" is="Button Ear" at="center" width="200" height="100" click="OnBound"><Image name="Inside"/></Image>
		<Image name="Cover" at="cover" active="false"/>
	</Object>)xml");
	const Vec2 middle = Middle("Button"), beside = middle + Vec2{300, 0};

	Tap("Inside");
	EXPECT_EQ(Ear::Heard, "du!c") << "what lies in it belongs to it";

	Ear::Heard.clear();
	Press(middle);
	Move(beside);
	Release(beside);
	EXPECT_EQ(Ear::Heard, "dxu") << "slid off";

	Ear::Heard.clear();
	Press(middle);
	Named("Cover")->SetActive(true);
	Frames(2);
	EXPECT_EQ(Ear::Heard, "dx") << "covered by something new, while the finger rests";
	// The covered button is still told of the release, but gets no click. One that was switched
	// off under the finger, as below, does not hear the release either.
	Release(middle);
	Tap("Button");
	EXPECT_EQ(Ear::Heard, "dxu") << "nothing is pressed through a cover";
	Named("Cover")->SetActive(false);

	Pause();
	Ear::Heard.clear();
	Press(middle);
	Named("Button")->SetActive(false);
	Frames(1);
	Named("Button")->SetActive(true);
	Release(middle);
	EXPECT_EQ(Ear::Heard, "dx") << "switched off under the finger";

	// A tap by a finger that is shorter than a frame.
	Pause();
	Ear::Heard.clear();
	// Both phases wait in Input before a frame has run, and neither may swallow the other.
	Input::Get().Put({1, middle, TouchPhase::Began});
	Input::Get().Put({1, middle, TouchPhase::Ended});
	Frames(3);
	EXPECT_EQ(Ear::Heard, "du!c");
}

TEST_F(Touches, WhatIsSwitchedOffHearsNoClickAndLetsNoneThrough)
{
	Show(R"xml(<Object is="Ear">
		<Image name="Behind" is="Button" click="OnBound"/>
		<Object name="Group" is="CanvasGroup" at="center" width="400" height="400">
			<Image name="Button" is="Button" click="OnNumber(7)"/>
		</Object>
	</Object>)xml");
	Named("Button")->Get<Button>()->Interactable = false;
	// The tap must not fall through to Behind, whose call would leave a "!". The calls themselves
	// are answered by the Ear on the outer object.
	Tap("Button");
	Named("Button")->Get<Button>()->Interactable = true;
	Named("Group")->Get<CanvasGroup>()->Interactable = false;
	Tap("Button");
	EXPECT_EQ(Ear::Heard, "");
	Named("Group")->Get<CanvasGroup>()->Interactable = true;
	Tap("Button");
	EXPECT_EQ(Ear::Heard, "") << "the rest of a double tap";
	Pause();
	Tap("Button");
	EXPECT_EQ(Ear::Heard, "7");
	// An image that no longer blocks lets the tap through, so the "!" comes from Behind.
	Named("Button")->Get<Image>()->Blocks = false;
	Pause();
	Tap("Button");
	EXPECT_EQ(Ear::Heard, "7!");
}

TEST_F(Touches, AFingerThatStaysAfterATapHoldsTheControl)
{
	Show(R"xml(<Object>
		<Image name="Button" is="Button Ear" at="center" width="200" height="100" click="OnBound"/>
		<Image name="Cover" at="cover" active="false"/>
	</Object>)xml");
	const Vec2 middle = Middle("Button");
	Tap("Button");
	// Meanwhile the server answers.
	Named("Cover")->SetActive(true);
	Frames(2);
	Named("Cover")->SetActive(false);
	// Comes too soon after the tap, so it is held back at first. When the finger is still down
	// after the pause, the press is delivered, but its release makes no click.
	Press(middle);
	EXPECT_EQ(Ear::Heard, "du!c");
	Pause();
	EXPECT_EQ(Ear::Heard, "du!cd");
	Release(middle);
	EXPECT_EQ(Ear::Heard, "du!cdu") << "held, but not clicked a second time";
}

TEST_F(Touches, AControlMayEndItselfInItsOwnHandler)
{
	Show(R"xml(<Object>
		<Image name="First" is="Button Ear" click="OnEnd" dock="top" height="200"/>
		<Image name="Second" is="Button Ear" click="OnHide" dock="top" height="200"/>
	</Object>)xml");
	// The handler destroys its own object during the click, and the second hides it; neither may
	// disturb the events that are still under way.
	Tap("First");
	Tap("Second");
	EXPECT_EQ(Failures(), 0);
	EXPECT_FALSE(World::FindObject("Canvas/Screen/First"));
}

TEST_F(Touches, ADragTakesThePressAway)
{
	Show(R"xml(<ScrollArea name="List" at="center" width="600" height="600">
		<Column is="Ear">
			<Image name="Row" is="Button Ear" height="300" click="OnBound"/> <Image height="300"/> <Image height="300"/> <Image height="300"/>
		</Column>
	</ScrollArea>)xml");
	Ref<ScrollArea> list = Named("List")->Get<ScrollArea>();
	EXPECT_EQ(list->NormalizedPosition().y, 1);
	Drag(Middle("Row"), {0, 200});
	// The row gets its release as soon as the list takes over the drag, while the finger is still
	// down.
	EXPECT_EQ(Ear::Heard, "dxu") << "a list that scrolls presses no row";
	EXPECT_NEAR(list->Pushed().y, 200, 1);
	Release(Middle("Row"));
	float rolled = list->Pushed().y;
	EXPECT_GT(rolled, 200) << "it rolls on";

	// A touch only stops the fling.
	Ear::Heard.clear();
	// Pushed up by 200, the middle of the row lies 50 above the list's upper edge; 100 further
	// down is still the row, and in view.
	Vec2 on = Middle("Row") - Vec2{0, 100};
	Press(on);
	Release(on);
	EXPECT_EQ(Ear::Heard, "");
	EXPECT_NEAR(list->Pushed().y, rolled, 80);

	// A list can be pulled past its end, and springs back.
	list->SetVerticalPosition(0);
	Frames(1);
	Drag(Middle("List"), {0, 300});
	// The content is 600 longer than the view, so -.1 means more than 60 past the end.
	EXPECT_LT(list->NormalizedPosition().y, -.1f);
	Release(Middle("List"));
	Frames(90);
	EXPECT_EQ(list->NormalizedPosition().y, 0);

	// Scrolling to the end uses the size that the content has after the next layout.
	Named("Row")->Height = 900;
	// Called before the new height is laid out: the content grows to 900 + 3 * 300 = 1800, and
	// less the 600 in view that leaves 1200.
	list->SetVerticalPosition(0);
	Frames(1);
	EXPECT_EQ(list->Pushed().y, 1200);
}

TEST_F(Touches, OfATogglesGroupOneIsOn)
{
	Show(R"xml(<Row is="ToggleGroup Ear" height="100">
		<Image name="A" is="Toggle" isOn="true"/> <Image name="B" is="Toggle" changed="OnNumber(2)"/> <Image name="C" is="Toggle"/>
	</Row>)xml");
	auto state = [] {
		std::string on;
		for(const char *name : {"A", "B", "C"})
			if(Named(name)->Get<Toggle>()->IsOn())
				on += name;
		return on;
	};
	EXPECT_EQ(state(), "A");
	Tap("B");
	EXPECT_EQ(state() + Ear::Heard, "B2");
	Tap("B");
	EXPECT_EQ(state() + Ear::Heard, "B2") << "the one that is on stays on";
	// Also switches B off, and does so silently: B's changed would have added another 2.
	Named("C")->Get<Toggle>()->SetIsOnWithoutNotify(true);
	EXPECT_EQ(state() + Ear::Heard, "C2");
}

} // namespace Tavro
