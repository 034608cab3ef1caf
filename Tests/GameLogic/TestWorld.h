/*
 * Sets up what a test of the game logic needs: game data written as short texts, and a host that
 * answers a dungeon with next to nothing. A text passes through Entries, which expands the "->"
 * shorthand, then WithUids, which turns keys into numbers, then the protobuf text parser, and ends
 * in GameDataManager. That manager and the log listener are global, so one TestWorld should live
 * at a time, and its records must be there before units look them up. Tests derive from TestHost
 * to provide more.
 */
#pragma once

#include <messages.h>

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Dungeons/CombatBridge.h"
#include "GameLogic/Units/Equip.h"
#include "Utils/TavroCombatLog.h"

#include <google/protobuf/text_format.h>

#include <sstream>
#include <stdexcept>

namespace Tavro {

/// The game data of one test. Records are written as short texts; "@skill.slash" stands for that key's uid:
///
///     TestWorld world;
///     world.Add<GameData::LevelInfoSpec>("level.10", "maxHP: 3000");
///     world.Add(R"(
///         active hit: onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1
///         skill slash: skillType: 'Attack' -> Target hit
///     )");
///
/// Complaints has the errors that the simulation logged.
class TestWorld {
public:
	// Records and complaints outlive a TestWorld, so those of an earlier test are dropped here.
	TestWorld()
	{
		GameDataManager::Instance().Clear();
		Complaints.clear();
		TavroCombatLog::Listener = [](CombatLogCategory, const std::string &text) { Complaints.push_back(text); };
	}
	// The records stay in GameDataManager until the next TestWorld clears them.
	~TestWorld() { TavroCombatLog::Listener = nullptr; }
	// The destructor of a copy would remove the listener while the first world still needs it.
	TestWorld(const TestWorld &) = delete;

	// Static, so that the listener reaches it without capturing a world.
	static inline std::vector<std::string> Complaints;

	// Loads one record of type Spec. If the parser rejects the text, for example for an unknown
	// field, this throws with the text as written, before the uids were put in. The uid is set
	// after parsing, so the key decides it even if the text has one too.
	template <class Spec> void Add(std::string_view key, std::string_view fields)
	{
		Spec record;
		if(!google::protobuf::TextFormat::ParseFromString(WithUids(fields), &record))
			throw std::invalid_argument(std::string(fields));
		record.set_uid(UidOf(key));
		GameDataManager::Instance().AddUid(record.uid(), key);
		GameDataManager::Instance().LoadData(std::vector{record});
	}
	/// Adds skills, effects, components, conditions and monsters, one on each line: kind, key and fields. Names, stack counts of
	/// 1 and empty parameters may be left out. The entries of a skill follow after "->" as "Selector component condition", those
	/// of an effect as "Event Selector component condition".
	void Add(std::string_view lines)
	{
		using namespace GameData;
		// The step drops the line and its newline. The last line may have no newline, hence the
		// minimum: for "bc" at the end it removes min(3, 2) = 2 characters.
		for(std::string_view line; !lines.empty(); lines.remove_prefix(std::min(line.size() + 1, lines.size()))) {
			line = lines.substr(0, lines.find('\n'));
			const size_t begin = line.find_first_not_of(" \t");
			if(begin == line.npos)
				continue;
			// The first space ends the kind and the first colon ends the key, so "effect might:
			// onPassive: @might" gives "effect", "might" and " onPassive: @might".
			const size_t space = line.find(' ', begin), colon = line.find(':', begin);
			const std::string_view kind = line.substr(begin, space - begin);
			const std::string key(line.substr(space + 1, colon - space - 1));
			std::string fields = Entries(line.substr(colon + 1), kind == "effect"            ? "onEvent"
			                                                     : key.ends_with(".passive") ? "onPassive"
			                                                                                 : "onActive");
			// Adds a default unless the text has the field. The space in front keeps the search
			// from matching the end of a longer field name.
			const auto usually = [&fields](const std::string &field, const std::string &value) {
				if(fields.find(' ' + field + ':') == fields.npos)
					fields += ' ' + field + ": " + value;
			};
			// The parser rejects fields that a record type lacks, so a default may go only to
			// kinds whose record has the field.
			if(kind != "condition" && kind != "conditions" && kind != "feature")
				usually("name", "'" + key + "'");
			if(kind == "active")
				Add<SkillActiveInfoSpec>(key, fields);
			else if(kind == "effect") {
				usually("initStack", "1");
				usually("maxStack", "1");
				Add<SkillContinuousInfoSpec>(key, fields);
			}
			else if(kind == "passive") {
				usually("params", "'{}'");
				Add<SkillPassiveInfoSpec>(key, fields);
			}
			else if(kind == "condition")
				Add<SkillConditionInfoSpec>(key, fields);
			else if(kind == "conditions")
				Add<SkillConditionGroupInfoSpec>(key, fields);
			else if(kind == "feature")
				Add<SkillFeatureInfoSpec>(key, fields);
			else if(kind == "array")
				Add<SkillArrayCompInfoSpec>(key, fields);
			else if(kind == "skill") {
				// A key like "might.passive" thus gets the type 'Passive' as well as the list
				// onPassive for its entries.
				usually("skillType", key.ends_with(".passive") ? "'Passive'" : "'Active'");
				Add<SkillInfoSpec>(key, fields);
			}
			else if(kind == "monster")
				Add<MonsterInfoSpec>(key, fields);
			else
				throw std::invalid_argument(std::string(line));
		}
	}

private:
	// Writes each entry after the arrow as a message of the given list: "skillType: 'Attack' ->
	// Target hit" becomes "skillType: 'Attack' onActive { targetType: 'Target' skillCompUid: @hit
	// }". The "@" is left for WithUids. Text without an arrow comes back unchanged.
	static std::string Entries(std::string_view text, const std::string &list)
	{
		const size_t arrow = text.find("->");
		std::string fields(text.substr(0, arrow));
		if(arrow == text.npos)
			return fields;
		std::istringstream entries(std::string(text.substr(arrow + 2)));
		for(std::string entry; std::getline(entries, entry, ',');) {
			std::istringstream words(entry);
			std::string event, target, comp, condition;
			if(list == "onEvent")
				words >> event;
			words >> target >> comp >> condition;
			fields += " " + list + " { " + (event.empty() ? "" : "eventType: '" + event + "' ") + "targetType: '" + target +
			          "' skillCompUid: @" + comp + (condition.empty() ? "" : " conditionCompUid: @" + condition) + " }";
		}
		return fields;
	}
	static std::string WithUids(std::string_view text)
	{
		std::string result;
		for(size_t i = 0; i < text.size();) {
			if(text[i] != '@') {
				result += text[i++];
				continue;
			}
			// Dots belong to a key, so "@might.passive" is one key. At the end of the text the
			// search finds nothing, and the minimum turns that into the text's length.
			const size_t end = std::min(
			    text.find_first_not_of("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_.", i + 1), text.size());
			result += std::to_string(UidOf(text.substr(i + 1, end - i - 1)));
			i = end;
		}
		return result;
	}
};

/// A host that provides nothing and records the results that it gets.
struct TestHost : ICombatBridge {
	// Holds the outcomes in the order of the calls. Parameters without a name below do not get
	// into the text.
	std::vector<std::string> Told;
	void Tell(std::string_view format, const auto &...args) { Told.push_back(TavroString::Format(format, args...)); }

