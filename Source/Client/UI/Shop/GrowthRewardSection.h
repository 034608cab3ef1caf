#pragma once

#include "Client/UI/Missions/RewardTrack.h"

namespace Tavro {

/// The rewards of one growth package, level by level: a page of the package shop.
class GrowthRewardSection : public RewardTrack {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	void Invalidate(uint64_t packageUid) { Draw(packageUid, 2); }
	void OnElemUpdated() { Invalidate(_growthSpecUid); }
	void Claim(const TrackStep &step, bool isSpecial) override;
	void OnReceiveAll() override;
	void OnPurchase() override;

	Ref<TavroText> LevelCount;

private:
	const char *RowClassName() const override { return "LevelGrowthRewardElem"; }
	void FollowLevel();
	void Draw(uint64_t packageUid, std::optional<int> lead);

	uint64_t _growthSpecUid = 0;
};

/// The row of a growth package, under a name of its own for the templates.
class LevelGrowthRewardElem : public MissionRewardElem {
public:
	void Describe(Description &d) override;
};

} // namespace Tavro
