/*
 * Makes objects from XML templates and checks the fields, references, parts and event bindings
 * that result, as well as the messages for mistakes. Knob and Shelf are described to the templates
 * through DESCRIBE; Knob offers plain values and events, Shelf references and operations to bind
 * to. Definitions and the count of mistakes are static, so the fixture clears them around each
 * test.
 */
#include "Engine/EngineTest.h"
#include "Engine/Objects/Binding.h"
#include "Engine/Templates/Template.h"
#include "Engine/Templates/TemplateFile.h"
#include "Engine/UI/Row.h"

#include <fstream>

using namespace Tavro;

namespace {
NAMED_ENUM(Mood, Calm = 0, Angry = 4)

class Knob : public Component {
public:
	void Describe(Description &d) override;
	BoundEvent<> Click;
	BoundEvent<bool> Changed;
	// Tells a field that the template leaves out from one that it sets to an empty text.
	std::string Text = "unset";
	float Value = 0;
	Color Tint;
	Mood Feeling = Mood::Calm;
	std::vector<float> Steps;
	// Objects have a layer too, so a template writes Knob.layer to mean this one.
	int Layer = 0;
};
DESCRIBE(Knob, Component, Click, Changed, Text, Value, Tint, Feeling, Steps, Layer)

class Shelf : public Component {
public:
	void Describe(Description &d) override;
	void OnPick(int number) { heard += std::to_string(number); }
	void OnChange(bool on) { heard += on ? "on" : "off"; }
	void OnClose() { heard += "close"; }
	// Stands for an operation that fails while an event is being fired.
	void OnFail() { throw std::runtime_error("on purpose"); }

	Ref<Knob> First;
	Ref<Object> Frame, Other;
	std::vector<Ref<Knob>> Knobs;
	// No template here has an object of this name, so the reference stays empty.
	Ref<Shelf> Inner;
	std::string heard;
};
DESCRIBE(Shelf, Component, First, Frame, Other, Knobs, Inner, OnPick, OnChange, OnClose, OnFail)
} // namespace

class Templates : public EngineTest {
protected:
	/// Ignores the mistakes that earlier tests have counted.
	void SetUp() override { Template::mistakes = 0; }
	void TearDown() override
	{
		EngineTest::TearDown();
		Template::Forget();
		Template::mistakes = 0;
	}
	static Ref<Object> Make(const std::string &text)
	{
		// Each call defines the same name anew. The object made is called "Test", after the last
		// part of the path.
		Template::Define("UI/Test", text);
		return Template::Make("UI/Test");
	}
};

TEST_F(Templates, FillFieldsAndReferences)
{
	// References are filled by objects that bear the field's name, or by the name given as a
	// value, as with other="Deep". The inner Shelf collects the Knobs below it for itself.
	Ref<Object> made = Make(R"(<Object is="Shelf" other="Deep" margin="1 2">
		<Knob name="First" text="one" value="1.5" tint="#ff800080" feeling="angry" steps="1 2,3" Knob.layer="3" width="20" active="false"/>
		<Row gap="8">
			<Knob name="Knobs" text=""/>
			<Object name="Frame" is="Shelf"> <Knob name="First"/> <Knob name="Knobs"/> <Object name="Deep" position="1 2 3"/> </Object>
			<Knob name="Knobs"/>
		</Row>
	</Object>)");
	ASSERT_TRUE(made && Template::mistakes == 0);
	EXPECT_EQ(made->Name, "Test");
	Ref<Shelf> shelf = made->Get<Shelf>();
	Knob &first = *shelf->First;
	// The tint is read as red, green, blue and alpha: ff, 80, 00, 80 are 255, 128, 0, 128.
	EXPECT_TRUE(first.Text == "one" && first.Value == 1.5f && first.Tint == (Color{255, 128, 0, 128}) &&
	            first.Feeling == Mood::Angry);
	EXPECT_TRUE(first.Steps == std::vector({1.f, 2.f, 3.f}) && first.Layer == 3 && first.Owner().Width == Length(20) &&
	            !first.Owner().IsActive());
	// Three objects are called Knobs, but one lies inside the inner Shelf and belongs to that, so
	// two remain.
	EXPECT_TRUE(shelf->Knobs.size() == 2 && shelf->Knobs[0]->Text.empty() && shelf->Knobs[1]->Text == "unset");
	Ref<Shelf> inner = shelf->Frame->Get<Shelf>();
	EXPECT_TRUE(inner->First && inner->First != shelf->First && inner->Knobs.size() == 1 && !shelf->Inner);
	// A reference by value also finds an object inside the inner Shelf.
	EXPECT_TRUE(shelf->Other && shelf->Other->LocalPosition() == Vec3(1, 2, 3));
	// Two numbers are repeated for the opposite sides.
	EXPECT_TRUE(made->Margin == (Edges{1, 2, 1, 2}));
	Ref<Object> again = Template::Make("UI/Test");
	// A second object from the same template has references to its own parts, not to those of the
	// first.
	EXPECT_TRUE(again != made && again->Get<Shelf>()->First != shelf->First && again->Get<Shelf>()->First);
}

