#pragma once

#include "Client/Game/User/AchievementInfo.h"
#include "Client/Game/User/ConditionalPackageInfo.h"
#include "Client/Game/User/NoteFriend.h"
#include "Client/Game/User/RankRewardInfo.h"
#include "Client/Game/User/Snapshot.h"
#include "Client/Game/User/UserManager/CombatSession.h"
#include "Client/UI/Popup/MessagePopupResult.h"
#include "Engine/Objects/MonoSingleton.h"
#include "GameLogic/Log/Chatting.h"
#include "GameLogic/Log/PartyLog.h"
#include "HttpConnection/Reply.h"

#include <functional>
#include <set>
#include <unordered_map>

// Answers of the game server.
namespace Tavro::Protocol {
class ResAdventureAutoHuntingStart;
class ResAdventureChallengeFinish;
class ResAdventureChallengeStart;
class ResAdventureStageFinish;
class ResAdventureStart;
class ResAlmanacInfo;
class ResAttendanceGiveUp;
class ResAttendanceInfo;
class ResAttendanceStart;
class ResCharacterGetSetting;
class ResCharacterInfo;
class ResCharacterNew;
class ResCharacterSaveTutorialProcess;
class ResCharacterSelect;
class ResFriendAccept;
class ResFriendBlock;
class ResFriendDelete;
class ResFriendDeny;
class ResFriendList;
class ResFriendPresent;
class ResFriendReport;
class ResFriendRequest;
class ResFriendSearch;
class ResFriendSuggest;
class ResFriendUnblock;
class ResInstanceFinish;
class ResInstanceRiftFinish;
class ResInstanceRiftStart;
class ResInstanceRiftStop;
class ResInstanceStop;
class ResInstanceWorldBossFinish;
class ResInstanceWorldBossStart;
class ResInstanceWorldBossStop;
class ResItemList;
class ResItemUse;
class ResPartyInfo;
class ResSkillAccession;
class ResSkillCompose;
class ResSkillEnhance;
class ResSkillGacha;
class ResSkillReset;
class ResUserExists;
class ResUserQornSignIn;
class ResUserQornSignUp;
class ResUserSaveSettingItem;
class ResUserSignIn;
class ResUserSignUp;
enum ResponseInfo_ErrorCode : int;
} // namespace Tavro::Protocol

namespace Tavro {

class Key;
struct StoreV2Receipt;

/// Analytics events that are reported to the publisher.
NAMED_ENUM(AnalyticEvent, ResourceDL = 0, LoginComplete = 1, FirstCharacter = 2, DungeonComplete = 3, Ch1Complete = 4,
           TutorialComplete = 5, MithrilComplete = 6, Ch2Complete = 7, PartyComplete = 8, PartyJoin = 9, Ch3Complete = 10,
           Ch4Complete = 11, Ch4Mithril = 12, SecondCharacter = 13, FirstPurchase = 14, FirstMithrilPurchase = 15,
           UseMithril = 16, UseSoulStone = 17, Purchase = 18)

/// A skill that the whole party has for a while.
struct PartyBuff {
	/// The end time, in epoch milliseconds.
	uint64_t Timestamp = 0;
	uint64_t SkillUid = 0;
};

/// The client's copy of the player's state. Every answer of the game server brings the records that changed; they are applied
/// here before the request's callback runs, and then the events notify the screens:
///
///   UserManager::Instance()->OnItemUpdate.Add({WhileEnabled(), [this](auto &) { Invalidate(); }});
///
/// Screens read the members directly and change them only through the operations, unless a member says otherwise. Missing records
/// and look-ups give null, 0, false or an empty text; nothing here throws for them.
class UserManager : public MonoSingleton<UserManager> {
public:
	using FriendInfo = Protocol::FriendInfo;
	using MemberInfo = Protocol::MemberInfo;
	using SettingItem = Protocol::SettingItem;
	template <class T> using OnAnswer = Reply<T>;
	using OnError = Callback<Protocol::ResponseInfo_ErrorCode>;

	// Change events. Each is raised once per answer for all records of its kind, after they are applied.

