#pragma once

#include "Client/Game/User/Snapshot.h"
#include "Engine/Objects/MonoSingleton.h"

#include <map>

namespace Tavro {

namespace Protocol {
class FriendInfo;
class MemberInfo;
class ResMailList;
class ResPartyRequestInvite;
class ResShopItemList;
} // namespace Protocol

/// Everything that a red dot may point to.
NAMED_ENUM(RedDotTag, None = 0, Mail = 1, Note = 2, Achievement = 10, MissionRewardDaily = 21, MissionRewardWeekly = 22,
           MissionRewardSeasonal = 23, MissionRewardItem = 24, BetterWeapon = 41, BetterArmor = 42, BetterHelmet = 43,
           BetterCloak = 44, BetterGauntlet = 45, BetterBoots = 46, NewStat = 47, NewCharacterUpgrade = 48, FreeShop = 50,
           Warehouse = 51, Exploration = 61, ExplorationReward = 62, NewAntique = 63, UpgradableRelic = 64,
           RankingRewardAdventurer = 71, RankingRewardFighter = 72, RankingRewardStrategist = 73, RankingRewardCollector = 74,
           RapidCombatAvailable = 100, PartyInvite = 101, PartyApplicant = 102, PartyInactiveUser = 103, FriendList = 110,
           FriendRequested = 111, CollectionSkill = 120, CollectionEquip = 121, CollectionRelic = 122, Attendance = 130,
           SkillLabSuccession = 200, SkillLabCompound = 201, SkillLabEnhance = 202, WorldInstanceChapter = 300,
           WorldInstanceBastion = 301, WorldInstanceWithInOneHour = 302, PackageGemFree = 401, PackageNew = 402,
           PackageMonthlyRefresh = 403, PackageMonthlyNew = 404, PackageLevelReward = 405, PackageLevelReward2 = 406,
           PackageLevelReward3 = 407, PackageLevelReward4 = 408, PackageLevelReward5 = 409, PackageLevelReward6 = 410,
           PackageLevelRewardMax = 410, PackageFree = 412, BindingStoneUpgradable = 500)

/// Whether a red dot is set, and the time of its last change.
class TagStatus {
public:
	explicit TagStatus(bool isSet);
	TagStatus(bool isSet, uint64_t timestamp) : _set(isSet), _timestamp(timestamp) {}

	/// With `updateOnly`, only if it is newer than the player's last click.
	bool Check(bool updateOnly, uint64_t timestamp) const { return _set && !(updateOnly && _timestamp < timestamp); }

private:
	bool _set;
	/// In epoch milliseconds.
	uint64_t _timestamp;
};

/// Keeps the state of every red dot. It re-evaluates when the player's records change, and polls the server for mail, requests
/// and restocked shops.
class RedDotManager : public MonoSingleton<RedDotManager> {
public:
	using Statuses = std::map<RedDotTag, TagStatus>;

	void Describe(Description &d) override;
	void OnFixedStep() override;
	void OnFrame(float) override;

	/// Stops the first check and the polling; the rules that follow events still run.
	bool BlockCheck = false;

	void UpdateTag(RedDotTag tag, TagStatus status) { UpdateTags({{tag, status}}); }
	/// Sets several tags with one notification.
	void UpdateTags(const Statuses &statuses);
	/// Null for a tag that was never set.
	const TagStatus *GetStatus(RedDotTag tag) const;
	Event<const Statuses &> OnStatusUpdate;

	/// Runs at that time, in epoch milliseconds; one call for each.
	void CallAt(uint64_t timestamp, Callback<> callback) { _waitList.emplace(timestamp, std::move(callback)); }

	/// Something was sent to the player's mailbox.
	void ForceCheckMail() { PollingMailCheck(); }
	/// Requests the collection book, rate-limited.
	void UpdateAlmanac();

	// The rules about the player's own records. They run by themselves when those change.
	void CheckCharacterScenes();
	void CheckWarehouse();
	void CheckNewSkill(const DBSchema::DBSkill &skill);
	void CheckEquippedSkillEnhance();
	void CheckExplorations();
	void CheckBindingStone();
	void CheckWorldmap();
	void CheckCombatScenes();
	void CheckPackageShop();
	void OnAttendanceUpdate();

	// Screens that ask for these themselves hand on their answers.
	void OnMailCheck(const Protocol::ResMailList &answer);
	void OnShopCheck(const Protocol::ResShopItemList &answer);

private:
	/// In seconds.
	static constexpr double PollingTime = 600;

	void Listen();
	Routine CheckDefaultData();
	bool IsBlocked() const;
	void PollingMailCheck();
	void PollingPartyCheck();
	void PollingFriendCheck();
	void PollingShopInfo();
	void PollingAlmanacCheck();
	void CheckParty(bool withoutBlock);
	void OnPartyCheck(const Protocol::ResPartyRequestInvite &answer);
	void OnFriendInfoUpdate();
	void OnFriendCheck();
	void OnNoteCheck(const RecordList<DBSchema::DBNote> &notes);
	void OnAlmanacCollectionUpdate();
	void ListenToRecords();
	void CheckRecords();
	void CheckWorldChapter();

	Statuses _tagStatus;
	std::map<uint64_t, Callback<>> _waitList;
	/// The UserManager that it is subscribed to; a new one resets the state.
	Ref<Component> _user;
	bool _isChecked = false;
	double _elapse = 0, _shopElapse = 0, _shopRefreshDuration = PollingTime;
	uint64_t _lastUpdateAlmanacTimestamp = 0;
	Snapshot<Protocol::ResMailList> _mails;
	Snapshot<Protocol::ResPartyRequestInvite> _partyRequests;
	Snapshot<DBSchema::DBShopItem> _shop;
	Snapshot<Protocol::MemberInfo> _members;
	Snapshot<Protocol::FriendInfo> _friends;
	Snapshot<DBSchema::DBNote> _notes;
	Snapshot<DBSchema::DBEquip> _equips;
	Snapshot<DBSchema::DBCharacter> _character;
	Snapshot<DBSchema::DBItem> _items;
	Snapshot<DBSchema::DBExploration> _explorations;
	Snapshot<DBSchema::DBRelic> _relics;
	Snapshot<DBSchema::DBPackageInfo> _packages;
	Snapshot<DBSchema::DBPackageSubscriptionInfo> _subscriptions;
};

} // namespace Tavro
