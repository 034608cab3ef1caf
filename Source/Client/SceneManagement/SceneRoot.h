#pragma once

#include "Client/SceneManagement/SceneType.h"
#include "Engine/Objects/Object.h"

namespace Tavro {

class SceneGraphicSettings;

/// The one component at the top of every scene. It says which scene this is, and is notified when the scene is entered and left.
class SceneRoot : public Component {
public:
	void Describe(Description &d) override;

	Ref<Tavro::SceneGraphicSettings> SceneGraphicSettings;

	virtual Tavro::SceneType SceneType() const { return Tavro::SceneType::None; }
	/// True for a scene that replaces all others.
	virtual bool IsPrimaryScene() const { return false; }
	/// One that never becomes the current scene: an overlay, a background.
	virtual bool IsAssistanceScene() const { return false; }
	/// Whether the root's object stays when the scene is unloaded.
	virtual bool DontDestroyOnLoad() const { return false; }

	virtual void InitScene() {}
	virtual void EnterScene() {}
	virtual void ExitScene() {}
	virtual void ApplicationResume() {}
	/// The connection to the combat server is down, and the network is there.
	virtual void ConnectToCombatServer() {}
	virtual void OnCombatServerConnected() {}
	/// For canvases that don't belong to the scene's own tree of the interface.
	virtual void SetupScreenScaleModeInSceneRoot() {}
	virtual void ApplySceneGraphicSetting();

	/// Sets it up, once.
	void Init();
	bool IsInitialized() const { return _init; }
	void ActiveScene(bool active)
	{
		if(active)
			EnterScene();
		else
			ExitScene();
	}

private:
	bool _init = false;
};

/// A scene that takes the place of the one before: the title, a fight.
class PrimarySceneRoot : public SceneRoot {
public:
	void Describe(Description &d) override;

	bool IsPrimaryScene() const override { return true; }
	void EnterScene() override;
	void ExitScene() override;
	/// The scene will be loaded anew although it is the current one.
	virtual void ResetSceneRoot() {}

	void OnCreate() override;
};

/// A scene of the lobby. It lies over the primary one, which goes on below it.
class AdditiveSceneRoot : public SceneRoot {
public:
	void Describe(Description &d) override;

	void InitScene() override { ActiveScene(true); }
	void EnterScene() override;
	void ExitScene() override;
	void ConnectToCombatServer() override;
	/// Whether loading it unloads the other additive scenes.
	virtual bool UnloadOtherAdditiveSceneRoot() const { return false; }

	void OnDestroy() override;
};

class AssistanceSceneRoot : public SceneRoot {
public:
	void Describe(Description &d) override;

	bool IsAssistanceScene() const override { return true; }
};

} // namespace Tavro
