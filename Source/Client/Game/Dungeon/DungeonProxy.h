#pragma once

#include "Client/Game/Dungeon/FightFeed.h"
#include "Client/SceneManagement/SceneType.h"
#include "GameLogic/Dungeons/RecordHost.h"
#include "GameLogic/Log/Chatting.h"
#include "GameLogic/Log/PartyLog.h"
#include "Utils/Callback.h"

#include <nlohmann/json_fwd.hpp>

#include <array>

namespace Tavro {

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

/// Where the client's fights come from: the combat server, or this device. Whoever shows a fight asks for its next step
/// and can't tell the difference. Fights on the device are built from the player's records.
class DungeonProxy : public RecordHost, public Mortal {
public:
	using Step = FightFeed::Step;
	using OnInstanceStop = Callback<const Protocol::ResInstanceStop &>;

	~DungeonProxy() override;

	/// None for kinds that nobody watches.
	FightFeed *Feed(DungeonType kind);
	/// The next step whose time has come; its snapshot becomes the current one.
	Step UpdateState(DungeonType kind);
	using RecordHost::UpdateState;

	// Fights. What a proxy can't do throws.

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
	virtual void ExitAdventure() {}
	virtual void ChallengeStart(const std::string & /*roomId*/, const std::string & /*characterId*/, uint64_t /*stageUid*/) {}
	virtual void Pause() {}
	virtual void Resume() {}
	virtual bool IsPause() const { return false; }
	/// The last join was refused, so nothing will come to show.
	bool IsJoinRefused = false;

	// These run on the device, whatever the proxy.

	void JoinTutorial(const std::string &ownerId, uint64_t dungeonUid);
	/// Goes on after the guide has explained something.
	void ResumeTutorial();
	/// Against the party in the data: {"character": ..., "members": [...]}. Throws when there is none.
	void JoinTestArena(const std::string &characterId, const std::string &jsonData);

	// The connection, and those it leads to

	virtual bool IsConnected() const = 0;
	/// Keeps it alive.
	virtual void CheckConnection() {}
	virtual void SendChattingMessage(ChattingType, const std::string & /*message*/) {}
	virtual void ChangeChattingChannel(int32_t /*channel*/) {}
	virtual void GetChattingChannelList() {}
	virtual void UpdatePartyMemberStatus(const std::string & /*characterId*/, UserAction) {}
	virtual void OnDestroy() {}

	/// On the device the arena is fought with the loadout for solo parties, like everything else.
	std::unique_ptr<Deck> GetSoloOffenseDeck(const std::string &ownerId, Unit &unit) override
	{
		return GetSoloPartyDeck(ownerId, unit);
	}

protected:
	/// Hosts the party as the player's state has it.
	void TakeMembers();
	/// What this device runs for a kind of fight; none when somebody else does.
	virtual Dungeon *FindDungeon(DungeonType kind);
	/// The fight begins with this step.
	void BeginFeed(DungeonType kind, const Step &entered);
	static void LoadFightScene(SceneType scene);

private:
	std::array<FightFeed, 6> _feeds;
	std::shared_ptr<DungeonTutorial> _dungeonTutorial;
	std::shared_ptr<DungeonArena> _arenaDungeon;
};

} // namespace Tavro
