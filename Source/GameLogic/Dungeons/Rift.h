#pragma once

#include "GameLogic/Dungeons/DungeonRift.h"

namespace Tavro {

/// A rift: for some hours the members of a party fight the same boss, each in a dungeon of their own but with one shared pool of
/// hit points. This class owns the record with the pool and the members' dungeons, and reports each member's damage to the
/// others every few seconds. One thread must run it and all its dungeons.
class Rift {
public:
	/// Opens a rift with a boss at full strength.
	bool OpenRift(std::shared_ptr<SharedRift> sharedRift);
	/// Continues a rift that is already open, with its current HP. False without a record.
	bool InitRift(std::shared_ptr<SharedRift> sharedRift);
	/// The boss's full HP; -1 for a stage without a boss, 0 for an unknown grade.
	static int64_t GetRiftMonsterHP(const SharedRift &sharedRift);

	/// Creates the member's dungeon. False when the member has one already.
	bool JoinRift(const std::string &characterId, const std::string &dungeonKey, ICombatBridge &bridge);
	/// Enters the member's dungeon. Passing a record resets the shared HP to full, so pass it once, not for every member.
	std::shared_ptr<DungeonLogNode> OnJoinRift(const std::string &characterId, std::shared_ptr<SharedRift> riftInfo,
	                                           ICombatBridge &bridge);
	/// Runs the due steps of the member's dungeon. Returns none when it doesn't exist or has ended.
	std::vector<std::shared_ptr<DungeonLogNode>> UpdateState(const std::string &characterId,
	                                                         uint64_t now = TavroTime::UtcNowULong());
	void OnRiftDungeonCompleted(const std::string &characterId);
	void OnRiftDungeonStop(const std::string &characterId);
	/// Call it after stepping all members: until then each step announces the newcomers again.
	void ClearPartyMemberEnterQueue() { _enterQueue.clear(); }

	/// A copy of the record every two seconds, for the host to pass on.
	std::shared_ptr<SharedRift> UpdateRiftInfo(uint64_t now = TavroTime::UtcNowULong());
	std::shared_ptr<SharedRift> GetSharedRiftInfo() const { return _sharedRift ? _sharedRift->Clone() : nullptr; }
	/// Copies the shared HP to every member's boss.
	void OnUpdateRiftInfo();

	bool IsOver(uint64_t now = TavroTime::UtcNowULong()) const { return _sharedRift && _sharedRift->endTimestamp < now; }
	/// True when the rift is over and empty.
	bool IsOverForDestroy() const;
	/// None for a character that has not joined.
	std::shared_ptr<DungeonRift> GetDungeon(std::string_view characterId) const;
	std::string GetDungeonKey(std::string_view characterId) const;
	uint64_t GetStageUid() const { return _sharedRift ? _sharedRift->stageUid : 0; }
	uint32_t GetGrade() const { return _sharedRift ? _sharedRift->grade : 0; }

private:
	struct Member {
		std::string CharacterId;
		std::shared_ptr<DungeonRift> Dungeon;
		/// The combat time from which the interval to the next damage report is counted; none before the fight and after it.
		std::optional<uint64_t> RelayStart;
	};
	Member *Find(std::string_view characterId);
	Member *FindForEnd(std::string_view characterId);
	void UpdateCumulativeDamage(Member &member);

	std::shared_ptr<SharedRift> _sharedRift;
	/// In the order in which they joined.
	std::vector<Member> _members;
	std::vector<std::string> _enterQueue;
	std::optional<uint64_t> _lastCopyTime;
};

} // namespace Tavro
