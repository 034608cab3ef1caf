#pragma once

#include "Client/UI/Combat/Results/AdventureRewardPopup.h"

namespace Tavro {

namespace Protocol {
class ResInstanceFinish;
class ResInstanceRiftFinish;
class ResInstanceWorldBossFinish;
} // namespace Protocol
class ItemAcquirementPage;
class RiftRankView;
class WorldBossScoreView;

/// The result and rewards of a fight outside the adventure. Only its own buttons close it, since they lead back to the map.
class InstanceRewardPopup : public AdventureRewardPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	using AdventureRewardPopup::Invalidate;
	void Invalidate(const Protocol::ResInstanceFinish &resInstanceFinish, bool isVictory);
	/// Nobody wins or loses against the world boss: there is a score.
	void Invalidate(const Protocol::ResInstanceWorldBossFinish &resFinish, bool isVictory, int64_t totalDamageScore);
	/// A rift that still stands is no defeat.
	void Invalidate(const Protocol::ResInstanceRiftFinish &resFinish, bool isVictory);
	void OnClickExitButton();
	void OnClickTimelineButton();

	Ref<Tavro::ItemAcquirementPage> ItemAcquirementPage;
	Ref<TavroView> CombatFinishView;
	Ref<Tavro::WorldBossScoreView> WorldBossScoreView;
	Ref<Tavro::RiftRankView> RiftRankView;

private:
	void ShowFinishView(bool show);
};

} // namespace Tavro
