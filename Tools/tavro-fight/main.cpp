/*
 * Simulates fights from the command line and prints either the log of one or the averages of many.
 * The options fill the settings, then the log and the world's texts and data are loaded, since
 * stages and classes are looked up there. Run plays one fight to its end; with a Printer each step
 * becomes lines of text, without one only the outcome is kept. The exit code is 0 for a finished
 * simulation, won or lost, 1 for an error and 2 when only the usage was printed.
 */
#include "Fight.h"

#include "GameDataManager/Tables/GameDataListFile.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "GameLogic/Units/Unit.h"
#include "Players/BuildFolder.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroLog.h"

#include <cstdio>
#include <sstream>
#include <stdexcept>

using namespace Tavro;

namespace {

constexpr const char *Usage = "tavro-fight STAGE [options]      simulates a fight in the sample world and prints its log\n"
                              "tavro-fight --stages             lists the stages\n"
                              "  STAGE             the key of a stage, such as adventure_stage.chapter1.1, or arena\n"
                              "  --boss            challenge the boss of an adventure's stage\n"
                              "  --party a,b,...   the classes: warrior, rogue, mage, druid; companions fill the other places\n"
                              "  --level N         the level of the party (1)\n"
                              "  --skills N        the grade of its skills (1)\n"
                              "  --grade N         the grade of an instance dungeon or a rift (1)\n"
                              "  --depth N         the level of an instance dungeon or a rift (1)\n"
                              "  --seed N          the seed of the random numbers (1)\n"
                              "  --runs N          simulate N fights with different seeds and print only a summary\n"
                              "  --details         also print how each result was calculated\n"
                              "  --complaints      also print the errors that the simulation logs\n"
                              "  --lang CODE       the language of the names (en)\n"
                              "  --world FOLDER    the folder that tavro-pack has filled\n";

/// Prints the warnings and errors that the stores log about invalid data.
struct ErrorLog : ITavroLog {
	void Debug(const LogMessage &) override {}
	void Info(const LogMessage &) override {}
	// Warnings and fatal errors share one way out, to stderr, so they can be separated from the
	// fight's log on stdout.
	void Warn(const LogMessage &message) override { Error(message); }
	void Error(const LogMessage &message) override { std::fprintf(stderr, "%s\n", message.Text.c_str()); }
	void Fatal(const LogMessage &message) override { Error(message); }
};

// Loads the texts of one language, then the game data. Without a list of text files the data is
// still loaded, but data that doesn't become ready is an error.
void LoadWorld(const std::string &folder, const std::string &language)
{
	TextDataManager &texts = TextDataManager::Instance();
	texts.InitLanguageCode(language);
	texts.InitLoad();
	if(const auto list = GameDataListFile::LoadFromFile(folder + "/Lang", "text_file_list_" + language + ".json"))
		for(const std::string &name : list->FileList) {
			GameData::MsgText file;
			// A file that doesn't parse, or has no entry for the language, is passed over. The map
			// is only read with at() after contains(), as at() fails on a missing key.
			if(file.ParseFromString(TavroFile::ReadFile(folder + "/Lang", name).value_or("")) && file.lang().contains(language))
				texts.CurrentText = &texts.LoadLang(file.lang().at(language));
		}
	texts.LangDataReady = true;
	GameDataManager::Instance().LoadLocalGameDataFilesFromPath(folder + "/GameData", 1);
	if(!GameDataManager::Instance().GameDataReady)
		throw std::runtime_error("no world in " + folder);
}

template <class T> void ListStages()
{
	for(const T *stage : GameDataManager::GetDataList<T>())
		std::printf("%s\n", GameDataManager::GetStrByUid(stage->uid()).c_str());
}

/// Numbers units with the same name, such as "Tithe Rat 2".
class Names {
public:
	// Keeps references to the step and the bridge, so it must not outlive them. Print makes a new
	// one for each step, because the numbers depend on the monsters of that step.
	Names(const DungeonLogNode &step, const IGameDataBridge &bridge) : _step(step), _bridge(bridge) {}

