#pragma once

#include "Engine/Rendering/StageBody.h"

// What an effect or a background can carry to get its shape and size.

namespace Tavro {

/// Makes the mesh beside it a flat fan around its object.
class FanShapeDraw : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	/// How wide it opens, how wide one slice is, and where it begins.
	float degree = 180, intervalDegree = 5, beginOffsetDegree = 0;
	float radius = 10;
	/// The circle of the picture that lies on it.
	float uvRadius = .5f;
	Vec2 uvCenter{.5f, .5f};
};

/// Makes the sparks beside it as large as its area, which they were drawn for at another size.
class ParticleScaleFitter : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override;
	void OnEnable() override { Invalidate(); }

	void Invalidate();
	void Revert();
	/// The size that it has now is the one that the sparks were drawn for.
	void GetProperties();

	/// That size, and the scale of the sparks at it in percent.
	float PrevWidth = 0, PrevHeight = 0, PrevScale = 100;
	/// How much larger everything above it makes it.
	float RootScale = 1;

private:
	void SetScale(float percent);

	bool _valid = false;
};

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
