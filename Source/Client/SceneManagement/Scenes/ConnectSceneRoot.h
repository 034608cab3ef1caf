#pragma once

#include "Client/SceneManagement/SceneRoot.h"
#include "Client/UI/Widgets/Text/TavroText.h"
#include "Engine/UI/Canvas.h"

namespace Tavro {

/// Covers the screen while the client connects to the combat server, and goes as soon as it has. It is there for the whole
/// life of the program.
class ConnectSceneRoot : public AssistanceSceneRoot {
public:
	void Describe(Description &d) override;

	Tavro::SceneType SceneType() const override { return Tavro::SceneType::Connect; }
	bool DontDestroyOnLoad() const override { return true; }
	void InitScene() override;

	void Show();
	void Hide();
	/// Hides it once there is a connection.
	void CheckConnection();

	Ref<TavroText> LoadingText;
	static inline Ref<ConnectSceneRoot> Instance;

private:
	Ref<Canvas> _rootCanvas;
};

} // namespace Tavro
