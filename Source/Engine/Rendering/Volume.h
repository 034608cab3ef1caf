#pragma once

#include "Engine/Rendering/StageBody.h"

namespace Tavro {

/// The post-processing of its space: the bloom around whatever shines, and the atmosphere of the `RenderSettings`.
class Volume : public StageBody {
public:
	void Describe(Description &d) override;
	void Show(StagePainter &stage) override;

	static constexpr int MostSkipIterations = 16;
	bool BloomOn = true;
	/// The fewer are skipped, the wider the bloom.
	int BloomSkipIterations = 8;
};

} // namespace Tavro
