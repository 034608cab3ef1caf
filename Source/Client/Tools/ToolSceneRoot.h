#pragma once

#include "Client/SceneManagement/SceneRoot.h"

namespace Tavro {

class Slider;
class TavroText;
struct LoadState;

/// The root of a developer's scene that needs texts and tables. There is no title screen before it, so it fetches them itself.
class ToolSceneRoot : public AssistanceSceneRoot {
public:
	void Describe(Description &d) override;
	void OnCreate() override { Init(); }
	void InitScene() override;

	bool HasGameData() const { return _initGameData; }
	void SetProgress(const std::string &caption, int value, int max);

	/// Of the development web server. Without one, the server that the program was started with.
	std::string ServerUrl;
	/// Hidden once everything is loaded.
	Ref<Slider> DownloadProgress;
	Ref<TavroText> ProgressText;

protected:
	virtual void OnGameData() {}

private:
	Routine CrtInit();
	Routine InitGameData();
	Routine Follow(Routine step, const char *caption, const LoadState *state);

	bool _initGameData = false;
};

} // namespace Tavro
