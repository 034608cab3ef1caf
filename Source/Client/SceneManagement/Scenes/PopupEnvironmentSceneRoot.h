#pragma once

#include "Client/SceneManagement/SceneRoot.h"

namespace Tavro {

/// The scene in which the models of popups stand. Each such popup enters it when it comes and leaves it when it goes; after
/// the last one the player is back in the scene where he was.
class PopupEnvironmentSceneRoot : public AssistanceSceneRoot {
public:
	void Describe(Description &d) override;

	Tavro::SceneType SceneType() const override { return Tavro::SceneType::PopupEnvironment; }
	void EnterScene() override;
	void ExitScene() override;

private:
	Tavro::SceneType _storedSceneType = Tavro::SceneType::None;
	int _enterCount = 0;
};

} // namespace Tavro
