#pragma once

#include "Engine/Rendering/Painter.h"

#include <random>

namespace Tavro {

/// The settings of a particle emitter: sparks, dust, embers, snow.
struct ParticleStyle {
	std::string Icon;
	/// The initial burst, the emission rate per second, and the duration (0: endless).
	int Burst = 0;
	float Rate = 0, Duration = 0;
	/// A particle's lifetime, in seconds.
	float Life = 1;
	/// Sizes, speeds and lengths in units: of the screen, or of the space when they live on a stage.
	float SizeFrom = 20, SizeTo = 0;
	/// The size of the box in which particles start, and their direction, which varies by `Spread` (0: not at all, 1: any
	/// direction).
	Vec3 Box, Direction{0, 1, 0};
	float Speed = 100, Spread = .3f, Gravity = 0, Drag = 0, Spin = 0;
	/// The maximum random start rotation, in degrees.
	float Tilt = 180;
	Color From{}, To{255, 255, 255, 0};
	bool IsLight = true;
};

/// A running particle system. The same seed gives the same particles.
class Particles {
public:
	explicit Particles(const ParticleStyle &style, Vec3 at = {}, unsigned seed = 1);

	void Restart();
	void Stop() { _isEmitting = false; }
	void Update(float seconds);
	/// True when emission has ended and no particle is alive.
	bool IsOver() const { return !_isEmitting && _grains.empty(); }

	/// The emitter's position.
	Vec3 At;
	const ParticleStyle &Style() const { return _style; }

	struct Grain {
		Vec3 At, Speed;
		float Age, Life, Turn, Spin;
	};
	const std::vector<Grain> &Grains() const { return _grains; }
	/// What a grain looks like at its age.
	float SizeOf(const Grain &grain) const;
	Color ColorOf(const Grain &grain) const;

	/// Draws in screen space, for UI effects.
	void Draw(Painter &painter, const Sprite &sprite) const;

private:
	void Emit();

	ParticleStyle _style;
	std::minstd_rand _random;
	std::vector<Grain> _grains;
	float _time = 0, _due = 0;
	bool _isEmitting = true;
};

} // namespace Tavro
