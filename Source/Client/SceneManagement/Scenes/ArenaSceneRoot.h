#pragma once

#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"

namespace Tavro {

/// The scene of a duel. Nothing else is loaded beside it.
class ArenaSceneRoot : public CombatSceneRoot {
public:
	void Describe(Description &d) override;
	Tavro::SceneType SceneType() const override { return Tavro::SceneType::Arena; }

protected:
	Ref<Tavro::CombatViewManager> CreateCombatViewManager() override;
};

} // namespace Tavro
