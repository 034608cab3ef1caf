#pragma once

#include "Client/SceneManagement/SceneRoot.h"

namespace Tavro {

/// Where every start begins, and every restart: it finds out the language, brings the overlays that stay for good, and
/// shows the maker's picture until somebody touches it or a few seconds are over.
class LauncherSceneRoot : public PrimarySceneRoot {
public:
	void Describe(Description &d) override;

	Tavro::SceneType SceneType() const override { return Tavro::SceneType::Launcher; }
	/// The first scene is loaded by the engine, not by the scene manager, so it initializes itself.
	void OnStart() override { Init(); }
	void InitScene() override;

	void OnTouchCI();
	static void GoLogin();

	Ref<Object> SurimakCI;

private:
	static constexpr float IntroTime = 3;

	Routine StartIntro();
	Routine Intro();

	RoutineHandle _ciTimer;
};

} // namespace Tavro
