#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/Rows.h"

namespace Tavro {

/// What the player has just got, thing by thing.
class RewardPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// Takes any answer that brings something. `guide`: a line below the things.
	void Invalidate(const Gains &gains, const std::string &guide = "");
	/// Appends a slot for each currency that has grown.
	void HandleResourceChanges(const Protocol::ResourceChanges &changes);

	/// Holds a copy of the sample for each thing.
	Ref<Object> Content;
	Ref<RewardSlot> Prefab;
	Ref<TavroText> GuideMessage;

private:
	Rows<RewardSlot> _rewardItems;
};

} // namespace Tavro
