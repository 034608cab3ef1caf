#pragma once

#include "GameLogic/TestWorld.h"

#include "GameLogic/Dungeons/Dungeon.h"
#include "GameLogic/GameDataBridge.h"
#include "GameLogic/Log/SkillLogNodes.h"
#include "GameLogic/Units/Character.h"
#include "GameLogic/Units/Monster.h"

namespace Tavro {

/// Finds the names for log rows in the loaded game data.
struct DataBridge : IGameDataBridge {
	std::string GetString(std::string_view) const override { return {}; }
	const google::protobuf::Message *FindSpec(const google::protobuf::Descriptor &type, uint64_t uid) const override
	{
		using namespace GameData;
		if(&type == CharacterInfoSpec::descriptor())
			return GameDataManager::GetData<CharacterInfoSpec>(uid);
		if(&type == MonsterInfoSpec::descriptor())
			return GameDataManager::GetData<MonsterInfoSpec>(uid);
		return GameDataManager::GetData<SkillInfoSpec>(uid);
	}
	const google::protobuf::Message *FindSpec(const google::protobuf::Descriptor &type, std::string_view key) const override
	{
		return FindSpec(type, UidOf(key));
	}
};

/// A fight of three characters against three monsters, all within range, for tests of single skills. The test defines the skills:
/// the unit Ann uses the skill "Ann" once and has the passive skill "Ann.passive". Units without a skill use a basic attack
/// without effect. After that all units wait, so that only the effects go on.
///
///     Ann 1000 HP at (0, 0)   Bob 500 HP at (2, 0)   Cid 800 HP at (-3, 0)
///     Orc 1000 HP at (0, 1)   Elf 500 HP at (2, 1)   Imp 800 HP at (-5, 1)
class Ring : public Dungeon {
public:
	static constexpr std::string_view Names[] = {"Ann", "Bob", "Cid", "Orc", "Elf", "Imp"};

	/// All units have level 10, attack power 100 and defence 200. Call it after adding the test's skills.
	static void AddRecords(TestWorld &world)
	{
		world.Add("skill idle: skillType: 'Attack'");
		constexpr int hp[] = {1000, 500, 800, 1000, 500, 800};
		for(size_t i = 0; i < std::size(Names); ++i) {
			const std::string name(Names[i]);
			const std::string stats = TavroString::Format("maxHP: {0} attackSpeed: 100000 attackPower: 100 defence: 200 ", hp[i]);
			if(i < 3) {
				world.Add<GameData::LevelInfoSpec>(name + ".10", stats);
				world.Add<GameData::CharacterInfoSpec>(name,
				                                       TavroString::Format("name: '{0}' levelPrefix: '{0}' attackRange: 100 "
				                                                           "attackUid: @idle classType: {1} roleType: {1}",
				                                                           name, i + 1));
			}
			else
				world.Add("monster " + name + ": monsterGrade: 'minion' attackRange: 100 attackUid: @idle " + stats +
				          (HasSkill(name) ? "skills: @" + name : "") +
				          (HasSkill(name + ".passive") ? " skills: @" + name + ".passive" : ""));
		}
	}

	explicit Ring(TestHost &host) : Dungeon(host, DungeonType::Dummy, ObjectClass::DungeonDummy) {}