	std::string Of(const ObjectId &id) const
	{
		const auto *dungeon = _step.SharedInstance.get();
		const SharedUnit *unit = dungeon ? dungeon->GetUnit(id) : nullptr;
		if(!unit)
			return "somebody";
		const std::string name = unit->GetName(_bridge);
		int before = 0, all = 0;
		// Goes through the units in order and counts those with the same name, in `all` everywhere
		// and in `before` only until the unit itself is reached. For the second of three Tithe
		// Rats this gives before = 1 and all = 3, hence "Tithe Rat 2".
		const auto count = [&](const auto &units) {
			bool isBefore = true;
			for(const auto &other : units) {
				isBefore &= other.objectId != id;
				const bool isSame = other.GetName(_bridge) == name;
				before += isSame && isBefore;
				all += isSame;
			}
		};
		if(dungeon->CurStage && dungeon->GetMonsters())
			count(*dungeon->GetMonsters());
		// A name that only one monster has stays without a number, and so does a hero whose name
		// no monster shares.
		return all > 1 ? name + " " + std::to_string(before + 1) : name;
	}

private:
	const DungeonLogNode &_step;
	const IGameDataBridge &_bridge;
};

/// Prints the log of a fight with the time of each line, and the HP that hits leave.
class Printer {
public:
	Printer(Fight &fight, bool withDetails) : _fight(fight), _withDetails(withDetails) {}

	// Expects every step in order, including those with nothing to tell, because the time is
	// counted by calls.
	void Print(const DungeonLogNode &step)
	{
		// Counted before printing, so with steps of 300 ms the first line is at 0.3 s.
		_time += Dungeon::StepTime;
		// The state is printed only when it differs from the last one seen.
		if(step.DungeonState != _state) {
			_state = step.DungeonState;
			std::printf("%6.1f  -- %s\n", double(_time) / 1000, std::string(NamesOf<DungeonState>().NameOf(int(_state))).c_str());
		}
		if(step.PauseLogNode)
			Line("the tutorial explains " + GameDataManager::GetStrByUid(step.PauseLogNode->NextGuideUid));
		if(!step.CombatLogNode)
			return;
		std::vector<CombatLogData> rows;
		int32_t index = 0;
		// An error while the log is put into words becomes a line of its own. The rows that were
		// collected before it are still printed.
		try {
			step.CombatLogNode->GetLog(_fight, index, rows);
		}
		catch(const std::exception &error) {
			Line(error.what());
		}
		const Names names(step, _fight);
		for(const CombatLogData &row : rows) {
			Line(Tell(row, step, names));
			// Without details the stream is empty and the loop below prints nothing.
			std::istringstream details(_withDetails ? row.Node->GetDetailLog() : std::string());
			for(std::string line; std::getline(details, line);)
				std::printf("            %s\n", line.c_str());
		}
		PrintDead(*step.CombatLogNode, names);
	}

private:
	void Line(const std::string &text) const { std::printf("%6.1f  %s\n", double(_time) / 1000, text.c_str()); }

	/// The log viewer's row, with numbered names.
	std::string Tell(const CombatLogData &row, const DungeonLogNode &step, const Names &names) const
	{
		std::string text = row.Message;
		// Rows that no skill caused, or steps without a snapshot of the dungeon, keep their text,
		// as there are no units to look up.
		const auto *node = row.Node->As<SkillActorLogNode>();
		if(!node || !step.SharedInstance)
			return text;
		// The caster's name is at the begin of the row, the target's further on.
		const auto rename = [&](const ObjectId &id, bool isTarget) {
			const SharedUnit *unit = step.SharedInstance->GetUnit(id);
			const std::string name = unit ? unit->GetName(_fight) : std::string();
			const size_t at = isTarget ? text.rfind(name) : text.find(name);
			// The caster has to be at position 0 and the target behind it. In "Rat hits Rat" the
			// last match is at 9 and the first at 0, so each gets its own number. In a row that
			// names a unit just once, at the begin, the target's turn changes nothing.
			if(!name.empty() && at != std::string::npos && isTarget == (at > 0))
				text.replace(at, name.size(), names.Of(id));
		};
		rename(node->TargetId, true);
		rename(node->CasterId, false);
		// An immune target gets no addition. Otherwise the row ends in "(missed)", "(critical, 120
		// left)" or "(120 left)".
		if(const auto *damage = node->As<DamageSkillCompLogNode>(); damage && !damage->IsImmune)
			text += damage->IsMiss
			            ? " (missed)"
			            : std::string(damage->IsCritical ? " (critical, " : " (") + std::to_string(damage->CurHP) + " left)";
		return text;
	}

