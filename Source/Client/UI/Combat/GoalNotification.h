#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"
#include "Engine/Animation/ClipPlayer.h"

namespace Tavro {

namespace GameData {
class MissionInfoSpec;
}

/// Names the next mission of the day or the week while the party fights. A touch leads to where it can be done.
class GoalNotification : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;

	/// The instance that was created last.
	static inline Ref<GoalNotification> Instance;

	/// The notice stays hidden before this call. `isUnlocked`: whether the player has unlocked missions.
	void Activate(bool isUnlocked);
	/// `force`: replays the animation even for an unchanged goal.
	void Invalidate(bool force);
	void OnMove();

	Ref<Object> Body;
	Ref<TavroText> Title, GoalDesc;
	Ref<TavroImage> Icon;
	Ref<ClipPlayer> NotiAnimation;

private:
	const GameData::MissionInfoSpec *FindGoal();

	/// The mission shown; 0 for none.
	uint64_t _goalUid = 0;
	uint32_t _count = 0;
	bool _unlocked = false;
};

} // namespace Tavro