	std::string Id() override { return "room"; }
	void DoDestroy(int32_t reason) override { Tell("DoDestroy {0}", reason); }
	std::vector<std::shared_ptr<Unit>> CreateUnitList(Dungeon &) override { return {}; }
	std::shared_ptr<Skill> CreateSkill(Character &, uint64_t) override { return nullptr; }
	std::unique_ptr<Deck> GetPersonalDeck(Unit &) override { return nullptr; }
	std::unique_ptr<Deck> GetCoPartyDeck(Unit &) override { return nullptr; }
	std::unique_ptr<Deck> GetSoloPartyDeck(const std::string &, Unit &) override { return nullptr; }
	std::unique_ptr<Deck> GetSoloOffenseDeck(const std::string &, Unit &) override { return nullptr; }
	std::shared_ptr<Equip> CreateEquip(Character &, const std::string &) override { return nullptr; }
	std::vector<std::shared_ptr<BindingStone>> GetBindingStones(Character &) override { return {}; }
	std::shared_ptr<SharedAlmanacStat> GetAlmanacStat(Character &) override { return nullptr; }
	std::shared_ptr<SharedCharInfo> GetCharInfo(const std::string &) override { return nullptr; }
	void StageFinish(const std::string &id, uint64_t, bool won) override { Tell("StageFinish {0} {1}", id, won); }
	void ChallengeFinish(const std::string &id, uint64_t, bool won) override { Tell("ChallengeFinish {0} {1}", id, won); }
	void InstanceDungeonFinish(const std::string &id, GameData::DungeonCriteriaType, const std::string &, uint64_t, uint64_t,
	                           bool won) override
	{
		Tell("InstanceDungeonFinish {0} {1}", id, won);
	}
	void WorldBossFinish(const std::string &, const std::string &id, int64_t damage, bool won) override
	{
		Tell("WorldBossFinish {0} {1} {2}", id, damage, won);
	}
	void WorldBossDamage(const std::string &, const std::string &id, int64_t damage) override
	{
		Tell("WorldBossDamage {0} {1}", id, damage);
	}
	void WorldBossDead(const std::string &key) override { Tell("WorldBossDead {0}", key); }
	void RiftFinish(const std::string &, const std::string &, const std::string &id, int64_t damage, bool won) override
	{
		Tell("RiftFinish {0} {1} {2}", id, damage, won);
	}
	void RiftDead(const std::string &, const std::string &id) override { Tell("RiftDead {0}", id); }
	void ArenaFinish(const std::string &, const std::string &id, const std::string &, const std::string &winner) override
	{
		Tell("ArenaFinish {0} {1}", id, winner);
	}
};

} // namespace Tavro