	Event<const DBUser &> OnUserUpdated;
	Event<const DBParty &> OnPartyUpdate;
	/// The second list holds the members who are new.
	Event<const RecordList<MemberInfo> &, const RecordList<MemberInfo> &> OnMemberInfoUpdated;
	/// Only when the selected character changed.
	Event<const RecordList<DBCharacter> &> OnCharacterUpdate;
	Event<const RecordList<DBEquip> &> OnEquipUpdate;
	/// Once for each new skill.
	Event<const DBSkill &> OnSkillAdded;
	/// These three carry the records of all party members.
	Event<const RecordList<DBSkill> &> OnSkillUpdate;
	Event<const RecordList<DBRelic> &> OnRelicUpdate;
	Event<const RecordList<DBCharacterPreset> &> OnCharacterPresetUpdate;
	Event<const RecordList<DBItem> &> OnItemUpdate;
	Event<const RecordList<DBSeason> &> OnSeasonUpdate;
	Event<const Protocol::ResourceChanges &> OnResourceChanged;
	Event<const PartyBuff &> OnPartyBuffChanged;
	Event<const PartyLogMessage &> OnPartyLogUpdate;
	Event<const ChattingMessage &> OnRecvChattingMessage;
	Event<int> OnChattingChannelChanged;
	Event<const RecordList<DBNote> &> OnNoteUpdate;
	Event<> OnFriendInfoUpdate;
	/// Any instance dungeon, world boss, rift or mystery box.
	Event<> OnInstanceProcessUpdate;
	/// The player's own channel, and all of them.
	Event<int, const Tavro::ChattingChannelList &> OnChattingChannelListUpdate;
	/// Object ids of the unit that joined and of the one that left; either may be empty.
	Event<const std::string &, const std::string &> OnPartyUnitUpdate;
	Event<> OnAlmanacCollectionUpdate;
	Event<> OnAttendanceUpdate;
	Event<> OnPackageShopInfoUpdate;
	Event<const PartyMemberStatus &> OnPartyMemberStatusUpdate;
	Event<const RecordList<DBMission> &> OnMissionUpdate;
	/// Once for each exploration.
	Event<const RecordList<DBExploration> &> OnExplorationUpdate;
	Event<const RecordList<DBAntique> &> OnAntiqueUpdate;
	Event<> OnJoinAdventureFailed;
	Event<> OnAchievementUpdated;
	Event<const RecordList<DBBindingStone> &> OnBindingStoneUpdate;

	// The account and its characters (UserManager.cpp)

	Record<DBUser> User;
	std::string UserId;
	/// The selected character; may be written.
	std::string CharacterId;
	RecordList<DBCharacter> Characters;
	OrderedMap<std::string, Record<DBCharacter>> CharacterMap;
	bool IsCharacterSelected = false, IsTodayNewConnect = false, IsBanned = false;
	uint64_t BanEndTimestamp = 0;
	Record<Protocol::UserCharacterInfo> CachedUserCharacterInfo;

	Record<DBCharacter> CurrentCharacter() const;
	bool IsCurrentCharacter(std::string_view characterId) const;
	bool IsMe(std::string_view characterId) const { return IsCurrentCharacter(characterId); }
	int32_t CurrentCharacterLevel() const { return OfCurrent(&DBCharacter::Level, 0); }
	/// These three are -1 without a character.
	int64_t CurrentGold() const { return OfCurrent(&DBCharacter::Gold, -1); }
	int64_t CurrentRedGem() const { return OfCurrent(&DBCharacter::RedGem, -1); }
	int64_t CurrentBlueGem() const { return OfCurrent(&DBCharacter::BlueGem, -1); }
	bool SkipTutorial() const { return OfCurrent(&DBCharacter::SkipTutorial, false); }
	uint64_t CharacterDeleteResetTimestamp() const { return User ? User->CharacterDeleteResetTimestamp() : 0; }
	/// Not in a league.
	bool InMainServer() const;
	GameData::ClassType CurrentClass() const;
	static GameData::EquipGradeType MaxEquipGrade() { return GameData::EGT_MythologyPlus; }
	bool IsMaxLevelCharacter() const;
	/// The character last played on this device.
	std::string GetLastOnlineCharacterId() const;
	void SetLastOnlineCharacterId(std::string_view characterId) const;

	// The party, its members and its place in the adventure (Party.cpp, Expeditions.cpp)

	Record<DBParty> Party;
	bool IsSoloParty = false, IsPartyLeader = false, IsPartyManager = false;
	/// The party that the combat view was built for; the view writes it.
	std::string ViewPartyId;
	RecordList<MemberInfo> MemberInfos;
	Record<DBPartyInstance> PartyInstance;
	/// The parties of the account's characters.
	RecordList<DBParty> CharacterParties;
	uint64_t AdventureChapterUid = 0, AdventureDungeonUid = 0, AdventureStageUid = 0;
	PartyBuff AutoHuntingBuff;
	Record<Protocol::RankerParty> MyRankParty, OthersRankParty;
	/// The new league rank minus the old one.
	int32_t RankDelta = 0;

	/// Call it after a change of the party or its members.
	void UpdatePartyInfo();
	Record<MemberInfo> CurrentMemberInfo() const;
	Record<MemberInfo> GetMember(int index) const;
	Record<MemberInfo> GetMember(std::string_view characterId) const;
	/// The character of a party member, as the loadouts know it.
	Record<DBCharacter> GetPartyCharacter(std::string_view characterId) const;
	Record<DBCharacter> GetPartyCharacter(int index) const;
	bool IsMyPartyMember(std::string_view characterId) const;
	bool IsMyParty(std::string_view partyId) const { return Party && Party->Dbid() == partyId; }
	bool CheckIfMyParty(const DBParty &party) const;
	static bool CheckPartyLeader(std::string_view characterId, const DBParty *party);
	static bool CheckPartyManager(std::string_view characterId, const DBParty *party);
	uint64_t PartyStageUid() const { return Party ? Party->StageUid() : 0; }
	using ProcessCounts = std::map<GameData::PartyProcessType, uint32_t>;
	/// The party's activity counters; with an id, that member's. Null when the server has sent none.
	const ProcessCounts *GetPartyProcess(std::string_view characterId = "party") const;
	void SetCharacterParties(const google::protobuf::RepeatedPtrField<DBParty> &parties);
	Record<DBParty> GetCharacterParty(std::string_view characterId) const;
	/// Indices in the tables, from 1; 0 for an unknown uid.
	uint32_t AdventureChapterIndex(uint64_t uid) const;
	uint32_t AdventureDungeonIndex(uint64_t uid) const;
	uint32_t AdventureStageIndex(uint64_t uid) const;
	uint64_t GetAdventureWholeStageIndex(uint64_t uid) const;

