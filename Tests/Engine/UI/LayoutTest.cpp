/*
 * Lays out templates in a frame of 400 x 300 and compares the areas of the children, written as "x
 * y w h" with y up from the lower left corner. Lay builds the template and runs one frame, and Of
 * joins the areas into one string, so a case is just a pair of texts. Further tests cover moved
 * and turned objects, the order of canvases, and the arithmetic of Pose that positions rest on.
 */
#include "Engine/EngineTest.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/Canvas.h"

using namespace Tavro;

namespace {
/// Has the size of a text with this number of letters.
class Letters : public Widget {
public:
	void Describe(Description &d) override;
	Vec2 Measure(float width) override
	{
		float line = std::min(width, Count * 10.f);
		return {line, std::ceil(Count * 10 / std::max(line, 10.f)) * 20};
	}
	int Count = 5;
};
DESCRIBE(Letters, Widget, Count)

std::ostream &operator<<(std::ostream &out, const Rect &r)
{
	return out << r.x << " " << r.y << " " << r.w << " " << r.h;
}
} // namespace

namespace Tavro {
void PrintTo(const Rect &r, std::ostream *out)
{
	*out << r.x << " " << r.y << " " << r.w << " " << r.h;
}
} // namespace Tavro

class LayoutTest : public EngineTest {
protected:
	/// Lays out a template in a frame of 400 x 300 at 100, 100.
	Object &Lay(const std::string &text)
	{
		Template::Define(
		    "UI/Test",
		    "<Canvas><Object name=\"frame\" at=\"0 0\" pivot=\"0\" width=\"400\" height=\"300\" offset=\"0\" margin=\"0\">" +
		        text + "</Object></Canvas>");
		// Taken after Define, so the comparison below catches attributes or tags that fail while
		// the template is made.
		const int mistakes = Template::mistakes;
		Object &made = *Template::Make("UI/Test");
		EXPECT_EQ(Template::mistakes, mistakes);
		World::Frame(0);
		return *made.Child("frame");
	}
	static std::string Of(const Object &parent)
	{
		std::ostringstream all;
		for(const auto &child : parent.Children())
			all << (all.tellp() ? ", " : "") << child->Area;
		return all.str();
	}
};

TEST_F(LayoutTest, PlacesChildren)
{
	// Docked children take their strip from what is left for the later ones, while a margin
	// shrinks just its own child: "1 2 3 4" (top, right, bottom, left) turns 300 x 250 into 294 x
	// 246. Anchors use the remaining space too: after 70 are docked on the left, the middle is 70
	// + 330 / 2 = 235, so an area 40 wide starts at 215. A numeric anchor without a pivot holds
	// the child's centre.
	struct {
		const char *text, *areas;
	} cases[] = {
	    {R"(<Object dock="top" height="50"/> <Object dock="left" width="100"/> <Object margin="1 2 3 4"/> <Object dock="bottom" height="20"/>)",
	     "0 250 400 50, 0 0 100 250, 104 3 294 246, 100 0 300 20"},
	    {R"(<Object at="top right" width="10" height="20"/> <Object at="center" width="10" height="20"/> <Object at="left" width="10" height="20"/>)",
	     "390 280 10 20, 195 140 10 20, 0 140 10 20"},
	    {R"(<Object at="0.5 1" width="10" height="20"/> <Object at="0.25 0 1 0.5"/> <Object at="0.5 1" pivot="0 1" width="10" height="20"/>)",
	     "195 290 10 20, 100 0 300 150, 200 280 10 20"},
	    {R"(<Letters dock="top" count="60"/> <Letters dock="left" count="7"/> <Letters at="bottom" count="3" padding="5"/>)",
	     "0 260 400 40, 0 0 70 260, 215 0 40 30"},
	    {R"(<Object active="false" dock="top" height="50"/> <Object/>)", "0 0 0 0, 0 0 400 300"},
	};
	for(auto [text, areas] : cases)
		EXPECT_EQ(Of(Lay(text)), areas) << text;
}

TEST_F(LayoutTest, PlacesRowsColumnsAndGrids)
{
	// Whoever fills shares what is left: 400 - 90 - 50 - 3 * 10 = 230, so 115 each. A child with
	// its own anchor stands outside the row, and an inactive one costs no gap. With columns="0"
	// the grid takes as many as fit, here two, as three need 490 of the 400. Its cells are square
	// without a cellHeight, and its rows may run out below the frame.
	struct {
		const char *text, *areas;
	} cases[] = {
	    {R"(<Row gap="10"> <Object width="90"/> <Object/> <Letters width="fit"/> <Object width="fill"/> <Object at="cover"/> </Row>)",
	     "0 0 90 300, 100 0 115 300, 225 0 50 300, 285 0 115 300, 0 0 400 300"},
	    {R"(<Row gap="10" side="1"> <Object width="90"/> <Object active="false"/> <Object width="50"/> </Row>)",
	     "250 0 90 300, 0 0 0 0, 350 0 50 300"},
	    {R"(<Column gap="10"> <Letters count="60"/> <Object height="fill"/> <Object height="30"/> </Column>)",
	     "0 260 400 40, 0 40 400 210, 0 0 400 30"},
	    {R"(<Column side="0.5"> <Object height="100"/> </Column>)", "0 100 400 100"},
	    {R"(<Grid columns="3" gap="20" cellHeight="50"> <Object/> <Object/> <Object/> <Object/> </Grid>)",
	     "0 250 120 50, 140 250 120 50, 280 250 120 50, 0 180 120 50"},
	    {R"(<Grid columns="0" cellWidth="150" gap="20"> <Object/> <Object/> <Object/> </Grid>)",
	     "0 150 150 150, 170 150 150 150, 0 -20 150 150"},
	};
	for(auto [text, areas] : cases)
		EXPECT_EQ(Of(*Lay(text).Child(0)), areas) << text;
	// The size of nested content counts for its container.
	Object &frame = Lay(
	    R"(<Column dock="top" padding="5"> <Row gap="4"> <Letters width="fit"/> <Letters count="100"/> </Row> <Letters/> </Column> <Object/>)");
	EXPECT_EQ(Of(frame), "0 210 400 90, 0 0 400 210");
}

