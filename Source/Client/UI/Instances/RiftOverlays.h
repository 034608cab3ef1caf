#pragma once

#include "Client/UI/Combat/UnitContinuousGroup.h"

namespace Tavro {

// What a fight in a rift shows of the others, who fight the same boss each on their own.

/// What each member who has entered gives to all.
class RiftBuffView : public TavroView {
public:
	void Describe(Description &d) override;

	/// Empties it.
	void Invalidate() override;
	/// What is shown once stays.
	void SetBuffList(const std::vector<uint64_t> &buffs);
	void OnClickContinuous(int index);

	std::vector<Ref<UnitContinuous>> RiftBuffs;

private:
	std::vector<uint64_t> _currentBuffList;
};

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

/// Somebody has stepped through the rift.
class RiftJoinView : public TavroView {
public:
	void Describe(Description &d) override;
	using TavroView::Invalidate;
	void Invalidate(const std::string &mainMessage, const std::string &subMessage);

	Ref<TavroText> MainMessage, SubMessage;
	Ref<ClipPlayer> ShowAnimation;
};

} // namespace Tavro
