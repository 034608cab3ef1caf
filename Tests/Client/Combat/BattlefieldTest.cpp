/*
 * Checks the scenery of a fight: how shadow cascades divide their distance, how background pieces
 * are filled and show shadows, and how layers are set by name.
 */
#include "Client/Game/Combat/DungeonBackground.h"
#include "Client/Game/Combat/TavroGameExtensions.h"
#include "Client/SceneManagement/Graphics/SceneShadowSettings.h"
#include "Engine/EngineTest.h"
#include "Engine/UI/GameLoop.h"

namespace Tavro {

class BattlefieldTest : public EngineTest {};

TEST_F(BattlefieldTest, CascadesShareTheShadowDistance)
{
	SceneShadowSettings &shadows = Object::Make("Shadows").Add<SceneShadowSettings>();
	shadows.ShadowDistance = 50;
	shadows.CascadeCount = 3;
	shadows.SetSplitPercent(2, 40);
	shadows.SetSplitPercent(3, 70);
	// Of 50, the first cascade takes 5, the second reaches 40 % with 15 more, and the third, being
	// the last, takes the remaining 30 whatever its 70 says. A fourth is beyond the count.
	for(int cascade = 1; const float length : {5.f, 15.f, 30.f, .1f})
		EXPECT_FLOAT_EQ(shadows.SplitMetric(cascade++), length);
}

TEST_F(BattlefieldTest, PiecesAreFilledByKeyAndLendTheirShadows)
{
	DungeonBackground &ground = Object::Make("Ground").Add<DungeonBackground>();
	ground.RollingDungeonBgs = {Object::Make("Near", &ground.Owner()), Object::Make("Far", &ground.Owner())};
	ground.DungeonBgRefs = {"monster.any"};
	ground.Init();
	for(int i = 0; i < 10; ++i)
		GameLoop::Frame(1 / 60.f);
	const Ref<FigureBody> statue = ground.RollingDungeonBgs[0]->Below<FigureBody>();
	ASSERT_TRUE(statue);
	// Hiding twice in a row must not make the statue forget that it had a shadow.
	for(const bool visible : {false, false, true}) {
		ground.ShowShadows(visible);
		EXPECT_EQ(statue->Look.HasShadow, visible);
	}
}

TEST_F(BattlefieldTest, AnUnknownLayerIsTheFirst)
{
	Object &model = Object::Make("Model"), &hand = Object::Make("Hand", &model);
	TavroGameExtensions::SetLayer(model, "Outline", true);
	EXPECT_GT(hand.Layer, 0);
	TavroGameExtensions::SetLayer(model, "Outlien", true);
	EXPECT_EQ(hand.Layer, 0);
}

} // namespace Tavro
