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

/// The only one who loads and unloads scenes. Others ask for a scene by its type and hear later that it has come: its
/// root is set up and entered, the ones that it covers are left.
class TavroSceneManager : public Singleton<TavroSceneManager>, public Mortal {
public:
	void Init() override;

	/// `Single`: in place of all others. `Additive`: over the present one. One that is there already is entered again.
	/// `showProgressViewer`: behind the loading screen.
	void LoadScene(SceneType sceneType, Scene::LoadMode loadMode, bool showProgressViewer = false);
	void UnLoadScene(SceneType sceneType);
	void UnloadAllAdditiveScenes();
	/// Only forgets it; an additive root says so when it is destroyed.
	void UnloadAdditiveScene(SceneType sceneType) { _loadedAdditiveSceneRoots.erase(sceneType); }
	/// Of one that outlives its scene.
	void DestroySceneRootForce(SceneType sceneType);
	void LoadCreditScene() { LoadScene(SceneType::StaffRoll, Scene::Single, true); }
	/// The next time that the current primary scene is asked for, it is loaded anew.
	void ResetPrimarySceneRoot();

	/// -1 for those that no file belongs to.
	static int GetSceneBuildIndex(SceneType sceneType);
	static SceneType GetSceneType(int buildIndex);
	/// The background of a fight in such an area.
	static SceneType GetBgSceneType(GameData::AreaType areaType);
	static std::string GetSceneKey(SceneType sceneType);
	/// None while the scene is not loaded.
	Ref<SceneRoot> GetSceneRoot(SceneType sceneType) const;
	Ref<SceneRoot> GetCurrentSceneRoot() const { return GetSceneRoot(CurrentSceneType); }
	/// Developers' scenes ask for it; where the player is stays as it is.
	void SetCurrentSceneTypeForce(SceneType) {}
	bool IsBaseCombatScene() const;
	bool IsAnyCombatScene() const;
	bool StartFromLauncher() const { return _startFromLauncher; }

	/// New objects without a parent are made there.
	void SetActiveScene(SceneType sceneType);
	/// While a popup shows models, they stand in a scene of their own.
	void SetActivePopupEnvironment(bool active);
	/// The engine loads the first scene by itself; its root says so here.
	void SetStartFromLauncher(const SceneRoot &sceneRoot);

	void SetAsyncOperationProgressViewer(Ref<IAsyncOperationProgressViewer> viewer);
	/// The rest of the bar belongs to the assets that are loading now.
	void ShowAddressableProgressViewer(float amount, bool hideOnComplete);
	void SetProgressViewerCallback(TavroType::FunctionNoParam onLoadComplete);
	bool IsProgressViewerEnabled() const { return _asyncOperationProgressViewer && _asyncOperationProgressViewer->IsLoading(); }

	/// The player has come to one of the main scenes.
	Event<SceneType> OnCurrentSceneTypeUpdate;
	Ref<PrimarySceneRoot> ActivePrimarySceneRoot;
	/// Where the player is: overlays and backgrounds don't count.
	SceneType CurrentSceneType = SceneType::None;
	/// For developers who start a fight without its scene.
	bool IsTestCombatScene = false;

private:
	void OnLoadSceneComplete(SceneType sceneType);
	void OnInitSceneRoot(SceneRoot &root);
	/// Makes it the scene that the player is in: all others are left.
	void Enter(SceneRoot &root);
	void NotifyCurrentSceneType(SceneType sceneType);

	std::map<SceneType, Ref<SceneRoot>> _notDestructibleSceneRoots, _loadedAdditiveSceneRoots;
	std::set<SceneType> _isLoading;
	/// Those of them that a restart has overtaken: they are unloaded as they arrive.
	std::set<SceneType> _abandonedLoads;
	Ref<IAsyncOperationProgressViewer> _asyncOperationProgressViewer;
	bool _startFromLauncher = false, _resetPrimarySceneRoot = false;
};

class TavroSceneExtensions {
public:
	/// Of the first root object that has one.
	static Ref<SceneRoot> GetFirstSceneRoot(const Scene *scene);
	static bool IsRootGameObject(const Object &object) { return Scene::IsRoot(object); }
};

} // namespace Tavro
