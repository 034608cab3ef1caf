#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// The trails on which found items fly off: one for each item, chosen at random.
class AcquireItemEffect : public Component {
public:
	void Describe(Description &d) override;

	/// Lights that many distinct trails; all of them when there are fewer.
	void SetItemTrackEffectCount(int count);
	void ClearItemTrackEffects();
	/// Called by the effect's clip at its end.
	void OnAnimationFinish() { ClearItemTrackEffects(); }

	std::vector<Ref<Object>> itemTrackEffects;
};

} // namespace Tavro
