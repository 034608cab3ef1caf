#pragma once

#include "Client/UI/Combat/UnitContinuousGroup.h"

namespace Tavro {

/// How much another member has dealt, for a moment.
class RiftPartyDamageElem : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(const std::string &characterId, int64_t damage);
	void Hide() { Owner().SetActive(false); }

	Ref<TavroImage> Portrait;
	Ref<TavroText> Damage;
	Ref<ClipPlayer> ShowEffect;
};

class RiftPartyDamageSection : public Component {
public:
	void Describe(Description &d) override;
	/// Dropped while all rows are taken.
	void Invalidate(const std::string &characterId, int64_t damage);
	void Hide();

	std::vector<Ref<RiftPartyDamageElem>> PartyElem;
};

} // namespace Tavro
