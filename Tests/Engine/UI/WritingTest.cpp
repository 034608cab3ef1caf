/*
 * Drives a text field and a drop-down through simulated typing, key strokes and touches. Each test
 * builds its controls from markup and gathers what their events report in one string, so that
 * values, order and missing notices are checked together.
 */
#include "Hand.h"

#include "Engine/UI/DropDown.h"
#include "Engine/UI/TextInput.h"

namespace Tavro {

class Writing : public InterfaceTest {};

TEST_F(Writing, TakesWhatAnInputMethodGives)
{
	Show(
	    R"(<Object><Image name="Line" is="TextInput" dock="top" height="80" limit="6"><Label name="Hint" text="Name"/><Label name="Written"/></Image></Object>)");
	Ref<TextInput> line = Named("Line")->Get<TextInput>();
	Ref<Label> written = Named("Written")->Get<Label>();
	std::string told;
	line->Changed.Add({line.Get(), [&](const std::string &text) { told += text + "|"; }});
	line->Submitted.Add({line.Get(), [&](const std::string &text) { told += text + "."; }});

	Type("lost");
	EXPECT_EQ(line->Text(), "") << "nobody has touched it yet";
	Tap("Line");
	EXPECT_FALSE(Named("Hint")->IsActive());
	Type("하", SDL_TEXTEDITING);
	EXPECT_EQ(written->Text() + line->Text(), "하") << "an unfinished syllable is seen, not taken";
	// Neither the unfinished syllable nor this key reports a change: the first entry in told is 한,
	// from the next line.
	Strike(SDLK_BACKSPACE);
	Type("한");
	Type("글");
	EXPECT_EQ(line->Text(), "한글");
	Strike(SDLK_LEFT);
	// The cursor stands between the two syllables. The tab is dropped, so four new characters and
	// two old ones just fill the limit of 6.
	Type("\ta<b>");
	EXPECT_EQ(line->Text(), "한a<b>글") << "six letters, none of them a control";
	EXPECT_GT(written->PreferredSize().x, 100) << "marks are letters here";
	// Backspace takes the > before the cursor, Delete the 글 after it.
	Strike(SDLK_BACKSPACE);
	Strike(SDLK_DELETE);
	EXPECT_EQ(line->Text(), "한a<b");
	Strike(SDLK_RETURN);
	EXPECT_FALSE(line->IsFocused());
	EXPECT_EQ(told, "한|한글|한a<b>글|한a<b글|한a<b|한a<b.");

	told.clear();
	line->SetTextWithoutNotify("x");
	// Setting the text it already has is silent, so y alone is reported.
	line->SetText("x");
	line->SetText("y");
	EXPECT_EQ(told, "y|");
}

TEST_F(Writing, ADropDownKeepsItsPlaceWhenItsChoicesChange)
{
	Show(R"(<Object>
		<Image name="Choice" is="DropDown" at="center" width="300" height="80">
			<Label name="Caption"/>
			<Image name="List"><ScrollArea><Column><Image name="Item" is="Toggle" height="80"><Label/></Image></Column></ScrollArea></Image>
		</Image>
	</Object>)");
	Ref<DropDown> choice = Named("Choice")->Get<DropDown>();
	std::string told;
	choice->Changed.Add({choice.Get(), [&](int value) { told += std::to_string(value); }});
	choice->SetTexts({"one", "two", "three"});
	Tap("Choice");
	ASSERT_TRUE(choice->IsOpen());
	// The third item lies below the control.
	Vec2 third = Middle("Choice") - Vec2{0, 3 * 80};
	// Control and items are each 80 high, so three steps of 80 reach the middle of the third item.
	Press(third);
	Release(third);
	EXPECT_FALSE(choice->IsOpen());
	EXPECT_EQ(choice->Caption->Text() + told, "three2");

	// Index 2 stays chosen, so the caption follows the new texts without a second notice.
	choice->SetTexts({"uno", "dos", "tres", "cuatro"});
	EXPECT_EQ(choice->Caption->Text() + told, "tres2");
	choice->SetTexts({"eins", "zwei"});
	EXPECT_EQ(choice->Caption->Text() + told, "zwei2") << "past the end becomes the last, and nobody is told";

	Tap("Choice");
	Press({5, 5});
	Release({5, 5});
	EXPECT_FALSE(choice->IsOpen()) << "a touch beside it closes it";
}

} // namespace Tavro
