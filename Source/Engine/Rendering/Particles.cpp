/*
 * Simulates short-lived grains and draws them as tinted, rotated squares. `Restart` clears the
 * state and emits the burst; `Update` then turns elapsed time into new grains through `_due`,
 * moves the living ones and erases the expired. All chance comes from `_random`, so the order of
 * its draws decides what a seed shows.
 */
#include "Engine/Rendering/Particles.h"

#include <algorithm>

namespace Tavro {

Particles::Particles(const ParticleStyle &style, Vec3 at, unsigned seed) : At(at), _style(style), _random(seed)
{
	Restart();
}

void Particles::Restart()
{
	// `_random` isn't seeded again, so a restart continues its sequence with different grains.
	_grains.clear();
	_time = _due = 0;
	_isEmitting = true;
	for(int i = 0; i < _style.Burst; ++i)
		Emit();
}

void Particles::Emit()
{
	auto chance = [this] { return std::uniform_real_distribution<float>(-1, 1)(_random); };
	const Vec3 anywhere{chance(), chance(), chance()};
	const Vec3 way = _style.Direction.Normalized() * (1 - _style.Spread) + anywhere * _style.Spread;
	const Vec3 from = At + _style.Box * Vec3{chance(), chance(), chance()} * .5f;
	const float pace = 1 + .4f * chance();
	_grains.push_back({from, way * (_style.Speed * pace), 0, _style.Life * (1 + .3f * chance()), _style.Tilt * chance(),
	                   _style.Spin * chance()});
}

void Particles::Update(float seconds)
{
	_time += seconds;
	// Without a duration, a style that has no rate ends at its first update and leaves only the
	// burst.
	if(_style.Duration > 0 ? _time >= _style.Duration : _style.Rate <= 0)
		_isEmitting = false;
	if(_isEmitting) {
		// Cap the backlog, so that a long pause causes no burst.
		_due = std::min(_due + seconds * _style.Rate, 200.f);
		// The fraction waits for the next update: 2.5 due emits two grains and keeps 0.5.
		for(; _due >= 1; --_due)
			Emit();
	}
	// Strong drag over a long step would otherwise give a negative factor and reverse the speed.
	const float left = std::max(0.f, 1 - _style.Drag * seconds);
	for(Grain &grain : _grains) {
		grain.Speed = grain.Speed * left;
		grain.Speed.y -= _style.Gravity * seconds;
		grain.At += grain.Speed * seconds;
		grain.Turn += grain.Spin * seconds;
		grain.Age += seconds;
	}
	// What remains has an age below its life, so the ratio in `SizeOf` and `ColorOf` stays below
	// 1.
	std::erase_if(_grains, [](const Grain &grain) { return grain.Age >= grain.Life; });
}

float Particles::SizeOf(const Grain &grain) const
{
	return _style.SizeFrom + (_style.SizeTo - _style.SizeFrom) * grain.Age / grain.Life;
}

Color Particles::ColorOf(const Grain &grain) const
{
	// Nothing pops up: the first tenth of a life fades in.
	const float t = grain.Age / grain.Life;
	return _style.From.Mix(_style.To, t).Fade(std::min(1.f, t * 10));
}

void Particles::Draw(Painter &painter, const Sprite &sprite) const
{
	Painter::Scope scope(painter);
	scope->IsLight = _style.IsLight;
	for(const Grain &grain : _grains) {
		const float half = SizeOf(grain) / 2, angle = grain.Turn * .0174533f, c = std::cos(angle) * half,
		            s = std::sin(angle) * half;
		const Vec2 at = grain.At.Flat();
		const Color color = ColorOf(grain);
		painter.Quad(sprite,
		             {at + Vec2{-c - s, c - s}, at + Vec2{c - s, c + s}, at + Vec2{-c + s, -c - s}, at + Vec2{c + s, -c + s}},
		             {color, color, color, color});
	}
}

} // namespace Tavro
