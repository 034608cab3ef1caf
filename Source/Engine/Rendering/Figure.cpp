#include "Engine/Rendering/Figure.h"

#include <algorithm>
#include <numbers>

namespace Tavro {

static const float Round = 2 * std::numbers::pi_v<float>;

Vec2 Figure::Bent(float x, float y) const
{
	const Tavro::Posture &p = Posture;
	// Hands are what is in front and between hip and head; feet are the lower third, one on each side.
	const float front = Clamp(x * 3), hands = front * Clamp(1.6f - std::abs(y - .6f) * 3);
	const float feet = Clamp(1 - y * 2.8f), side = x > 0 ? 1.f : -1.f, out = std::abs(x) * 2;
	Vec2 at{x / std::sqrt(p.Stretch), y * p.Stretch};
	at.x += p.Bend * y * y + p.Sway * std::sin(y * 3) + p.Reach * hands - .05f * p.Step * side * feet;
	at.y += p.Raise * hands + .07f * std::max(0.f, p.Step * side) * feet;
	if(Wings > 0) {
		const float spread = out * out * Clamp(y * 2);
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
