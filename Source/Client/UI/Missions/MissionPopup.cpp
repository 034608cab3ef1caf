#include "MissionPopup.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/ShortCutManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Missions/AchievementPopup.h"
#include "Client/UI/Missions/MissionRewardSection.h"
#include "Client/UI/Packages/PurchaseFlow.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Buttons/TaggedTabButton.h"
#include "Engine/UI/ScrollArea.h"
#include "Engine/UI/ToggleGroup.h"
#include "Rules/Missions.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(MissionElem, Component, MedalCount, Title, CompleteTag, ReceiveButton, MoveButton, DimmedCover, Progress, OnReceive,
         OnMove)
DESCRIBE(MissionListSection, Component, Content, NoMissionMessage, Prefab, ExpireInformation)
DESCRIBE(MissionPopup, TavroPopup, RewardSection, MissionSection, TagGroup, RewardButton, DailyButton, WeeklyButton,
         SeasonalButton, InfoButton, Policy, OnInfoButton, OnPolicy)
DESCRIBE(MissionExpireAlertPopup, TavroPopup, Message, OnMoveButton)

// ---- The missions

void MissionElem::Invalidate(const MissionCellData &cell, Callback<> callback)
{
	_cell = cell;
	_callback = std::move(callback);
	const uint32_t count = cell.Mission ? cell.Mission->Count() : 0, goal = cell.Spec->AchieveCount();
	const bool isDone = cell.Mission && count >= goal, isTaken = isDone && cell.Mission->Reward();
	SetText(Title, cell.Spec->Desc());
	SetText(MedalCount, std::to_string(cell.Spec->RewardMedalCount()));
	Fill(Progress, count, goal);
	SetActive(MoveButton, !isDone);
	SetActive(ReceiveButton, cell.Mission && HasReward(*cell.Mission));
	SetActive(CompleteTag, isTaken);
	SetActive(DimmedCover, isTaken);
}

void MissionElem::OnReceive()
{
	const UserManager &user = *UserManager::Instance();
	if(!_cell.Mission || !user.MissionReward)
		return;
	auto request = OwnRequest<Protocol::ReqMissionReward>();
	request.SetMissionId(_cell.Mission->Dbid());
	_claim.Send(request, [this, before = user.MissionReward->MedalCount()](const Protocol::ResMissionReward &answer) {
		const uint32_t now = answer.MissionReward().MedalCount();
		// A mission may be over when the claim arrives.
		if(now > before)
			UIManager::Instance()->ShowToastPopup(now - before);
		_callback();
	});
}

void MissionElem::OnMove()
{
	if(_cell.Spec->LinkTag().empty())
		return;
	ShortCutManager::Instance()->MoveTo(_cell.Spec->LinkTag());
	ClosePopupOf(*this);
}

void MissionListSection::OnEnable()
{
	UserManager::Instance()->OnMissionUpdate.Add({WhileEnabled(), [this](const auto &) { OnMissionUpdate(); }});
	OnMissionUpdate();
}

/// Rows stay in place while their missions make progress or are claimed. On a new day there are new missions.
void MissionListSection::OnMissionUpdate()
{
	const auto present = [](const MissionCellData &cell) {
		const auto *mission = UserManager::Instance()->CurrentMissions.Find(cell.Spec->Uid());
		return MissionCellData{mission ? *mission : nullptr, cell.Spec};
	};
	const auto isOver = [&](const Ref<MissionElem> &row) {
		const Record<DBMission> shown = row->Cell().Mission, now = present(row->Cell()).Mission;
		return shown && (!now || now->Dbid() != shown->Dbid());
	};
	if(std::ranges::any_of(_list, isOver))
		Invalidate(_type, _callback);
	else
		for(const Ref<MissionElem> &row : _list)
			row->Invalidate(present(row->Cell()), _callback);
	_callback();
}

void MissionListSection::Invalidate(MissionType type, Callback<> callback)
{
	_type = type;
	_callback = callback;
	const UserManager &user = *UserManager::Instance();
	const Record<DBMissionReward> season = user.MissionReward;
	std::vector<MissionCellData> cells;
	if(const auto *schedule = season ? GameDataManager::GetData<MissionScheduleInfoSpec>(season->ScheduleUid()) : nullptr)
		for(const MissionInfoSpec *spec : GetMissions(*schedule, type)) {
			const auto *mission = user.CurrentMissions.Find(spec->Uid());
			cells.push_back({mission ? *mission : nullptr, spec});
		}
	std::ranges::stable_sort(cells, {}, [](const MissionCellData &cell) {
		return !cell.Mission ? 1 : cell.Mission->Reward() ? 2 : !cell.Mission->Complete();
	});
	_list.Clear(Prefab);
	for(const MissionCellData &cell : cells)
		if(const auto row = _list.Add(Prefab, Content))
			row->Invalidate(cell, callback);
		else
			TavroLog::LogError("Fail to instantiate MissionElem");
	Owner().Below<ScrollArea>().If([](ScrollArea &list) { list.SetVerticalPosition(1); });
	SetActive(NoMissionMessage, cells.empty());
	const MissionTimeInfo *period = season ? GetPeriod(*season, type) : nullptr;
	SetText(ExpireInformation,
	        period ? Lang("lang.mission.desc.refresh.time", TextDataManager::SimpleLeftTime(period->EndTimestamp())) : "");
}

