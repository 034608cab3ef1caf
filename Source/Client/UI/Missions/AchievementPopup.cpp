#include "AchievementPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Engine/UI/RecyclingList.h"
#include "Engine/UI/Slider.h"
#include "Utils/Find.h"

#include <protocol.pb.h>

namespace Tavro {

using GameData::AchievementInfoSpec;

DESCRIBE(AchievementProgress, Component, Progress, Caption, CaptionComplete, FullCover)
DESCRIBE(AchievementElem, Component, Title, Count, CompleteTag, SelectFrame, RedDot, CheckMark, Cover, BlueGem, Progress,
         OnReceive)
DESCRIBE(AchievementPopup, TavroPopup, NoMainMessage, ReceiveAll, InfiniteScroll, OnReceiveAll, OnReceiveAllDisabled,
         OnInfoButton)

static std::string Grouped(uint32_t number)
{
	return number ? TavroString::NumberFormat(number) : "0";
}

void AchievementProgress::Invalidate(uint32_t count, uint32_t goal)
{
	const bool isFull = count >= goal, isPraised = isFull && CaptionComplete;
	Progress.If([=](Slider &bar) { bar.SetValue(isFull ? 1 : float(count) / float(goal)); });
	SetText(isPraised ? CaptionComplete : Caption, Grouped(count) + "/" + Grouped(goal));
	SetActive(Caption, !isPraised);
	SetActive(CaptionComplete, isPraised);
	SetActive(FullCover, isFull);
}

static std::string GetTitle(const AchievementInfoSpec &spec, uint32_t goal)
{
	if(const auto text = TavroString::TryFormat(spec.Desc(), Grouped(goal)))
		return *text;
	TavroLog::LogError("[Mission] Invalid Desc : {0}", spec.Uid());
	return spec.Desc();
}

void AchievementElem::Invalidate(const AchievementInfo &info, OnClaim callback)
{
	_achievement = info.Achievement;
	_callback = std::move(callback);
	const AchievementStep step = GetStep(*_achievement);
	Show(info.Spec ? GetTitle(*info.Spec, step.Goal) : "", step, _achievement->Count());
}

void AchievementElem::Invalidate(const AchievementInfoSpec &spec)
{
	_achievement = nullptr;
	const AchievementStep step{.Goal = At(spec.AchieveCounts(), 0), .RewardGems = At(spec.AchieveRewards(), 0)};
	Show(GetTitle(spec, step.Goal) + (spec.AchieveCounts().size() > 1 ? " I" : ""), step, 0);
}

void AchievementElem::Show(const std::string &title, const AchievementStep &step, uint32_t count)
{
	_state = step.State;
	const bool isDue = _state == AchievementState::Reward, isDone = _state == AchievementState::Complete;
	SetText(Title, title);
	SetText(Count, Grouped(step.RewardGems));
	Fill(Progress, count, step.Goal);
	SetColor(BlueGem, Color().Fade(isDue ? 1 : .5f));
	SetActive(SelectFrame, isDue);
	SetActive(RedDot, isDue);
	SetActive(CheckMark, isDone);
	SetActive(CompleteTag, isDone);
	SetActive(Cover, isDone || _state == AchievementState::None);
}

void AchievementElem::OnReceive()
{
	if(_state == AchievementState::Reward)
		_callback(*_achievement);
	else
		Toast(_state == AchievementState::Complete ? "lang.toast.achievement.reward.get.already"
		                                           : "lang.toast.achievement.reward.get.none");
}

void AchievementPopup::OnCreate()
{
	TavroPopup::OnCreate();
	if(InfiniteScroll)
		InfiniteScroll->FillRow = {this, [this](int index, Object &row) { FillRow(index, row); }};
	UserManager::Instance()->OnAchievementUpdated.Add({this, [this] { OnElemReceive(); }});
}

void AchievementPopup::OnElemReceive()
{
	InfiniteScroll.If([](RecyclingList &list) { list.Refresh(); });
	ShowReceiveAll();
}

void AchievementPopup::Invalidate()
{
	const UserManager &user = *UserManager::Instance();
	const auto addBegun = [&](bool isComplete) {
		for(const auto &info : user.Achievements)
			if(info->Spec && (info->State == AchievementState::Complete) == isComplete &&
			   user.GetAchievement(info->Spec->Uid()) == info)
				_achievementCells.push_back(info->Spec);
	};
	_achievementCells.clear();
	addBegun(false);
	for(const AchievementInfoSpec *spec : GameDataManager::GetDataList<AchievementInfoSpec>())
		if(!user.GetAchievement(spec->Uid()))
			_achievementCells.push_back(spec);
	addBegun(true);
	SetActive(NoMainMessage, false);
	InfiniteScroll.If([this](RecyclingList &list) { list.Show(int(_achievementCells.size()), 0); });
	ShowReceiveAll();
}

void AchievementPopup::FillRow(int index, Object &row)
{
	const auto elem = row.Get<AchievementElem>();
	const bool isListed = size_t(index) < _achievementCells.size();
	row.SetActive(isListed && elem);
	if(!isListed)
		return TavroLog::LogError("Invalid Achievement Cell Index {0}", index);
	if(!elem)
		return TavroLog::LogError("Invalid AchievementElem Object for Index {0}", index);
	const AchievementInfoSpec &spec = *_achievementCells[index];
	if(const auto info = UserManager::Instance()->GetAchievement(spec.Uid()))
		elem->Invalidate(*info, {this, [this](const DBAchievement &achievement) { Claim(achievement.Dbid()); }});
	else
		elem->Invalidate(spec);
}

void AchievementPopup::ShowReceiveAll()
{
	SetInteractable(ReceiveAll, UserManager::Instance()->AchievementRewardAvailable);
}

void AchievementPopup::Claim(const std::string &achievementId)
{
	auto request = OwnRequest<Protocol::ReqAchievementReward>();
	request.SetAchievementId(achievementId);
	request.SetRewardAll(achievementId.empty());
	_claim.Send(request, [this, isAll = request.RewardAll()](const Protocol::ResAchievementReward &answer) {
		UIManager::Instance()->ShowToastPopup(answer.ResourceChange());
		if(isAll)
			Invalidate();
	});
}

void AchievementPopup::OnReceiveAllDisabled()
{
	Toast("lang.toast.achievement.reward.get.none");
}

void AchievementPopup::OnInfoButton()
{
	ShowHelp("lang.achievements.desc.info");
}

} // namespace Tavro
