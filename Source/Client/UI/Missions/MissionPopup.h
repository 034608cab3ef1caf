#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Rows.h"
#include "Utils/DateTime.h"

namespace Tavro {

class AchievementProgress;
class MissionRewardSection;
class TaggedTabButton;
class ToggleGroup;

struct MissionCellData {
	/// Null until the player has made progress.
	Record<DBMission> Mission;
	const GameData::MissionInfoSpec *Spec;
};

/// One mission: a button that leads to it while it is open, and its medals when it is done.
class MissionElem : public Component {
public:
	void Describe(Description &d) override;

	/// `callback` runs when the medals were taken.
	void Invalidate(const MissionCellData &cell, Callback<> callback);
	void OnReceive();
	void OnMove();
	const MissionCellData &Cell() const { return _cell; }

	Ref<TavroText> MedalCount, Title;
	Ref<Object> CompleteTag, ReceiveButton, MoveButton, DimmedCover;
	Ref<AchievementProgress> Progress;

private:
	MissionCellData _cell{};
	Callback<> _callback;
	Errand _claim;
};

/// The missions of a day, a week or the season: claimable ones first, claimed ones last.
class MissionListSection : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	void Invalidate(GameData::MissionType type, Callback<> callback);

	Ref<Object> Content, NoMissionMessage;
	Ref<MissionElem> Prefab;
	Ref<TavroText> ExpireInformation;

private:
	void OnMissionUpdate();

	GameData::MissionType _type{};
	Callback<> _callback;
	Rows<MissionElem> _list;
};

/// The season's missions, and what their medals bring.
class MissionPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	void Invalidate() override;
	void OnTabReward(bool on) { ShowTab(on, GameData::Mission_None, "lang.mission.medal.reward"); }
	void OnTabDaily(bool on) { ShowTab(on, GameData::Mission_Daily, "lang.mission.daily.mission"); }
	void OnTabWeekly(bool on) { ShowTab(on, GameData::Mission_Weekly, "lang.mission.weekly.mission"); }
	void OnTabSeasonal(bool on) { ShowTab(on, GameData::Mission_Elite, "lang.mission.elite.mission"); }
	void UpdateRedDot();
	void OnInfoButton();
	void OnPolicy();

	Ref<MissionRewardSection> RewardSection;
	Ref<MissionListSection> MissionSection;
	Ref<ToggleGroup> TagGroup;
	Ref<TaggedTabButton> RewardButton, DailyButton, WeeklyButton, SeasonalButton;
	Ref<Object> InfoButton, Policy;

private:
	/// Without a type, shows the rewards.
	void ShowTab(bool on, GameData::MissionType type, Key title);
};

/// Tells that a season has begun, or that it ends soon.
class MissionExpireAlertPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	/// Closes when there is nothing to tell.
	void Invalidate() override;
	void OnMoveButton();
	/// In days or in hours, rounded up.
	static std::string ApproximateTime(TimeSpan span);

	Ref<TavroText> Message;
};

} // namespace Tavro
