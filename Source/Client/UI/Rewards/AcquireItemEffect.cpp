/*
 * Lights a given number of track effects, chosen at random, after putting out all that were lit
 * before.
 */
#include "AcquireItemEffect.h"

#include "Client/UI/Screens/Fill.h"
#include "Utils/TavroRandom.h"

namespace Tavro {

DESCRIBE(AcquireItemEffect, Component, itemTrackEffects, SetItemTrackEffectCount, OnAnimationFinish)

void AcquireItemEffect::SetItemTrackEffectCount(int count)
{
	ClearItemTrackEffects();
	// Drawn from a copy, and each chosen effect is removed from it, so none is picked twice. A
	// count of 5 with three effects lights all three.
	std::vector<Ref<Object>> dark = itemTrackEffects;
	for(; count > 0 && !dark.empty(); --count) {
		const auto chosen = dark.begin() + TavroRandom::Range(0, int(dark.size()));
		SetActive(*chosen, true);
		dark.erase(chosen);
	}
}

void AcquireItemEffect::ClearItemTrackEffects()
{
	for(const Ref<Object> &effect : itemTrackEffects)
		SetActive(effect, false);
}

} // namespace Tavro
