#include "RewardTrack.h"

#include "Client/Managers/RedDotManager.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Client/UI/Rewards/RewardDetailPopup.h"
#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/Popups.h"
#include "Engine/UI/RecyclingList.h"
#include "Rules/Tracks.h"

namespace Tavro {

DESCRIBE(MissionRewardSlot, Component, RewardItem, CheckMark, DimmedCover, SelectFrame, RedDot, ClickSlot)
DESCRIBE(MissionRewardElem, Component, BGShade, Lock, ProgressSlider, GaugeMax, RewardLeft, RewardRight, MaxValue, MedalProgress,
         MedalProgressEmpty, OnClickLeftReward, OnClickRightReward)
DESCRIBE(RewardTrack, Component, InfiniteScrollController, NoRewardMessage, ReceiveAllButton, PurchaseButton, LockImage, Price,
         OnReceiveAll, OnPurchase)

void MissionRewardSlot::Invalidate(uint64_t rewardUid, bool available, bool received)
{
	_itemUid = rewardUid;
	_available = available && !received;
	Interactive = true;
	RewardItem.If([this](RewardSlot &slot) {
		slot.SetCallback({this, [this] { OnClick(); }});
		slot.Invalidate(_itemUid);
	});
	for(const Ref<Image> &mark : {DimmedCover, CheckMark})
		SetActive(mark, available && received);
	for(const Ref<Image> &mark : {SelectFrame, RedDot})
		SetActive(mark, _available);
}

void MissionRewardSlot::OnClick()
{
	if(!Interactive)
		return;
	if(_available)
		ClickSlot.Fire(*this);
	else
		ShowDetail();
}

void MissionRewardSlot::ShowDetail() const
{
	PopUp<RewardDetailPopup>(_itemUid);
}

void MissionRewardElem::Invalidate(const TrackStep &step, RewardTrack &track)
{
	_step = step;
	_track = track;
	const bool isReached = !step.Dummy && track.Reached() >= step.Goal;
	SetActive(MedalProgress, !step.Dummy);
	SetActive(MedalProgressEmpty, step.Dummy);
	SetActive(BGShade, !step.Dummy && !isReached);
	SetActive(GaugeMax, isReached);
	SetActive(Lock, step.SpecialRewardUid && !track.IsOwned());
	SetText(MaxValue, step.Dummy ? "" : TavroString::NumberFormat(step.Goal));
	ProgressSlider.If([&](Image &gauge) {
		gauge.Amount = step.Dummy ? 0 : GetTrackGauge(track.Reached(), step.PrevGoal, step.Goal, step.NextGoal);
	});
	SetActive(RewardLeft, step.GeneralRewardUid);
	SetActive(RewardRight, step.SpecialRewardUid);
	if(step.GeneralRewardUid)
		Fill(RewardLeft, step.GeneralRewardUid, isReached, step.GeneralRewardReceived);
	if(step.SpecialRewardUid)
		Fill(RewardRight, step.SpecialRewardUid, isReached, step.SpecialRewardReceived);
}

void MissionRewardElem::OnClickLeftReward()
{
	_track.If([this](RewardTrack &track) { track.Claim(_step, false); });
}

void MissionRewardElem::OnClickRightReward()
{
	if(_track && _track->IsOwned())
		_track->Claim(_step, true);
	else
		RewardRight->ShowDetail();
}

void RewardTrack::OnCreate()
{
	if(InfiniteScrollController)
		InfiniteScrollController->FillRow = {this, [this](int index, Object &row) { OnFillScrollView(index, row); }};
}

void RewardTrack::OnFillScrollView(int index, Object &row)
{
	const auto elem = row.Get<MissionRewardElem>();
	const bool isListed = size_t(index) < _cells.size();
	row.SetActive(isListed && elem);
	if(!isListed)
		TavroLog::LogError("Invalid Mission Cell Index {0}", index);
	else if(!elem)
		TavroLog::LogError("Invalid {0} Object for Index {1}", RowClassName(), index);
	else
		elem->Invalidate(_cells[index], *this);
}

void RewardTrack::ShowSteps(std::vector<TrackStep> steps, uint32_t reached, bool isOwned, std::optional<int> lead)
{
	_cells = std::move(steps);
	_reached = reached;
	_isOwned = isOwned;
	_countReward = _countSpecialReward = 0;
	std::optional<int> focus;
	for(size_t i = 0; i < _cells.size(); ++i) {
		TrackStep &step = _cells[i];
		step.PrevGoal = i ? _cells[i - 1].Goal : 0;
		step.NextGoal = i + 1 < _cells.size() ? _cells[i + 1].Goal : 0;
		if(reached >= step.Goal) {
			_countReward += step.GeneralRewardUid && !step.GeneralRewardReceived;
			_countSpecialReward += isOwned && step.SpecialRewardUid && !step.SpecialRewardReceived;
		}
		if(!focus && (reached < step.Goal || _countReward || _countSpecialReward))
			focus = std::max(int(i) - lead.value_or(0), 0);
	}
	SetActive(NoRewardMessage, _cells.empty());
	SetActive(ReceiveAllButton, _countReward || _countSpecialReward);
	SetActive(LockImage, !isOwned);
	if(!_cells.empty())
		_cells.push_back({.Dummy = true});
	InfiniteScrollController.If([&](RecyclingList &list) { list.Show(int(_cells.size()), lead ? focus.value_or(0) : -1); });
}

void RewardTrack::ShowOffer(const std::optional<std::string> &price)
{
	SetActive(PurchaseButton, price && !_isOwned);
	SetText(Price, price.value_or(""));
}

void RewardTrack::ShowClaimed(const Gains &gains, bool hasGeneral, bool hasSpecial)
{
	if(!hasGeneral)
		Toast("lang.toast.league.reward.get");
	else if(const auto popup = PopUp<ItemAcquirementPopup>(gains); popup && hasSpecial)
		popup->SetOneLineGuideText(Lang("lang.mission.desc.reward.mailbox"));
	if(hasSpecial)
		RedDotManager::Instance()->ForceCheckMail();
}

} // namespace Tavro
