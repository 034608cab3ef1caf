#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Text/RemainTime.h"

namespace Tavro {

/// One place to play in: a league, or the main server.
class LeagueListElem : public Component {
public:
	using OnChosen = Callback<const std::string &>;

	void Describe(Description &d) override;

	void Invalidate(Record<DBLeague> league, OnChosen callback);
	void Invalidate(const std::string &caption, OnChosen callback);
	void OnClick() { _callback(_league ? _league->Dbid() : ""); }
	void SetSelect(bool on);

	Ref<TavroImage> SelectFrame, SelectBullet;
	Ref<TavroText> Title;
	Ref<RemainTime> TimeRemain;

private:
	Record<DBLeague> _league;
	OnChosen _callback;
};

/// Lets the player choose where a new hero will play: the id of a league, or an empty one for the main server.
class LeagueListPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(const std::string &prevLeagueId, Callback<const std::string &> callback);
	void OnLeagueSelect(const std::string &leagueId);
	void OnShowReward();
	void OnOk();

	Ref<FitToChildText> SelectedLeague;
	Ref<RemainTime> ExpireTime;
	Ref<Object> Context, NoElemWarning, RewardInfoButton;
	Ref<LeagueListElem> Prefab;

private:
	void InvalidateLeagueList(const std::string &prevLeagueId);
	void ShowChoice(const std::string &name, uint64_t endTimestamp);

	/// By the id of their league.
	std::map<std::string, Ref<LeagueListElem>> _list;
	std::string _selectedLeague;
	Callback<const std::string &> _callback;
};

} // namespace Tavro
