#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// How the shadow distance is split into cascades, at one graphic quality.
class SceneShadowSettings : public Component {
public:
	void Describe(Description &d) override;

	bool UseShadowSettings = false;
	/// For the metric values only.
	float ShadowDistance = 0;
	int CascadeCount = 1;
	/// In percent of the shadow distance.
	float Cascade2Split = 25;
	Vec2 Cascade3Splits{10, 30};
	Vec3 Cascade4Splits{6.7f, 20, 46.7f};

	/// Where a cascade, counted from 1, ends; 100 for the last one and beyond.
	float SplitPercent(int cascade) const;
	/// Does nothing for the last cascade and beyond.
	void SetSplitPercent(int cascade, float percent);
	/// The length of a cascade, cut to tenths of a unit; at least one tenth.
	float SplitMetric(int cascade) const;
};

} // namespace Tavro