	// Walks the tree of log nodes, a node before its children, since a death can be the result of
	// a hit further up. It runs after the rows, so the fallen are listed at the end of their step.
	void PrintDead(const CombatLogNode &node, const Names &names) const
	{
		if(const auto *die = node.As<DieLogNode>())
			Line("*** " + names.Of(die->DeadUnitId) + " falls");
		for(const CombatLogNode *child : node.Childs)
			PrintDead(*child, names);
	}

	Fight &_fight;
	bool _withDetails;
	DungeonState _state = DungeonState::None;
	uint64_t _time = 0;
};

struct Outcome {
	bool IsWin = false;
	/// The length of combat in seconds.
	double Time = 0;
	/// The part of the party's hit points that is left, 0 to 1.
	double Health = 0;
	// The members who were dead at the last step of combat, not the number of deaths.
	int Fallen = 0;
};

/// A limit of half an hour, which is longer than any fight.
constexpr int MostSteps = 6000;

// Plays until the fight is over or the limit of steps is reached. A null makePrinter makes a
// silent run.
Outcome Run(const FightSettings &settings, Printer *(*makePrinter)(Fight &, bool), bool withDetails)
{
	Fight fight(settings);
	fight.Place().IsLocal = makePrinter != nullptr;
	// Takes over the printer that the function creates. It is declared after the fight, so it is
	// destroyed first and its reference to the fight stays valid.
	const std::unique_ptr<Printer> printer(makePrinter ? makePrinter(fight, withDetails) : nullptr);
	Outcome outcome;
	for(int i = 0; i < MostSteps && !fight.IsOver(); ++i) {
		for(const auto &step : fight.Step())
			if(printer)
				printer->Print(*step);
		// Steps outside of combat don't touch the outcome, so the numbers from the last step in
		// combat remain after the dungeon has ended.
		if(!fight.Place().IsInCombat())
			continue;
		outcome.Time = double(fight.Place().CurCombatTick()) / 1000;
		// Starting the maximum at 1 avoids a division by zero for an empty list. The price is a
		// tiny error: 4000 of 4000 HP give 4000/4001.
		int64_t hp = 0, maxHP = 1;
		outcome.Fallen = 0;
		for(const UnitPtr &unit : fight.Place().CharList) {
			hp += unit->CurHP;
			maxHP += unit->MaxHP();
			outcome.Fallen += !unit->IsLive();
		}
		outcome.Health = double(hp) / double(maxHP);
	}
	// Without a report, as after the step limit, the dungeon's own flag decides.
	outcome.IsWin = fight.Result ? fight.Result->IsWin : fight.Place().IsWin;
	return outcome;
}

} // namespace

