#pragma once

#include "Engine/Rendering/Painter.h"

#include <random>

namespace Tavro {

/// What a cloud of small pictures does: sparks, dust, embers, snow.
struct ParticleStyle {
	std::string Icon;
	/// How many there are at once at the start, and how many come each second for how long (0: for ever).
	int Burst = 0;
	float Rate = 0, Duration = 0;
	/// The life of one, in seconds.
	float Life = 1;
	/// Sizes, speeds and lengths in units: of the screen, or of the space when they live on a stage.
	float SizeFrom = 20, SizeTo = 0;
	/// They start in a box around the middle and go this way, each a bit elsewhere by `Spread` (0: all alike, 1: anywhere).
	Vec3 Box, Direction{0, 1, 0};
	float Speed = 100, Spread = .3f, Gravity = 0, Drag = 0, Spin = 0;
	/// Up to so many degrees they stand askew at the start.
	float Tilt = 180;
	Color From{}, To{255, 255, 255, 0};
	bool IsLight = true;
};

/// One such cloud on its way. The same seed gives the same cloud.
class Particles {
public:
	explicit Particles(const ParticleStyle &style, Vec3 at = {}, unsigned seed = 1);

	void Restart();
	void Stop() { _isEmitting = false; }
	void Update(float seconds);
	/// Nothing flies any more and nothing will come.
	bool IsOver() const { return !_isEmitting && _grains.empty(); }

	/// Where new ones start.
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

	/// On the screen itself, as effects of the interface are.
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