	// Friends, blocked players, notes and reports (Party.cpp)

	OrderedMap<std::string, Record<FriendInfo>> FriendDict;
	OrderedMap<std::string, Record<DBBlock>> BlockDict;
	std::set<std::string, std::less<>> ReportedCharacterId;
	RecordList<DBNote> Notes;
	/// Keyed by the other player's character id.
	OrderedMap<std::string, Record<NoteFriend>> NoteMap;

	/// Call it after a change of the notes.
	void UpdateNotes();
	RecordList<FriendInfo> FriendList() const;
	RecordList<FriendInfo> FriendRequestList() const;
	bool IsFriend(std::string_view characterId) const;
	bool IsBlocked(std::string_view characterId) const { return BlockDict.Contains(characterId); }
	void AddFriendInfo(const Record<FriendInfo> &info);
	void RemoveFriendInfo(std::string_view dbid) { FriendDict.Remove(dbid); }
	void UpdateFriendInfo(const DBFriend &record);
	/// That player's last message in a channel, for a report. Empty when the channel has no messages.
	std::optional<std::string> GetReportContent(std::string_view characterId, ChattingType type) const;

	// What the character owns (Inventory.cpp)

	RecordList<DBEquip> Equips;
	std::map<GameData::EquipType, RecordList<DBEquip>> EquipInventory;
	std::map<uint64_t, uint32_t> EquipSetCount;
	OrderedMap<std::string, Record<DBItem>> Items;
	std::unordered_map<uint64_t, RecordList<DBItem>> ItemInventory;
	RecordList<DBAntique> Antiques;
	RecordList<DBRiftStone> RiftStones;
	RecordList<DBBindingStone> BindingStones;
	OrderedMap<uint64_t, Record<DBAlmanacCollection>> AlmanacCollectionDict;
	Record<DBAlmanacStat> AlmanacStat;

	Record<DBEquip> GetEquip(std::string_view equipId) const;
	Record<DBItem> GetItem(std::string_view itemId) const;
	Record<DBItem> GetItem(uint64_t itemUid) const;
	Record<DBAntique> GetAntique(std::string_view itemId) const;
	Record<DBRiftStone> GetRiftStone(std::string_view dbId) const;
	Record<DBBindingStone> GetBindingStone(std::string_view dbId) const;
	Record<DBAlmanacCollection> GetAlmanacCollection(uint64_t uid) const;
	RecordList<DBAlmanacCollection> GetAlmanacCollections(std::string_view collectionType) const;
	bool HasAlmanacCollectionReward(std::string_view collectionType) const;
	uint64_t GetItemCount(uint64_t itemUid) const;
	/// The change of the item's count in the last answer.
	uint64_t GetItemCountDelta(uint64_t itemUid) const;
	uint64_t GetUncheckedEquipCount() const;
	bool MaxEquipReached() const;
	std::string GetCurrentEquipIdForSlot(GameData::EquipType slotType) const;
	Record<DBEquip> GetCurrentEquipForSlot(GameData::EquipType slotType) const;
	bool IsEquipped(std::string_view equipId) const;
	bool IsMaxLevel(std::string_view equipId) const;
	bool IsMaxGrade(std::string_view equipId) const;
	static bool IsMaxLevel(const DBEquip &equip) { return IsMaxLevel(equip.Grade(), equip.Level()); }
	static bool IsMaxLevel(uint32_t grade, uint32_t level);
	/// Not seen yet, and better than all others of its kind.
	bool IsNew(const DBEquip &equip) const;
	/// What a slot marks a piece of equipment with.
	enum class EquipStatus {
		None = 0,
		/// There is another to combine it with.
		Upgradable = 1,
		/// Better than what the character wears.
		BetterEquip = 2,
		Both = 3
	};
	EquipStatus CheckEquipStatus(const DBEquip &equip) const;
	void InvalidateEquipInventory();
	void InvalidateItemInventory();
	uint32_t GetEquipSetCount(uint64_t setUid) const;
	void UpdateSetInfo() { EquipSetCount.clear(); }
	bool CanEnhanceEquippedSkills() const;
	/// In percent, from the soul equipment that the character wears.
	int32_t MythrilMiningBonus() const;
	void SaveMythrilMiningBonus() { _savedMythrilMiningBonus = MythrilMiningBonus(); }

