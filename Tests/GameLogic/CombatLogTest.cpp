/*
 * Checks the records that describe a fight, the party and the chat: the bytes they travel as,
 * their JSON, and the lines players read. The helpers turn a record into hexadecimal text, so that
 * a whole record can be compared with expected bytes or with its own copy. MakeRichStep builds a
 * large log tree that serves both the round trip and the tests with damaged input. The later tests
 * build small trees or messages by hand, with TestBridge supplying names and texts, and compare
 * the wording. The expected bytes are a contract with the other side of the connection, so a
 * change in a record's fields has to be matched there.
 */
#include "GameLogic/TestWorld.h"

#include "GameLogic/GameDataBridge.h"
#include "GameLogic/Log/Chatting.h"
#include "GameLogic/Log/Members.h"
#include "GameLogic/Log/PartyLog.h"
#include "GameLogic/Log/RecordJson.h"
#include "GameLogic/Log/SkillLogNodes.h"
#include "GameLogic/Log/SkillResult.h"
#include "GameLogic/Skills/SkillActor.h"

#include <gmock/gmock.h>

#include <random>
#include <regex>

namespace Tavro {
namespace {

using testing::ElementsAre;

// Two capital digits for each byte, the high half first: 30 becomes "1E". Numbers of several bytes
// therefore read from their lowest byte, and 1000, or 0x3E8, is E8030000.
std::string Hex(std::span<const uint8_t> bytes)
{
	std::string text;
	for(uint8_t byte : bytes) {
		text += "0123456789ABCDEF"[byte >> 4];
		text += "0123456789ABCDEF"[byte & 15];
	}
	return text;
}
// For records that have a Serialize method of their own, such as log nodes.
std::string Hex(const auto &record)
{
	PacketWriter out;
	record.Serialize(out);
	return Hex(out.Content());
}
// For plain records, which are written by the free function Serialize.
std::string HexOf(const RecordType auto &record)
{
	PacketWriter out;
	Serialize(record, out);
	return Hex(out.Content());
}

/// Reads names from the loaded game data, texts from a list.
struct TestBridge : IGameDataBridge {
	// std::less<> lets a string_view be looked up without building a string first.
	std::map<std::string, std::string, std::less<>> Texts;

