#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

/// Scales the particles on the same object with its area, relative to the size that they were authored for.
class ParticleScaleFitter : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override;
	void OnEnable() override { Invalidate(); }

	void Invalidate();
	void Revert();
	/// Takes the current size as the authored size.
	void GetProperties();

	/// That size, and the scale of the sparks at it in percent.
	float PrevWidth = 0, PrevHeight = 0, PrevScale = 100;
	/// The combined scale of all ancestors.
	float RootScale = 1;

private:
	void SetScale(float percent);

	bool _valid = false;
};

} // namespace Tavro