	// Dungeons, adventure and arena (Expeditions.cpp)

	RecordList<DBSeason> Seasons;
	Record<DBAdventure> CurrentAdventure, IdleAdventure;
	/// What else the party has found while the player was away.
	uint64_t IdleScrolls = 0, IdleIron = 0, IdleSkills = 0;
	Record<DBArcheology> Archeology;
	/// Sorted by id.
	RecordList<DBExploration> Explorations;
	RecordList<DBInstanceBastion> InstanceBastions;
	RecordList<DBInstanceLabyrinth> InstanceLabyrinths;
	RecordList<DBInstanceChapter> InstanceChapters;
	RecordList<DBInstanceMine> InstanceMines;
	RecordList<DBInstanceWorldBoss> InstanceWorldBossList;
	RecordList<DBInstanceRift> InstanceRiftList;
	RecordList<DBInstanceProcess> InstanceProcesses;
	/// The runs, keyed by the id of their dungeon's setting.
	OrderedMap<std::string, Record<DBInstanceProcess>> InstanceDungeonMap;
	RecordList<DBMysteryBox> MysteryBoxes;
	Record<DBMysteryBoxInfo> MysteryBoxInfo;
	/// The run that the player is in; the dungeon screens write it.
	Record<DBInstanceProcess> TryingInstanceProcess;
	/// The page of the world map that was shown last; its screens write it.
	int32_t LastChapter = -1;
	/// The world boss's start screen writes these.
	uint64_t WorldBossBestScore = 0, WorldBossTodayBestScore = 0;
	Record<DBArenaInfo> MyArenaInfo;
	/// The opponent; the matching screen writes it.
	Record<Protocol::ArenaTarget> MyArenaTarget;

	Record<DBInstanceProcess> GetDungeonProcess(std::string_view dungeonSettingId) const;
	uint64_t InstanceDungeonUid() const { return TryingInstanceProcess ? TryingInstanceProcess->DungeonUid() : 0; }
	Record<DBInstanceRift> GetLastRift() const;
	/// Where a run of the dungeon starts, and whether it was completed before.
	uint64_t GetCurrentStageUid(const Protocol::OpenInstanceDungeonInfo &info, bool &complete) const;
	void SetRecentInstanceDungeonResult(DungeonState result);
	DungeonState GetRecentInstanceDungeonResult(GameData::DungeonCriteriaType criteriaType) const;
	std::string GetTryingInstanceStageName() const;
	const DBCharacter *MyArenaTargetCharacter() const;
	bool IsArenaBetaSeason() const;
	static bool Over30Minutes(uint64_t timestamp, float checkTime);
	/// Schedules the push notification for the next exploration that ends.
	void ResetExplorationPush();

	const GameData::ArtAreaInfoSpec *AdventureAreaInfo() const;
	const GameData::ArtAreaInfoSpec *InstanceAreaInfo() const;
	/// The loading screen's picture for the current kind of fight.
	std::string LoadingBg() const;
	void PlayStageBgm(const GameData::ArtAreaInfoSpec *area) const;

	// Missions, achievements, leagues and rankings (Goals.cpp)

	RecordList<AchievementInfo> Achievements;
	std::unordered_map<uint64_t, Record<AchievementInfo>> AchievementDic;
	bool AchievementRewardAvailable = false;
	RecordList<DBMission> Missions;
	/// Those of the running schedule.
	OrderedMap<uint64_t, Record<DBMission>> CurrentMissions;
	OrderedMap<std::string, Record<DBMission>> ToastedMissions;
	Record<DBMissionReward> MissionReward;
	Record<DBPackageSpecialMissionInfo> SpecialMissionInfo;
	bool MissionSpecialRewardPurchased = false, MissionRewardAvailable = false, MissionItemReward = false,
	     MissionDailyReward = false, MissionWeeklyReward = false, MissionSeasonalReward = false, NeedMissionExpireAlert = false,
	     NeedNewMissionAlert = false;
	TimeSpan MissionExpireTime{};
	Record<DBPackageLevelGrowthInfo> PackageLevelGrowthInfo;
	/// Newest first.
	RecordList<DBLeague> Leagues;
	Record<DBLeague> CurrentLeague;
	RecordList<DBLeagueReward> LeagueRewards;

	void OnPacketDbUpdateLeagues(const google::protobuf::RepeatedPtrField<DBLeague> &leagues);
	Record<AchievementInfo> GetAchievement(uint64_t uid) const;
	void UpdateMissions();
	void UpdateAchievements();
	void UpdateLevelGrowthInfo();
	void UpdateRankRewardInfo();
	bool UpdateSpecialMissionAvailable();
	bool LevelRewardAvailable(uint32_t index = 0) const;
	bool LevelRewardAvailable2() const { return LevelRewardAvailable(1); }
	bool LevelRewardAvailable3() const { return LevelRewardAvailable(2); }
	bool LevelRewardAvailable4() const { return LevelRewardAvailable(3); }
	bool LevelRewardAvailable5() const { return LevelRewardAvailable(4); }
	bool LevelRewardAvailable6() const { return LevelRewardAvailable(5); }
	/// Whether a growth package was bought.
	bool HasPackage(uint32_t index) const;
	Record<DBLeague> GetLeague(std::string_view dbId) const;
	const GameData::LeagueScheduleInfoSpec *LeagueScheduleFromSerial(int64_t serial) const;
	const RankRewardInfo *GetRankReward(GameData::RankType type) const;
	bool HasRankReward() const;
	bool HasLeagueReward() const;

