/*
 * Checks what stage cameras see and what a finger hits, with real objects in the world. The
 * helpers place figures and cameras, and the tests then either send a point of the world to the
 * screen and pick there, or count the triangles of a frame to learn which models were drawn.
 */
#include "Engine/Rendering/StageCamera.h"

#include "Engine/Rendering/Drawing.h"
#include "Engine/Rendering/FigureBody.h"
#include "Engine/UI/Hand.h"
#include "Engine/UI/StageView.h"

namespace Tavro {

class StageTest : public InterfaceTest {
protected:
	static Object &Stand(const char *name, Vec3 at, Object *parent = nullptr)
	{
		Object &object = Object::Make(name, parent);
		object.Add<BoxCollider>();
		object.Add<FigureBody>();
		object.SetLocalPosition(at);
		return object;
	}
	static StageCamera &Look(Object *parent = nullptr)
	{
		Object &object = Object::Make("camera", parent);
		auto &camera = object.Add<StageCamera>();
		object.SetLocalPosition({0, 1, -10});
		return camera;
	}
	/// The number of triangles drawn in a frame.
	static int Triangles()
	{
		// Draws a whole frame through the game loop; the effort is read once the frame has ended.
		Painter &painter = Drawing::Get().Painter;
		painter.Begin();
		GameLoop::Draw();
		painter.End();
		return painter.LastEffort().Triangles;
	}
};

TEST_F(StageTest, FingersFindTheNearestThatTheCameraSees)
{
	EXPECT_FALSE(StageCamera::Main());
	StageCamera &camera = Look(), &side = Look();
	// The camera with the higher order is the main one.
	side.Order = -1;
	EXPECT_EQ(StageCamera::Main(), Ref<StageCamera>(camera));
	Object &far = Stand("monster.ogre", {0, 0, 4}), &near = Stand("character.warrior.1", {0, 0, 0});
	Frames(1);
	// Goes from the world to the screen and back through Pick; an empty name means that nothing
	// was hit.
	const auto picked = [&](Vec3 at) {
		const Ref<BoxCollider> box = camera.Pick(camera.View().ToScreen(at).Flat());
		return box ? box->Owner().Name : "";
	};
	EXPECT_EQ(picked({0, 1, 0}), near.Name);
	// From the camera at {0, 1, -10}, the ray passes z = 0 at a height of 1 + 1.6 * 10 / 14, about
	// 2.1.
	EXPECT_EQ(picked({0, 2.6f, 4}), far.Name) << "it looks over the other's head";
	EXPECT_EQ(picked({3, 1, 0}), "");

	// Layer 1 is now "Hidden", which the camera does not see, so the finger reaches the figure
	// behind. The names are static and are put back below.
	Object::LayerNames = {"Default", "Hidden"};
	near.Layer = 1;
	camera.Sees = {"Default"};
	EXPECT_EQ(picked({0, 1, 0}), far.Name);
	Object::LayerNames = {"Default"};
	near.Layer = 0;
}

TEST_F(StageTest, ATallScreenShowsAsMuchFromSideToSide)
{
	StageCamera &camera = Look();
	camera.KeepsWidth = true;
	const auto across = [&](float height) { return camera.View({0, 0, 1080, height}).ToScreen({2, 1, 0}).x; };
	EXPECT_NEAR(across(2400), across(1920), .1f);
	// On a shorter screen the point moves towards the middle, so more is seen at the sides.
	EXPECT_LT(across(1440), across(1920));
}

TEST_F(StageTest, ModelsInAWindowAreSeenThereOnly)
{
	const int nothing = Triangles();
	Object &view = Show("<StageView width=\"400\" height=\"400\"/>");
	Object &model = Stand("character.mage.4", {0, 0, 0}, &view);
	EXPECT_FALSE(model.IsInterface());
	const int model1 = Triangles() - nothing;
	EXPECT_GT(model1, 50);
	Look();
	EXPECT_EQ(Triangles() - nothing, model1) << "the world's camera does not see it";
	Stand("character.mage.4", {0, 0, 0});
	// One model in the window and one in the world, each drawn once.
	EXPECT_EQ(Triangles() - nothing, 2 * model1);

	// A camera of the world that only a `StageView` shows.
	view.Get<StageView>()->Camera = StageCamera::Main();
	StageCamera::Main()->OnScreen = false;
	EXPECT_EQ(Triangles() - nothing, model1);
}

} // namespace Tavro