TEST_F(Templates, TakePartsWithParameters)
{
	// {space|4} falls back to 4 when the user gives no value. The last Knob is made only if close
	// is given, and what the user writes inside the part takes the place of Children.
	Template::Define("UI/Parts/Frame", R"(<Object is="Shelf" padding="{space|4}">
		<Knob text="{title} and {more|rest}"/> <Children/> <Knob if="{close}" name="X" click="{close}"/>
	</Object>)");
	Template::Define("UI/Parts/Tab", R"(<Knob text="tab {text}"/>)");
	Ref<Object> made = Make(
	    R"(<Frame title="Bags" width="9"> <Tab text="a"/> <Frame title="inner" close="OnClose" space="7"/> <Knob/> </Frame>)");
	// Four children: the part's own Knob, then the Tab, the inner Frame and the Knob that were put
	// in. X is missing, as the outer Frame has no close.
	ASSERT_TRUE(made && Template::mistakes == 0 && made->ChildCount() == 4);
	// The part does not use width as a parameter, so it goes to the part's outermost object.
	EXPECT_TRUE(made->Width == Length(9) && made->Padding.top == 4);
	EXPECT_EQ(made->Child(0)->Get<Knob>()->Text, "Bags and rest");
	EXPECT_EQ(made->Child(1)->Get<Knob>()->Text, "tab a");
	EXPECT_TRUE(made->Child(2)->Padding.top == 7 && made->Child(2)->Child("X") && !made->Child("X"));
}

TEST_F(Templates, BindEventsToOperationsAbove)
{
	// OnPick always gets the 7 written here, while OnChange gets the value that the event is fired
	// with. Both Shelves have these operations; the nearer one takes the call.
	Ref<Object> made = Make(R"xml(<Object is="Shelf" name="top"> <Object is="Shelf">
		<Knob name="a" click="OnPick(7)" changed="OnChange"/> <Knob name="b" click="OnFail"/> <Knob name="c"/>
	</Object> </Object>)xml");
	Ref<Shelf> far = made->Get<Shelf>(), near = made->Child(0)->Get<Shelf>();
	auto knob = [&](const char *name) { return near->Owner().Child(name)->Get<Knob>(); };
	Ref<Knob> a = knob("a"), b = knob("b"), c = knob("c");
	std::string heard;
	a->Click.Add({&*a, [&] { heard += "first"; }});
	auto token = a->Click.Add({&*a, [&] { heard += "second"; }});
	b->Click.Add({&*a, [] { throw std::runtime_error("again"); }});
	b->Click.Add({&*a, [&] { heard += "still"; }});
	a->Click.Fire(*a);
	a->Changed.Fire(*a, true);
	// The token removes just the second listener, so the next click adds only "first".
	a->Click.Remove(token);
	a->Click.Fire(*a);
	EXPECT_EQ(heard, "firstsecondfirst");
	EXPECT_TRUE(near->heard == "7on7" && far->heard.empty());
	b->Click.Fire(*b);
	// The bound operation and the first listener both throw, which makes two failures, and the
	// last listener is still called.
	EXPECT_TRUE(heard.ends_with("still") && Failures() == 2) << "what one throws ends that one only";
	EXPECT_TRUE(a->Click.IsBound() && !c->Click.IsBound());
	Ref<Knob> copy = Clone(a);
	heard.clear();
	copy->Click.Fire(*copy);
	// The copy adds one more 7 to the "7on7" from before, and the local string stays empty.
	EXPECT_TRUE(near->heard == "7on77" && heard.empty()) << "a copy has the template's binding and no listeners";
}

TEST_F(Templates, NameTheLineOfEachMistake)
{
	std::ofstream("/tmp/Broken.xml")
	    << "<Object>\n<Knob value=\"much\"/>\n<Knob colour=\"red\"/>\n<Nothing/>\n<Knob\nclick=\"OnNobody\" tint=\"#12\"/>\n"
	       "<Object is=\"Knob Nobody\" width=\"wide\" dock=\"side\"/> <Shelf other=\"Nowhere\"><Object "
	       "name=\"First\"/></Shelf></Object>";
	auto folder = std::exchange(TemplateFile::Folder, "/tmp");
	testing::internal::CaptureStderr();
	Ref<Object> made = Template::Make("Broken");
	// The folder is static, so it is put back before anything is checked.
	TemplateFile::Folder = folder;
	std::string log = testing::internal::GetCapturedStderr();
	// Six children, because the unknown Nothing still leaves an object in its place.
	EXPECT_TRUE(made && made->ChildCount() == 6) << "the rest is made";
	for(std::string line :
	    {"2: value: \"much\"", "3: Knob has no field colour", "4: no component or part Nothing", "5: tint: \"#12\"",
	     "5: nothing above has an operation OnNobody", "7: no component Nobody", "7: width: \"wide\"", "7: dock: \"side\"",
	     "7: Other: no object Nowhere", "7: Shelf.First is no such thing but a Knob"})
		EXPECT_NE(log.find("/tmp/Broken.xml:" + line), std::string::npos) << line << "\nin\n" << log;
	EXPECT_EQ(Template::mistakes, 10);
	// Text that is not well-formed XML makes nothing at all.
	EXPECT_FALSE(Make("<Object><Knob></Object>"));
}

TEST_F(Templates, StandInForClassesWithoutAFile)
{
	Ref<Object> made = Template::Make("UI/Popup/Shelf");
	ASSERT_TRUE(made);
	Ref<Shelf> shelf = made->Get<Shelf>();
	EXPECT_TRUE(made->Name == "Shelf" && shelf->First && shelf->Frame && shelf->Knobs.size() == 1);
	// The names made in this way are kept in a static list, which the test empties at the end.
	EXPECT_EQ(Template::plain, std::vector<std::string>{"UI/Popup/Shelf"});
	// With neither a file nor a class of that name, there is nothing to make.
	EXPECT_FALSE(Template::Make("UI/Popup/NobodyKnows"));
	Template::plain.clear();
}
