#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Rows.h"

namespace Tavro {

class CurrencyButton;
class GenericItemSlot;

/// One day of the board. A touch takes its reward when that is due, and tells about it otherwise.
class AttendanceRewardSlot : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(uint64_t rewardItemUid);
	void SetDay(uint32_t day, bool isLast);
	void SetRewardComplete() { Show(Look::Taken); }
	void SetSuccess(bool isLastSuccess) { Show(isLastSuccess ? Look::Today : Look::Due); }
	void SetFail();
	void SetNormal() { Show(Look::Ahead); }
	void OnClick();

	Ref<GenericItemSlot> RewardSlot;
	Ref<TavroText> DayText;
	Ref<Object> RewardCover, ActivatedEffect, LastDayEffect, FailedEffect, LastSuccessDeco;
	Ref<Image> BoxBg;
	Callback<uint32_t> OnClickSlot;

private:
	enum class Look { Ahead, Due, Today, Taken, Missed };
	void Show(Look look);

	bool _sendRequest = false;
	uint32_t _day = 0;
};

/// The attendance board: the days of a run and their rewards. After a missed day the player pays to continue, or gives the run
/// up.
class AttendancePopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	void Invalidate() override;
	/// Claims the reward of a day, or of all due days for 0.
	void OnClickRewardSlot(uint32_t day);
	void OnClickReceiveButton() { OnClickRewardSlot(0); }
	void OnClickContinueButton(bool use);
	void OnClickResetButton();
	void OnClickHelpButton();
	/// Null beyond the last day.
	Ref<AttendanceRewardSlot> GetSlot(size_t index) const { return RewardSlots[index]; }

	/// Shows the background that belongs to the kind of reward set.
	static void ShowBackground(uint64_t rewardSetUid, const Ref<Object> &first, const Ref<Object> &second);

	Ref<TavroText> AttendanceCount, InfoText0, InfoText1;
	Ref<AttendanceRewardSlot> Prefab;
	Rows<AttendanceRewardSlot> RewardSlots;
	Ref<Object> PopupBg0, PopupBg1;
	Ref<TavroButton> ReceiveButton, ResetButton;
	Ref<CurrencyButton> ContinueButton;

private:
	enum class AttendanceState { Failed, RewardRemained, AllRewarded };

	AttendanceState InvalidateAttendanceDays(const DBSchema::DBAttendance &run);
	void SetStateProcess(uint64_t chosenRewardUid, AttendanceState state);
	void SetStateFail();
	void GiveUp();

	uint32_t _lastSuccessfulAttendanceDay = 0, _lastFailedAttendanceDay = 0;
	Errand _request;
};

} // namespace Tavro
