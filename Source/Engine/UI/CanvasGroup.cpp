#include "CanvasGroup.h"

#include "Engine/Objects/Object.h"
#include "Engine/Time/GameTime.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(CanvasGroup, Widget, Alpha, Interactable)

void CanvasGroup::OnFrame(float)
{
	// In real time, since the fight may run faster. A long frame shows the player no more than a short one.
	if(!IsSeen() && !AreAllCovered)
		_unseenTime -= std::min(GameTime::RealStep, .1f);
}

void CanvasGroup::AwaitSight(Object &of)
{
	of.Require<CanvasGroup>()._unseenTime = SightTime;
}

} // namespace Tavro
