#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Rewards/RewardVfxInfo.h"

namespace Tavro {

/// Rewards fly to where they are counted. It lies over everything, lets all touches through, and goes by itself.
class RewardVfxPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	void Init() { _rewardVfxInfos.clear(); }
	void AddRewardVfxInfo(RewardVfxInfo info, const Ref<Object> &targetAnchor);
	/// Launches all projectiles.
	void Invalidate() override;
	void ShowRewardVfx(const Ref<Object> &startAnchor, const Ref<Object> &targetAnchor, uint32_t count);
	void ClosePopup();

	/// After the last one has arrived.
	static constexpr float CloseDelay = 2;

private:
	void OnFinishRewardVfx(Vec3 targetPosition);
	void ShowGlow(const char *path, Vec3 position);

	std::vector<RewardVfxInfo> _rewardVfxInfos;
	int _movingCount = 0, _finishCount = 0;
};

} // namespace Tavro