	// Shop, packages and attendance (data only; filled in UserRecords.cpp)

	Record<DBPackageGemInfo> PackageGemInfo;
	Record<DBPackageInfo> PackageInfo;
	Record<DBPackageSubscriptionInfo> SubscriptionInfo;
	Record<DBAttendance> Attendance;
	uint64_t AttendanceSelectRewardInfoUid = 0;

	// Offers that open as the player progresses (Offers.cpp). A location is a place in the game: "" (the territory),
	// "adventure", "blacksmith" or "tower"; its screen asks when it opens.

	void InflateConditionalPackageInfo();
	void UpdateConditionalPackageItems(std::string_view location);
	void ShowLatestConditionalPopup(std::string_view location);
	/// The newest offer that was not shown yet. Marks it as shown if its group has gone on to a later one.
	ConditionalPackageInfo *GetLatestFreshPackageInfo(std::string_view location);
	void ConditionalPackageShowed(std::string_view location);
	/// At most two, for the territory's shop menu.
	std::vector<ConditionalPackageInfo *> GetOpenedConditionalPackages();
	ConditionalPackageInfo *GetConditionalPackage(uint64_t uid) { return _conditionalPackages.Find(uid); }

	// Client settings that the game server stores, per character and per account (SettingItems.cpp)

	Record<SettingItem> GetSettingItem(std::string_view key) const;
	/// Stores the value and sends it to the server.
	void SetSettingItem(std::string_view key, int64_t value, std::string_view strValue);
	void SaveSettingItem(const SettingItem &item);
	void UpdateSettingItems(const google::protobuf::RepeatedPtrField<SettingItem> &settingItems);
	bool EverBeenFailedForChallenge() const { return GetGameLockInfo("EverBeenFailedForChallenge"); }
	void SetEverBeenFailedForChallenge(bool failed) { SetGameLockInfo("EverBeenFailedForChallenge", failed); }
	/// Whether the unlock animation of a locked feature has been played.
	bool GetGameLockInfo(std::string_view uidStr) const;
	void SetGameLockInfo(std::string_view uidStr, bool isDone) { SetSettingItem(uidStr, isDone, ""); }
	void UpdateUserSettingItems(const google::protobuf::RepeatedPtrField<SettingItem> &settingItems);
	std::string GetUserInfo(std::string_view key) const;
	int64_t GetUserInfoLong(std::string_view key) const;
	/// The value is stored only once the server has answered.
	void SetUserInfo(std::string_view key, std::string_view value);
	void SetUserInfo(std::string_view key, int64_t value);
	void OnSaveUserSetting(const Protocol::ResUserSaveSettingItem &answer);

	static std::string_view AnalyticToken(AnalyticEvent type);
	static std::string AnalyticKey(std::string_view token);
	bool CheckAnalyticHappened(AnalyticEvent type) const;
	/// A unique event is sent once for each account.
	void SendAnalyticEvent(AnalyticEvent type, bool unique = true);

	/// Whether the running guide asks for something that the player has never done; 0 for any guide.
	bool IsTutorialFirstAction(std::string_view actionName, uint64_t guideUid = 0) const;
	void SetTutorialProcess(const std::vector<Protocol::TutorialProcess> &tutorialProcesses);
	void SaveTutorialProcess(uint64_t tutorialUid, OnAnswer<Protocol::ResCharacterSaveTutorialProcess> callback = {});

	// Small flags that screens keep here

	/// The popups that follow the login were shown.
	bool LoginPopupProcessDone = false;
	/// The captain has sent the player away; the next view of the adventure tells him.
	bool IsExiled = false;
	/// The goal of the fight was shown.
	bool GoalActivated = false;

	// Entering the game (Entry.cpp, Receipts.cpp).
	// Requests show the wait indicator, except for a few that no player makes. The callback comes once the answer's records are
	// applied, and not at all when the request fails.

	// `ended` always runs, last; its argument says whether an answer came.

