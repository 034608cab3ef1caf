#pragma once

#include "Engine/Rendering/Picture.h"

#include <algorithm>
#include <cmath>

namespace Tavro {

/// The render settings of all stages. A scene sets them, and they last until the next scene does.
struct RenderSettings {
	/// Figures further from the camera cast no shadow.
	float ShadowDistance = INFINITY;
	/// Stored only: a cast shadow is one flat picture. The splits are shares of the shadow distance.
	int CascadeCount = 1;
	float Cascade2Split = .25f;
	Vec3 Cascade4Split{.067f, .2f, .467f};
	float CharacterBrightness = 1;
	bool CloudOn = false;
	/// How far the clouds have moved with the ground, in widths of their pattern.
	float CloudGroundOffset = 0;
	/// The tint that a `Volume` lays over sky and ground, as strong as its alpha.
	Color Atmosphere{0, 0, 0, 0};
};

/// The shadows of clouds: a pattern that repeats over the ground.
struct CloudShadows {
	/// None where its alpha is 0.
	Color Tint{0, 0, 0, 0};
	/// Repeats per unit of the stage.
	float Scale = .1f;
	Vec2 Offset;
	/// The density, from 0 to 1, at which a shadow begins, and the width of its edge.
	float Threshold = .5f, Smooth = .25f;

	/// How much of the tint lies on a point of the ground, from 0 to 1.
	float CoverAt(Vec3 at) const
	{
		const Vec2 angle = (Vec2{at.x, at.z} * Scale + Offset) * 6.2832f;
		const float density = .5f + .25f * (std::sin(angle.x + std::sin(angle.y * .7f)) + std::sin(angle.y + angle.x * .4f));
		return Clamp((density - Threshold) / std::max(Smooth, .01f));
	}
};

} // namespace Tavro
