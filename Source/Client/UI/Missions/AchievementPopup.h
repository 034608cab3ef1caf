#pragma once

#include "Client/Game/User/AchievementInfo.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

class RecyclingList;
class Slider;

/// The progress towards a goal: a bar with both numbers.
class AchievementProgress : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(uint32_t count, uint32_t goal);

	Ref<Slider> Progress;
	Ref<TavroText> Caption, CaptionComplete;
	Ref<Object> FullCover;
};

/// One achievement at its present step, and the gems that it pays.
class AchievementElem : public Component {
public:
	using OnClaim = Callback<const DBAchievement &>;

	void Describe(Description &d) override;

	void Invalidate(const AchievementInfo &info, OnClaim callback);
	/// Shows an achievement that was never begun.
	void Invalidate(const GameData::AchievementInfoSpec &spec);
	void OnReceive();

	Ref<TavroText> Title, Count;
	Ref<Object> CompleteTag, SelectFrame, RedDot, CheckMark, Cover;
	Ref<TavroImage> BlueGem;
	Ref<AchievementProgress> Progress;

private:
	void Show(const std::string &title, const AchievementStep &step, uint32_t count);

	Record<DBAchievement> _achievement;
	AchievementState _state = AchievementState::None;
	OnClaim _callback;
};

/// Lists all achievements: claimable and running ones first, completed ones last.
class AchievementPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	void Invalidate() override;
	void OnReceiveAll() { Claim(""); }
	void OnReceiveAllDisabled();
	void OnInfoButton();

	Ref<Object> NoMainMessage;
	Ref<TavroButton> ReceiveAll;
	Ref<RecyclingList> InfiniteScroll;

private:
	/// Claims one achievement, or all for an empty id.
	void Claim(const std::string &achievementId);
	void FillRow(int index, Object &row);
	/// Called when the records have changed, by a claim or by progress.
	void OnElemReceive();
	void ShowReceiveAll();

	/// Rows look up their records when they are filled: a claimed achievement keeps its place and shows its next step.
	std::vector<const GameData::AchievementInfoSpec *> _achievementCells;
	Errand _claim;
};

} // namespace Tavro
