#pragma once

#include "GameLogic/Dungeons/RecordHost.h"
#include "GameLogic/Dungeons/Rift.h"

namespace Tavro {

/// The place of a fight and its party.
struct FightSettings {
	/// The key of a stage of any kind, or "arena".
	std::string Stage;
	/// The classes of the characters: "warrior", "rogue", "mage" or "druid". Companions fill the other places.
	std::vector<std::string> Party = {"warrior", "rogue", "mage", "druid"};
	uint32_t Level = 1, SkillGrade = 1;
	/// The grade and level of an instance dungeon or a rift.
	uint32_t Grade = 1, DungeonLevel = 1;
	/// Challenges the boss of an adventure's stage.
	bool IsBoss = false;
	int Seed = 1;
};

/// Simulates one fight of the loaded world from the entry to the result, without waiting for real time. The same settings give
/// the same fight.
class Fight : public RecordHost {
public:
	/// Throws a TavroException for an unknown stage or class.
	explicit Fight(const FightSettings &settings);

	Dungeon &Place() { return *_dungeon; }
	/// Runs the next step of 300 ms. Pauses of the tutorial end at once.
	std::vector<std::shared_ptr<DungeonLogNode>> Step();
	/// Empty until the fight has a result.
	std::optional<FightReport> Result;
	/// True when there is a result, or the dungeon has ended without one.
	bool IsOver() const;

	/// A new player's character, at this level and with skills of this grade.
	static std::shared_ptr<SharedMemberInfo> MakeMember(const std::string &className, const std::string &id, uint32_t level,
	                                                    uint32_t skillGrade);

protected:
	void OnReport(Dungeon &dungeon, const FightReport &report) override;

private:
	void EnterAdventure(const FightSettings &settings, uint64_t stageUid);
	void EnterInstance(const FightSettings &settings, uint64_t stageUid, const GameData::InstanceDungeonInfoSpec &spec);
	void EnterRift(const FightSettings &settings, uint64_t stageUid, const GameData::InstanceDungeonInfoSpec &spec);
	void EnterTutorial(uint64_t stageUid);
	void EnterArena(const FightSettings &settings);
	template <class T> T &Make(const FightSettings &settings, auto &&...args);

	Rift _rift;
	std::shared_ptr<Dungeon> _dungeon;
	uint64_t _now = 1'700'000'000'000;
};

} // namespace Tavro