	void SignUp(std::string_view nickname, OnAnswer<Protocol::ResUserSignUp> callback = {}, Callback<bool> ended = {});
	void SignIn(std::string_view nickname, OnAnswer<Protocol::ResUserSignIn> callback = {}, Callback<bool> ended = {});
	void CheckUserExists(int64_t playerId, OnAnswer<Protocol::ResUserExists> callback = {}, Callback<bool> ended = {});
	void SignUpQorn(int64_t playerId, std::string_view token, OnAnswer<Protocol::ResUserQornSignUp> callback = {},
	                Callback<bool> ended = {});
	void SignInQorn(int64_t playerId, std::string_view token, std::string_view did,
	                OnAnswer<Protocol::ResUserQornSignIn> callback = {}, Callback<bool> ended = {});
	void CharacterSelect(std::string_view characterId, OnAnswer<Protocol::ResCharacterSelect> callback = {},
	                     Callback<bool> ended = {});
	void CharacterNew(uint64_t characterUid, std::string_view leagueId, std::string_view nickName, bool skipTutorial,
	                  OnAnswer<Protocol::ResCharacterNew> callback = {}, Callback<bool> ended = {});
	void CharacterNew(OnAnswer<Protocol::ResCharacterNew> callback = {}) { CharacterNew(0, "", "", false, std::move(callback)); }
	void CharacterGetSetting(OnAnswer<Protocol::ResCharacterGetSetting> callback = {});

	/// Redeems purchases that were paid but never delivered. The routine runs on this manager, so it outlives its caller.
	RoutineHandle CheckReceipt();
	Routine CheckReceiptProc();
	/// Redeems the receipts one by one, and ends when all have been tried.
	Routine CheckReceiptProc(std::vector<StoreV2Receipt> receipts);

	// Fights and skills (Requests.cpp)

	void AdventureStageFinish(std::string_view characterId, uint64_t stageUid,
	                          OnAnswer<Protocol::ResAdventureStageFinish> callback = {});
	/// `ended` always runs, with or without an answer.
	void AdventureChallengeStart(std::string_view characterId, uint64_t stageUid,
	                             OnAnswer<Protocol::ResAdventureChallengeStart> callback = {}, Callback<bool> ended = {});
	void AdventureChallengeFinish(std::string_view characterId, uint64_t stageUid,
	                              OnAnswer<Protocol::ResAdventureChallengeFinish> callback = {});
	void InstanceFinish(std::string_view characterId, std::string_view instanceProcessId,
	                    OnAnswer<Protocol::ResInstanceFinish> callback = {});
	void InstanceStop(std::string_view characterId, std::string_view instanceProcessId,
	                  OnAnswer<Protocol::ResInstanceStop> callback = {});
	void InstanceWorldBossStart(std::string_view characterId, std::string_view instanceSettingId,
	                            OnAnswer<Protocol::ResInstanceWorldBossStart> callback = {}, OnError errorCallback = {});
	void InstanceWorldBossFinish(std::string_view characterId, std::string_view instanceProcessId,
	                             OnAnswer<Protocol::ResInstanceWorldBossFinish> callback = {});
	void InstanceWorldBossStop(std::string_view characterId, std::string_view instanceProcessId,
	                           OnAnswer<Protocol::ResInstanceWorldBossStop> callback = {});
	void InstanceRiftStart(std::string_view characterId, std::string_view instanceSettingId,
	                       OnAnswer<Protocol::ResInstanceRiftStart> callback = {}, OnError errorCallback = {});
	void InstanceRiftFinish(std::string_view characterId, std::string_view instanceProcessId,
	                        OnAnswer<Protocol::ResInstanceRiftFinish> callback = {});
	void InstanceRiftStop(std::string_view characterId, std::string_view instanceProcessId, std::string_view dungeonKey,
	                      OnAnswer<Protocol::ResInstanceRiftStop> callback = {});
	void AutoHuntingStart(std::string_view characterId, bool serialBoss,
	                      OnAnswer<Protocol::ResAdventureAutoHuntingStart> callback = {}, Callback<bool> ended = {});
	void SkillEnhance(std::string_view characterId, std::string_view skillId, uint32_t targetLevel, bool isTutorialFirstAction,
	                  OnAnswer<Protocol::ResSkillEnhance> callback = {});
	void SkillCompose(std::string_view characterId, const Protocol::ComposeSkill &composeSkill, bool isTutorialFirstAction,
	                  OnAnswer<Protocol::ResSkillCompose> callback = {});
	void SkillAutoCompose(std::string_view characterId, const std::vector<Protocol::ComposeSkill> &composeSkills,
	                      OnAnswer<Protocol::ResSkillCompose> callback = {});
	void SkillReset(std::string_view characterId, std::string_view skillId, OnAnswer<Protocol::ResSkillReset> callback = {});
	void SkillSuccession(std::string_view characterId, std::string_view skillId, std::string_view materialId,
	                     OnAnswer<Protocol::ResSkillAccession> callback = {});
	void SkillGacha(std::string_view characterId, bool serial, bool useItem, OnAnswer<Protocol::ResSkillGacha> callback = {});
	void ReqPartyInfo(OnAnswer<Protocol::ResPartyInfo> callback = {});

	// Items, friends, attendance and the collection book (Requests.cpp). They need a selected character.

