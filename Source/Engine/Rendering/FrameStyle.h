#pragma once

#include "Engine/Rendering/Pixels.h"

namespace Tavro {

/// How a panel or button is drawn: a nine-slice picture generated from these parameters.
struct FrameStyle {
	/// Corner radius and edge width, in units. `IsCut`: corners are bevelled, not round.
	float Corner = 16, Width = 3;
	/// How far the shadow reaches, the size of the gems on the corners.
	float Shadow = 0, Stud = 0;
	/// From 0 to 1: a shine on the upper half, a light from the edge inwards.
	float Gloss = 0, Glow = 0;
	bool IsCut = false;
	Color Top{40, 44, 58}, Bottom{22, 24, 34}, Light{210, 170, 100}, Dark{90, 62, 30};

	/// `scale`: pixels for each unit.
	Pixels Make(float scale) const;
	std::pair<int, int> Size(float scale) const;
	/// In units: the width of the border that is never stretched, and how far shadow and gems extend beyond the panel.
	float Border() const;
	float Overhang() const;
};

} // namespace Tavro
