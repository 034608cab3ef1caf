#pragma once

#include <cstdint>

namespace Tavro {

/// Durations in milliseconds of combat time, and two other constants of all fights.
struct TavroLogicConst {
	/// Skills that a character brings along.
	static constexpr int CharacterSkillCount = 4;
	/// Damage varies randomly by up to this fraction.
	static constexpr float CombatVariationRate = 0.05f;

	/// One step of the simulation.
	static constexpr uint64_t CombatFrame = 300;
	/// The minimum interval between two rift updates to the client.
	static constexpr uint64_t UpdateFrameForClient = 2000;

	/// The walk between two stages: by default, in the arena, the minimum where units talk, in the tutorial.
	static constexpr uint64_t ExploreDelay = 2000;
	static constexpr uint64_t ExploreDelayArena = 8000;
	static constexpr uint64_t ConversationStageTime = 13000;
	static constexpr uint64_t TutorialStageTime = 1000;
	/// After a stage is won or lost, and after it is complete.
	static constexpr uint64_t RewardDelay = 5000;
	static constexpr uint64_t StageDelay = 1000;
	/// A stage and the walk after it are to take this long together.
	static constexpr uint64_t MinimumStageTime = 15000;

	/// The duration of a boss's entrance.
	static constexpr uint64_t BossSceneDelay = 6000;
	static constexpr uint64_t WorldBossSceneDelay = 7500;
	/// The longest step of a server's combat room.
	static constexpr uint64_t MaxRoomTickTime = 60000;
};

struct GlobalSetting {
	/// Sent with the client's request to join an adventure.
	static constexpr uint32_t ServerIndex = 100;
	static constexpr uint32_t CombatTick = 1500;
};

} // namespace Tavro
