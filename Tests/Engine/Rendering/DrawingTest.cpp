/*
 * Checks drawing by painting small offscreen frames, reading the pixels back and comparing them
 * with colours worked out by hand. The painting tests share one static painter, so a frame goes
 * Begin, draw, Capture and End, and whatever a test switches on in the painter it has to switch
 * off again. Slow pictures are held back by a promise which the test keeps, so that it decides
 * when their makers may finish. The later tests need no shared painter: they check the size of the
 * virtual screen, the camera's sums, and that pictures, reliefs and icon files survive being
 * written and read, or are refused when damaged.
 */
#include "Engine/Rendering/StagePainter.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

namespace Tavro {

namespace {

/// A small offscreen painter, with four units per pixel.
class DrawingTest : public testing::Test {
protected:
	// One painter serves the whole suite. 270 by 480 pixels is a quarter of the virtual 1080 by
	// 1920, so Scale() is .25.
	static void SetUpTestSuite() { _painter = std::make_unique<Painter>(Graphics::Open(270, 480, true)); }
	// Lets go of the painter while the suite ends, rather than when static objects are destroyed.
	static void TearDownTestSuite() { _painter.reset(); }

	/// The pixel at a point of the virtual screen.
	static Color At(const Pixels &pixels, Vec2 point)
	{
		// The virtual screen counts y upwards from the bottom, but rows of pixels count downwards
		// from the top. The point {300, 300} is column 75 and row 480 - 1 - 75 = 404.
		return pixels.At(int(point.x * P().Scale()), pixels.Height - 1 - int(point.y * P().Scale()));
	}
	// Blending rounds, so channels may differ by up to 3. Alpha is not compared.
	static bool IsNear(Color a, Color b) { return std::abs(a.r - b.r) < 4 && std::abs(a.g - b.g) < 4 && std::abs(a.b - b.b) < 4; }
	static Painter &P() { return *_painter; }
	static Sprite Plain(int width, int height, Color color, bool isColored = false)
	{
		Sprite sprite{.Picture = std::make_shared<Picture>(Pixels(width, height, color))};
		sprite.Picture->IsColored = isColored;
		return sprite;
	}

private:
	static inline std::unique_ptr<Painter> _painter;
};

} // namespace

TEST_F(DrawingTest, StatesSayHowThingsLook)
{
	// Position and size: the square covers 100 to 500 both ways, with its middle at {300, 300}.
	const Rect all{100, 100, 400, 400};
	const Color red{200, 40, 20}, ground{20, 60, 100};
	struct Case {
		const char *Name;
		std::function<void(Painter::Scope &)> Change;
		Vec2 At;
		Color Expected;
	};
	// The colours follow from red (200, 40, 20) over ground (20, 60, 100). Half clear is the mean
	// of both, (110, 50, 60); light is their sum, (220, 100, 120). Grey weighs the channels as
	// usual for brightness: .299 * 200 + .587 * 40 + .114 * 20 is about 86.
	const Case cases[] = {
	    {"as it is", [](auto &) {}, {300, 300}, red},
	    {"outside", [](auto &) {}, {520, 300}, ground},
	    {"half clear", [](auto &s) { s->Alpha = .5f; }, {300, 300}, {110, 50, 60}},
	    {"light", [](auto &s) { s->IsLight = true; }, {300, 300}, {220, 100, 120}},
	    {"grey", [](auto &s) { s->Grey = 1; }, {300, 300}, {86, 86, 86}},
	    {"one colour",
	     [](auto &s) {
		     s->Flat = {1, 250, 7};
	     },
	     {300, 300},
	     {1, 250, 7}},
	    {"darker", [](auto &s) { s->Brightness = .5f; }, {300, 300}, {100, 20, 10}},
	    {"moved",
	     [](auto &s) {
		     // The square now begins at 200, so the point at 120 shows the ground.
		     s.Move({100, 0});
	     },
	     {120, 300},
	     ground},
	    {"smaller",
	     [](auto &s) {
		     // Shrinks towards the lower left corner, which stays in place: 100 to 500 becomes 100
		     // to 300, and 320 lies outside.
		     s.Scale({100, 100}, {.5f, .5f});
	     },
	     {320, 320},
	     ground},
	    {"turned",
	     [](auto &s) {
		     // After an eighth of a turn the sides are still 200 from the middle, now along the
		     // diagonals. {110, 110} is about 269 away on a diagonal, so it has become ground.
		     s.Turn({300, 300}, 45);
	     },
	     {110, 110},
	     ground},
	    {"turned, its corner",
	     [](auto &s) {
		     // The corners are 200 * 1.414, about 283, from the middle. One of them now points
		     // straight up to y = 583, so 560 is inside although the unturned square ended at 500.
		     s.Turn({300, 300}, 45);
	     },
	     {300, 560},
	     red},
	    {"clipped",
	     [](auto &s) {
		     s.Clip({100, 100, 100, 400});
	     },
	     {220, 300},
	     ground},
	    {"turned and clipped",
	     [](auto &s) {
		     // The clip spans 100 to 200 in x. The point looked at is the pivot, which the turn
		     // leaves at 300, so it stays outside.
		     s.Clip({100, 100, 100, 400});
		     s.Turn({300, 300}, 45);
	     },
	     {300, 300},
	     ground},
	};
	for(const bool isColored : {false, true}) {
		// A white picture takes its colour from the tint, a coloured one has its own.
		const Sprite sprite = Plain(8, 8, isColored ? red : Color(), isColored);
		for(const Case &one : cases) {
			P().Begin(ground);
			{
				// The scope ends with this block, before the pixels are read, so that the change
				// of one case does not reach the next.
				Painter::Scope scope(P());
				one.Change(scope);
				// The colour comes from the sprite or from the tint, with white for the other, so
				// both rounds expect the same result.
				P().Draw(sprite, all, isColored ? Color() : red);
			}
			EXPECT_PRED2(IsNear, At(P().Capture(), one.At), one.Expected) << one.Name << (isColored ? ", coloured" : ", tinted");
			P().End();
		}
	}
}

TEST_F(DrawingTest, PicturesStretchFillAndTurnIntoOthers)
{
	// A white picture with a blue border of four pixels, which are 16 units here.
	Pixels framed(16, 16, {0, 0, 255});
	for(int y = 4; y < 12; ++y)
		for(int x = 4; x < 12; ++x)
			framed.At(x, y) = {};
	// The border is given in units: 4 / .25 = 16. With PixelsPerUnit equal to the scale, one pixel
	// of the picture covers one pixel of the screen. Simply stretched to 800, the border would be
	// 200 units wide and the point {100, 100} would be blue.
	Sprite frame{.Picture = std::make_shared<Picture>(framed)};
	frame.Picture->PixelsPerUnit = P().Scale();
	frame.Border = 4 / P().Scale();
	P().Begin();
	P().Draw(frame, {0, 0, 800, 200});
	// A quarter of 400 is filled from the left, up to x = 100: the point at 80 is white and the
	// one at 120 still black.
	P().DrawFilled(Plain(4, 4, {}), {0, 400, 400, 100}, Painter::Filling::Right, .25f);
	// Half a turn clockwise covers the half to the right of x = 200.
	P().DrawFilled(Plain(4, 4, {}), {0, 600, 400, 400}, Painter::Filling::Clockwise, .5f);
	const Pixels pixels = P().Capture();
	P().End();
	struct Case {
		const char *Name;
		Vec2 At;
		Color Expected;
	};
	for(const Case &one :
	    {Case{"the border keeps its size", {8, 100}, {0, 0, 255}}, Case{"inside of it", {100, 100}, {}},
	     Case{"its other side", {790, 100}, {0, 0, 255}}, Case{"a quarter full", {80, 450}, {}},
	     Case{"no more", {120, 450}, {0, 0, 0}}, Case{"half a turn: right", {300, 800}, {}}, Case{"left", {100, 800}, {0, 0, 0}}})
		EXPECT_PRED2(IsNear, At(pixels, one.At), one.Expected) << one.Name;
}

TEST_F(DrawingTest, FullPagesAreGivenToOthersAndNobodyNotices)
{
	// Three times as many pictures as the pages hold, each with a colour of its own.
	std::vector<Sprite> sprites;
	// The products wrap at 256. As 37 is odd, the red values of the 150 pictures all differ, so a
	// picture mistaken for another shows.
	auto colorOf = [](int i) { return Color{uint8_t(i * 37), uint8_t(i * 11), uint8_t(i * 5)}; };
	for(int i = 0; i < 150; ++i)
		sprites.push_back(Plain(500, 500, colorOf(i)));
	// The first round draws every picture once, which pushes early ones out. The second goes back
	// to 0, 29, 58 and so on, up to 145, which must then appear with their own colours again.
	for(const int round : {0, 1})
		for(int i = 0; i < int(sprites.size()); i += round ? 29 : 1) {
			P().Begin();
			P().Draw(sprites[i], {0, 0, 400, 400});
			// Looks at the same six pictures in both rounds.
			if(i % 29 == 0) {
				EXPECT_PRED2(IsNear, At(P().Capture(), {200, 200}), colorOf(i)) << i;
			}
			P().End();
		}
	// The device has lost its textures.
	P().Forget();
	P().Begin();
	P().Draw(sprites[3], {0, 0, 400, 400});
	EXPECT_PRED2(IsNear, At(P().Capture(), {200, 200}), colorOf(3));
	P().End();
}

TEST_F(DrawingTest, AFrameDoesNotWaitForASlowPictureAndALaterOneShowsIt)
{
	// The maker waits for this promise, which the test fulfils after it has seen a frame without
	// the picture.
	std::promise<void> mayEnd;
	const Color red{200, 40, 20};
	const Sprite slow{.Picture = std::make_shared<Picture>(200, 200, [red, end = mayEnd.get_future().share()](int) {
		                  end.wait();
		                  return Pixels(200, 200, red);
	                  })};
	slow.Picture->IsSlow = true;
	const auto isDrawn = [&] {
		P().Begin();
		P().Draw(slow, {100, 100, 400, 400});
		return IsNear(At(P().Capture(), {300, 300}), red);
	};
	// Must come before the first draw: a maker run on this thread would wait for a promise that
	// only this thread can fulfil.
	P().MakeSlowPicturesAside(true);
	EXPECT_FALSE(isDrawn());
	mayEnd.set_value();
	// Gives the other thread up to 1000 pauses of 10 ms, at least ten seconds in all, and then
	// lets the test fail instead of hanging.
	for(int frame = 0; frame < 1000 && !isDrawn(); ++frame)
		std::this_thread::sleep_for(std::chrono::milliseconds(10));
	EXPECT_TRUE(isDrawn());
	// The painter is shared, so the tests that follow must find it as it was.
	P().MakeSlowPicturesAside(false);
}

TEST_F(DrawingTest, ANewWindowIsShownWithItsWordsOrAfterTwoFrames)
{
	using namespace std::chrono_literals;
	std::promise<void> mayEnd;
	// Makes a new picture with each call, so the filler word in isShown is never ready from an
	// earlier frame.
	const auto makeWord = [](std::function<void()> wait) {
		const Sprite word{.Picture = std::make_shared<Picture>(8, 8, [wait](int) {
			                  wait();
			                  return Pixels(8, 8);
		                  })};
		word.Picture->IsSlow = true;
		return word;
	};
	const auto isShown = [&](const Sprite &word) {
		P().Begin();
		// It takes all of the time that a frame has for words.
		P().Draw(makeWord([] { std::this_thread::sleep_for(2ms); }), {0, 0, 8, 8});
		P().Draw(word, {0, 0, 8, 8});
		P().End();
		// The effort belongs to the finished frame, so it is read after End().
		return P().LastEffort().IsShown;
	};
	P().MakeSlowPicturesAside(true);
	// The future has to be shared because a std::function must be copyable, and a plain future
	// cannot be copied.
	const Sprite late = makeWord([end = mayEnd.get_future().share()] { end.wait(); });
	// From here on a frame with missing words is held back, but not for long: two frames stay
	// unshown, and the third is shown although the late word is still waiting.
	P().AwaitWords();
	EXPECT_FALSE(isShown(late));
	EXPECT_FALSE(isShown(late));
	EXPECT_TRUE(isShown(late));
	// The wait has to be over before slow pictures are no longer made aside, as nothing else would
	// end it.
	mayEnd.set_value();
	P().MakeSlowPicturesAside(false);
	// Asks for the words again. They can be drawn at once now, so the very first frame is shown.
	P().AwaitWords();
	EXPECT_TRUE(isShown(late));
}

TEST_F(DrawingTest, WhoStandsNearerCoversTheOther)
{
	// The stage uses the three objects before it, so they are declared first and destroyed last.
	Letters letters(P());
	Theme theme(P(), letters, "Content/Theme.xml");
	PictureStore pictures(letters, "no file");
	StagePainter stage(P(), theme, pictures);
	Figure far;
	// The maker returns 24 rows for a picture 8 high, three times as many, to match the 3 passed
	// at the end.
	far.Body = {.Picture = std::make_shared<Picture>(
	                8, 8,
	                [](int) {
		                return Pixels(8, 24, {255, 255, 255});
	                },
	                3)};
	// The same colour for light and deep parts, so that blue means this figure wherever it shows.
	far.Light = far.Deep = {0, 0, 200};
	far.HasShadow = false;
	far.Height = 4;
	far.At = {0, 0, 4};
	// The copy shares the picture and differs in colour, height and place.
	Figure near = far;
	near.Light = near.Deep = {0, 200, 0};
	near.Height = 2;
	near.At = {0, 0, 0};
	// Adds the figures in both orders, so that distance must decide what covers what, not the
	// order of the calls.
	for(const bool isNearFirst : {true, false}) {
		P().Begin();
		stage.Add(isNearFirst ? near : far);
		stage.Add(isNearFirst ? far : near);
		stage.Draw();
		const Pixels pixels = P().Capture();
		P().End();
		// The chest is halfway up the near figure, which is 2 high. The other point is at 3 of the
		// far one's 4, above the near one's head.
		const Vec3 chest = stage.Camera.ToScreen({0, 1, 0}), above = stage.Camera.ToScreen({0, 3, 4});
		// Compares channels instead of exact colours, so the brightness does not matter.
		EXPECT_GT(At(pixels, chest.Flat()).g, At(pixels, chest.Flat()).b);
		EXPECT_GT(At(pixels, above.Flat()).b, At(pixels, above.Flat()).g);
	}
}

TEST(Screen, HasTheShapeOfTheDevice)
{
	struct Case {
		int Width, Height;
		float UnitsWide, UnitsHigh;
	};
	// The scale is the smaller of width / 1080 and height / 1920, so at least 1080 by 1920 units
	// always fit. For 2400 by 1080 it is 1080 / 1920 = .5625, which gives 2400 / .5625 = 4266.67
	// units across.
	for(const Case &one : {Case{1080, 1920, 1080, 1920}, Case{540, 960, 1080, 1920}, Case{1200, 1920, 1200, 1920},
	                       Case{1080, 2400, 1080, 2400}, Case{2400, 1080, 4266.67f, 1920}}) {
		const Painter painter(Graphics::OpenSilent(one.Width, one.Height));
		EXPECT_NEAR(painter.Width(), one.UnitsWide, .1f);
		EXPECT_NEAR(painter.Height(), one.UnitsHigh, .1f);
	}
}

TEST(Camera, FindsThePointUnderTheFingerAgain)
{
	Camera camera;
	for(const Vec3 eye : {Vec3{0, 7, -14}, Vec3{9, 5, 3}, Vec3{-4, 20, 8}}) {
		camera.LookAt(eye, {1, 0, 2});
		// What the camera looks at appears in the middle of the screen.
		EXPECT_NEAR((camera.ToScreen({1, 0, 2}).Flat() - Vec2{540, 960}).Length(), 0, .1f);
		// The point has to lie at height 0, as GroundUnder looks for the place where the finger's
		// ray meets the ground.
		const Vec3 point{.5f, 0, 1.5f};
		Vec3 found;
		ASSERT_TRUE(camera.GroundUnder(camera.ToScreen(point).Flat(), found));
		EXPECT_NEAR((found - point).Length(), 0, .01f);
	}
	// Looks up from a height of 5, so the ray through the middle never comes down to the ground. A
	// point behind the camera is told by its negative z.
	camera.LookAt({0, 5, 0}, {0, 9, 5});
	Vec3 sky;
	EXPECT_FALSE(camera.GroundUnder({540, 960}, sky));
	EXPECT_LT(camera.ToScreen({0, 0, -20}).z, 0);
}

TEST(Pixels, OnlySoundPicturesAreRead)
{
	Pixels pixels(5, 3, {10, 200, 30});
	pixels.At(4, 2) = {1, 2, 3, 4};
	std::vector<uint8_t> file = pixels.Encode();
	EXPECT_EQ(Pixels::Decode(file).Data, pixels.Data);
	// Damaged input does not throw: Decode gives back pixels that count as false. This holds for
	// half a file, a header cut short and no bytes at all.
	EXPECT_FALSE(Pixels::Decode(std::span(file).first(file.size() / 2)));
	EXPECT_FALSE(Pixels::Decode(std::span(file).first(20)));
	EXPECT_FALSE(Pixels::Decode({}));
	// The header claims a width of 65,541 pixels.
	file[17] = 1;
	EXPECT_FALSE(Pixels::Decode(file));
	const uint8_t endless[] = {0xFF, 0xD8, 0xFF, 0xE0, 0, 0, 0xFF, 0xE0, 0, 0, 0, 0, 0, 0, 0, 0};
	EXPECT_FALSE(Pixels::Decode(endless));
}

TEST(Relief, AFigureIsTintedOnlyWhereItHasNoColour)
{
	// On a canvas of 512, the upper half has no colour, the strip from 256 to 384 is blue, and
	// green paint covers the right half down to the bottom.
	const Relief figure = Relief::Make("<path d=\"M0 0H512V256H0z\"/><path fill=\"#00f\" d=\"M0 256H512V384H0z\"/>"
	                                   "<Paint><path fill=\"#0f0\" d=\"M256 0H512V512H256z\"/></Paint>",
	                                   true);
	const Pixels pixels = Relief::Decode(figure.Encode()).ToPixels({255, 0, 0});
	// Counts in quarters of the square canvas: at(1, 1) is the point 128, 128 of the drawing.
	const auto at = [&](int x, int y) { return pixels.At(x * pixels.Width / 4, y * pixels.Width / 4); };
	// Tinted, its own, painted; and nothing where the paint has nothing to stick to.
	const Color tinted = at(1, 1), own = pixels.At(pixels.Width / 4, pixels.Width * 5 / 8), painted = at(3, 1);
	// Shading may change the brightness, so the main channel only has to be above 100, while the
	// other two must be exactly zero.
	EXPECT_TRUE(tinted.r > 100 && !tinted.g && !tinted.b);
	EXPECT_TRUE(own.b > 100 && !own.r && !own.g);
	EXPECT_TRUE(painted.g > 100 && !painted.r && !painted.b);
	// This is the point 384, 448: under the paint, but below the last shape at 384, so it stays
	// clear.
	EXPECT_EQ(pixels.At(pixels.Width * 3 / 4, pixels.Width * 7 / 8).a, 0);
}

TEST(IconFile, GivesBackWhatTheBuildPutIn)
{
	const std::string path = std::filesystem::temp_directory_path() / "tavro-icons-test.bin";
	const std::string square = "<path fill=\"currentColor\" d=\"M100 100H400V400H100z\"/>";
	// The first icon has its source alone; the second also has its reliefs, made in advance for
	// both kinds.
	IconFile::Write(path,
	                {{"a", {square, {}, {}}}, {"baked", {square, Relief::Make(square, false), Relief::Make(square, true)}}});
	{
		// The block closes the file before it is cut below. Reading must give the same planes
		// whether a relief is stored or has to be made from the source.
		const IconFile file(path);
		EXPECT_TRUE(file.Has("a") && file.Has("baked") && !file.Has("b"));
		EXPECT_TRUE(file.IsBaked("baked", true) && !file.IsBaked("a", true));
		for(const bool asFigure : {false, true})
			EXPECT_EQ(file.Read("a", asFigure).Planes, file.Read("baked", asFigure).Planes);
		EXPECT_THROW(file.Read("b", false), std::runtime_error);
	}
	std::filesystem::resize_file(path, 300);
	// Opening a file that was cut short succeeds; the error comes when an icon is read.
	const IconFile cut(path);
	EXPECT_THROW(cut.Read("baked", false), std::runtime_error);
	std::filesystem::remove(path);
	// A missing file counts as one without icons and does not throw.
	EXPECT_FALSE(IconFile(path).Has("a"));
}

} // namespace Tavro
