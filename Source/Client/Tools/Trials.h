#pragma once

#include "Engine/Objects/Object.h"
#include "GameLogic/ObjectId.h"
#include "Utils/EnumNames.h"

// Small things that developers put into a scene of their own to try something out. The game itself uses none of them.

namespace Tavro {

/// Tells in the log how long two kinds of models take to come.
class AsyncLoadTest : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override { Test1(); }

	void Test1() { Load(1, "character.mage.4", TestCount, 0); }
	void Test2() { Load(2, "character.warrior.4", 1, 3); }

private:
	static constexpr int TestCount = 1, RowLength = 30;

	void Load(int test, const char *key, int count, float height);

	double _start = 0;
	int _complete = 0;
};

/// Shows its first part for a second, then all the others.
class ShieldTest : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override { _count = 0, _time = 0; }
	void OnFrame(float seconds) override;
	void SetPart();

	std::vector<Ref<Object>> parts;

private:
	int _count = 0;
	float _time = 0;
};

NAMED_ENUM(EnemyState, Attack = 0, Patrol = 1, Follow = 2)

/// Walks to a way point, runs at the object tagged "Character" when it comes near, and strikes it when it comes nearer.
class EnemyControl : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override;
	void OnFrame(float seconds) override;

	/// None outside a unit's view.
	ObjectId GetUnitId() const;
	EnemyState State() const { return _state; }

	int nextIndex = 1;
	float walkSpeed = 2, runSpeed = 4, damping = 3;

private:
	std::vector<Ref<Object>> _points;
	Ref<Object> _player;
	Vec3 _movePos;
	EnemyState _state = EnemyState::Patrol;
};

/// Walks, runs and jumps on the ground by the keys.
class MoveController : public Component {
public:
	void Describe(Description &d) override;
	void OnFrame(float seconds) override;

	float movementSpeed = 0, jumpSpeed = 0, runMultiplier = 0, gravity = -9.81f;
	Vec3 velocity;

private:
	bool IsGrounded() const { return Owner().Position().y <= 0; }
	void Move(Vec3 by);
};

/// These two only mark an object.
class MoveControl : public Component {
public:
	void Describe(Description &d) override;
};
class TavroDragHandler : public Component {
public:
	void Describe(Description &d) override;
};

/// Tells in the log what the signals of a timeline call.
class SignalTest : public Component {
public:
	void Describe(Description &d) override;

	void ReceiveSignal(int index);
	void ReceiveSignal2();

private:
	void ReceiveSignalPrivate();
};

// Values as a file of the content can give them.

struct SkillAssetBase : Component {
	void Describe(Tavro::Description &d) override;

	std::string Name, Description;
};

struct SkillAssetTest : SkillAssetBase {
	void Describe(Tavro::Description &d) override;

	int Stat1 = 0, Stat2 = 0, Stat3 = 0, Stat4 = 0;
	uint32_t SpecUid = 0;
};

struct SkillAssetTest2 : SkillAssetBase {
	void Describe(Tavro::Description &d) override;

	std::string Stat1, Stat2;
	std::vector<std::string> ArrayStat1;
	std::vector<int> ListStat2;
	std::vector<uint32_t> ListStat3;
};

struct UnitStatTest {
	float AttackRange, AttackSpeed, MoveSpeed, Quickness;
};

struct UnitStatAsset : Component {
	void Describe(Description &d) override;
	Tavro::UnitStatTest UnitStatTest() const { return {AttackRange, AttackSpeed, MoveSpeed, Quickness}; }

	float AttackRange = 1.5f, AttackSpeed = 2, MoveSpeed = 4, Quickness = 3;
};

} // namespace Tavro
