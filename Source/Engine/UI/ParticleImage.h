#pragma once

#include "Engine/Rendering/Particles.h"
#include "Engine/UI/Widget.h"

namespace Tavro {

/// A UI particle emitter at the object's centre, with a style of the theme. It restarts on each activation.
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
	/// The burst is deferred until the object has been laid out.
	bool _isWaiting = false;
};

} // namespace Tavro
