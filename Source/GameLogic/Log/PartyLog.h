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

/// Who of the party is there, and doing what.
struct PartyStatus : TavroSharedObject {
	/// One for each character at most.
	TavroList<PartyMemberStatus> MemberStatusList;

	PartyMemberStatus *GetPartyMemberStatus(std::string_view characterId);
	PartyMemberStatus &OnConnected(std::string_view characterId);
	/// The status that was taken out, if there was one.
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

/// One line of a party's history. Equal things that happen in a row become one line with a count.
struct PartyLogMessage : TavroSerializable {
	PartyLogMessage() = default;
	/// `uid` is the stage, item or rift stage that it is about.
	PartyLogMessage(PartyLogType type, std::string userName, uint64_t uid = 0, uint32_t grade = 0);

	/// Selects which of the fields below are serialized. It is written before the message.
	PartyLogCategory Category = PartyLogCategory::None;
	/// Server-adjusted epoch milliseconds.
	uint64_t Timestamp = 0;
	PartyLogType LogType = PartyLogType::None;
	std::string UserName;
	int32_t Count = 0;
	uint64_t Uid = 0;
	/// Of a rift, 1 to 5.
	uint32_t Grade = 0;

	/// An empty message of that kind; none for another number.
	static std::optional<PartyLogMessage> Create(PartyLogCategory category);
	bool IsSame(const PartyLogMessage &other) const { return LogType == other.LogType && UserName == other.UserName; }
	/// Merges a later message into this one; false when they are separate lines.
	bool Aggregate(const PartyLogMessage &later);
	/// The line as players read it; none when the data has no text or name for it.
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
	/// Reads a message behind its category. None when the peer says that there is none; throws a TavroException for a
	/// category that nobody knows.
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
	/// A log that can't be read is empty.
	void DeSerialize(PacketReader &in);

private:
	void AggregateLast();
	void MakeRoom();

	PartyLogMessage _lastPartyLog;
};

} // namespace Tavro
