#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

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

} // namespace Tavro
