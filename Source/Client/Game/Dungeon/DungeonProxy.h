#pragma once

#include "Client/Game/Dungeon/FightFeed.h"
#include "Client/SceneManagement/SceneType.h"
#include "GameLogic/Dungeons/RecordHost.h"
#include "GameLogic/Log/Chatting.h"
#include "GameLogic/Log/PartyLog.h"
#include "Utils/Callback.h"

#include <nlohmann/json_fwd.hpp>

#include <array>
#include <optional>

namespace Tavro {

class CombatSetting;
class Dungeon;
class DungeonArena;
class DungeonTutorial;

namespace Protocol {
class ResInstanceStop;
}

/// Which instance dungeon somebody enters, and how hard it is to be.
struct InstanceSettings {
	std::string DungeonId;
	uint64_t DungeonUid = 0, StageUid = 0;
	int32_t DungeonType = 0, Grade = 0, Level = 0;
	std::array<uint64_t, 4> Affixes{};
};

/// The source of the client's fights: the combat server, or this device. The view asks for the next step without knowing which.
/// Local fights are built from the player's records.
class DungeonProxy : public RecordHost, public Mortal {
public:
	using Step = FightFeed::Step;
	using OnInstanceStop = Callback<const Protocol::ResInstanceStop &>;

	~DungeonProxy() override;

	/// Null for kinds of fights that are never shown.
	FightFeed *Feed(DungeonType kind);
	/// The next step whose time has come; its snapshot becomes the current one.
	Step UpdateState(DungeonType kind);
	using RecordHost::UpdateState;

	// Fights. An operation that a proxy doesn't support throws.

	virtual void JoinAdventure(const std::string &roomId, const std::string &characterId, bool joinExistRoom) = 0;
	virtual void JoinInstance(const std::string &roomId, const std::string &characterId, const nlohmann::json &dungeonInfo) = 0;
	virtual void JoinInstance2(const std::string &roomId, const std::string &characterId, const InstanceSettings &settings);
	virtual void JoinWorldBoss(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey);
	virtual void JoinRift(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey);
	virtual void JoinArena(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey,
	                       const std::string &targetId);
	virtual void JoinTest(const nlohmann::json &dungeonInfo, bool withParty);
	virtual void StopInstance(const std::string &characterId, const std::string &processId, OnInstanceStop callback) = 0;
	virtual void StopTest(const std::string &characterId, uint64_t dungeonUid, uint64_t stageUid, OnInstanceStop callback);
	virtual void StopTestArena(const std::string &roomId, const std::string &characterId);
	virtual void ExitAdventure() {}
	virtual void ChallengeStart(const std::string & /*roomId*/, const std::string & /*characterId*/, uint64_t /*stageUid*/) {}
	virtual void Pause() {}
	virtual void Resume() {}
	virtual bool IsPause() const { return false; }
	/// A unit of the adventure that runs on this device, by its character's id.
	virtual Unit *GetUnit(const std::string & /*unitId*/) const { return nullptr; }
	/// The last join was refused, so nothing will come to show.
	bool IsJoinRefused = false;

	// These run on the device, whatever the proxy.

	void JoinTutorial(const std::string &ownerId, uint64_t dungeonUid);
	/// Resumes the tutorial after a guide's pause.
	void ResumeTutorial();
	/// Against the party in the data: {"character": ..., "members": [...]}. Throws when there is none.
	void JoinTestArena(const std::string &characterId, const std::string &jsonData);

	// The connection, chat and party

	virtual bool IsConnected() const = 0;
	/// Keeps it alive.
	virtual void CheckConnection() {}
	virtual void SendChattingMessage(ChattingType, const std::string & /*message*/) {}
	virtual void ChangeChattingChannel(int32_t /*channel*/) {}
	virtual void GetChattingChannelList() {}
	virtual void UpdatePartyMemberStatus(const std::string & /*characterId*/, UserAction) {}
	virtual void OnDestroy() {}

	/// The class name of a character in the adventure's or the instance's snapshot; empty when there is none.
	std::string GetUnitName(DungeonType dungeonType, const std::string &unitId);

	// The host of a dungeon that runs on the device

	std::unique_ptr<Deck> GetPersonalDeck(Unit &owner) override;
	std::unique_ptr<Deck> GetCoPartyDeck(Unit &owner) override;
	std::unique_ptr<Deck> GetSoloPartyDeck(const std::string &ownerId, Unit &unit) override;
	/// On the device both sides of the arena use the solo-party loadout.
	std::unique_ptr<Deck> GetSoloOffenseDeck(const std::string &ownerId, Unit &unit) override
	{
		return GetSoloPartyDeck(ownerId, unit);
	}
	std::unique_ptr<Deck> GetSoloDefenceDeck(const std::string &ownerId, const std::string &, Unit &unit) override
	{
		return GetSoloPartyDeck(ownerId, unit);
	}
	/// Every member of the party gets all of the player's stones.
	std::vector<std::shared_ptr<BindingStone>> GetBindingStones(Character &owner) override;
	/// Only `uid` and `nickname` are filled.
	std::shared_ptr<SharedCharInfo> GetCharInfo(const std::string &characterId) override;
	/// The party is handed over when the fight is joined, and never changes.
	std::vector<std::shared_ptr<Unit>> CreateUnitList(Dungeon &) override { return {}; }
	bool UpdateUnit() override { return false; }
	// World bosses and rifts are never fought on the device.
	void WorldBossFinish(const std::string &, const std::string &, int64_t, bool) override { NotSupported("WorldBossFinish"); }
	void WorldBossDamage(const std::string &, const std::string &, int64_t) override { NotSupported("WorldBossDamage"); }
	void WorldBossDead(const std::string &) override { NotSupported("WorldBossDead"); }
	void RiftFinish(const std::string &, const std::string &, const std::string &, int64_t, bool) override
	{
		NotSupported("RiftFinish");
	}
	void RiftDead(const std::string &, const std::string &) override { NotSupported("RiftDead"); }

protected:
	[[noreturn]] static void NotSupported(const char *operation);
	/// Builds the party's characters from the player's records; with `onlyId`, that character alone. Throws when a
	/// character or its deck can't be loaded.
	std::vector<std::shared_ptr<Unit>> CreateParty(Dungeon &dungeon, const std::optional<std::string> &onlyId = {});
	/// The local dungeon of a kind of fight; null when it runs on the server.
	virtual Dungeon *FindDungeon(DungeonType kind);
	/// The fight begins with this step.
	void BeginFeed(DungeonType kind, const Step &entered);
	static void LoadFightScene(SceneType scene);

private:
	/// The unit's deck in a party loadout, or its personal deck when that loadout does not name it.
	std::unique_ptr<Deck> GetLoadoutDeck(const CombatSetting *loadout, Unit &unit);
	static std::unique_ptr<Deck> GetDeck(const CombatSetting &loadout, Unit &owner);
	/// The deck of a test-arena opponent, from the solo-party loadout of its party's owner; empty when that does not name it.
	std::unique_ptr<Deck> GetSoloDefenceDeck(const SharedMemberInfo *owner, Unit &unit) const;

	std::array<FightFeed, 6> _feeds;
	std::shared_ptr<DungeonTutorial> _dungeonTutorial;
	std::shared_ptr<DungeonArena> _arenaDungeon;
};

} // namespace Tavro