// ---- The popup

void MissionPopup::OnEnable()
{
	SetActive(Policy, PurchaseFlow::HasRefundPolicy());
}

void MissionPopup::Invalidate()
{
	const auto prepare = [this](const Ref<TaggedTabButton> &tab, Key caption, void (MissionPopup::*onTab)(bool)) {
		Fill(tab, Lang(caption), TagGroup, Callback<bool>(this, [=, this](bool on) { (this->*onTab)(on); }));
	};
	prepare(RewardButton, "lang.mission.reward", &MissionPopup::OnTabReward);
	prepare(DailyButton, "lang.mission.daily", &MissionPopup::OnTabDaily);
	prepare(WeeklyButton, "lang.mission.weekly", &MissionPopup::OnTabWeekly);
	prepare(SeasonalButton, "lang.mission.elite", &MissionPopup::OnTabSeasonal);
	UpdateRedDot();
	RewardButton.If([](TaggedTabButton &tab) { tab.SetIsOnWithoutNotify(true); });
	OnTabReward(true);
}

void MissionPopup::ShowTab(bool on, MissionType type, Key title)
{
	if(!on)
		return;
	const bool isList = type != Mission_None;
	SetTitleLangKey(title);
	SetActive(InfoButton, !isList);
	SetActive(RewardSection, !isList);
	SetActive(MissionSection, isList);
	const Callback<> onClaim{this, [this] { UpdateRedDot(); }};
	if(isList)
		Fill(MissionSection, type, onClaim);
	else
		Fill(RewardSection, onClaim);
}

void MissionPopup::UpdateRedDot()
{
	const UserManager &user = *UserManager::Instance();
	for(const auto &[tab, isDue] :
	    {std::pair(RewardButton, user.MissionItemReward), std::pair(DailyButton, user.MissionDailyReward),
	     std::pair(WeeklyButton, user.MissionWeeklyReward), std::pair(SeasonalButton, user.MissionSeasonalReward)})
		if(tab)
			tab->ShowRedDot(isDue);
}

void MissionPopup::OnInfoButton()
{
	UIManager::Instance()->ShowHelpPopup(Lang("lang.common.help.info"), Lang("lang.mission.desc.info"),
	                                     Lang("lang.mission.desc.info.notice"));
}

void MissionPopup::OnPolicy()
{
	if(PurchaseFlow::HasRefundPolicy())
		QornSDKManager::ShowPolicy();
}

// ---- The season's notice

void MissionExpireAlertPopup::Invalidate()
{
	UserManager &user = *UserManager::Instance();
	CharacterSetting *setting = SettingManager::Instance().CharacterData();
	if(std::exchange(user.NeedNewMissionAlert, false)) {
		SetTitleLangKey("lang.mission.season.start");
		SetLang(Message, "lang.mission.desc.season.start");
		if(setting && user.MissionReward)
			setting->MissionRewardDbId = user.MissionReward->Dbid();
	}
	else if(std::exchange(user.NeedMissionExpireAlert, false)) {
		SetTitleLangKey("lang.mission.season.end");
		SetLang(Message, "lang.mission.desc.season.end", ApproximateTime(user.MissionExpireTime));
	}
	else
		return Close();
	if(!setting)
		return;
	setting->MissionCheckDate = TavroTime::NowULong();
	setting->Flush();
}

void MissionExpireAlertPopup::OnMoveButton()
{
	// A page over the village hides the button that the way leads to.
	UIManager::Instance()->CloseAllOpenedPopups();
	ShortCutManager::Instance()->MoveTo("lobby.mission");
}

std::string MissionExpireAlertPopup::ApproximateTime(TimeSpan span)
{
	using namespace std::chrono;
	const auto left = floor<minutes>(span);
	if(left >= days(1))
		return Lang("lang.common.day", int64_t{ceil<days>(left).count()});
	return Lang("lang.common.hour", std::max<int64_t>(ceil<hours>(left).count(), 1));
}

} // namespace Tavro
