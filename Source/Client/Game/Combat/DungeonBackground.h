#pragma once

#include "Engine/Animation/Animator.h"
#include "Engine/Rendering/FigureBody.h"
#include "GameLogic/Enums.h"

namespace Tavro {

/// The scrolling battlefield: a row of ground segments. The walking party stands still while the ground moves; a segment that has
/// passed wraps around to the far end.
class DungeonBackground : public Component {
public:
	void Describe(Description &d) override;
	void OnFixedStep() override;

	std::vector<Ref<Object>> RollingDungeonBgs;
	/// The asset key of the scenery on each segment. Segments without a key keep their own.
	std::vector<std::string> DungeonBgRefs;
	/// The length of one segment.
	int BgSize = 960;
	/// Animators that are given every state of the fight.
	std::vector<Ref<Animator>> DungeonStateAnimators;

	/// Loads the scenery of the segments.
	void Init();
	/// Scrolls the ground by this distance in each fixed step.
	void Move(float moveSpeed);
	void Stop() { _moveSpeed = 0; }
	bool IsMoving() const { return _moveSpeed > 0; }
	/// The segment on which the party stands.
	Ref<Object> GetActiveDungeonBg() const;
	void OnDungeonStateChanged(DungeonState current, DungeonState previous);
	void Show(bool visible) { Owner().SetActive(visible); }
	void ShowShadows(bool visible);
	/// Takes the active animators below it that know the state of the fight.
	void CollectDungeonStateAnimators();

private:
	float _moveSpeed = 0;
	/// The figures whose shadows `ShowShadows` has switched off.
	std::vector<Ref<FigureBody>> _shadowOffRenderers;
};

} // namespace Tavro
