#pragma once

#include <compare>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace Tavro {

// clang-format off
/// The classes whose objects have an id. The class name is part of the id's text.
#define OBJECT_CLASSES(X) \
	X(Character) X(CharacterTutorial) X(CharacterArena) X(CharacterTest) X(Npc) X(NpcTutorial) X(NpcArena) X(Monster) \
	X(MonsterTutorial) X(MonsterRift) X(MonsterWorldBoss) X(MonsterTest) X(InvisibleStructure) X(SkillAttack) \
	X(SkillActive) X(SkillCasting) X(SkillChanneling) X(SkillRelic) X(SkillPassive) X(SkillExternal) \
	X(SkillEffectStandard) X(SkillEffectAuraInst) X(SkillEffectInstRelic) X(Equip) X(BindingStone) X(SkillSlot) X(Stage) \
	X(DungeonAdventure) X(DungeonInstance) X(DungeonWorldBoss) X(DungeonRift) X(DungeonArena) X(DungeonTutorial) \
	X(DungeonTest) X(DungeonDummy) X(Dungeon) X(PauseComp) X(StageAdventureMinion) X(StageAdventureBoss) X(StageTutorial) \
	X(StageInstance) X(StageInstanceLabyrinth) X(StageInstanceBastion) X(StageInstanceChapter) X(StageInstanceMine) \
	X(StageTest) X(StageInstanceTest) X(StageInstanceWorldBoss) X(StageInstanceRift) X(StageInstanceArena)
// clang-format on

enum class ObjectClass : uint8_t {
	/// The class of the empty id.
	None,
#define NAME(Name) Name,
	OBJECT_CLASSES(NAME)
#undef NAME
	/// Any other text that a peer sent as an id.
	Foreign
};

/// Identifies one object of a fight in this process. Ids are compared many times in every step, so an id is a class and a
/// number; its text, such as "Orvane.GameLogic.Monster-3", is made only on request and for packets. A text of another form
/// that a peer sends is kept as it is.
class ObjectId {
public:
	/// The empty id, which matches no object.
	constexpr ObjectId() = default;
	explicit ObjectId(std::string_view text);

	ObjectId(const ObjectId &other) : _class(other._class), _number(other._number)
	{
		if(_class == ObjectClass::Foreign)
			Hold();
	}
	ObjectId(ObjectId &&other) noexcept : _class(other._class), _number(other._number)
	{
		other._class = ObjectClass::None;
		other._number = 0;
	}
	ObjectId &operator=(ObjectId other) noexcept
	{
		std::swap(_class, other._class);
		std::swap(_number, other._number);
		return *this;
	}
	~ObjectId()
	{
		if(_class == ObjectClass::Foreign)
			Release();
	}

	explicit operator bool() const { return _class != ObjectClass::None; }
	ObjectClass Class() const { return _class; }
	std::string Text() const;
	/// Writes the text into a buffer of at least LongestText bytes. Not for a Foreign id.
	std::string_view Text(char *buffer) const;
	static constexpr size_t LongestText = 64;

	bool operator==(const ObjectId &other) const
	{
		return _class == other._class &&
		       (_number == other._number || (_class == ObjectClass::Foreign && Foreign() == other.Foreign()));
	}
	bool operator==(std::string_view text) const { return Text() == text; }
	/// Orders ids by their texts.
	std::strong_ordering operator<=>(const ObjectId &other) const { return Text() <=> other.Text(); }

private:
	friend struct ObjectManager;
	friend struct std::hash<ObjectId>;
	struct Kept;
	void Hold() const;
	void Release();
	const std::string &Foreign() const;

	ObjectClass _class = ObjectClass::None;
	/// The number, or the address of the kept text.
	uint64_t _number = 0;
};

/// Hands out object ids.
struct ObjectManager {
	/// A new id. Numbers count up across all dungeons; each thread draws from a range of its own, without locking.
	static ObjectId GetId(ObjectClass type);
};

} // namespace Tavro

template <> struct std::hash<Tavro::ObjectId> {
	size_t operator()(const Tavro::ObjectId &id) const
	{
		return id._class == Tavro::ObjectClass::Foreign ? std::hash<std::string>()(id.Foreign())
		                                                : std::hash<uint64_t>()(id._number);
	}
};
