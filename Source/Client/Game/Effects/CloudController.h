#pragma once

#include "Engine/Rendering/StageBody.h"

namespace Tavro {

/// Lets the shadows of clouds drift over the ground, while the scene's settings have clouds.
class CloudController : public StageBody {
public:
	void Describe(Description &d) override;
	void Show(StagePainter &stage) override;

	std::string cloudTex;
	Color cloudColor{0, 0, 0};
	float cloudScrollX = 0, cloudScrollY = 0, cloudScale = .1f, cloudSpeed = 1, cloudThreshold = .5f, cloudSmooth = .25f;
	bool cloudSteepMasking = true;
};

} // namespace Tavro
