#pragma once

#include "GameLogic/Log/Snapshots.h"

#include <optional>

namespace Tavro {

/// What a party member is doing at the moment.
NAMED_ENUM(UserAction, None = 0, SkillLab = 1, EquipRefinery = 2, AncientTower = 3, BlackSmith = 4, CharacterManaging = 5,
           DungeonChallenge = 6, AutoHunting = 7, AdventureChallenge = 8, HallOfBinding = 9)

struct PartyMemberStatus : TavroSerializable {
	std::string CharacterId;
	bool Connected = false;
	Tavro::UserAction UserAction = Tavro::UserAction::None;
	void Fields(auto &a)
	{
		a(CharacterId);
		a(Connected);
		a(UserAction);
	}
};

/// Which members of the party are online, and what they are doing.
struct PartyStatus : TavroSharedObject {
	/// One for each character at most.
	TavroList<PartyMemberStatus> MemberStatusList;

	PartyMemberStatus *GetPartyMemberStatus(std::string_view characterId);
	PartyMemberStatus &OnConnected(std::string_view characterId);
	/// Removes the member's status and returns it.
	std::optional<PartyMemberStatus> OnClosed(std::string_view characterId);
	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		a(MemberStatusList);
	}
};

NAMED_ENUM(PartyLogCategory, None = 0, User = 1, Battle = 2, Acquire = 3, Party = 4, Rift = 5)
NAMED_ENUM(PartyLogType, None = 0, Connect = 1, PartyJoin = 2, PartyLeave = 3, PartyExile = 4, BattleAutoHunting = 10,
           BattleChallenge = 11, BattleInstance = 12, BattleStageLose = 13, AcquireSkill = 20, AcquireEquip = 21,
           PartyChapterRise = 30, PartyChapterDrop = 31, RiftOpen = 40, RiftJoin = 41)

/// One line of a party's history. The same event several times in a row becomes one line with a count.
struct PartyLogMessage : TavroSerializable {
	PartyLogMessage() = default;
	/// `uid` is the uid of a stage, an item or a rift's stage.
	PartyLogMessage(PartyLogType type, std::string userName, uint64_t uid = 0, uint32_t grade = 0);

	/// Selects which of the fields below are serialized. It is written before the message.
	PartyLogCategory Category = PartyLogCategory::None;
	/// Server-adjusted epoch milliseconds.
	uint64_t Timestamp = 0;
	PartyLogType LogType = PartyLogType::None;
	std::string UserName;
	int32_t Count = 0;
	uint64_t Uid = 0;
	/// A rift's grade, 1 to 5.
	uint32_t Grade = 0;

	/// An empty message of a category; none for an unknown category.
	static std::optional<PartyLogMessage> Create(PartyLogCategory category);
	bool IsSame(const PartyLogMessage &other) const { return LogType == other.LogType && UserName == other.UserName; }
	/// Merges a later message into this one; false when they are separate lines.
	bool Aggregate(const PartyLogMessage &later);
	/// The localized line; none when the data lacks its text or a name in it.
	std::optional<std::string> GetLogStr(const IGameDataBridge &bridge) const;

	void Fields(auto &a)
	{
		a(Timestamp);
		a(LogType);
		a.Utf8(UserName);
		switch(Category) {
		case PartyLogCategory::Battle:
			a(Count);
			a(Uid);
			break;
		case PartyLogCategory::Acquire:
		case PartyLogCategory::Party:
			a(Uid);
			a(Count);
			break;
		case PartyLogCategory::Rift:
			a(Count);
			a(Uid);
			a(Grade);
			break;
		default:
			break;
		}
	}
	void Serialize(PacketWriter &out) const;
	/// Reads a category and its message. None when the stream marks the message as absent. Throws a TavroException for an
	/// unknown category.
	static std::optional<PartyLogMessage> DeSerialize(PacketReader &in);
};

/// The latest lines of a party's history.
class PartyLog {
public:
	static constexpr size_t PARTY_LOG_MAX_COUNT = 50;

	/// Oldest first.
	std::vector<PartyLogMessage> PartyLogList;

	void AddLog(PartyLogMessage message);
	const PartyLogMessage *GetCurLog() const { return PartyLogList.empty() ? nullptr : &_lastPartyLog; }

	void Serialize(PacketWriter &out) const;
	/// An unreadable log becomes empty.
	void DeSerialize(PacketReader &in);

private:
	void AggregateLast();
	void MakeRoom();

	PartyLogMessage _lastPartyLog;
};

} // namespace Tavro