TEST_F(LayoutTest, LeavesMovementAlone)
{
	Object &frame = Lay(
	    R"(<Object name="a" width="100" height="100" at="center"> <Object name="b" width="10" height="10" at="bottom left"/> </Object>)");
	Object &a = *frame.Child("a"), &b = *a.Child("b");
	EXPECT_EQ(b.Position(), Vec3(155, 105));
	EXPECT_EQ(b.LocalPosition(), Vec3(-45, -45));
	a.Scale = {2, 2};
	a.Turn = 90;
	a.Offset = {10, 0};
	World::Frame(0);
	// The centre of a is now 210, 150. The local -45, -45 doubles to -90, -90 and turns by 90
	// degrees to 90, -90, which leads to 300, 60.
	Vec3 at = b.Position();
	EXPECT_NEAR(at.x, 300, .01f);
	EXPECT_NEAR(at.y, 60, .01f);
	EXPECT_NEAR(b.ScreenArea().w, 20, .01f);
	b.SetPosition({210, 150});
	EXPECT_NEAR(b.LocalPosition().x, 0, .01f);
	EXPECT_NEAR(b.LocalPosition().y, 0, .01f);
	// Passing true keeps the position on the screen, and the layout of the next frame must not
	// pull b back to its anchor.
	b.SetParent(&frame, true);
	EXPECT_NEAR(b.Position().x, 210, .01f);
	World::Frame(0);
	EXPECT_NEAR(b.Position().x, 210, .01f);
	EXPECT_TRUE(b.IsInterface() && b.Area.w == 10);
}

TEST_F(LayoutTest, DrawsCanvasesInOrder)
{
	auto canvas = [](const char *name, int order, Object *parent = nullptr) {
		auto &made = Object::Make(name, parent).Add<Canvas>();
		made.Order = order;
		return &made;
	};
	auto *a = canvas("a", 0), *top = canvas("top", 5), *b = canvas("b", 0), *off = canvas("off", 0);
	// Lies inside another canvas, so it is not listed by itself, however high its order.
	canvas("inner", 9, &a->Owner());
	off->SetEnabled(false);
	EXPECT_EQ(Canvas::Shown(), (std::vector{a, b, top}));
	// Equal orders fall back on the place among the siblings; top stays last because of its 5.
	a->Owner().PlaceLast();
	EXPECT_EQ(Canvas::Shown(), (std::vector{b, a, top}));
}

TEST(Pose, CarriesWhatIsInIt)
{
	Pose around{{1, 2, 3}, Quat::Euler({0, 90, 0}), {2, 2, 2}}, inner{{0, 0, 1}, Quat::Euler({0, 0, 30}), {1, 1, 1}};
	Pose both = around * inner;
	// 0, 0, 1 is scaled to 0, 0, 2, turned by 90 degrees to 2, 0, 0, and then moved by 1, 2, 3.
	EXPECT_NEAR((both.position - Vec3(3, 2, 3)).Length(), 0, 1e-5);
	EXPECT_NEAR((around.In(both.position) - inner.position).Length(), 0, 1e-5);
	EXPECT_NEAR((both.Within(around).rotation.ToEuler() - Vec3(0, 0, 30)).Length(), 0, 1e-3);
	// Angles come back between 0 and 360, so 359 must not return as -1.
	for(Vec3 euler : {Vec3(10, 20, 30), Vec3(80, 200, 300), Vec3(0, 0, 359)})
		EXPECT_NEAR((Quat::Euler(euler).ToEuler() - euler).Length(), 0, .01f);
	for(Vec3 to : {Vec3(1, 2, 3), Vec3(-1, 0, 0), Vec3(0, -1, -5)}) {
		Quat look = Quat::Look(to);
		EXPECT_NEAR((look * Vec3(0, 0, 1) - to.Normalized()).Length(), 0, 1e-5);
		EXPECT_NEAR((look * Vec3(1, 0, 0)).y, 0, 1e-5) << "the head stays up";
	}
	Quat half = Quat().Slerp(Quat::Euler({0, 80, 0}), .5f);
	EXPECT_NEAR(half.ToEuler().y, 40, .01f);
}
