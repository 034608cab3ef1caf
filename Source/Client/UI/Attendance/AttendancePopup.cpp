#include "AttendancePopup.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Attendance/AttendanceRewardSelectPopup.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/GenericItemSlot.h"
#include "Rules/Attendance.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(AttendanceRewardSlot, Component, RewardSlot, DayText, RewardCover, ActivatedEffect, LastDayEffect, FailedEffect,
         LastSuccessDeco, BoxBg)
DESCRIBE(AttendancePopup, TavroPopup, AttendanceCount, InfoText0, InfoText1, Prefab, PopupBg0, PopupBg1, ReceiveButton,
         ResetButton, ContinueButton, OnClickReceiveButton, OnClickResetButton, OnClickHelpButton)

// ---- A day

void AttendanceRewardSlot::Invalidate(uint64_t rewardItemUid)
{
	RewardSlot.If([=, this](GenericItemSlot &slot) {
		slot.SetClickListener({this, [this](BaseSlot &) { OnClick(); }});
		slot.SetItem(std::make_shared<GenericItemData>(0, SlotDataType::Reward, "", rewardItemUid));
	});
	SetNormal();
}

void AttendanceRewardSlot::SetDay(uint32_t day, bool isLast)
{
	_day = day;
	SetLang(DayText, "lang.attendance.count", day);
	SetActive(LastDayEffect, isLast);
}

void AttendanceRewardSlot::SetFail()
{
	Show(Look::Missed);
	SetLang(DayText, "lang.attendance.attend.none");
}

void AttendanceRewardSlot::Show(Look look)
{
	_sendRequest = look == Look::Due || look == Look::Today;
	SetColor(BoxBg, look == Look::Ahead    ? Color{81, 204, 0, 145}
	                : look == Look::Missed ? Color{164, 5, 0, 235}
	                                       : Color{130, 111, 99, 85});
	SetActive(RewardCover, look == Look::Taken);
	SetActive(ActivatedEffect, _sendRequest);
	SetActive(FailedEffect, look == Look::Missed);
	SetActive(LastSuccessDeco, look == Look::Today);
}

void AttendanceRewardSlot::OnClick()
{
	if(_sendRequest)
		OnClickSlot(_day);
	else
		RewardSlot.If([](GenericItemSlot &slot) { slot.ShowTooltip(); });
}

// ---- The board

void AttendancePopup::ShowBackground(uint64_t rewardSetUid, const Ref<Object> &first, const Ref<Object> &second)
{
	const bool isFirst = GameDataManager::GetStringByUid(rewardSetUid).find("attendance.reward.1") != std::string::npos;
	SetActive(first, isFirst);
	SetActive(second, !isFirst);
}

/// A new day may begin while the board is open.
void AttendancePopup::OnEnable()
{
	TavroPopup::OnEnable();
	UserManager::Instance()->OnAttendanceUpdate.Add({WhileEnabled(), [this] { Invalidate(); }});
	if(!RewardSlots.empty())
		Invalidate();
}

void AttendancePopup::Invalidate()
{
	const Record<DBAttendance> run = UserManager::Instance()->Attendance;
	const auto days = GameDataManager::GetDataList<AttendanceDayInfoSpec>();
	if(!run || days.empty())
		return;
	if(const auto *set = GameDataManager::GetData<AttendanceSelectRewardInfoSpec>(run->Uid())) {
		SetSubTitleText(set->Name());
		ShowBackground(set->Uid(), PopupBg0, PopupBg1);
	}
	_lastSuccessfulAttendanceDay = GetLastSuccessfulAttendanceDay(*run);
	_lastFailedAttendanceDay = GetLastFailedAttendanceDay(*run);
	SetLang(AttendanceCount, "lang.attendance.process.count", _lastSuccessfulAttendanceDay);
	RewardSlots.Rebuild(Prefab, days, [&](AttendanceRewardSlot &slot, const AttendanceDayInfoSpec *day) {
		slot.OnClickSlot = {this, [this](uint32_t chosen) { OnClickRewardSlot(chosen); }};
		slot.Invalidate(RewardSlots.size() == days.size() ? run->RewardItemUid() : day->RewardItemUid());
		slot.SetDay(day->Day(), day->Day() == days.size());
	});
	const AttendanceState state = InvalidateAttendanceDays(*run);
	const bool isFailed = state == AttendanceState::Failed;
	SetActive(ReceiveButton, !isFailed);
	SetActive(ResetButton, isFailed);
	SetActive(ContinueButton, false);
	if(isFailed)
		SetStateFail();
	else
		SetStateProcess(run->RewardItemUid(), state);
}

