#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/Managers/UIManager.h"
#include "Rules/Missions.h"
#include "Rules/Ranks.h"
#include "Rules/Shops.h"
#include "Utils/Find.h"

// Missions, achievements, growth packages, leagues and rankings: what the player works for, and what waits to be taken.

using namespace Tavro::GameData;

namespace Tavro {

using namespace std::chrono_literals;

namespace {

/// Rewards that wait come first, then what is under way, the furthest first.
bool SortAchievement(const Record<AchievementInfo> &x, const Record<AchievementInfo> &y)
{
	using enum AchievementState;
	if(x->State == InProgress && y->State == InProgress)
		return x->Achievement->Count() > y->Achievement->Count();
	return std::pair(x->State == Reward, x->State == InProgress) > std::pair(y->State == Reward, y->State == InProgress);
}

/// The newest first.
bool SortLeague(const Record<DBLeague> &x, const Record<DBLeague> &y)
{
	return x->StartTimestamp() > y->StartTimestamp();
}

/// Whether there are two days at most (or what the setting says) between the two.
bool IsWithinDays(TimeSpan span, Key setting)
{
	return span / 24h <= GameDataManager::GetConfigNumber(setting, 2);
}

} // namespace

void UserManager::UpdateMissions()
{
	if(!MissionReward)
		return;
	UpdateMissionAlerts();
	UpdateSpecialMissionAvailable();
	_missionSnapshot.Dump(Missions);
	const uint64_t schedule = MissionReward->ScheduleUid();
	ToastedMissions.RemoveIf([schedule](const auto &, const auto &mission) { return mission->ScheduleUid() != schedule; });

	CurrentMissions.Clear();
	MissionDailyReward = MissionWeeklyReward = MissionSeasonalReward = MissionItemReward = false;
	for(const auto &mission : Missions) {
		if(mission->ScheduleUid() != schedule)
			continue;
		if(CurrentMissions.Contains(mission->Uid()))
			TavroLog::LogError("Duplicated Mission Uid {0} [{1}]", GameDataManager::GetStringByUid(mission->Uid()),
			                   mission->Dbid());
		CurrentMissions[mission->Uid()] = mission;
		const auto *spec = GameDataManager::GetData<MissionInfoSpec>(mission->Uid());
		if(!spec || !mission->Complete() || mission->Reward())
			continue;
		MissionDailyReward |= spec->MissionType() == Mission_Daily;
		MissionWeeklyReward |= spec->MissionType() == Mission_Weekly;
		MissionSeasonalReward |= spec->MissionType() == Mission_Elite;
		if(spec->MissionType())
			AnnounceMission(mission, *spec);
	}
	if(const auto *season = GameDataManager::GetData<MissionScheduleInfoSpec>(schedule))
		for(const auto *step : GetMedalTrack(*season)) {
			const MedalStep state = GetStep(*step, *MissionReward, false);
			if(!state.IsReached)
				break;
			MissionItemReward |= state.CanClaim;
		}
	MissionRewardAvailable = MissionDailyReward || MissionWeeklyReward || MissionSeasonalReward || MissionItemReward;
	const uint64_t changed = _missionSnapshot.Timestamp;
	RedDotManager::Instance()->UpdateTags({{RedDotTag::MissionRewardDaily, {MissionDailyReward, changed}},
	                                       {RedDotTag::MissionRewardWeekly, {MissionWeeklyReward, changed}},
	                                       {RedDotTag::MissionRewardSeasonal, {MissionSeasonalReward, changed}},
	                                       {RedDotTag::MissionRewardItem, {MissionItemReward, changed}}});
}

void UserManager::UpdateMissionAlerts()
{
	NeedMissionExpireAlert = NeedNewMissionAlert = false;
	const CharacterSetting *settings = SettingManager::Instance().CharacterData();
	if(!settings)
		return;
	const auto sinceAlert = static_cast<int64_t>(TavroTime::NowULong() - settings->MissionCheckDate);
	if(settings->MissionCheckDate && std::chrono::milliseconds(sinceAlert) < 24h)
		return;
	const uint64_t now = TavroTime::UtcNowULong(), start = MissionReward->StartTimestamp(), end = MissionReward->EndTimestamp();
	NeedNewMissionAlert = settings->MissionRewardDbId.value_or("") != MissionReward->Dbid() && now > start &&
	                      IsWithinDays(std::chrono::milliseconds(now - start), "config.mission.start.popup.date");
	if(NeedNewMissionAlert || now >= end)
		return;
	MissionExpireTime = std::chrono::milliseconds(end - now);
	NeedMissionExpireAlert = IsWithinDays(MissionExpireTime, "config.mission.end.popup.date");
}

/// Once for each mission; the game server remembers it.
void UserManager::AnnounceMission(const Record<DBMission> &mission, const MissionInfoSpec &spec)
{
	const std::string &key = GameDataManager::GetStringByUid(mission->Uid());
	const auto announced = GetSettingItem(key);
	if(ToastedMissions.Contains(mission->Dbid()) || (announced && announced->StrValue() == mission->Dbid()))
		return;
	UIManager::Instance()->ShowMissionToastPopup(spec.Desc());
	SetSettingItem(key, 0, mission->Dbid());
	ToastedMissions.Add(mission->Dbid(), mission);
}

bool UserManager::UpdateSpecialMissionAvailable()
{
	MissionSpecialRewardPurchased = SpecialMissionInfo && IsInForce(*SpecialMissionInfo);
	return MissionSpecialRewardPurchased;
}

void UserManager::UpdateAchievements()
{
	_achievementSnapshot.Dump(_dbAchievements);
	if(!_achievementSnapshot.Check)
		return;
	const auto before = std::exchange(AchievementDic, {});
	Achievements.clear();
	for(const auto &record : _dbAchievements) {
		const auto info = std::make_shared<AchievementInfo>(record);
		Achievements.push_back(info);
		const auto *old = FindIn(before, record->Uid());
		if(info->State == AchievementState::Reward && old && (*old)->Achievement->ProcessIndex() != record->ProcessIndex())
			UIManager::Instance()->ShowAchievementToastPopup(*info);
	}
	std::stable_sort(Achievements.begin(), Achievements.end(), SortAchievement);
	AchievementRewardAvailable = false;
	for(const auto &info : Achievements)
		if(!AchievementDic.try_emplace(info->Achievement->Uid(), info).second)
			TavroLog::LogError("Duplicated DBAchievement for uid {0}", info->Achievement->Uid());
		else
			AchievementRewardAvailable |= info->State == AchievementState::Reward;
	if(IsCharacterSelected)
		RedDotManager::Instance()->UpdateTag(RedDotTag::Achievement,
		                                     {AchievementRewardAvailable, _achievementSnapshot.Timestamp});
	OnAchievementUpdated();
}

Record<AchievementInfo> UserManager::GetAchievement(uint64_t uid) const
{
	const auto *info = FindIn(AchievementDic, uid);
	return info ? *info : nullptr;
}

void UserManager::UpdateLevelGrowthInfo()
{
	_levelRewardAvailableDic.clear();
	if(!CurrentCharacter() || !PackageLevelGrowthInfo)
		return;
	for(const auto *step : GameDataManager::GetDataList<ShopLevelGrowthPackageInfoSpec>()) {
		const auto *package = GameDataManager::GetData<ShopGrowthPackageInfoSpec>(step->GrowthPackageUid());
		if(!package || package->PackageType() != "LevelGrowth" || int64_t{step->Level()} > CurrentCharacterLevel())
			continue;
		for(const GrowthReward reward : {GrowthReward::General, GrowthReward::Special})
			_levelRewardAvailableDic[package->Index()] |=
			    CanClaim(*step, reward, CurrentCharacterLevel(), *PackageLevelGrowthInfo);
	}
}

bool UserManager::LevelRewardAvailable(uint32_t index) const
{
	const bool *isAvailable = FindIn(_levelRewardAvailableDic, index);
	return isAvailable && *isAvailable;
}

void UserManager::OnPacketDbUpdateLeagues(const google::protobuf::RepeatedPtrField<DBLeague> &leagues)
{
	Leagues.clear();
	for(const DBLeague &league : leagues)
		Leagues.push_back(std::make_shared<DBLeague>(league));
	std::stable_sort(Leagues.begin(), Leagues.end(), SortLeague);
}

Record<DBLeague> UserManager::GetLeague(std::string_view dbId) const
{
	const auto league = std::find_if(Leagues.begin(), Leagues.end(), [dbId](const auto &one) { return one->Dbid() == dbId; });
	return league == Leagues.end() ? nullptr : *league;
}

const LeagueScheduleInfoSpec *UserManager::LeagueScheduleFromSerial(int64_t serial) const
{
	if(const uint64_t *uid = FindIn(_leagueScheduleMap, serial))
		return GameDataManager::GetData<LeagueScheduleInfoSpec>(*uid);
	const LeagueScheduleInfoSpec *schedule = FindLeagueSchedule(serial);
	if(schedule)
		_leagueScheduleMap[serial] = schedule->Uid();
	return schedule;
}

bool UserManager::HasLeagueReward() const
{
	return std::any_of(LeagueRewards.begin(), LeagueRewards.end(), [](const auto &reward) { return !reward->Reward(); });
}

void UserManager::UpdateRankRewardInfo()
{
	_rankRewardInfos.clear();
	// A league has rankings of its own.
	if(CurrentLeague && !CurrentLeague->Dbid().empty())
		return;
	_rankSnapshot.Dump(_rankRewards);
	for(const auto &record : _rankRewards) {
		RankRewardInfo info{record};
		RankGradeType_Parse(record->MaxRankGrade(), &info.MaxGrade);
		info.HasReward = !GetClaimableRows(*record).empty();
		_rankRewardInfos.insert_or_assign(ReadMember<RankType>(record->RankType()), info);
	}
	RedDotManager::Statuses statuses;
	for(const auto &[type, tag] :
	    {std::pair(Rank_Adventurer, RedDotTag::RankingRewardAdventurer), std::pair(Rank_Fighter, RedDotTag::RankingRewardFighter),
	     std::pair(Rank_Strategist, RedDotTag::RankingRewardStrategist),
	     std::pair(Rank_Collector, RedDotTag::RankingRewardCollector)}) {
		const RankRewardInfo *info = GetRankReward(type);
		statuses.insert({tag, {info && info->HasReward, _rankSnapshot.Timestamp}});
	}
	RedDotManager::Instance()->UpdateTags(statuses);
}

const RankRewardInfo *UserManager::GetRankReward(RankType type) const
{
	return FindIn(_rankRewardInfos, type);
}

bool UserManager::HasRankReward() const
{
	return std::any_of(_rankRewardInfos.begin(), _rankRewardInfos.end(),
	                   [](const auto &entry) { return entry.second.HasReward; });
}

} // namespace Tavro
