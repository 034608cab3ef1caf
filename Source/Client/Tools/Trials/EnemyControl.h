#pragma once

#include "Engine/Objects/Object.h"
#include "GameLogic/ObjectId.h"
#include "Utils/EnumNames.h"

namespace Tavro {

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

} // namespace Tavro
