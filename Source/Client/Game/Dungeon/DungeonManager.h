#pragma once

#include "Client/Game/Dungeon/DungeonProxy.h"
#include "Utils/ITavroInit.h"
#include "Utils/Singleton.h"

namespace Tavro {

/// The facade of the client's fights: which kind the player is in, and its state. It forwards to the one proxy that supplies the
/// fight. Without a proxy there is no fight: look-ups find nothing, and joining throws a TavroException.
class DungeonManager : public Singleton<DungeonManager>, public ITavroInit {
public:
	using Step = DungeonProxy::Step;
	using OnInstanceStop = DungeonProxy::OnInstanceStop;

	// The proxy

	/// The caller must have left the old proxy.
	void SetProxy(std::shared_ptr<DungeonProxy> proxy);
	const std::shared_ptr<DungeonProxy> &Proxy() const { return _dungeonProxy; }
	/// Leaves the fight and its connection.
	void ExitAdventure();
	/// Keeps the connection alive. Failures are only logged.
	void CheckConnection();
	bool IsConnected() const { return _dungeonProxy && _dungeonProxy->IsConnected(); }
	/// Keeps scenes from reconnecting after a lost connection.
	bool DisableAutoReconnect = false;

	// Joining and leaving

	void JoinAdventure(const std::string &roomId, const std::string &characterId, bool joinExistRoom);
	void JoinInstance(const std::string &processId, const std::string &roomId, const std::string &characterId,
	                  const nlohmann::json &dungeonInfo);
	void JoinInstance2(const std::string &processId, const std::string &roomId, const std::string &characterId,
	                   const InstanceSettings &settings);
	void JoinTutorial(const std::string &ownerId, uint64_t dungeonUid);
	void JoinWorldBoss(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey,
	                   const std::string &instanceProcessId);
	void JoinRift(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey,
	              const std::string &instanceProcessId);
	void JoinArena(const std::string &roomId, const std::string &characterId, const std::string &dungeonKey,
	               const std::string &targetId, const std::string &instanceProcessId);
	void JoinTestArena(const std::string &characterId, const std::string &jsonData);
	void JoinTest(const nlohmann::json &dungeonInfo, bool withParty);
	/// The player is back in the adventure once the server has agreed; a refusal changes nothing.
	void StopInstance(const std::string &characterId, const std::string &processId, OnInstanceStop callback);
	void StopTest(const std::string &characterId, uint64_t dungeonUid, uint64_t stageUid, OnInstanceStop callback);
	void ResumeTutorial() { Need().ResumeTutorial(); }

	// The fight

	DungeonType CurDungeonType() const { return _curDungeonType; }
	void SetMode(DungeonType dungeonType) { _curDungeonType = dungeonType; }
	/// The id under which the game server knows the running fight.
	const std::string &CurInstanceProcessId() const { return _curInstanceProcessId; }
	const std::string &CurDungeonKey() const { return _curDungeonKey; }

	/// The next step to show of that kind of fight; none when nothing is due.
	Step UpdateState(DungeonType kind) { return _dungeonProxy ? _dungeonProxy->UpdateState(kind) : nullptr; }
	Step UpdateAdventureState() { return UpdateState(DungeonType::Adventure); }
	Step UpdateInstanceState() { return UpdateState(DungeonType::Instance); }
	Step UpdateTutorialState() { return UpdateState(DungeonType::Tutorial); }
	Step UpdateWorldBossState() { return UpdateState(DungeonType::WorldBoss); }
	Step UpdateRiftState() { return UpdateState(DungeonType::Rift); }
	Step UpdateArenaState() { return UpdateState(DungeonType::Arena); }
	/// The oldest step not shown yet, and the newest that came.
	Step FirstLog(DungeonType kind) const;
	Step LastLog(DungeonType kind) const;
	int LogCount(DungeonType kind) const;
	void ChallengeStart(const std::string &roomId, const std::string &characterId, uint64_t stageUid);
	void Pause() { Need().Pause(); }
	void Resume() { Need().Resume(); }
	bool IsPaused() const { return _dungeonProxy && _dungeonProxy->IsPause(); }
	/// How fast the fight is shown.
	float TimeScale = 1;

	// The fight's state after the last step shown. Null and 0 without a fight.

	std::shared_ptr<SharedInstance> Dungeon() const;
	const TavroList<SharedCharacter> *SharedCharList() const;
	/// In the arena: the opponents.
	std::vector<const SharedUnit *> SharedMonsterList() const;
	std::shared_ptr<Tavro::SharedStage> SharedStage() const;
	int StageIndex() const;
	DungeonState State() const;
	bool IsChallenging() const;
	uint32_t ChallengeCount() const;
	/// Party first.
	const SharedUnit *GetSharedUnit(const ObjectId &objectId) const;
	const SharedSkill *GetSharedSkill(const ObjectId &unitId, const ObjectId &skillId) const;
	const SharedSkillEffectInst *GetSharedSkillEffect(const ObjectId &unitId, const ObjectId &skillEffectId) const;

	// Chat and party

	void SendChattingMessage(ChattingType chattingType, const std::string &message)
	{
		Need().SendChattingMessage(chattingType, message);
	}
	void ChangeChattingChannel(int32_t channel) { Need().ChangeChattingChannel(channel); }
	void GetChattingChannelList() { Need().GetChattingChannelList(); }
	void UpdatePartyMemberStatus(const std::string &characterId, UserAction userAction);

	void Awake() override {}
	void Start() override {}
	void Update() override {}
	void Destroy() override;

private:
	DungeonProxy &Need() const;
	const FightFeed *Feed(DungeonType kind) const { return _dungeonProxy ? _dungeonProxy->Feed(kind) : nullptr; }
	std::shared_ptr<SharedDungeon> StagedDungeon() const { return std::dynamic_pointer_cast<SharedDungeon>(Dungeon()); }

	std::shared_ptr<DungeonProxy> _dungeonProxy;
	DungeonType _curDungeonType = DungeonType::None;
	std::string _curInstanceProcessId, _curDungeonKey;
};

} // namespace Tavro
