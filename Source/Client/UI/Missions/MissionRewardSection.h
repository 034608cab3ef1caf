#pragma once

#include "Client/UI/Missions/RewardTrack.h"

namespace Tavro {

/// What the medals of a season are worth. Its second rewards come with the season's pass.
class MissionRewardSection : public RewardTrack {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	/// `callback` runs after each claim.
	void Invalidate(Callback<> callback);
	void Claim(const TrackStep &step, bool isSpecial) override;
	void OnReceiveAll() override;
	void OnPurchase() override;

	Ref<TavroText> MedalCount, ExpireInformation;

private:
	void Draw();
	void OnElemUpdated();
	void OnMissionUpdate();
	void OnClaimed(const std::string &season, const Gains &gains, bool hasGeneral, bool hasSpecial);

	Callback<> _callback;
	/// The id of the season that is shown.
	std::string _season;
};

} // namespace Tavro