	void RequestItemList(std::string_view characterId, OnAnswer<Protocol::ResItemList> callback = {});
	void RequestItemUse(std::string_view characterId, uint64_t uid, bool useAll, uint64_t equipSetUid,
	                    GameData::SkillAttributeType skillAttributeType, GameData::EquipType equipType,
	                    OnAnswer<Protocol::ResItemUse> callback = {});
	void BlockCharacter(std::string_view blockCharacterId, OnAnswer<Protocol::ResFriendBlock> callback = {});
	void UnblockCharacter(std::string_view blockCharacterId, OnAnswer<Protocol::ResFriendUnblock> callback = {});
	void ReportCharacter(std::string_view reportCharacterId, std::string_view reportContent,
	                     OnAnswer<Protocol::ResFriendReport> callback = {});
	void RequestFriendList(OnAnswer<Protocol::ResFriendList> callback = {});
	void RequestFriendPresent(OnAnswer<Protocol::ResFriendPresent> callback = {});
	/// Opens the popup about that character.
	void RequestCharacterInfo(std::string_view targetCharacterId, OnAnswer<Protocol::ResCharacterInfo> callback = {});
	void RequestFriendSearch(std::string_view searchText, OnAnswer<Protocol::ResFriendSearch> callback = {});
	void RequestFriendSuggest(OnAnswer<Protocol::ResFriendSuggest> callback = {});
	void RequestFriendRequest(std::string_view requestCharacterId, OnAnswer<Protocol::ResFriendRequest> callback = {});
	void RequestFriendDelete(std::string_view requestCharacterId, OnAnswer<Protocol::ResFriendDelete> callback = {});
	void RequestFriendAccept(const std::vector<std::string> &characterIds, OnAnswer<Protocol::ResFriendAccept> callback = {});
	void RequestFriendDeny(const std::vector<std::string> &characterIds, OnAnswer<Protocol::ResFriendDeny> callback = {});
	void AttendanceInfo(OnAnswer<Protocol::ResAttendanceInfo> callback = {});
	void AttendanceStart(uint64_t rewardItemUid, OnAnswer<Protocol::ResAttendanceStart> callback = {});
	void AttendanceGiveUp(OnAnswer<Protocol::ResAttendanceGiveUp> callback = {});
	void AlmanacInfo(OnAnswer<Protocol::ResAlmanacInfo> callback = {});

	// The session with the combat server (CombatSession.cpp)

	bool IsApplicationPaused = false;

	/// Requests a combat room and connects to it. The callback also receives whether the answer was usable.
	void AdventureStart(std::string_view characterId, Callback<const Protocol::ResAdventureStart &, bool> callback,
	                    ConnectState state, Callback<bool> ended = {});
	bool OnResAdventureStart(const Protocol::ResAdventureStart &answer, ConnectState state);
	void ConnectToCombatServer(bool joinExistRoom, ConnectState state);
	/// Reconnects if the connection is lost, in the way that suits the current scene.
	void CheckCombatServerConnection();
	void TryAutoReconnect(ConnectState state);
	void TryUserReconnect(ConnectState state);
	/// Opens a question about the connection, and ends the loading screen, which would cover it. Without a callback it is a
	/// notice with one button, which comes again as long as the device is offline; then the connection is checked. Nothing is
	/// opened while another question can be seen.
	Ref<MessagePopup> AskAboutConnection(Key question, MessagePopupCallback onAnswer = {});
	/// Asks in that way whether to try again, after the player's place to fight could not be reached.
	void AskToTryAgain(Key question, MessagePopupCallback onAnswer);
	/// Begins a fight that the game server has opened. The player may have paid for it, so a lost connection to the combat server
	/// only delays it: `join` runs as soon as he is back in his room. If that takes too long, he is told so and `onFailure` runs.
	void BeginPaidFight(Callback<> join, Callback<> onFailure);
	void OnFrame(float) override;
	/// The room's id; empty without one.
	const std::string &RoomId() const;
	bool IsPartyChanged() const;
	static void Reset24Push();
	/// Called when the party's room has moved.
	void OnPacketDbUpdateCombatServerInfo(const Protocol::CombatServerInfo &info);
	/// The game went to the background, or came back.
	void OnPause(bool isPaused) override;
	// The proxy calls these (CombatSession.cpp, Chat.cpp).
	void OnCombatServerConnected(bool connected);
	void OnCombatServerClosed();
	void OnJoinAdventure(const SharedDungeon *adventureDungeon);
	void OnJoinAdventureError();
	void OnLoadPartyStatus(const Tavro::PartyStatus &status);
	void OnLoadPartyLog(const PartyLog &log);
	void OnLoadChattingMessage(const ChattingChannel *partyChatting);
	void OnUpdatePartyMember();
	void OnUpdatePartyMemberStatus(const PartyMemberStatus &status);
	void OnUpdatePartyLog(const PartyLogMessage &message);
	void OnUpdateChattingMessage(const ChattingMessage &message);
	void OnChangeChattingChannel(int channel);
	void OnChattingChannelList(int ownChannel, const Tavro::ChattingChannelList &list);
	void OnAutoHuntingStart(std::string_view roomId, std::string_view characterId, uint64_t buffEndTimestamp);
	void OnUpdatePartyUnit(const SharedCharacter *joinUnit, const std::string &leaveUnitObjectId);
	void OnUpdateDungeonInfo(const SharedDungeon &) {}
	void OnUpdateRiftInfo(std::shared_ptr<SharedRift> rift) { _sharedRift = std::move(rift); }

