#pragma once

#include "GameLogic/Dungeons/RecordHost.h"
#include "GameLogic/Dungeons/Rift.h"

namespace Tavro {

/// Who fights where.
struct FightSettings {
	/// The key of a stage of any kind, or "arena".
	std::string Stage;
	/// Classes: "warrior", "rogue", "mage", "druid". Companions fill the other places.
	std::vector<std::string> Party = {"warrior", "rogue", "mage", "druid"};
	uint32_t Level = 1, SkillGrade = 1;
	/// Of an instance dungeon or a rift.
	uint32_t Grade = 1, DungeonLevel = 1;
	/// Challenge the boss of an adventure's stage.
	bool IsBoss = false;
	int Seed = 1;
};

/// One fight of the loaded world from entry to its result, on a clock of its own: the same settings give the same fight.
class Fight : public RecordHost {
public:
	/// Throws a TavroException when there is no such place or class.
	explicit Fight(const FightSettings &settings);

	Dungeon &Place() { return *_dungeon; }
	/// The next 300 ms. The tutorial's pauses are over as soon as they begin.
	std::vector<std::shared_ptr<DungeonLogNode>> Step();
	/// What came of it, once there is a result.
	std::optional<FightReport> Result;
	/// Nothing more will come: there is a result, or the way ended without one.
	bool IsOver() const;

	/// A character as a new player has it, but for its level and the grade of its skills.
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