	void Fight(int steps)
	{
		Begin();
		Run(steps);
	}
	/// Runs the dungeon up to the beginning of combat. The test may change the units afterwards.
	void Begin()
	{
		std::vector<UnitPtr> heroes;
		for(size_t i = 0; i < 3; ++i) {
			auto hero = std::make_shared<Character>(*this);
			hero->Level = 10;
			if(!hero->Load(UidOf(Names[i])))
				throw std::logic_error("no hero");
			for(const std::string_view ending : {"", ".passive"})
				if(const std::string key = std::string(Names[i]) + std::string(ending); HasSkill(key))
					hero->AddSkill(Skill::Create(UidOf(key), *hero));
			heroes.push_back(std::move(hero));
		}
		EnterDungeon(heroes, 1);
		UpdateState(_clock);
		while(State() != DungeonState::InCombat)
			Run(1);
		Random.SetSeed(2);
		Records.clear();
	}
	/// Runs this number of steps, or fewer when one side dies.
	void Run(int steps)
	{
		for(; steps && State() != DungeonState::FinishStage; --steps) {
			_clock += StepTime;
			UpdateState(_clock + 1, Records);
		}
	}
	std::vector<UnitPtr> Everybody() const
	{
		if(!CurStage())
			throw std::logic_error("call Begin first");
		std::vector<UnitPtr> units = CharList;
		units.insert(units.end(), CurStage()->MonsterList.begin(), CurStage()->MonsterList.end());
		return units;
	}
	Unit &Find(std::string_view name) const
	{
		for(const UnitPtr &unit : Everybody())
			if(unit->Name() == name)
				return *unit;
		throw std::invalid_argument(std::string(name));
	}

	/// The rows of the log viewer for all results, without those for skill uses, attacks and events.
	std::string Happened() const
	{
		std::string text;
		for(const auto &record : Records) {
			int32_t index = 0;
			for(const CombatLogData &row : record->CombatLogNode->GetLogs(DataBridge(), index))
				if(row.Node->As<SkillCompLogNode>())
					text += (text.empty() ? "" : "; ") + row.Message;
		}
		return text;
	}
	/// The units that have changed since the beginning: HP, barrier, mana, stats, crowd control, and effects with their stacks.
	std::string Left() const
	{
		std::string text;
		for(const UnitPtr &unit : Everybody()) {
			std::string changes = unit->CurHP == unit->MaxHP() ? "" : TavroString::Format(" {0}", unit->CurHP);
			if(unit->CurBarrier)
				changes += TavroString::Format(" barrier {0}", unit->CurBarrier);
			if(unit->CurMana)
				changes += TavroString::Format(" mana {0}", unit->CurMana);
			for(int i = 1; i < 10; ++i)
				if(unit->StatMap[i].Stat != unit->StatMap[i].BaseStat())
					changes += TavroString::Format(" {0} {1}", GameData::StatType_Name(i).substr(3), unit->StatMap[i].Stat);
			if(unit->MezState != MezType::None)
				changes += TavroString::Format(" {0}", unit->MezState);
			for(const SkillEffectInst *effect : unit->ContinuousList)
				changes +=
				    TavroString::Format(effect->StackCount() > 1 ? " [{0} {1}]" : " [{0}]", effect->Name(), effect->StackCount());
			if(!changes.empty())
				text += (text.empty() ? "" : "; ") + unit->Name() + changes;
		}
		return text;
	}

	std::vector<std::shared_ptr<DungeonLogNode>> Records;

protected:
	static bool HasSkill(const std::string &key) { return GameDataManager::GetData<GameData::SkillInfoSpec>(UidOf(key)); }
	std::shared_ptr<Stage> CreateNewStage(uint64_t) override
	{
		auto stage = std::make_shared<Stage>(*this);
		constexpr Vector2 places[] = {{0, 1}, {2, 1}, {-5, 1}};
		for(size_t i = 0; i < 3; ++i) {
			auto monster = std::make_shared<Monster>(*this);
			if(!monster->Load(UidOf(Names[3 + i])))
				throw std::logic_error("no monster");
			monster->SetLevel(10);
			monster->InitStartPosition({places[i], {0, -1}});
			stage->MonsterList.push_back(monster);
		}
		return stage;
	}
	void SetCharPositions(const std::vector<UnitPtr> &units) override
	{
		constexpr Vector2 places[] = {{0, 0}, {2, 0}, {-3, 0}};
		for(size_t i = 0; i < units.size(); ++i)
			units[i]->InitStartPosition({places[i], {0, 1}});
	}

private:
	uint64_t _clock = 1'000'000;
};

} // namespace Tavro
