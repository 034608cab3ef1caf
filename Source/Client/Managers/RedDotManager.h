#pragma once

#include "Engine/Objects/MonoSingleton.h"

#include <map>

namespace Tavro {

/// Everything that a red dot may point to.
NAMED_ENUM(RedDotTag,
	None = 0,
	Mail = 1, Note = 2,
	Achievement = 10, MissionRewardDaily = 21, MissionRewardWeekly = 22, MissionRewardSeasonal = 23, MissionRewardItem = 24,
	BetterWeapon = 41, BetterArmor = 42, BetterHelmet = 43, BetterCloak = 44, BetterGauntlet = 45, BetterBoots = 46, NewStat = 47,
	NewCharacterUpgrade = 48,
	FreeShop = 50, Warehouse = 51,
	Exploration = 61, ExplorationReward = 62, NewAntique = 63, UpgradableRelic = 64,
	RankingRewardAdventurer = 71, RankingRewardFighter = 72, RankingRewardStrategist = 73, RankingRewardCollector = 74,
	RapidCombatAvailable = 100,
	PartyInvite = 101, PartyApplicant = 102, PartyInactiveUser = 103,
	FriendList = 110, FriendRequested = 111,
	CollectionSkill = 120, CollectionEquip = 121, CollectionRelic = 122,
	Attendance = 130,
	SkillLabSuccession = 200, SkillLabCompound = 201, SkillLabEnhance = 202,
	WorldInstanceChapter = 300, WorldInstanceBastion = 301, WorldInstanceWithInOneHour = 302,
	PackageGemFree = 401, PackageNew = 402, PackageMonthlyRefresh = 403, PackageMonthlyNew = 404, PackageLevelReward = 405,
	PackageLevelReward2 = 406, PackageLevelReward3 = 407, PackageLevelReward4 = 408, PackageLevelReward5 = 409,
	PackageLevelReward6 = 410, PackageLevelRewardMax = 410, PackageFree = 412,
	BindingStoneUpgradable = 500)

/// Whether something waits for the player, and since when it is as it is.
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

/// Knows for every red dot whether it is due.
class RedDotManager : public MonoSingleton<RedDotManager> {
public:
	using Statuses = std::map<RedDotTag, TagStatus>;

	void Describe(Description &d) override;

	/// Nothing is asked of the server while no character is selected.
	bool BlockCheck = false;

	void UpdateTag(RedDotTag tag, TagStatus status) { UpdateTags({{tag, status}}); }
	/// Tells those who show dots once for all of them.
	void UpdateTags(const Statuses &statuses);
	/// Null for a tag that was never set.
	const TagStatus *GetStatus(RedDotTag tag) const;
	Event<const Statuses &> OnStatusUpdate;

	/// Asks the server for the collection book, now and then at most.
	void UpdateAlmanac();

private:
	void PollingAlmanacCheck();

	Statuses _tagStatus;
	uint64_t _lastUpdateAlmanacTimestamp = 0;
};

} // namespace Tavro
