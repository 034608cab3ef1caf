#include "Rules/Tracks.h"

#include <gtest/gtest.h>

namespace Tavro {

TEST(Tracks, EachStepFillsItsPieceOfTheGauge)
{
	const struct {
		uint32_t Reached, Previous, Goal, Next;
		float Gauge;
	} cases[] = {
	    {0, 0, 10, 20, 0},
	    {9, 0, 10, 20, .37f},
	    {10, 0, 10, 20, .65f},
	    {12, 0, 10, 20, .79f},
	    {15, 0, 10, 20, 1},
	    {3, 10, 20, 30, 0},
	    {17, 10, 20, 30, .185f},
	    {22, 10, 20, 30, .93f},
	    {24, 10, 20, 30, 1},
	    {30, 20, 30, 0, 1},
	    // Goals so near to each other that there is no way between them.
	    {0, 0, 1, 2, 0},
	    {2, 1, 3, 4, 0},
	    {3, 1, 3, 4, .65f},
	};
	for(const auto &one : cases)
		EXPECT_NEAR(GetTrackGauge(one.Reached, one.Previous, one.Goal, one.Next), one.Gauge, 1e-5)
		    << one.Reached << " of " << one.Goal;
}

} // namespace Tavro
