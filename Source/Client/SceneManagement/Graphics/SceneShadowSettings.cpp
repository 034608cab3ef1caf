#include "SceneShadowSettings.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(SceneShadowSettings, Component, UseShadowSettings, ShadowDistance, CascadeCount, Cascade2Split, Cascade3Splits,
         Cascade4Splits)

/// The field that holds the end of a cascade; null where there is none.
static auto *FindSplit(auto &settings, int cascade)
{
	decltype(&settings.Cascade2Split)
	    const splits[3][3] = {{&settings.Cascade2Split},
	                          {&settings.Cascade3Splits.x, &settings.Cascade3Splits.y},
	                          {&settings.Cascade4Splits.x, &settings.Cascade4Splits.y, &settings.Cascade4Splits.z}};
	const int count = settings.CascadeCount;
	return cascade >= 1 && cascade < count && count <= 4 ? splits[count - 2][cascade - 1] : nullptr;
}

float SceneShadowSettings::SplitPercent(int cascade) const
{
	const float *split = FindSplit(*this, cascade);
	return split ? *split : 100;
}

void SceneShadowSettings::SetSplitPercent(int cascade, float percent)
{
	if(float *split = FindSplit(*this, cascade))
		*split = percent;
}

float SceneShadowSettings::SplitMetric(int cascade) const
{
	const float percent = SplitPercent(cascade) - (cascade > 1 ? SplitPercent(cascade - 1) : 0);
	return std::max(std::trunc(ShadowDistance * percent / 100 * 10) * .1f, .1f);
}

} // namespace Tavro
