/*
 * Turns the volume's settings into the bloom strength and haze of the stage painter.
 */
#include "Volume.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(Volume, StageBody, BloomOn, BloomSkipIterations)

void Volume::Show(StagePainter &stage)
{
	const int iterations = MostSkipIterations - std::clamp(BloomSkipIterations, 0, MostSkipIterations);
	// With the default of 8 skipped: 1 + 8 / 12, about 1.67.
	stage.Bloom = BloomOn ? 1 + float(iterations) / 12 : 0;
	stage.Haze = stage.Settings.Atmosphere;
}

} // namespace Tavro
