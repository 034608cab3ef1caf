#include "Engine/Rendering/Figure.h"

#include <algorithm>
#include <initializer_list>
#include <numbers>

namespace Tavro {

namespace {

const float Round = 2 * std::numbers::pi_v<float>;

struct Key {
	float Time, Value;
};

/// Smoothly through all keys.
float Through(float t, std::initializer_list<Key> keys)
{
	const Key *last = keys.begin();
	for(const Key &key : keys) {
		if(t < key.Time && &key != last) {
			const float share = (t - last->Time) / (key.Time - last->Time);
			return last->Value + (key.Value - last->Value) * share * share * (3 - 2 * share);
		}
		if(t < key.Time)
			break;
		last = &key;
	}
	return last->Value;
}

} // namespace

Posture Posture::Of(Act act, float time)
{
	const float t = act == Act::Die || act == Act::Attack || act == Act::Hit || act == Act::Cast ? std::clamp(time, 0.f, 1.f)
	                                                                                             : time - std::floor(time);
	const float wave = std::sin(t * Round), half = std::abs(std::sin(t * Round / 2));
	switch(act) {
	case Act::Idle:
		return {.Bend = .02f * wave, .Stretch = 1 + .016f * wave, .Flap = wave};
	case Act::Move:
		return {
		    .Lift = .035f * std::abs(wave), .Step = wave, .Bend = .09f, .Sway = .02f * wave, .Reach = .05f * wave, .Flap = wave};
	case Act::Attack:
		return {.Push = Through(t, {{0, 0}, {.25f, -.08f}, {.45f, .38f}, {.6f, .34f}, {1, 0}}),
		        .Lift = Through(t, {{.2f, 0}, {.36f, .07f}, {.46f, 0}}),
		        .Bend = Through(t, {{0, 0}, {.28f, -.14f}, {.45f, .2f}, {.65f, .16f}, {1, 0}}),
		        .Reach = Through(t, {{.2f, -.05f}, {.45f, .22f}, {.6f, .16f}, {1, 0}}),
		        .Raise = Through(t, {{0, 0}, {.28f, .14f}, {.45f, -.06f}, {1, 0}}),
		        .Stretch = Through(t, {{0, 1}, {.25f, .94f}, {.42f, 1.07f}, {.55f, .97f}, {1, 1}}),
		        .Flap = Through(t, {{0, 0}, {.28f, 1}, {.45f, -1}, {1, 0}})};
	case Act::Cast:
		return {.Lift = Through(t, {{0, 0}, {.35f, .06f}, {.75f, .07f}, {1, 0}}),
		        .Bend = Through(t, {{0, 0}, {.3f, -.07f}, {.7f, -.05f}, {.8f, .1f}, {1, 0}}),
		        .Sway = .015f * std::sin(t * Round * 4) * Through(t, {{.1f, 0}, {.3f, 1}, {.7f, 1}, {.8f, 0}}),
		        .Reach = Through(t, {{.7f, 0}, {.82f, .12f}, {1, 0}}),
		        .Raise = Through(t, {{0, 0}, {.3f, .13f}, {.7f, .15f}, {.85f, 0}}),
		        .Stretch = Through(t, {{0, 1}, {.3f, 1.06f}, {.7f, 1.07f}, {.82f, .97f}, {1, 1}}),
		        .Flap = Through(t, {{0, 0}, {.4f, 1}, {.75f, 1}, {1, 0}})};
	case Act::Hit:
		return {.Push = Through(t, {{0, 0}, {.2f, -.13f}, {1, 0}}),
		        .Bend = Through(t, {{0, 0}, {.16f, -.2f}, {.5f, .04f}, {1, 0}}),
		        .Stretch = Through(t, {{0, 1}, {.15f, .91f}, {.45f, 1.03f}, {1, 1}}),
		        .Flap = Through(t, {{0, 0}, {.2f, .8f}, {1, 0}})};
	case Act::Stun:
		return {.Bend = .1f + .05f * std::cos(t * Round), .Sway = .05f * wave, .Raise = -.06f, .Stretch = .96f, .Flap = -.7f};
	case Act::Win:
		return {.Lift = .14f * half,
		        .Bend = -.03f,
		        .Sway = .02f * wave,
		        .Raise = .08f * half,
		        .Stretch = .95f + .1f * half,
		        .Flap = wave};
	case Act::Die:
		return {.Push = Through(t, {{0, 0}, {1, -.1f}}),
		        .Lift = Through(t, {{0, 0}, {.15f, .05f}, {.4f, 0}}),
		        .Bend = Through(t, {{0, 0}, {.2f, -.12f}, {.6f, .06f}, {1, 0}}),
		        .Flap = -Through(t, {{0, 0}, {1, 1}}),
		        .Fall = Through(t, {{.1f, 0}, {.62f, 84}, {.74f, 76}, {.88f, 84}})};
	}
	return {};
}

Posture Posture::Mix(const Posture &to, float t) const
{
	auto mix = [t](float a, float b) { return a + (b - a) * t; };
	return {mix(Push, to.Push),   mix(Lift, to.Lift),   mix(Step, to.Step),       mix(Bend, to.Bend), mix(Sway, to.Sway),
	        mix(Reach, to.Reach), mix(Raise, to.Raise), mix(Stretch, to.Stretch), mix(Flap, to.Flap), mix(Fall, to.Fall)};
}

Vec2 Figure::Bent(float x, float y) const
{
	const Tavro::Posture &p = Posture;
	// Hands are what is in front and between hip and head; feet are the lower third, one on each side.
	const float front = std::clamp(x * 3, 0.f, 1.f), hands = front * std::clamp(1.6f - std::abs(y - .6f) * 3, 0.f, 1.f);
	const float feet = std::clamp(1 - y * 2.8f, 0.f, 1.f), side = x > 0 ? 1.f : -1.f, out = std::abs(x) * 2;
	Vec2 at{x / std::sqrt(p.Stretch), y * p.Stretch};
	at.x += p.Bend * y * y + p.Sway * std::sin(y * 3) + p.Reach * hands - .05f * p.Step * side * feet;
	at.y += p.Raise * hands + .07f * std::max(0.f, p.Step * side) * feet;
	if(Wings > 0) {
		const float spread = out * out * std::clamp(y * 2, 0.f, 1.f);
		at.y += .12f * Wings * p.Flap * spread;
		at.x *= 1 - .04f * Wings * std::abs(p.Flap) * spread;
	}
	const float angle = p.Fall * Round / 360, c = std::cos(angle), s = std::sin(angle);
	at = {at.x * c - at.y * s, at.x * s + at.y * c};
	// Something that lies is seen from above: it is thinner than it was high.
	at.y *= 1 - .35f * std::min(1.f, std::abs(s));
	return Vec2{(at.x + p.Push) * Facing, at.y + p.Lift} * Height;
}

} // namespace Tavro
