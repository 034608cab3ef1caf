#include "Engine/UI/Hand.h"

#include "Client/Game/Effects/RotateThis.h"
#include "Client/Game/Effects/TATRandomPathAnimation.h"
#include "Client/Tools/Trials/EnemyControl.h"
#include "Engine/Rendering/Bodies.h"

namespace Tavro {

using Motions = InterfaceTest;

TEST_F(Motions, AFanEndsWithANarrowerSlice)
{
	const auto &points = Show(R"(<MeshBody is="FanShapeDraw" degree="100" intervalDegree="30" radius="1" position="0 0 0"/>)")
	                         .Get<MeshBody>()
	                         ->Points;
	ASSERT_EQ(points.size(), 9u);
	EXPECT_NEAR(points[7].At.x, 0, 1e-5);
	EXPECT_NEAR(points[8].At.x, -.17365, 1e-4);
}

TEST_F(Motions, ASpinBeginsAndEndsOnTime)
{
	Object &top = Show(R"(<RotateThis m_speed="0 30 0" m_delay="1" m_duration="2" position="0 0 0"/>)");
	Frames(50);
	EXPECT_EQ(top.LocalEuler().y, 0);
	Frames(300);
	EXPECT_NEAR(top.LocalEuler().y, 60, 1);
}

TEST_F(Motions, APathThatOnlyRisesIsWalkedToItsEnd)
{
	Object &spark = Show(R"(<TATRandomPathAnimation ctrPointPos="0 0 0  0 1 0  0 2 0" life="0" speed="4" position="0 0 0"/>)");
	const float start = spark.Get<TATRandomPathAnimation>()->refPointPos.at(0).y;
	EXPECT_EQ(spark.Get<TATRandomPathAnimation>()->refPointPos.size(), 30u);
	Frames(90);
	EXPECT_NEAR(spark.Position().y - start, 2, 1e-3);
}

TEST_F(Motions, SparksGrowWithTheirArea)
{
	const auto scaleAt = [this](const std::string &size) {
		return Show(R"(<ParticleImage is="ParticleScaleFitter" style="touch" prevWidth="100" prevHeight="100" at="center" )" +
		            size + "/>")
		    .Scale.x;
	};
	EXPECT_FLOAT_EQ(scaleAt(R"(width="200" height="150")"), 1.5f);
	EXPECT_FLOAT_EQ(scaleAt(R"(width="4" height="4")"), 1);
}

TEST_F(Motions, AnEnemyRunsAtWhoComesNearAndStopsToStrike)
{
	Show(
	    R"(<Object position="0 0 0"><Object tag="Character" position="0 0 5"/><EnemyControl name="Enemy" position="0 0 0"/></Object>)");
	const Ref<EnemyControl> enemy = Named("Enemy")->Get<EnemyControl>();
	EXPECT_EQ(enemy->State(), EnemyState::Follow);
	Frames(120);
	EXPECT_EQ(enemy->State(), EnemyState::Attack);
	EXPECT_NEAR(enemy->Owner().LocalPosition().z, 3, .1);
}

} // namespace Tavro