int main(int count, char **words)
{
	FightSettings settings;
	std::string world = PackedWorld(), language = "en";
	int runs = 0;
	bool withDetails = false, wantsStages = false;
	try {
		for(int i = 1; i < count; ++i) {
			const std::string word = words[i];
			// Moves the loop's own index on, so the value isn't read again as an option.
			const auto next = [&]() -> std::string {
				if(++i == count)
					throw std::runtime_error(word + " needs a value");
				return words[i];
			};
			const auto number = [&] {
				const std::string text = next();
				// Digits only, so no sign gets through, and at most nine of them: 999999999 still
				// fits both uint32_t and int.
				if(text.empty() || text.size() > 9 || text.find_first_not_of("0123456789") != std::string::npos)
					throw std::runtime_error(word + " needs a number");
				return uint32_t(std::stoul(text));
			};
			if(word == "--boss")
				settings.IsBoss = true;
			else if(word == "--party") {
				settings.Party.clear();
				std::istringstream names(next());
				for(std::string name; std::getline(names, name, ',');)
					settings.Party.push_back(name);
			}
			else if(word == "--level")
				settings.Level = number();
			else if(word == "--skills")
				settings.SkillGrade = number();
			else if(word == "--grade")
				settings.Grade = number();
			else if(word == "--depth")
				settings.DungeonLevel = number();
			else if(word == "--seed")
				settings.Seed = int(number());
			else if(word == "--runs")
				runs = int(number());
			else if(word == "--details")
				withDetails = true;
			else if(word == "--complaints")
				TavroCombatLog::Listener = [](CombatLogCategory, const std::string &text) {
					std::printf("        ! %s\n", text.c_str());
				};
			else if(word == "--stages")
				wantsStages = true;
			else if(word == "--lang")
				language = next();
			else if(word == "--world")
				world = next();
			else if(!word.starts_with("-") && settings.Stage.empty())
				settings.Stage = word;
			else
				throw std::runtime_error("unknown option " + word);
		}
		if(settings.Stage.empty() && !wantsStages) {
			std::printf("%s", Usage);
			return 2;
		}
		// The log is set before the world is loaded, so that complaints about its data are printed
		// too.
		TavroLog::Initialize(std::make_shared<ErrorLog>());
		LoadWorld(world, language);
		if(wantsStages) {
			ListStages<GameData::AdventureStageInfoSpec>();
			ListStages<GameData::TutorialStageInfoSpec>();
			ListStages<GameData::InstanceLabyrinthInfoSpec>();
			ListStages<GameData::InstanceBastionInfoSpec>();
			ListStages<GameData::InstanceChapterInfoSpec>();
			ListStages<GameData::InstanceMineInfoSpec>();
			ListStages<GameData::InstanceWorldBossSpec>();
			ListStages<GameData::InstanceRiftInfoSpec>();
			std::printf("arena\n");
			return 0;
		}
		// Zero runs, given or by default, mean a single fight with its log.
		if(!runs) {
			const Outcome outcome = Run(
			    settings, [](Fight &fight, bool details) { return new Printer(fight, details); }, withDetails);
			std::printf("%s after %.1f s of combat, %d fallen, %.0f%% health left\n", outcome.IsWin ? "Won" : "Lost",
			            outcome.Time, outcome.Fallen, outcome.Health * 100);
			return 0;
		}
		Outcome sum;
		int wins = 0;
		for(int i = 0; i < runs; ++i) {
			const Outcome outcome = Run(settings, nullptr, false);
			// Each run gets the next seed: `--seed 5 --runs 3` uses 5, 6 and 7, and any one of
			// them can be replayed alone with its log.
			++settings.Seed;
			wins += outcome.IsWin;
			sum.Time += outcome.Time;
			sum.Health += outcome.Health;
			sum.Fallen += outcome.Fallen;
		}
		// The sums become averages over all runs, lost ones included; `runs` can't be zero here.
		std::printf("%-36s won %3d of %d, %5.1f s, %.1f fallen, %3.0f%% health left\n", settings.Stage.c_str(), wins, runs,
		            sum.Time / runs, double(sum.Fallen) / runs, sum.Health / runs * 100);
		return 0;
	}
	catch(const std::exception &error) {
		// Bad options, an unreadable world and unknown stages or classes all end here with one
		// line on stderr.
		std::fprintf(stderr, "tavro-fight: %s\n", error.what());
		return 1;
	}
}
