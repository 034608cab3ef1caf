#pragma once

#include "Client/UI/Combat/Results/AdventureRewardPopup.h"

namespace Tavro {

namespace Protocol {
class ResArenaFinishBattle;
}
class ItemAcquirementPage;

/// How a duel has ended, what it has done to the player's points, and what it has brought.
class ArenaRewardPopup : public AdventureRewardPopup {
public:
	void Describe(Description &d) override;

	using AdventureRewardPopup::Invalidate;
	void Invalidate(const Protocol::ResArenaFinishBattle &answer, bool victory, int rpDelta);
	void OnClickExitButton();

	Ref<Tavro::ItemAcquirementPage> ItemAcquirementPage;
};

} // namespace Tavro
