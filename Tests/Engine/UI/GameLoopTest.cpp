/*
 * Runs the whole game loop against small graphics surfaces and reads back pixels or input state.
 * The layout stays 1080 x 1920 whatever the surface measures, so at 270 x 480 one pixel covers
 * four units. Tests choose a surface with Drawing::Use, show a template, and compare what Draw
 * returns or what Input reports.
 */
#include "Engine/UI/Hand.h"

#include "Engine/Device/Device.h"

namespace Tavro {
namespace {

/// Throws in each of its calls.
class BrokenWidget : public Widget, public DragListener {
public:
	void Describe(Description &d) override;

	void Draw(Painter &) override { Fail(); }
	Vec2 Measure(float) override { Fail(); }
	// Answers instead of throwing, as IsSolid does, so that the widget still claims its children
	// and its touches and the failing calls have a reason to be made.
	bool PlacesChildren() const override { return true; }
	void Arrange(Rect) override { Fail(); }
	bool Catch(const PointerEvent &) override { Fail(); }
	bool WantsDrag(const PointerEvent &) override { Fail(); }
	bool OnWheel(float) override { Fail(); }
	bool IsSolid(Vec2) const override { return true; }

private:
	// Being noreturn, it lets the functions above that have a result end without a return
	// statement.
	[[noreturn]] static void Fail() { throw std::runtime_error("broken"); }
};
DESCRIBE(BrokenWidget, Widget)

struct GameLoopTest : InterfaceTest {
	// The tests replace the graphics and set a resolution on the Device; the next test would
	// otherwise start with both.
	~GameLoopTest() override
	{
		Drawing::Drop();
		Device::Drop();
	}
	static Pixels Draw()
	{
		Painter &painter = Drawing::Get().Painter;
		painter.Begin();
		GameLoop::Draw();
		// Captured before End, so the frame has the size it was drawn in, which may be smaller
		// than the screen.
		Pixels frame = painter.Capture();
		painter.End();
		return frame;
	}
};

TEST_F(GameLoopTest, AWidgetThatFailsTakesNothingFromTheOthers)
{
	Drawing::Use(Graphics::Open(270, 480, true));
	// The red image lies over the broken widget but does not block, so the drag and the wheel at
	// the centre can reach the widget below.
	Show(
	    R"(<Object><BrokenWidget at="center"><Object/></BrokenWidget><Image at="center" width="200" height="200" tint="#ff0000" blocks="false"/></Object>)");
	Drag({100, 100}, {300, 0});
	SDL_Event wheel{SDL_MOUSEWHEEL};
	wheel.wheel.preciseY = 1;
	Input::Get().Handle(wheel);
	Frames(1);
	EXPECT_EQ(Draw().At(135, 240), (Color{255, 0, 0}));
	EXPECT_GT(Failures(), 0);
}

TEST_F(GameLoopTest, AGaugeOfPlainColourIsFilledAsFarAsItSays)
{
	Drawing::Use(Graphics::Open(270, 480, true));
	Show(R"(<Row><Image tint="#ff0000" amount=".25"/><Image tint="#ff0000" amount=".25" filling="down"/></Row>)");
	const Pixels seen = Draw();
	// Each half is 135 pixels wide. A quarter of the left one ends near x 34; the right one fills
	// from the top, a quarter of 480 being 120.
	for(const auto &[x, y, isFull] : {std::tuple(20, 240, true), {50, 240, false}, {200, 100, true}, {200, 140, false}})
		EXPECT_EQ(seen.At(x, y), isFull ? Color(255, 0, 0) : Color(0, 0, 0)) << x << " " << y;
}

TEST_F(GameLoopTest, TheMouseIsMeasuredInPointsWhateverIsDrawn)
{
	Drawing::Use(Graphics::OpenSilent(1080, 1920, 2));
	for(const Device::Size resolution : {Device::Size{}, Device::Size{720, 1280}}) {
		Device::Get().Resolution = resolution;
		Frames(1);
		Draw();
		Frames(1);
		SDL_Event event{SDL_MOUSEMOTION};
		event.motion.x = 405;
		event.motion.y = 720;
		Input::Get().Handle(event);
		// Two pixels to a point: 405 becomes 810, and 720 becomes 1440 from the top, which is 1920
		// - 1440 = 480 from the bottom.
		EXPECT_EQ(Input::Get().PointerPosition(), (Vec2{810, 480}));
		EXPECT_EQ(Input::Get().ToWindow({810, 480, 100, 100}).x, 405);
	}
}

TEST_F(GameLoopTest, ALowerResolutionIsDrawnSmallAndFillsTheScreen)
{
	Drawing::Use(Graphics::Open(270, 480, true));
	Device::Get().Resolution = {135, 240};
	Show(R"(<Image at="top right" width="540" height="960" tint="#ff0000"/>)");
	EXPECT_EQ(Draw().Width, 135);
	const Pixels screen = Drawing::Get().Painter.Device().Read();
	ASSERT_EQ(screen.Width, 270);
	EXPECT_EQ(screen.At(260, 10), (Color{255, 0, 0}));
	// The image covers the upper right quarter, down to pixel 240 of the screen, so 260 lies below
	// it.
	EXPECT_EQ(screen.At(260, 260), (Color{0, 0, 0}));
}

TEST_F(GameLoopTest, AFrameOfTheAtlasIsAsThinInASmallWindow)
{
	const auto drawAt = [](int width) {
		Drawing &drawing = Drawing::Use(Graphics::Open(width, width * 16 / 9, true));
		SpriteLook look;
		look.Shape = "frame";
		drawing.Painter.Begin();
		drawing.Painter.Draw(drawing.Pictures.Make(look, "grade"), {100, 1600, 200, 200});
		return drawing.Painter.Capture();
	};
	const Pixels large = drawAt(1080).Half(), small = drawAt(540);
	// At this size the frame spans x 50 to 150 and y 60 to 160, so the row runs from just inside
	// its left edge to its middle.
	for(int x = 54; x < 100; ++x)
		EXPECT_NEAR(small.At(x, 110).r, large.At(x, 110).r, 24) << x;
}

TEST_F(GameLoopTest, AKeyThatIsStruckWithinOneFrameIsNotHeld)
{
	Strike(SDLK_w);
	EXPECT_TRUE(Input::Get().DidKeyGoDown(SDLK_w));
	EXPECT_FALSE(Input::Get().IsKeyHeld(SDLK_w));
}

} // namespace
} // namespace Tavro
