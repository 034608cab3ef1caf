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

	/// The one that was made last.
	static inline Ref<GoalNotification> Instance;

	/// It stays hidden before that. `isUnlocked`: whether the player knows missions yet.
	void Activate(bool isUnlocked);
	/// `force`: shows the same goal anew, with its movement.
	void Invalidate(bool force);
	void OnMove();

	Ref<Object> Body;
	Ref<TavroText> Title, GoalDesc;
	Ref<TavroImage> Icon;
	Ref<ClipPlayer> NotiAnimation;

private:
	const GameData::MissionInfoSpec *FindGoal();

	/// 0: none.
	uint64_t _goalUid = 0;
	uint32_t _count = 0;
	bool _unlocked = false;
};

} // namespace Tavro