	const std::shared_ptr<SharedRift> &RiftBossHpInfo() const { return _sharedRift; }
	const Tavro::PartyStatus &PartyStatus() const { return _partyStatus; }
	const PartyMemberStatus *GetPartyMemberStatus(std::string_view characterId) const;
	/// Tells the party what the player is doing.
	void UpdatePartyMemberStatus(UserAction action);
	const std::vector<PartyLogMessage> &PartyLogs() const { return _partyLogs; }

	// Chat (Chat.cpp)

	std::optional<Tavro::ChattingChannelList> ChattingChannelList;

	int32_t ChannelIndex() const { return _channel; }
	/// The chat type of the tab with this index.
	ChattingType GetCurChattingType(int index) const;
	void InitChattingChannels();
	/// Null when there is no such channel.
	const TavroList<ChattingMessage> *GetChattingMessages(ChattingType type) const;
	/// The number of unread messages; the mask has the bits of several types.
	uint32_t GetChattingMessageCount(int mask) const;
	uint32_t GetChannelChattingMessageCount(ChattingType type) const;
	uint64_t GetLastChattingAccessTimeStamp(ChattingType type) const;
	uint64_t LoadLastChattingAccessTimeStamp(ChattingType type) const;
	void SaveLastChattingAccessTimeStamp(ChattingType type, uint64_t timeStamp);
	std::string GetLastChattingKey(ChattingType type) const;
	/// Times that are kept on the device; 0 for one that was never saved.
	static uint64_t LoadPlayerPrefTimeStamp(std::string_view redDotKey);
	static void SavePlayerPrefTimeStamp(std::string_view redDotKey, uint64_t timestamp);

	// Life cycle (UserManager.cpp; UserRecords.cpp applies the records of each answer)

	/// Empties what belongs to the selected character. The account, the leagues, the parties and the chat stay.
	void ResetData();
	/// Takes over the account, its characters and parties from the previous instance.
	void TakeAccount(const UserManager &former);
	void Describe(Description &d) override;
	void OnEnable() override;

private:
	friend class UserRecords;

	void SaveUserItem(const SettingItem &item);
	void OnSelected(const Protocol::ResCharacterSelect &answer);
	template <class T> OnAnswer<T> OutsideLeague(OnAnswer<T> callback);
	template <class T> OnAnswer<T> KeepOffer(OnAnswer<T> callback);
	void TryPaidFight();
	void UpdateMissionAlerts();
	void AnnounceMission(const Record<DBMission> &mission, const GameData::MissionInfoSpec &spec);
	template <class T> T OfCurrent(T (DBCharacter::*value)() const, std::type_identity_t<T> none) const
	{
		const auto character = CurrentCharacter();
		return character ? (*character.*value)() : none;
	}
	RecordList<FriendInfo> FriendsOfState(bool (*isInState)(const DBFriend &)) const;

	int32_t _savedMythrilMiningBonus = -1;
	std::map<std::string, ProcessCounts, std::less<>> _partyProcess;
	std::map<int32_t, DungeonState> _recentInstanceDungeonResult;

	// Caches of table look-ups, by uid; schedules by their serial.
	mutable std::unordered_map<uint64_t, uint32_t> _chapterIndex, _dungeonIndex, _stageIndex;
	mutable std::unordered_map<int64_t, uint64_t> _leagueScheduleMap;

	// Indexes for the queries that equipment lists make for each piece.
	std::unordered_map<std::string_view, Record<DBEquip>> _equipById;
	/// By base uid.
	std::unordered_map<uint64_t, RecordList<DBEquip>> _equipsOfKind;
	/// Of each type and grade, two at its highest level: enough to tell whether there is another to combine with.
	std::map<std::pair<GameData::EquipType, uint32_t>, RecordList<DBEquip>> _combinable;
	/// Also those that the data doesn't know.
	std::unordered_map<uint64_t, Record<DBItem>> _itemByUid;

	RecordList<DBAchievement> _dbAchievements;
	RecordList<DBRankReward> _rankRewards;
	std::map<GameData::RankType, RankRewardInfo> _rankRewardInfos;
	std::map<uint32_t, bool> _levelRewardAvailableDic;
	Snapshot<DBAchievement> _achievementSnapshot;
	Snapshot<DBMission> _missionSnapshot;
	Snapshot<DBRankReward> _rankSnapshot;
	OrderedMap<uint64_t, ConditionalPackageInfo> _conditionalPackages;
	OrderedMap<std::string, Record<SettingItem>> _settingItems, _userSettingItems;

	CombatSession _session;
	Tavro::PartyStatus _partyStatus;
	std::vector<PartyLogMessage> _partyLogs;
	std::shared_ptr<SharedRift> _sharedRift;
	int32_t _channel = 0;
	std::map<ChattingType, ChattingChannel> _chattingChannels;
	std::map<ChattingType, uint64_t> _lastChattingAccessTimeStamps;
};

// Instantiated once in the source file, since nearly every file uses it.
extern template class MonoSingleton<UserManager>;

} // namespace Tavro