AttendancePopup::AttendanceState AttendancePopup::InvalidateAttendanceDays(const DBAttendance &run)
{
	for(const AttendanceInfo &day : run.AttendanceDays()) {
		const Ref<AttendanceRewardSlot> slot = GetSlot(size_t{day.Day()} - 1);
		if(!slot)
			continue;
		const DayState state = GetState(day);
		if(state == DayState::Claimed)
			slot->SetRewardComplete();
		else if(state == DayState::ToClaim)
			slot->SetSuccess(day.Day() == _lastSuccessfulAttendanceDay);
		else if(day.Day() == _lastFailedAttendanceDay)
			slot->SetFail();
	}
	if(CanClaim(run))
		return AttendanceState::RewardRemained;
	return _lastFailedAttendanceDay ? AttendanceState::Failed : AttendanceState::AllRewarded;
}

void AttendancePopup::SetStateProcess(uint64_t chosenRewardUid, AttendanceState state)
{
	SetInteractable(ReceiveButton, state == AttendanceState::RewardRemained);
	const auto *skill = TavroSkillHelper::GetAttendanceRewardSkillInfo(chosenRewardUid);
	SetText(InfoText0, skill ? Lang("lang.attendance.desc.skill_reward.info.short", skill->Name()) : "");
	SetLang(InfoText1, "lang.attendance.desc.reward.one");
}

void AttendancePopup::SetStateFail()
{
	if(const ConsumeValue *price = GetProlongPrice(_lastFailedAttendanceDay)) {
		SetActive(ContinueButton, true);
		Fill(ContinueButton, Lang("lang.attendance.continue"), price->Currencies(),
		     TavroType::FunctionBoolParam(this, [this](bool use) { OnClickContinueButton(use); }));
	}
	SetLang(InfoText0, "lang.attendance.desc.continue", _lastFailedAttendanceDay);
	SetLang(InfoText1, "lang.attendance.desc.reset");
}

void AttendancePopup::OnClickRewardSlot(uint32_t day)
{
	auto request = OwnRequest<Protocol::ReqAttendanceReward>();
	request.SetDay(day);
	_request.Send(request, [this](const Protocol::ResAttendanceReward &answer) {
		ShowAcquired(answer);
		Invalidate();
	});
}

void AttendancePopup::OnClickContinueButton(bool use)
{
	if(!use)
		return;
	auto request = OwnRequest<Protocol::ReqAttendanceExtend>();
	request.SetDay(_lastFailedAttendanceDay);
	_request.Send(request, [this](const auto &) { Invalidate(); });
}

void AttendancePopup::OnClickResetButton()
{
	Confirm("", Lang("lang.attendance.desc.reset.info", _lastFailedAttendanceDay), {this, [this] { GiveUp(); }});
}

void AttendancePopup::GiveUp()
{
	const auto onAnswer = [this](const Protocol::ResAttendanceGiveUp &answer) {
		PopUp<AttendanceRewardSelectPopup>(UserManager::Instance()->AttendanceSelectRewardInfoUid);
		ShowAcquiredIfReward(answer);
		Close();
	};
	if(const auto reply = _request.Begin<Protocol::ResAttendanceGiveUp>(onAnswer))
		UserManager::Instance()->AttendanceGiveUp(*reply);
}

void AttendancePopup::OnClickHelpButton()
{
	ShowHelp("lang.attendance.desc.info");
}

} // namespace Tavro
