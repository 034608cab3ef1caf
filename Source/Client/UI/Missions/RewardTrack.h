#pragma once

#include "Client/UI/Screens/Errand.h"
#include "Engine/Objects/Binding.h"
#include "Engine/Objects/Object.h"

// A reward track: steps with a free and a paid reward each. One track follows the season's medals, others the character's level.

namespace Tavro {

class Gains;
class Image;
class RecyclingList;
class RewardSlot;
class TavroText;

/// One step as its row shows it.
struct TrackStep {
	uint64_t Uid = 0;
	/// The progress that this step and its neighbours require; 0 where there is no neighbour.
	uint32_t Goal = 0, PrevGoal = 0, NextGoal = 0;
	/// 0 for no reward.
	uint64_t GeneralRewardUid = 0, SpecialRewardUid = 0;
	bool GeneralRewardReceived = false, SpecialRewardReceived = false;
	/// The empty row that closes the track.
	bool Dummy = false;
};

/// A reward of a step. A touch takes it when it is due, and tells about it otherwise.
class MissionRewardSlot : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(uint64_t rewardUid, bool available, bool received);
	void OnClick();
	void ShowDetail() const;

	Ref<RewardSlot> RewardItem;
	Ref<Image> CheckMark, DimmedCover, SelectFrame, RedDot;
	BoundEvent<> ClickSlot;
	bool Interactive = true;

private:
	uint64_t _itemUid = 0;
	bool _available = false;
};

class RewardTrack;

/// The row of a step: its two rewards, and between them a piece of the gauge that runs through all rows.
class MissionRewardElem : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(const TrackStep &step, RewardTrack &track);
	void OnClickLeftReward();
	void OnClickRightReward();

	Ref<Image> BGShade, Lock, ProgressSlider, GaugeMax;
	Ref<MissionRewardSlot> RewardLeft, RewardRight;
	Ref<TavroText> MaxValue;
	Ref<Object> MedalProgress, MedalProgressEmpty;

private:
	TrackStep _step;
	Ref<RewardTrack> _track;
};

/// The list of the steps, and the buttons that buy the second rewards and take all that is due. A subclass says what its steps
/// are and how the server is asked for them.
class RewardTrack : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	/// The player's progress, and whether the second rewards are bought.
	uint32_t Reached() const { return _reached; }
	bool IsOwned() const { return _isOwned; }
	virtual void Claim(const TrackStep &step, bool isSpecial) = 0;
	virtual void OnReceiveAll() = 0;
	virtual void OnPurchase() = 0;

	Ref<RecyclingList> InfiniteScrollController;
	Ref<Object> NoRewardMessage, ReceiveAllButton, PurchaseButton, LockImage;
	Ref<TavroText> Price;

protected:
	/// The list opens `lead` rows above the first step that is due or still ahead; without `lead`, it stays where it is.
	void ShowSteps(std::vector<TrackStep> steps, uint32_t reached, bool isOwned, std::optional<int> lead);
	/// Without a price the buy button is hidden.
	void ShowOffer(const std::optional<std::string> &price);
	/// Tells what a claim has brought: general rewards are in the answer, special ones in the mail.
	static void ShowClaimed(const Gains &gains, bool hasGeneral, bool hasSpecial);

	Errand _claim;
	/// The numbers of rewards that can be taken now.
	int _countReward = 0, _countSpecialReward = 0;

private:
	void OnFillScrollView(int index, Object &row);
	/// Names the rows in the log.
	virtual const char *RowClassName() const { return "MissionRewardElem"; }

	std::vector<TrackStep> _cells;
	uint32_t _reached = 0;
	bool _isOwned = false;
};

} // namespace Tavro
