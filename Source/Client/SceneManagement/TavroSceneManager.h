#pragma once

#include "Client/SceneManagement/IAsyncOperationProgressViewer.h"
#include "Client/SceneManagement/SceneRoot.h"
#include "Engine/Scenes/Scene.h"
#include "Utils/Singleton.h"

#include <map>
#include <set>

namespace Tavro {

namespace GameData {
enum AreaType : int;
}

/// Loads and unloads all scenes. Callers request a scene by its type; once it is loaded, its root is set up and entered, and the
/// scenes that it covers are left.
class TavroSceneManager : public Singleton<TavroSceneManager>, public Mortal {
public:
	void Init() override;

	/// `Single`: in place of all others. `Additive`: over the present one. One that is there already is entered again.
	/// `showProgressViewer`: behind the loading screen.
	void LoadScene(SceneType sceneType, Scene::LoadMode loadMode, bool showProgressViewer = false);
	void UnLoadScene(SceneType sceneType);
	void UnloadAllAdditiveScenes();
	/// Only removes the root from the list; an additive root calls this when it is destroyed.
	void UnloadAdditiveScene(SceneType sceneType) { _loadedAdditiveSceneRoots.erase(sceneType); }
	/// Destroys a scene root that outlives its scene.
	void DestroySceneRootForce(SceneType sceneType);
	void LoadCreditScene() { LoadScene(SceneType::StaffRoll, Scene::Single, true); }
	/// Makes the next request for the current primary scene reload it.
	void ResetPrimarySceneRoot();

	/// -1 for a scene type without a file.
	static int GetSceneBuildIndex(SceneType sceneType);
	static SceneType GetSceneType(int buildIndex);
	/// The background of a fight in such an area.
	static SceneType GetBgSceneType(GameData::AreaType areaType);
	static std::string GetSceneKey(SceneType sceneType);
	/// None while the scene is not loaded.
	Ref<SceneRoot> GetSceneRoot(SceneType sceneType) const;
	Ref<SceneRoot> GetCurrentSceneRoot() const { return GetSceneRoot(CurrentSceneType); }
	/// Called by developers' scenes; does nothing.
	void SetCurrentSceneTypeForce(SceneType) {}
	bool IsBaseCombatScene() const;
	bool IsAnyCombatScene() const;
	/// True from the request for a fight's scene until it is entered.
	bool IsLoadingFight() const;
	bool StartFromLauncher() const { return _startFromLauncher; }

	/// Sets the scene in which objects without a parent are created.
	void SetActiveScene(SceneType sceneType);
	/// While a popup shows models, they stand in a scene of their own.
	void SetActivePopupEnvironment(bool active);
	/// Called by the first scene's root, since the engine loads that scene by itself.
	void SetStartFromLauncher(const SceneRoot &sceneRoot);

	void SetAsyncOperationProgressViewer(Ref<IAsyncOperationProgressViewer> viewer);
	/// Uses the rest of the progress bar for the assets that are loading now.
	void ShowAddressableProgressViewer(float amount, bool hideOnComplete);
	/// Hides the loading screen as soon as nothing is loading any more.
	void EndLoadingScreen();
	void SetProgressViewerCallback(TavroType::FunctionNoParam onLoadComplete);
	bool IsProgressViewerEnabled() const { return _asyncOperationProgressViewer && _asyncOperationProgressViewer->IsLoading(); }

	/// Raised when the player enters one of the main scenes.
	Event<SceneType> OnCurrentSceneTypeUpdate;
	Ref<PrimarySceneRoot> ActivePrimarySceneRoot;
	/// The scene that the player is in; overlays and backgrounds do not count.
	SceneType CurrentSceneType = SceneType::None;
	/// For developers who start a fight without its scene.
	bool IsTestCombatScene = false;

private:
	void OnLoadSceneComplete(SceneType sceneType);
	void OnInitSceneRoot(SceneRoot &root);
	/// Makes this the current scene, and leaves all others.
	void Enter(SceneRoot &root);
	void NotifyCurrentSceneType(SceneType sceneType);

	std::map<SceneType, Ref<SceneRoot>> _notDestructibleSceneRoots, _loadedAdditiveSceneRoots;
	std::set<SceneType> _isLoading;
	/// Loads that were pending during a restart: their scenes are unloaded on arrival.
	std::set<SceneType> _abandonedLoads;
	Ref<IAsyncOperationProgressViewer> _asyncOperationProgressViewer;
	bool _startFromLauncher = false, _resetPrimarySceneRoot = false;
};

class TavroSceneExtensions {
public:
	/// The `SceneRoot` of the first root object that has one.
	static Ref<SceneRoot> GetFirstSceneRoot(const Scene *scene);
	static bool IsRootGameObject(const Object &object) { return Scene::IsRoot(object); }
};

} // namespace Tavro
