#pragma once

#include "Engine/Rendering/Picture.h"

namespace Tavro {

/// A figure's pose: feet, hands, wings and head are moved separately by warping the picture. Lengths are fractions of its height.
struct Posture {
	/// The offset forward and up, and how far the feet are lifted alternately.
	float Push = 0, Lift = 0, Step = 0;
	/// How far the head leans forward, the body sways sideways, and the hands reach forward and up.
	float Bend = 0, Sway = 0, Reach = 0, Raise = 0;
	/// The vertical stretch, the position of the wings, and the angle of a fall in degrees.
	float Stretch = 1, Flap = 0, Fall = 0;
};

/// A character on a stage: an upright picture that is lit from above.
struct Figure {
	/// From `PictureStore::Body`, and what `PictureStore::Icon` has as its outline.
	Sprite Body, Surrounding;
	/// The tints of its upper and of its lower part.
	Color Light{255, 255, 255}, Deep{178, 156, 190};
	/// How much of the body lies in the deep tint; at 0 all of it is light.
	static constexpr float UsualShadowThreshold = .5f;
	float ShadowThreshold = UsualShadowThreshold;
	Vec3 At;
	/// The picture's height, in stage units.
	float Height = 1.8f;
	/// 1 faces right, -1 faces left; values between them are a turn in progress.
	float Facing = 1;
	Tavro::Posture Posture;
	/// The amplitude of the wing beat: 1 is normal, 0 without wings.
	float Wings = 0;
	/// The ring on the ground below it; none where its alpha is 0.
	Color Ring{0, 0, 0, 0};
	/// The line around its body; none where its alpha is 0.
	Color Outline{0, 0, 0, 0};
	/// Light over the whole body: a hit, a spell.
	Color Flash{0, 0, 0, 0};
	float Alpha = 1, Brightness = 1;
	/// Burns away from the head down, from 0 to 1.
	float Dissolve = 0;
	Color DissolveColor{255, 140, 60};
	bool HasShadow = true;

	/// A point of the picture on the stage: x from -0.5 (behind) to 0.5 (in front), y from 0 (feet) to 1. Relative to
	/// `At`, as seen from the front.
	Vec2 Bent(float x, float y) const;
};

} // namespace Tavro
