#pragma once

#include "Engine/Rendering/Particles.h"
#include "Engine/UI/Widget.h"

namespace Tavro {

/// Sparks over the interface, from the middle of the object: a style of the theme, from anew whenever the object is
/// activated.
class ParticleImage : public Widget {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnFrame(float seconds) override;
	void Draw(Painter &painter) override;

	std::string Style;
	bool IsOver() const { return !_cloud || _cloud->IsOver(); }

private:
	std::unique_ptr<Particles> _cloud;
	/// A burst waits until it is known where the object lies.
	bool _isWaiting = false;
};

} // namespace Tavro
