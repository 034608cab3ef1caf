#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Currency/CurrencyLabel.h"
#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/Rows.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "Engine/UI/Slider.h"

namespace Tavro {

enum class ExploreEvent { Explore = 0, ReceiveReward = 1, InstantComplete = 2, ItemFinished = 3 };

/// The row of an exploration: its destination, reward, remaining time, and the button for its state.
class ExploreElem : public Component {
public:
	using OnEvent = Callback<const std::string &, ExploreEvent>;

	void Describe(Description &d) override;
	void OnFixedStep() override;

	/// Without a callback the row has no buttons.
	void Invalidate(Record<DBExploration> explore, OnEvent callback = {});
	void AddChildShortcutTag(const std::string &parentShortcutTag);
	bool CanExplore() const;
	bool CanReceive() const;
	void OnExplore() { Raise(ExploreEvent::Explore); }
	void OnReceive() { Raise(ExploreEvent::ReceiveReward); }
	void OnComplete(bool yes);

	/// Formats a duration as "01:30:00"; the hours may exceed 24.
	static std::string SecToString(uint64_t sec);

	Ref<FitToChildText> Title, Desc;
	Ref<GradeTag> Tag;
	Ref<TavroText> ExploreStatus, TextTimeLeft;
	Ref<Slider> Progress;
	Ref<Image> ProgressFull;
	Ref<TavroButton> ExploreButton, ReceiveButton;
	Ref<CurrencyButton> CompleteButton;
	Ref<RewardSlot> RewardIcon;

	Record<DBExploration> Exploration;

private:
	void Raise(ExploreEvent event) { _callback(Exploration->Dbid(), event); }
	void ShowProgress(float share, uint64_t secondsLeft);
	/// Returns whether the exploration has ended.
	bool ShowCountdown();

	OnEvent _callback;
	PriceList _currencies;
	bool _exploring = false;
	float _elapse = 0;
};

/// Asks whether to finish an exploration instantly for gems.
class ExploreInstantCompletePopup : public Component {
public:
	void Describe(Tavro::Description &d) override;

	void Invalidate(const DBExploration &explore, const PriceList &currencies, Callback<> callback);
	void OnOk(bool use);
	void OnCancel();

	Ref<FitToChildText> Title;
	Ref<GradeTag> Grade;
	Ref<RewardSlot> RewardIcon;
	Ref<CurrentLayout> Description;
	Ref<CurrencyButton> OkButton;

private:
	Callback<> _callback;
};

/// Confirms starting all explorations, and lists them.
class ExploreExploreAllPopup : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(const RecordList<DBExploration> &explores, Callback<> callback);
	void AddExplore(const Record<DBExploration> &explore);
	void OnOk();

	/// Its height in the template is the maximum: a shorter list makes a smaller popup.
	Ref<Object> ListFrame;
	Ref<Object> Content;
	Ref<ExploreElem> Prefab;

private:
	Rows<ExploreElem> _rows;
	Callback<> _callback;
};

} // namespace Tavro
