#include "UserManager.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserRecords.h"
#include "Client/Managers/GuideManager.h"
#include "Engine/Device/Device.h"
#include "Rules/Characters.h"
#include "Rules/Parties.h"
#include "Rules/Shops.h"

namespace Tavro {

DESCRIBE(UserManager, Component)
template class MonoSingleton<UserManager>;

void UserManager::OnEnable()
{
	UserRecords(*this).Register();
}

void UserManager::ResetData()
{
	UserManager fresh;
	const auto reset = [this, &fresh](auto UserManager::*...members) { ((this->*members = std::move(fresh.*members)), ...); };
	using U = UserManager;
	reset(&U::Notes, &U::NoteMap, &U::FriendDict, &U::BlockDict, &U::ReportedCharacterId);
	reset(&U::Equips, &U::EquipInventory, &U::EquipSetCount, &U::_equipById, &U::_equipsOfKind, &U::_combinable);
	reset(&U::Items, &U::ItemInventory, &U::_itemByUid, &U::Antiques, &U::RiftStones, &U::BindingStones,
	      &U::AlmanacCollectionDict, &U::AlmanacStat, &U::_savedMythrilMiningBonus);
	reset(&U::CurrentAdventure, &U::Archeology, &U::Explorations, &U::InstanceBastions, &U::InstanceChapters,
	      &U::InstanceLabyrinths, &U::InstanceMines, &U::InstanceProcesses, &U::InstanceRiftList, &U::InstanceWorldBossList,
	      &U::MysteryBoxes, &U::MysteryBoxInfo, &U::InstanceDungeonMap, &U::PartyInstance, &U::_recentInstanceDungeonResult,
	      &U::TryingInstanceProcess, &U::LastChapter, &U::Seasons, &U::WorldBossBestScore, &U::WorldBossTodayBestScore,
	      &U::MyArenaInfo, &U::MyArenaTarget);
	reset(&U::Achievements, &U::AchievementDic, &U::_dbAchievements, &U::AchievementRewardAvailable, &U::_achievementSnapshot);
	reset(&U::Missions, &U::CurrentMissions, &U::ToastedMissions, &U::MissionReward, &U::SpecialMissionInfo, &U::_missionSnapshot,
	      &U::MissionSpecialRewardPurchased, &U::MissionRewardAvailable, &U::MissionItemReward, &U::MissionDailyReward,
	      &U::MissionWeeklyReward, &U::MissionSeasonalReward, &U::NeedMissionExpireAlert, &U::NeedNewMissionAlert,
	      &U::MissionExpireTime);
	reset(&U::PackageGemInfo, &U::PackageInfo, &U::PackageLevelGrowthInfo, &U::_levelRewardAvailableDic, &U::SubscriptionInfo);
	reset(&U::CurrentLeague, &U::LeagueRewards, &U::MyRankParty, &U::OthersRankParty, &U::_rankRewards, &U::_rankRewardInfos,
	      &U::_rankSnapshot);
	reset(&U::_chapterIndex, &U::_dungeonIndex, &U::_stageIndex, &U::_leagueScheduleMap);
	reset(&U::_partyStatus, &U::_partyLogs, &U::_partyProcess, &U::_settingItems, &U::IsExiled);
}

void UserManager::TakeAccount(const UserManager &former)
{
	// First: they say which milestones were reached.
	_userSettingItems = former._userSettingItems;
	const UserRecords records(*this);
	if(former.User)
		records.OnPacketDbUpdateUser(*former.User);
	for(const auto &character : former.Characters)
		records.OnPacketDbUpdateCharacter(*character);
	CharacterId = former.CharacterId;
	Leagues = former.Leagues;
	CharacterParties = former.CharacterParties;
	if(!former.Party)
		return;
	std::erase_if(CharacterParties, [&former](const auto &party) { return party->Dbid() == former.Party->Dbid(); });
	// First: the character may have left one of the others.
	CharacterParties.insert(CharacterParties.begin(), former.Party);
	records.OnPacketDbUpdateParty(*former.Party);
}

Record<DBCharacter> UserManager::CurrentCharacter() const
{
	const auto *character = CharacterId.empty() ? nullptr : CharacterMap.Find(CharacterId);
	return character ? *character : nullptr;
}

bool UserManager::IsCurrentCharacter(std::string_view characterId) const
{
	const auto character = CurrentCharacter();
	return character && character->Dbid() == characterId;
}

bool UserManager::InMainServer() const
{
	const auto character = CurrentCharacter();
	return character && character->LeagueId().empty();
}

GameData::ClassType UserManager::CurrentClass() const
{
	const auto character = CurrentCharacter();
	const auto *spec = character ? GameDataManager::GetData<GameData::CharacterInfoSpec>(character->Uid()) : nullptr;
	return spec ? spec->ClassType() : GameData::ClassType();
}

bool UserManager::IsMaxLevelCharacter() const
{
	const auto character = CurrentCharacter();
	return character && IsAtMaxLevel(*character);
}

static std::string LastOnlineKey(const UserManager &user)
{
	return (user.User ? user.User->Dbid() : "") + "_LastOnlineCharacterId";
}

std::string UserManager::GetLastOnlineCharacterId() const
{
	return Device::Get().Preferences.Text(LastOnlineKey(*this));
}

void UserManager::SetLastOnlineCharacterId(std::string_view characterId) const
{
	Device::Get().Preferences.SetText(LastOnlineKey(*this), characterId);
}

bool UserManager::IsTutorialFirstAction(std::string_view actionName, uint64_t guideUid) const
{
	const auto character = CurrentCharacter();
	if(!character || !IsFirstTime(*character, actionName))
		return false;
	return guideUid ? GuideManager::Instance().IsCurrentGuide(guideUid) : GuideManager::Instance().IsPlayingGuide();
}

bool UserManager::HasPackage(uint32_t index) const
{
	return PackageLevelGrowthInfo && Tavro::HasPackage(*PackageLevelGrowthInfo, index);
}

} // namespace Tavro
