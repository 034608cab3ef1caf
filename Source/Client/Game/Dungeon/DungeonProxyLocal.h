#pragma once

#include "Client/Game/Dungeon/DungeonProxy.h"

namespace Tavro {

class DungeonAdventure;
class DungeonInstance;

/// Runs fights locally, without a server: one dungeon for each kind. Every result is accepted.
class DungeonProxyLocal : public DungeonProxy {
public:
	~DungeonProxyLocal() override;

	/// Always the first chapter.
	void JoinAdventure(const std::string &roomId, const std::string &characterId, bool joinExistRoom) override;
	void JoinInstance(const std::string &roomId, const std::string &characterId, const nlohmann::json &dungeonInfo) override;
	void JoinTest(const nlohmann::json &dungeonInfo, bool withParty) override;
	void StopInstance(const std::string &characterId, const std::string &processId, OnInstanceStop callback) override;
	void StopTest(const std::string &characterId, uint64_t dungeonUid, uint64_t stageUid, OnInstanceStop callback) override;
	void ChallengeStart(const std::string &roomId, const std::string &characterId, uint64_t stageUid) override;
	/// Of the adventure. The time spent paused is skipped.
	void Pause() override;
	void Resume() override;
	bool IsPause() const override;
	Unit *GetUnit(const std::string &unitId) const override;
	bool IsConnected() const override { return true; }

protected:
	Dungeon *FindDungeon(DungeonType kind) override;

private:
	/// Logs an error and returns false when the settings name no dungeon that can be entered.
	static bool Load(DungeonInstance &dungeon, const nlohmann::json &dungeonInfo);
	void Enter(std::shared_ptr<DungeonInstance> dungeon, std::vector<std::shared_ptr<Unit>> party);

	std::shared_ptr<DungeonAdventure> _adventureDungeon;
	/// An instance, or the developers' dungeon.
	std::shared_ptr<DungeonInstance> _instanceDungeon;
};

} // namespace Tavro