	// An unknown key gives an empty string, not an error.
	std::string GetString(std::string_view key) const override
	{
		const auto found = Texts.find(key);
		return found == Texts.end() ? std::string() : found->second;
	}
	const google::protobuf::Message *FindSpec(const google::protobuf::Descriptor &type, uint64_t uid) const override
	{
		using namespace GameData;
		// The tuple only carries the list of types to the lambda; its pointer is null and is not
		// read. Each message type has one descriptor, so comparing addresses picks the type, and a
		// type that is not listed gives null.
		const auto in = [&]<class... T>(std::tuple<T...> *) {
			const google::protobuf::Message *found = nullptr;
			((&type == T::descriptor() ? void(found = GameDataManager::GetData<T>(uid)) : void()), ...);
			return found;
		};
		// A record type that a tested text needs by uid has to be added here, or its name cannot
		// be found.
		return in((std::tuple<CharacterInfoSpec, MonsterInfoSpec, SkillInfoSpec, SkillItemSpec, EquipSpec, AdventureStageInfoSpec,
		                      InstanceChapterInfoSpec, ChapterInfoSpec, InstanceRiftInfoSpec> *)nullptr);
	}
	const google::protobuf::Message *FindSpec(const google::protobuf::Descriptor &type, std::string_view key) const override
	{
		return FindSpec(type, UidOf(key));
	}
};

TEST(CombatLog, IsWrittenByteForByte)
{
	DungeonLogNode step(DungeonState::InCombat);
	// Set before the node is made: the tick never gets a time here, yet E803 appears in its bytes
	// too, so Make passes on the time of the step.
	step.CurTick = 1000;
	step.IsChallenging = true;
	step.CombatLogNode = &step.Make<TickLogNode>();
	step.CombatLogNode->As<TickLogNode>()->DeltaTime = 300;
	// After the mark that the step is present come its time, 1000, as eight bytes, the state
	// InCombat as 1E, and the type of the node. The tick's DeltaTime of 300, or 0x12C, shows up as
	// 2C01.
	EXPECT_EQ(Hex(step),
	          "01000000E8030000000000001E0000000C00000001000000E803000000000000000000002C01000000000000000000000000000001");

	SharedDungeon dungeon;
	dungeon.objectId = ObjectId("d");
	dungeon.uid = 7;
	dungeon.State = DungeonState::InCombat;
	dungeon.CurStageIndex = 2;
	dungeon.ChallengeCount = 5;
	EXPECT_EQ(HexOf(dungeon), "01000000026400000700000000000000"
	                          "1E000000000000000000000000000000020000000000000000"
	                          "05000000");

	// The string is 04 6300 3100: its length in bytes, then two bytes for each character. After it
	// follow one byte for the flag and four for the action.
	EXPECT_EQ(HexOf(PartyMemberStatus{{}, "c1", true, UserAction::HallOfBinding}), "0100000004630031000109000000");
	const std::string chat = HexOf(ChattingMessage{{}, 1, ChattingType::Party, "c", 0, "가", 2, "hi"});
	// Chat names are written differently from the ids above, with a length of four bytes followed
	// by UTF-8. The end reads 03000000 EAB080 for the name, 02000000 for the grade, and 02000000
	// 6869 for "hi". The 88 digits are 44 bytes.
	EXPECT_EQ(chat.size(), 88u);
	EXPECT_TRUE(chat.ends_with("03000000EAB08002000000020000006869"));
}

/// Round trips would pass with any order of fields, so this compares with the bytes that the combat server sends.
TEST(CombatLog, RecordsKeepTheirOrderOfFields)
{
	const auto times = [](int count, std::string_view hex) {
		std::string text;
		while(count--)
			text += hex;
		return text;
	};
	const auto name = [](TavroSharedObject &record, const char *id, const char *dbId, uint64_t uid) {
		record.objectId = ObjectId(id);
		record.dbId = dbId;
		record.uid = uid;
	};

	DungeonLogNode step;
	// Fills what all skill nodes have in common, which is the part spelled out in actor below. The
	// argument is a null pointer that only names the type.
	const auto makeActor = [&]<class T>(T *) -> T & {
		T &node = step.Make<T>();
		node.CurTick = 9;
		node.SetSkillActorInfo({1, 2, SkillType::Casting, SkillActorType::Skill, GameData::SAT_Earth});
		node.SkillAreaType = SkillAreaType::Area;
		node.OwnerId = ObjectId("o");
		node.CasterId = ObjectId("c");
		node.TargetId = ObjectId("t");
		return node;
	};
	// Present, time, no children; base uid, uid, actor type, skill type, area, attribute; owner, caster, target.
	const std::string actor = "01000000 0900000000000000 00000000 "
	                          "0100000000000000 0200000000000000 0A000000 0C000000 02000000 03000000 026F00 026300 027400 ";
	auto &action = makeActor((SkillActionLogNode *)nullptr);
	action.ManaCost = 4;
	action.SkillId = ObjectId("s");
	action.ApplyChanneling(5);
	action.ResultType = GameData::SkillResult_Interrupted;
	auto &hit = makeActor((DamageSkillCompLogNode *)nullptr);
	hit.ActiveCount = 2;
	hit.SkillCompUid = 3;
	// Flags take one byte each. With three of them set among many that are not, a flag that moves
	// to another place changes the bytes.
	hit.IsCritical = hit.IgnoreDefence = hit.IgnoreEnhance = true;
	hit.Damage = 2;
	hit.AbsorbAmount = 4;
	hit.ElementalRelationType = DamageSkillCompLogNode::AttributeRelationType::DisAdvantage;
	hit.PreHP = 7;
	hit.CurHP = 5;

	// The numbers 1 to 13 are each given to another field, so two fields that trade places cannot
	// give the same bytes.
	SharedCharacter unit;
	name(unit, "u", "d", 1);
	unit.UnitState = UnitState::Casting;
	unit.InitialPosition = {1, 2, 0, 0};
	unit.Position = {0, 0, 1, -2};
	unit.Level = 2;
	unit.CurHP = 3;
	unit.MaxHP = 4;
	unit.CurBarrier = 5;
	unit.CurMana = 6;
	unit.MaxMana = 7;
	unit.CurSkillIndex = 8;
	name(unit.Skills.emplace_back(), "s", "", 9);
	// The list now holds its only effect, whose remaining fields are filled through index 0 below.
	name(unit.ContinuousList.emplace_back(), "e", "", 10);
	unit.ContinuousList[0].DurationRemain = 11;
	unit.ContinuousList[0].StackCount = 12;
	unit.Grade = 13;
	unit.IsNpc = true;

	// Filled like the unit, with the letters a to l and the numbers 1 to 16 in the order in which
	// they are expected to be written.
	SharedMemberInfo member;
	member.user = {{}, "a", "b", "c", "d", "e"};
	member.joinTimestamp = 1;
	member.characterSetting.Place = {"", {2}, {"f"}, {3}};
	member.characterSoloOffenceSetting.Places[0] = {"g", {4}, {"h"}, {5}};
	member.skills = {{{}, "i", 6, 7, 8}};
	member.skillSlots = {{{}, "j", 9}};
	member.equips = {{{}, {10}, 11, 12, {{{"k", 13, 14}}}}};
	member.relics = {{{}, "l", 15}};
	member.bindingStones = {{{}, 16}};
	// Parts of the expected text that repeat: zero is an empty field of eight bytes, base is the
	// start of a record with two empty strings and no uid.
	const std::string zero = "0000000000000000 ", base = "01000000 00 00 " + zero;
	// An unused place in a loadout still takes its full length, and a party consists of four of
	// them. That is why empty loadouts make up so much of a member's bytes.
	const std::string noPlace = "00" + times(4, zero) + "00 00000000 00" + times(4, zero), noParty = base + times(4, noPlace);

	PartyLogMessage battle(PartyLogType::BattleChallenge, "a", 7), chapter(PartyLogType::PartyChapterDrop, "", 7),
	    rift(PartyLogType::RiftJoin, "a", 7, 2);
	// The expected bytes have a fixed zero here, so the time must not depend on when the test
	// runs.
	battle.Timestamp = chapter.Timestamp = rift.Timestamp = 0;

	// Each row has a name for the message on failure, the bytes as written and the bytes as
	// expected. The blanks only separate the fields for the reader.
	const std::tuple<const char *, std::string, std::string> cases[] = {
	    {"action", Hex(action), "64000000" + actor + "04000000 027300 0500000000000000 0A000000 01 00000000"},
	    {"hit", Hex(hit),
	     "C8000000" + actor +
	         "00 02000000 0300000000000000 0000010000010000000001 0000803F 00000040 04000000 03000000 0700000000000000 "
	         "0500000000000000"},
	    {"unit", HexOf(unit),
	     "01000000 027500 026400 0100000000000000 06000000 0000803F 00000040 00000000 00000000 00000000 00000000 0000803F "
	     "000000C0 "
	     "02000000 0300000000000000 0400000000000000 0500000000000000 0600000000000000 0700000000000000 08000000 "
	     "01000000 01000000 027300 00 0900000000000000 "
	     "01000000 01000000 026500 00 0A00000000000000 0B00000000000000 0C000000 0D000000 01"},
	    {"member", HexOf(member),
	     base + "01000000 026100 026200 026300 026400 026500 0100000000000000 " +
	         // The personal loadout, then those for the solo party, the attack and the defence.
	         base + "0200000000000000" + times(3, zero) + "026600 000000 0300000000000000" + times(3, zero) + noParty + base +
	         "026700 0400000000000000" + times(3, zero) + "026700 026800 000000 026700 0500000000000000" + times(3, zero) +
	         times(3, noPlace) + noParty +
	         // One skill, slot, piece of equipment, relic and stone.
	         "01000000" + base + "026900 0600000000000000 07000000 08000000 01000000" + base + "026A00 09000000 01000000" + base +
	         "0A00000000000000" + times(4, zero) + "0B000000 0C000000 026B00 0D00000000000000 0E00000000000000" +
	         times(5, "00" + zero + zero) + "01000000" + base + "026C00 0F00000000000000 01000000" + base + "10000000"},
	    {"battle", Hex(battle), "02000000 01000000" + zero + "0B000000 01000000 61 01000000 0700000000000000"},
	    {"chapter", Hex(chapter), "04000000 01000000" + zero + "1F000000 00000000 0700000000000000 00000000"},
	    {"rift", Hex(rift), "05000000 01000000" + zero + "29000000 01000000 61 01000000 0700000000000000 02000000"}};
	// The row is copied, not referenced, because the blanks are erased from the expected text
	// before the comparison.
	for(auto [what, written, expected] : cases) {
		std::erase(expected, ' ');
		EXPECT_EQ(written, expected) << what;
	}
}

/// Fills each field with a random value.
struct Filler {
	// Shared with the caller, so that the values and the shape of the tree come from one sequence.
	// The second argument of the operators takes the name of a field and is not used.
	std::minstd_rand &Random;
	void operator()(bool &x, const char * = nullptr) { x = Random() & 1; }
	// Contains a character of three bytes, so that lengths in bytes and in characters differ.
	void operator()(std::string &x, const char * = nullptr) { x = "t\xEA\xB0\x80" + std::to_string(Random() % 100); }
	void operator()(ObjectId &x, const char * = nullptr)
	{
		// An id is either a number handed out by the manager or free text, and each has to survive
		// the trip.
		x = Random() & 1 ? ObjectManager::GetId(ObjectClass::Monster) : ObjectId("other " + std::to_string(Random()));
	}
	// The second id is empty, so empty entries within a list are covered as well.
	void operator()(TavroStringList &x, const char * = nullptr) { x = {ObjectId("a"), ObjectId()}; }
	// The smallest and the largest value that fit.
	void operator()(TavroUlongList &x, const char * = nullptr) { x = {0, ~uint64_t(0)}; }
	void operator()(TavroPosition &x, const char * = nullptr) { x = {1.5f, -2, 0, 1}; }
	// A pointer cannot be filled with a number. MakeRichStep attaches a relic node by hand.
	void operator()(SkillActionLogNode *&x, const char * = nullptr) { x = nullptr; }
	template <class T>
	requires std::is_arithmetic_v<T>
	void operator()(T &x, const char * = nullptr) { x = T(Random() % 1000); }
	template <class T>
	requires std::is_enum_v<T>
	void operator()(T &x, const char * = nullptr) { x = T(Random() % 7); }
	void Utf8(std::string &x) { x = "가나"; }
};

/// Makes a step with every kind of node that is serialized.
void MakeRichStep(DungeonLogNode &step, unsigned seed)
{
	// The same seed gives the same shape and the same numbers; ids from the manager go on counting
	// between calls.
	std::minstd_rand random(seed);
	Filler fill{random};
	step.CurTick = 5;
	TickLogNode &tick = step.Make<TickLogNode>();
	step.CombatLogNode = &tick;
	CombatLogNode *parent = &tick;
// Makes one node of the class, fills it, and hangs it under the tick in two of three cases,
// otherwise under the node made before. That gives a tree with both breadth and depth. Two classes
// of the list are left out, as they are not serialized.
#define MAKE(Value, Name, Class)                                                                                                 \
	if constexpr(!std::is_same_v<Class, ExplorationLogNode> && !std::is_same_v<Class, PauseLogNode>) {                           \
		Class &node = step.Make<Class>();                                                                                        \
		node.Fields(fill);                                                                                                       \
		(random() % 3 ? tick : *parent).AddChild(node);                                                                          \
		parent = &node;                                                                                                          \
	}
	COMBAT_LOG_NODES(MAKE)
#undef MAKE
	SkillActionLogNode &action = step.Make<SkillActionLogNode>();
	// A relic node is held in a field of its own and not among the children, so reading and
	// writing treat it separately. Its heal makes sure that a tree can hang below it.
	action.RelicLogNode = &step.Make<RelicActionLogNode>();
	action.RelicLogNode->AddChild(step.Make<HealSkillCompLogNode>());
	// Added last, since ComesBackAsItWasSent looks for it as the last child of the tick.
	tick.AddChild(action);
	auto arena = std::make_shared<SharedArena>();
	arena->SharedCharacters.resize(2);
	arena->SharedCharacters[1].Skills.resize(3);
	// Needs more than 32 bits, so a field that is too narrow would lose it.
	arena->SharedCharacters[1].CurHP = int64_t(1) << 40;
	arena->CurStage = std::make_shared<SharedStage>();
	arena->SharedEnemies.resize(1);
	arena->SharedEnemies[0].Grade = 4;
	arena->SharedEnemies[0].IsNpc = true;
	step.SharedInstance = arena;
}

TEST(CombatLog, ComesBackAsItWasSent)
{
	DungeonLogNode step;
	MakeRichStep(step, 1);
	PacketWriter out;
	step.Serialize(out);

	PacketReader in(out.Content());
	DungeonLogNode copy;
	ASSERT_TRUE(copy.DeSerialize(in));
	// Nothing may be left over: a reader that takes too little would put whatever follows in the
	// packet out of step.
	EXPECT_EQ(in.Remaining(), 0u);
	EXPECT_TRUE(Hex(copy) == Hex(out.Content()));
	// A cast to a reference throws if the instance came back as another kind, so this also checks
	// that the type was sent.
	const auto &arena = dynamic_cast<SharedArena &>(*copy.SharedInstance);
	EXPECT_TRUE(arena.SharedEnemies[0].IsNpc);

	const auto &action = *copy.CombatLogNode->Childs[copy.CombatLogNode->ChildCount() - 1]->As<SkillActionLogNode>();
	// Reading alone does not connect the relic node with its action. SetRoot does, and has to be
	// called before anything walks upward from that node.
	EXPECT_EQ(action.RelicLogNode->Parent, nullptr);
	copy.SetRoot();
	EXPECT_EQ(action.RelicLogNode->Parent, &action);
	EXPECT_EQ(action.Parent, copy.CombatLogNode);
}

TEST(CombatLog, OfAHostileFrameIsDropped)
{
	DungeonLogNode step;
	MakeRichStep(step, 2);
	PacketWriter out;
	step.Serialize(out);
	const std::vector<uint8_t> good(out.Content().begin(), out.Content().end());
	// Takes the bytes by value, since the reader takes them over and the good ones are needed
	// again. What was read is dropped: the question is only whether reading ends, and how.
	const auto read = [](std::vector<uint8_t> bytes) {
		PacketReader in(std::move(bytes));
		DungeonLogNode copy;
		copy.DeSerialize(in);
	};
	// A step that is cut off anywhere is an error.
	for(size_t length = 0; length < good.size(); ++length)
		EXPECT_THROW(read({good.begin(), good.begin() + long(length)}), PacketError) << length;
	// A wrong byte causes an error or other values, but no crash and no huge allocation.
	std::minstd_rand random(3);
	// Each round starts from the good bytes and overwrites three at random places. The fixed seed
	// gives the same places and values in every run.
	for(int i = 0; i < 20000; ++i) {
		std::vector<uint8_t> bytes = good;
		for(int n = 0; n < 3; ++n)
			bytes[random() % bytes.size()] = uint8_t(random());
		// A PacketError is an accepted outcome, and so is a step with odd values. Any other
		// exception gets out and fails the test.
		try {
			read(std::move(bytes));
		}
		catch(const PacketError &) {
		}
	}
	// Nodes that are nested deeply enough to overflow the stack.
	PacketWriter deep;
	// The head of a step: present, time 0, state 30, which is InCombat as in the first test.
	deep.Write(int32_t(1));
	deep.Write(uint64_t(0));
	deep.Write(int32_t(30));
	// Each round writes a node type, the mark for present, a time and a count of one child, so the
	// next round is the child of this one. The reader has to stop at a depth of its own choice
	// long before 200,000.
	for(int i = 0; i < 200000; ++i) {
		deep.Write(int32_t(500));
		deep.Write(int32_t(1));
		deep.Write(uint64_t(0));
		deep.Write(int32_t(1));
	}
	EXPECT_THROW(read({deep.Content().begin(), deep.Content().end()}), PacketError);
	// The length of an unknown node is unknown, so nothing after it can be read.
	for(int32_t type : {14, 15, 9999}) {
		PacketWriter unknown;
		unknown.Write(int32_t(1));
		unknown.Write(uint64_t(0));
		unknown.Write(int32_t(30));
		unknown.Write(type);
		// Enough bytes follow that the error cannot come from the end of the packet; it has to
		// come from the type.
		for(int i = 0; i < 100; ++i)
			unknown.Write(int32_t(0));
		EXPECT_THROW(read({unknown.Content().begin(), unknown.Content().end()}), PacketError);
	}
}

TEST(CombatLog, IsSearchedFromTheTop)
{
	DungeonLogNode step;
	CombatLogNode &top = step.Make<TickLogNode>();
	CombatLogNode *node = &top;
	for(int level = 1; level <= 11; ++level) {
		// Puts a hit ten levels below the top, then another at eleven. The count is 1 both times,
		// so the search covers ten levels and leaves out what lies deeper.
		if(level == 10 || level == 11) {
			std::vector<DamageSkillCompLogNode *> found;
			auto &hit = step.Make<DamageSkillCompLogNode>();
			node->AddChild(hit);
			hit.AddChild(step.Make<HealSkillCompLogNode>());
			top.GetCombatLogNodesInChildren(found);
			EXPECT_EQ(found.size(), 1u) << level;
			// The type asked for is the common base of hit and heal, so the heal would count too
			// if the search went on below a match.
			std::vector<ActiveSkillCompLogNode *> components;
			top.GetCombatLogNodesInChildren(components);
			EXPECT_EQ(components.size(), 1u) << "a heal below a hit is not looked for";
		}
		auto &next = step.Make<StageLogNode>();
		node->AddChild(next);
		node = &next;
	}
	// The search upward has no such limit: this node is eleven levels below the tick it finds.
	EXPECT_EQ(node->GetCombatLogNodesInParents<TickLogNode>(), &top);
}

TEST(CombatLog, TicksGatherUnderTheFirstThatSawSomething)
{
	DungeonLogNode step;
	CombatLogNode &first = step.Make<TickLogNode>(), &second = step.Make<TickLogNode>(), &third = step.Make<TickLogNode>();
	// A tick without children gives way to the next one, so the second takes its place.
	step.SetCombatLog(&first);
	step.SetCombatLog(&second);
	EXPECT_EQ(step.CombatLogNode, &second);
	// With a child the second tick has something to tell. The third is therefore hung below it
	// instead of replacing it.
	second.AddChild(step.Make<DieLogNode>());
	step.SetCombatLog(&third);
	EXPECT_EQ(step.CombatLogNode, &second);
	EXPECT_EQ(third.Parent, &second);
	// A node that is not a tick takes over, even though the present one has children.
	step.SetCombatLog(&step.Make<StageLogNode>());
	EXPECT_TRUE(step.CombatLogNode->As<StageLogNode>());
}

TEST(CombatLog, ReckonsWithHits)
{
	DungeonLogNode step;
	const auto hit = [&step](float damage) -> DamageSkillCompLogNode & {
		auto &node = step.Make<DamageSkillCompLogNode>();
		node.Damage = damage;
		return node;
	};
	// Damage is cut to a whole number first: 99.9 counts as 99, and 99 times 0.333 is 32 absorbed,
	// with 67 left. Without the cut it would be 33. In the third row the rate gives 300, but no
	// more than the damage of 150 is absorbed. The last damage does not fit into 32 bits.
	const struct {
		float Damage;
		int64_t Amount;
		float Rate;
		int64_t Absorbed;
		float Left;
	} barriers[] = {{250.7f, 100, 1, 100, 150}, {99.9f, 60, 0.333f, 32, 67}, {150, 500, 2, 150, 0}, {3e9f, 100, 1, 100, 3e9f}};
	for(const auto &one : barriers) {
		auto &node = hit(one.Damage);
		EXPECT_EQ(node.Absorb(one.Amount, one.Rate), one.Absorbed);
		EXPECT_EQ(node.AbsorbAmount, one.Absorbed);
		EXPECT_FLOAT_EQ(node.Damage, one.Left);
	}
	auto &enhanced = hit(100);
	// 100 * 1.5 * 0.8 + 10 = 130. The fixed part is added after the factors; added before them,
	// the result would be 132.
	enhanced.ApplyEnhance(10, 1.5f, 0.8f);
	EXPECT_FLOAT_EQ(enhanced.Damage, 130);
	auto &transferred = hit(200);
	// 10 + 200 * 0.25 = 60 is taken from the hit, which leaves 140. Half of it, 30, is passed on.
	EXPECT_FLOAT_EQ(transferred.TransferOutput(10, 0.25f, 0.5f), 30);
	EXPECT_FLOAT_EQ(transferred.Damage, 140);
	// 10 - 140 would be negative, so nothing is passed on.
	EXPECT_FLOAT_EQ(transferred.TransferOutput(10, -1, 0), 0);
	auto &small = hit(30);
	// A last argument of 0 means no scaling, not a result of 0. The whole 50 is passed on although
	// the hit has only 30 to take it from.
	EXPECT_FLOAT_EQ(small.TransferOutput(50, 0, 0), 50);
	EXPECT_FLOAT_EQ(small.Damage, 0) << "what is left of a hit never heals";
}

TEST(CombatLog, IsToldInRows)
{
	TestWorld world;
	world.Add<GameData::CharacterInfoSpec>("ada", "name: 'Ada'");
	world.Add<GameData::MonsterInfoSpec>("troll", "name: 'Troll'");
	world.Add<GameData::SkillInfoSpec>("bolt", "name: 'Bolt'");
	world.Add<GameData::SkillContinuousInfoSpec>("burn", "name: 'Burn' benefitType: 'Buff' visibleInfo: true desc: 'It burns.'");
	const ObjectId ada = ObjectManager::GetId(ObjectClass::Character), troll = ObjectManager::GetId(ObjectClass::Monster);
	DungeonLogNode step;
	// Nodes hold only ids. The shared dungeon leads from an id to a uid and so to the record with
	// the name, which is why both units have to be listed here.
	auto dungeon = std::make_shared<SharedDungeon>();
	dungeon->SharedCharacters.emplace_back().objectId = ada;
	dungeon->SharedCharacters[0].uid = UidOf("ada");
	dungeon->CurStage = std::make_shared<SharedStage>();
	dungeon->CurStage->SharedMonsters.emplace_back().objectId = troll;
	dungeon->CurStage->SharedMonsters[0].uid = UidOf("troll");
	step.SharedInstance = dungeon;

	// The null pointer names the type of the node. Skill nodes get Ada, the troll and the bolt, so
	// the cases below only set what is special about them. Without a parent the node stays loose.
	auto make = [&]<class T>(T *, CombatLogNode *parent) -> T & {
		T &node = step.Make<T>();
		if constexpr(std::is_base_of_v<SkillActorLogNode, T>) {
			node.CasterId = ada;
			node.TargetId = troll;
			node.SkillUid = UidOf("bolt");
			node.SkillType = SkillType::Casting;
		}
		if(parent)
			parent->AddChild(node);
		return node;
	};
	auto &tick = make((TickLogNode *)nullptr, nullptr);
	auto &action = make((SkillActionLogNode *)nullptr, &tick);
	action.ManaCost = 4;
	action.CastingTime = 900;
	// Goes into the action's own field and not among its children. In the rows it comes after all
	// that hangs below the action.
	action.RelicLogNode = &make((RelicActionLogNode *)nullptr, nullptr);
	action.RelicLogNode->As<RelicActionLogNode>()->RelicSkillUid = UidOf("bolt");
	auto &invoke = make((SkillInvokeActionLogNode *)nullptr, &action);
	invoke.ResultType = GameData::SkillResult_Damage;
	for(float damage : {100, 200, 300})
		make((DamageSkillCompLogNode *)nullptr, &invoke).Damage = damage;
	// Placed below the first hit, so its row has to appear between the damage of 100 and that of
	// 200: children are told before the next sibling.
	make((HealSkillCompLogNode *)nullptr, invoke.Childs[0]).Heal = 50;
	for(int i = 0; i < 2; ++i)
		make((AddContinuousLogNode *)nullptr, &invoke).SkillCompUid = UidOf("burn");
	make((BarrierPassiveSkillCompLogNode *)nullptr, &tick).MaxAmount = 500;
	make((InterruptSkillCompLogNode *)nullptr, &tick);
	step.CombatLogNode = &tick;
	// Has to follow the last change to the tree, as the nodes find their way to the step and its
	// units through it.
	step.SetRoot();

	const TestBridge bridge;
	// Counts on through the whole tree, so that each row's index is its position in the list.
	int32_t index = 0;
	std::vector<std::string> rows;
	for(const CombatLogData &row : tick.GetLogs(bridge, index)) {
		EXPECT_EQ(row.Index, int32_t(rows.size()));
		rows.push_back(row.Message);
	}
	EXPECT_THAT(rows, ElementsAre("Ada DoSkill Casting to Troll (Bolt) : Mana(4), CastingTime(900)",
	                              "Ada Invoked Troll (SkillResultDamage-Bolt) : Mana(0), CastingTime(0)",
	                              "Ada Damage 100 to Troll", "Ada Heal 50 to Troll", "Ada Damage 200 to Troll",
	                              "Ada Damage 300 to Troll", "Ada AddContinuous Burn to Troll", "Ada AddContinuous Burn to Troll",
	                              "Ada Use(Relic) to Troll (Bolt))", "Ada Barrier(500) is ACTIVE to Troll",
	                              "Ada Casting Canceled Troll "));

	// The tooltip lists the hits and effects directly below the use, and explains each effect once.
	std::vector<SkillCompResultType> results;
	// Three hits give a single Deal entry. The two burns give one Buff and one Continuous entry,
	// and the heal is missing because it is below a hit.
	for(const SkillCompResultStruct &result : invoke.GetSkillResultStruct())
		results.push_back(result.ResultType);
	using Type = SkillCompResultType;
	EXPECT_THAT(results, ElementsAre(Type::Deal, Type::Buff, Type::Continuous));

	// Affixes are not serialized, so their names are unknown. The listing ends there, with the rows so far.
	make((DamageSkillCompLogNode *)nullptr, &tick).CasterId = ObjectManager::GetId(ObjectClass::InvisibleStructure);
	// Filled in place, so the rows made before the exception are not lost. They are the eleven
	// from above.
	std::vector<CombatLogData> kept;
	index = 0;
	EXPECT_THROW(tick.GetLog(bridge, index, kept), std::runtime_error);
	EXPECT_EQ(kept.size(), 11u);
}

TEST(CombatLog, ResultsGiveTheirFloatingTexts)
{
	DungeonLogNode step;
	// The flags may be set together, so the cases below fix which one wins: immune goes before a
	// miss, and a miss before a critical hit.
	const auto hit = [&](bool isCritical, bool isMiss, bool isImmune) {
		auto &node = step.Make<DamageSkillCompLogNode>();
		node.Damage = 1234;
		node.IsCritical = isCritical;
		node.IsMiss = isMiss;
		node.IsImmune = isImmune;
		return &node;
	};
	auto &heal = step.Make<HealSkillCompLogNode>();
	heal.Heal = 50;
	auto &absorbed = step.Make<AbsorbDamageLogNode>();
	absorbed.AbsorbAmount = 30;
	auto &stun = step.Make<MezPassiveSkillCompLogNode>();
	stun.MezType = MezType::Stun;
	// Damage is shown with a minus and a comma for the thousands, healing with a plus. The
	// outcomes without a number repeat their name as the text.
	const std::pair<const SkillCompLogNode *, const char *> cases[] = {{hit(false, false, false), "Damage, -1,234"},
	                                                                   {hit(true, false, false), "DamageCritical, -1,234"},
	                                                                   {hit(true, true, false), "Miss, Miss"},
	                                                                   {hit(false, true, true), "Immune, Immune"},
	                                                                   {&heal, "Heal, +50"},
	                                                                   {&absorbed, "Absorb, Absorb(30)"},
	                                                                   {&stun, "Stun, Stun"}};
	for(const auto &[node, text] : cases)
		EXPECT_EQ(node->SctMessageInfo().ToString(), std::string("Sct : ") + text);
	// Not every result floats up; a null message means that there is nothing to show.
	EXPECT_TRUE(step.Make<DispelSkillCompLogNode>().SctMessageInfo().IsNull());
}

TEST(PartyLog, MergesWhatHappensInARow)
{
	PartyLog log;
	for(const auto &message :
	    {PartyLogMessage(PartyLogType::BattleAutoHunting, "a", 7), PartyLogMessage(PartyLogType::BattleAutoHunting, "a", 8),
	     PartyLogMessage(PartyLogType::BattleChallenge, "a", 8), PartyLogMessage(PartyLogType::BattleAutoHunting, "a", 8),
	     PartyLogMessage(PartyLogType::BattleAutoHunting, "b", 8), PartyLogMessage(PartyLogType::PartyJoin, "c"),
	     PartyLogMessage(PartyLogType::PartyJoin, "c"), PartyLogMessage(PartyLogType::PartyJoin, "d")})
		log.AddLog(message);
	// Eight messages give six lines. The first two merge, and so do the two joins of c. The third
	// hunt of a stays separate, because the challenge came between.
	ASSERT_EQ(log.PartyLogList.size(), 6u);
	EXPECT_EQ(log.PartyLogList[0].Count, 2);
	// A merged line takes over the uid of the later message.
	EXPECT_EQ(log.PartyLogList[0].Uid, 8u);

	// Two messages of one member: the second one's uid and grade, and whether they become one line.
	const std::tuple<PartyLogType, uint64_t, uint32_t, bool> pairs[] = {
	    {PartyLogType::AcquireEquip, 8, 1, true}, {PartyLogType::RiftJoin, 7, 1, true},
	    {PartyLogType::RiftJoin, 8, 1, false},    {PartyLogType::RiftJoin, 7, 2, false},
	    {PartyLogType::RiftOpen, 7, 1, false},    {PartyLogType::PartyChapterRise, 7, 1, false}};
	// The first message always has uid 7 and grade 1. New equipment merges whatever the item is, a
	// rift joined only if uid and grade are the same, and the last two types not even with an
	// equal message.
	for(const auto &[type, uid, grade, isMerged] : pairs) {
		PartyLogMessage first(type, "a", 7, 1);
		EXPECT_EQ(first.Aggregate({type, "a", uid, grade}), isMerged) << int(type);
		EXPECT_EQ(first.Count == 2, isMerged) << int(type);
	}

	PartyLog full;
	// One more than the log holds, so the limit of 50 has to take effect.
	for(int i = 0; i < 51; ++i)
		full.AddLog(PartyLogMessage(PartyLogType::Connect, std::to_string(i)));
	EXPECT_EQ(full.PartyLogList.size(), 50u);
	PacketWriter out;
	full.Serialize(out);
	PartyLog copy;
	// The copy keeps 49 of the 50 lines, though all of their bytes are consumed.
	PacketReader in(out.Content());
	copy.DeSerialize(in);
	EXPECT_EQ(copy.PartyLogList.size(), 49u) << "reading makes room for the next line";
	EXPECT_EQ(in.Remaining(), 0u);

	// An unreadable log becomes empty, and the rest of its packet is skipped.
	std::vector<uint8_t> broken(out.Content().begin(), out.Content().end());
	broken[4] = 9;
	PacketReader hostile(std::move(broken));
	PartyLog none;
	none.DeSerialize(hostile);
	EXPECT_TRUE(none.PartyLogList.empty());
	bool next = false;
	// With the rest skipped, not even a single flag can be read. Otherwise the next reader would
	// take the remains of the log for its own data.
	EXPECT_THROW(hostile.Read(next), PacketError);
}

TEST(PartyLog, IsToldInLines)
{
	TestWorld world;
	// The item's name contains the word b, which is also the name of the user below and of a tag.
	// Each b that stands as a word is highlighted, while the tags stay as they are.
	world.Add<GameData::EquipSpec>("bow", "name: 'Old b Bow'");
	world.Add<GameData::EquipSpec>("sword", "name: '검'");
	TestBridge bridge;
	bridge.Texts = {{"lang.party.log.battle.challenge", "{0} fought {1} times at {2}"},
	                {"lang.party.log.acquire.equip", "{0}님이 {1} 을(를) 얻었습니다."},
	                {"lang.party.log.party_join", "{0} joined"}};
	// Builds a message that happened once, so the count in the lines is 1.
	const auto text = [&](PartyLogType type, std::string user, uint64_t uid = 0) {
		return PartyLogMessage(type, std::move(user), uid).GetLogStr(bridge);
	};
	const std::string open = "<b><color=#ffffffff>", close = "</color></b>";
	// A player's name may look like a part of a tag.
	EXPECT_EQ(text(PartyLogType::AcquireEquip, "b", UidOf("bow")),
	          open + "b" + close + "님이 " + "Old " + open + "b" + close + " Bow를 얻었습니다.");
	// The text has 을(를) for both forms of the particle, and the word before it decides: 검 ends in
	// a consonant and takes 을, Bow takes 를.
	EXPECT_EQ(text(PartyLogType::AcquireEquip, "가", UidOf("sword")),
	          open + "가" + close + "님이 " + open + "검" + close + "을 얻었습니다.");
	// If the record is missing the line is empty, whereas a type that is not told gives no line at
	// all.
	EXPECT_EQ(text(PartyLogType::AcquireEquip, "가", 1), "");
	EXPECT_EQ(text(PartyLogType::PartyJoin, "color"), open + "color" + close + " joined");
	EXPECT_EQ(text(PartyLogType::PartyLeave, "x"), std::nullopt);
	PartyLogMessage misfiled(PartyLogType::PartyJoin, "x");
	// The category has to fit the type, or there is no line even though a text for joining exists.
	misfiled.Category = PartyLogCategory::Battle;
	EXPECT_EQ(misfiled.GetLogStr(bridge), std::nullopt);

	world.Add<GameData::AdventureStageInfoSpec>("stage", "chapterIndex: 2");
	// The name is asked from the record itself, so the expected line holds whatever way the stage
	// gets its name.
	const std::string stage = GameDataManager::GetData<GameData::AdventureStageInfoSpec>(UidOf("stage"))->Name();
	// Found through the stage: chapterIndex 2 leads to the key chapter.2, so both chapter messages
	// say Marsh.
	world.Add<GameData::ChapterInfoSpec>("chapter.2", "name: 'Marsh'");
	world.Add<GameData::InstanceChapterInfoSpec>("crypt", "name: 'Crypt'");
	// The rift has no name here. Its lines use that of the boss, reached through bossUids.
	world.Add<GameData::InstanceRiftInfoSpec>("rift", "bossUids: @wyrm");
	world.Add<GameData::MonsterInfoSpec>("wyrm", "name: 'Wyrm'");
	// The name for grade 2, which each message in the loop below has.
	bridge.Texts["lang.equip.grade.rare"] = "Rare";
	// Each type has its own order of arguments. Brackets stand for the highlighting.
	const std::tuple<PartyLogType, std::string, const char *, const char *, std::string> lines[] = {
	    {PartyLogType::BattleAutoHunting, "battle.auto_hunting", "stage", "{0} {1} {2}", "[Ann] [1] [2]"},
	    {PartyLogType::BattleChallenge, "battle.challenge", "stage", "{0} {1} {2}", "[Ann] [1] [" + stage + "]"},
	    {PartyLogType::BattleInstance, "battle.instance", "crypt", "{0} {1} Crypt", "[Ann] [1] [Crypt]"},
	    {PartyLogType::BattleStageLose, "battle.stage_drop", "stage", "{0}", "[1]"},
	    {PartyLogType::PartyChapterRise, "party.chapter_rise", "stage", "{0}", "[Marsh]"},
	    {PartyLogType::PartyChapterDrop, "party.chapter_drop", "stage", "{0}", "[Marsh]"},
	    {PartyLogType::RiftOpen, "rift.open", "rift", "{0} {1}", "[Ann] [Rare] [Wyrm]"},
	    {PartyLogType::RiftJoin, "rift.join", "rift", "{0} {1} {2}", "[Ann] [Wyrm] [1]"}};
	// In the row for the crypt the name is part of the format and still gets its brackets, so
	// highlighting works on the finished line and not on the arguments.
	for(const auto &[type, key, record, format, expected] : lines) {
		bridge.Texts["lang.party.log." + key] = format;
		const std::string line = PartyLogMessage(type, "Ann", UidOf(record), 2).GetLogStr(bridge).value_or("");
		EXPECT_EQ(std::regex_replace(std::regex_replace(line, std::regex(open), "["), std::regex(close), "]"), expected) << key;
	}
}

TEST(Chatting, KeepsTheLatest)
{
	ChattingChannel channel;
	// The last argument is how many messages are kept. Of the three sent, the one with time 1 has
	// to go.
	channel.Initialize(ChattingType::Party, "party", 0, 2);
	for(uint64_t time : {1, 2, 3})
		channel.AddChatting({{}, time, ChattingType::Party, "c", 0, "n", 1, "m"});
	ASSERT_EQ(channel.MessageCount(), 2u);
	EXPECT_EQ(channel.Messages()[0].TimeStamp, 2u);
	// Gives what is later than the time passed in: of the messages 2 and 3 only the latter.
	EXPECT_EQ(channel.GetPartyChatting(2).MessageCount(), 1u);
	ChattingChannel broken;
	// A limit of 0 still leaves room for one message.
	broken.Initialize(ChattingType::Party, "", 0, 0);
	broken.AddChatting({});
	EXPECT_EQ(broken.MessageCount(), 1u);

	ChattingChannelList general, league;
	// The key consists of the type in small letters and the number of the channel, which is 1 here
	// and 7 for the league.
	general.Initialize(ChattingType::General, 3, 1, 10);
	general.FindInitialChannel()->AddUser();
	EXPECT_EQ(general.FindInitialChannel()->ChannelKey(), "channel_general_1");
	league.Initialize(ChattingType::League, 7, -1, 10);
	EXPECT_EQ(league.GetChannel(7)->ChannelKey(), "channel_league_7");

	// The quotation marks within the message have to be escaped, and the name stays readable UTF-8
	// in the JSON.
	const ChattingMessage message{{}, 5, ChattingType::League, "c", 9, "가", 2, "\"hi\""};
	EXPECT_EQ(
	    message.SerializeJson(),
	    R"({"TimeStamp":5,"ChattingType":2,"CharacterId":"c","Uid":9,"Nickname":"가","CharacterGrade":2,"Message":"\"hi\""})");
	// Comparing bytes covers all serialized fields at once. Broken JSON, as in the next line,
	// gives no message and no exception.
	EXPECT_EQ(HexOf(*ChattingMessage::DeserializeJson(message.SerializeJson())), HexOf(message));
	EXPECT_FALSE(ChattingMessage::DeserializeJson("[1"));
	// A number beyond the range is held at the largest value, and a negative fraction for an
	// unsigned time is no reason to refuse the message.
	EXPECT_EQ(ChattingMessage::DeserializeJson(R"({"TimeStamp": -4.5, "CharacterGrade": 4e99})")->CharacterGrade, INT32_MAX);
}

TEST(Members, TravelAndStandInJson)
{
	SharedMemberInfo member;
	member.user.nickname = "가";
	// The character's build is the part that JSON carries and the packet does not, so the two ways
	// are checked differently below.
	member.character = std::make_shared<SharedCharInfo>();
	member.character->dbId = "c1";
	member.character->StatPoints[8] = 3;
	member.characterSoloPartySetting.Places[2].characterId = "c1";
	member.characterSoloPartySetting.Places[2].relicUids[3] = 77;
	member.skillSlots.emplace_back().slotDbId = "slot";
	// Index 2 of the stats appears in JSON as subStat1, so the names do not count from the start
	// of the array. Places and relics do: index 2 and 3 give character2Relic3Uid.
	member.equips.emplace_back().Stats[2] = {"ST_Hit", 5, 1};

	PacketWriter out;
	Serialize(member, out);
	SharedMemberInfo copy;
	PacketReader in(out.Content());
	ASSERT_TRUE(DeSerialize(copy, in));
	EXPECT_EQ(in.Remaining(), 0u);
	// Holds although the build is missing in the copy, since HexOf does not contain it. The next
	// line checks that separately.
	EXPECT_TRUE(HexOf(copy) == HexOf(member));
	EXPECT_EQ(copy.character, nullptr) << "the build stays at home";

	// Goes through text and back, so the names are looked up in what would really be sent.
	const nlohmann::json json = nlohmann::json::parse(ToJson(member).dump());
	EXPECT_EQ(json["character"]["ST_CritDmg"], 3);
	EXPECT_EQ(json["characterSoloPartySetting"]["character2Relic3Uid"], 77);
	EXPECT_EQ(json["skillSlots"][0]["dbId"], "slot");
	EXPECT_EQ(json["equips"][0]["subStat1PerLevel"], 1);
	const auto read = FromJson<SharedMemberInfo>(json);
	// The bytes say nothing about the build, so its id is compared on its own.
	EXPECT_TRUE(HexOf(read) == HexOf(member));
	EXPECT_EQ(read.character->dbId, "c1");
}

} // namespace
} // namespace Tavro
