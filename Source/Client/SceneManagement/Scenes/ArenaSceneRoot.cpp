#include "ArenaSceneRoot.h"

#include "Client/Game/Combat/ArenaCombatViewManager.h"

namespace Tavro {

DESCRIBE(ArenaSceneRoot, CombatSceneRoot)

Ref<CombatViewManager> ArenaSceneRoot::CreateCombatViewManager()
{
	auto &made = ViewManagerObject().Add<ArenaCombatViewManager>();
	made.Init();
	return made;
}

} // namespace Tavro
