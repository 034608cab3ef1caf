/*
 * Maps scene types to build indices and takes each requested scene from loading to being the
 * current one. LoadScene enters a scene again that is already there, or starts a load whose
 * completion runs through OnLoadSceneComplete, OnInitSceneRoot and Enter, and then tells
 * listeners. The set of pending loads suppresses duplicate requests, and a second set marks those
 * whose scenes are to be unloaded on arrival. Roots are remembered by scene type in two lists, one
 * for additive scenes and one for those that outlive their scene.
 */
#include "TavroSceneManager.h"

#include "Client/Managers/AddressableManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/UIManager.h"
#include "Engine/Audio/AudioClip.h"
#include "Utils/PlatformLog.h"

#include <algorithm>

namespace Tavro {

/// The scenes that have a file, in the order of their build indices.
constexpr SceneType BuildOrder[] = {SceneType::Launcher,
                                    SceneType::Login,
                                    SceneType::Lobby,
                                    SceneType::Character,
                                    SceneType::World,
                                    SceneType::Combat,
                                    SceneType::Gnb,
                                    SceneType::Loading,
                                    SceneType::CharacterSelect,
                                    SceneType::CharacterCreate,
                                    SceneType::Connect,
                                    SceneType::PopupEnvironment,
                                    SceneType::CombatBgPlain,
                                    SceneType::CombatBgFortress,
                                    SceneType::CombatBgRuin,
                                    SceneType::ClassTransferring,
                                    SceneType::StaffRoll,
                                    SceneType::WorldBoss,
                                    SceneType::CombatBgWorldBossCave,
                                    SceneType::CombatBgRiftPlain,
                                    SceneType::CombatBgArena,
                                    SceneType::Arena};

static std::string SceneName(SceneType sceneType)
{
	return NamesOf<SceneType>().NameOf(int(sceneType));
}

void TavroSceneManager::Init()
{
	std::vector<std::string> names;
	// Scene gets the names in the order of the table, so a position in the table and a build index
	// mean the same scene.
	std::ranges::transform(BuildOrder, std::back_inserter(names), SceneName);
	Scene::SetBuildOrder(std::move(names));
}

int TavroSceneManager::GetSceneBuildIndex(SceneType sceneType)
{
	// The search yields a pointer into the table, and its distance from the start is the index:
	// Launcher gives 0, Lobby gives 2. A type that is not in the table ends at the end pointer and
	// gives -1.
	const auto *found = std::ranges::find(BuildOrder, sceneType);
	return found == std::end(BuildOrder) ? -1 : int(found - BuildOrder);
}

SceneType TavroSceneManager::GetSceneType(int buildIndex)
{
	// Both bounds are checked before the table is read, so the -1 of GetSceneBuildIndex comes back
	// as None.
	return buildIndex >= 0 && buildIndex < int(std::size(BuildOrder)) ? BuildOrder[buildIndex] : SceneType::None;
}

SceneType TavroSceneManager::GetBgSceneType(GameData::AreaType areaType)
{
	switch(areaType) {
	case GameData::Area_Fortress:
		return SceneType::CombatBgFortress;
	case GameData::Area_Canyon:
		return SceneType::CombatBgCanyon;
	case GameData::Area_Ruin:
		return SceneType::CombatBgRuin;
	case GameData::Area_Volcano:
		return SceneType::CombatBgVolcano;
	case GameData::Area_WorldBossCave:
		return SceneType::CombatBgWorldBossCave;
	case GameData::Area_RiftPlain:
		return SceneType::CombatBgRiftPlain;
	default:
		// An area without a case of its own is fought on the plain, so callers always get a
		// background.
		return SceneType::CombatBgPlain;
	}
}

std::string TavroSceneManager::GetSceneKey(SceneType sceneType)
{
	return "Scene." + SceneName(sceneType);
}

Ref<SceneRoot> TavroSceneManager::GetSceneRoot(SceneType sceneType) const
{
	const int buildIndex = GetSceneBuildIndex(sceneType);
	// The index is tested first, so Scene::Find is not asked for -1.
	return buildIndex < 0 ? nullptr : TavroSceneExtensions::GetFirstSceneRoot(Scene::Find(buildIndex));
}

Ref<SceneRoot> TavroSceneExtensions::GetFirstSceneRoot(const Scene *scene)
{
	// GetSceneRoot passes on the result of Scene::Find unchecked, so a null scene has to be
	// accepted here and gives an empty reference.
	if(scene)
		for(const auto &root : scene->Roots())
			if(auto found = root->Get<SceneRoot>())
				return found;
	return {};
}

bool TavroSceneManager::IsBaseCombatScene() const
{
	// The test flag counts only as long as no primary root is active; after that the current scene
	// type decides alone.
	return CurrentSceneType == SceneType::Combat || (IsTestCombatScene && !ActivePrimarySceneRoot);
}

bool TavroSceneManager::IsAnyCombatScene() const
{
	return IsBaseCombatScene() || CurrentSceneType == SceneType::WorldBoss || CurrentSceneType == SceneType::Arena;
}

bool TavroSceneManager::IsLoadingFight() const
{
	// An abandoned load stays in this set until it arrives, so it still counts as loading.
	return _isLoading.contains(SceneType::Combat) || _isLoading.contains(SceneType::WorldBoss) ||
	       _isLoading.contains(SceneType::Arena);
}

void TavroSceneManager::LoadScene(SceneType sceneType, Scene::LoadMode loadMode, bool showProgressViewer)
{
	// A root that outlives its scene blocks further requests for its type: it is neither loaded
	// nor entered again until DestroySceneRootForce takes it off the list.
	if(_notDestructibleSceneRoots.contains(sceneType))
		return;
	if(auto additive = _loadedAdditiveSceneRoots.find(sceneType);
	   loadMode == Scene::Additive && additive != _loadedAdditiveSceneRoots.end()) {
		// No load is started here, so OnLoadSceneComplete will not run, and the listeners have to
		// be told directly.
		Enter(*additive->second);
		AddressableManager::Instance().ReleaseAll<AudioClip>();
		return NotifyCurrentSceneType(sceneType);
	}
	// ResetPrimarySceneRoot switches this shortcut off, so that the same scene is really loaded
	// anew. Otherwise a request for the current primary scene just enters it again.
	if(loadMode == Scene::Single && !_resetPrimarySceneRoot && ActivePrimarySceneRoot &&
	   ActivePrimarySceneRoot->SceneType() == sceneType) {
		Enter(*ActivePrimarySceneRoot);
		return NotifyCurrentSceneType(sceneType);
	}

	// This has to come before the test for a pending load. If a restart abandoned a load and the
	// scene is now requested again, the test below returns early, and the load already under way
	// must then be set up on arrival instead of unloaded.
	_abandonedLoads.erase(sceneType);
	if(!_isLoading.insert(sceneType).second)
		return;
	const int buildIndex = GetSceneBuildIndex(sceneType);
	if(buildIndex < 0)
		return TavroLog::LogError("Wrong sceneBuildIndex : {0} / {1}", SceneName(sceneType), buildIndex);
	auto operation = Scene::Load(buildIndex, loadMode);
	if(!operation) {
		// Without this, later requests would be taken for duplicates of the failed one.
		_isLoading.erase(sceneType);
		return WritePlatformLog(LogChannel::Error, "OnLoadSceneFailed : " + SceneName(sceneType));
	}
	operation->OnComplete({this, [this, sceneType] { OnLoadSceneComplete(sceneType); }});
	if(showProgressViewer)
		_asyncOperationProgressViewer.If([&](IAsyncOperationProgressViewer &viewer) {
			viewer.BindAsyncOperation(operation, loadMode == Scene::Single ? 60 : 20);
			viewer.Show();
		});
}

void TavroSceneManager::OnLoadSceneComplete(SceneType sceneType)
{
	// Taken off before the root is set up, so a request for the same scene made during the set-up
	// is not dropped as a duplicate.
	_isLoading.erase(sceneType);
	// Erasing returns 1 if the load was abandoned. Its scene then goes at once, without set-up or
	// notification.
	if(_abandonedLoads.erase(sceneType))
		return UnLoadScene(sceneType);
	GetSceneRoot(sceneType).If([this](SceneRoot &root) { OnInitSceneRoot(root); });
	NotifyCurrentSceneType(sceneType);
}

void TavroSceneManager::OnInitSceneRoot(SceneRoot &root)
{
	const SceneType sceneType = root.SceneType();
	// Set before Init, so the set-up already sees the new scene as the current one. Assistance
	// scenes leave the type alone.
	if(!root.IsAssistanceScene())
		CurrentSceneType = sceneType;
	root.Init();
	if(root.IsPrimaryScene()) {
		// The requested reload has arrived. The active primary root is replaced before Enter,
		// because Enter switches that root on or off by comparing it with the one entered.
		_resetPrimarySceneRoot = false;
		ActivePrimarySceneRoot = dynamic_cast<PrimarySceneRoot *>(&root);
		Enter(root);
	}
	else if(!root.IsAssistanceScene()) {
		// Its set-up has entered it already; this leaves the other scenes.
		Enter(root);
		// The other additive scenes are unloaded before this root joins the list; in the reverse
		// order it would be unloaded along with them.
		if(auto *additive = dynamic_cast<AdditiveSceneRoot *>(&root); additive && additive->UnloadOtherAdditiveSceneRoot())
			UnloadAllAdditiveScenes();
		_loadedAdditiveSceneRoots.emplace(sceneType, root);
	}
	if(root.DontDestroyOnLoad()) {
		Scene::Persist(root.Owner());
		_notDestructibleSceneRoots.emplace(sceneType, root);
	}
}

void TavroSceneManager::Enter(SceneRoot &root)
{
	CurrentSceneType = root.SceneType();
	UIManager::Instance().If([&](UIManager &ui) { ui.RefreshSceneTree(root); });
	// The loop runs over a copy, so a root may take itself off the list while it is being
	// switched. The entered root is switched on, the others off.
	for(const auto &[sceneType, additive] : std::map(_loadedAdditiveSceneRoots))
		additive.If([&](SceneRoot &present) { present.ActiveScene(&present == &root); });
	ActivePrimarySceneRoot.If([&](PrimarySceneRoot &primary) { primary.ActiveScene(&primary == &root); });
}

void TavroSceneManager::NotifyCurrentSceneType(SceneType sceneType)
{
	// Only these six types raise the event and reach the guide; a change to another type passes
	// silently.
	switch(sceneType) {
	case SceneType::CharacterSelect:
	case SceneType::CharacterCreate:
	case SceneType::Lobby:
	case SceneType::Character:
	case SceneType::World:
	case SceneType::Combat:
		OnCurrentSceneTypeUpdate(sceneType);
		GuideManager::Instance().DispatchGuideEvent(GuideEventType::SceneChange, {SceneName(sceneType)});
		break;
	default:
		break;
	}
}

void TavroSceneManager::UnLoadScene(SceneType sceneType)
{
	// Only the scene is unloaded here. The lists of roots stay as they are, and
	// UnloadAdditiveScene is there for a root to take itself off.
	if(const int buildIndex = GetSceneBuildIndex(sceneType); buildIndex >= 0)
		Scene::Unload(buildIndex);
	else
		TavroLog::LogError("OnUnloadSceneFailed : {0}", SceneName(sceneType));
}

void TavroSceneManager::UnloadAllAdditiveScenes()
{
	// The member is emptied first and the loop owns the old list, so roots that erase themselves
	// while being unloaded cannot disturb it.
	for(const auto &[sceneType, root] : std::exchange(_loadedAdditiveSceneRoots, {}))
		UnLoadScene(sceneType);
}

void TavroSceneManager::DestroySceneRootForce(SceneType sceneType)
{
	// The entry leaves the list before the object is destroyed, which also lets LoadScene accept
	// this type again. Pending loads are abandoned below even if there was no such root.
	if(auto kept = _notDestructibleSceneRoots.extract(sceneType))
		kept.mapped().If([](SceneRoot &root) { root.Owner().DestroyNow(); });
	// On a restart, all pending loads are abandoned unless they are requested again.
	_abandonedLoads = _isLoading;
}

void TavroSceneManager::ResetPrimarySceneRoot()
{
	// Stays set until the next primary root is set up, so LoadScene does not mistake the old root
	// for the wanted scene.
	_resetPrimarySceneRoot = true;
	// Its pending loads belong to the scene that is about to be replaced.
	_asyncOperationProgressViewer.If([](IAsyncOperationProgressViewer &viewer) { viewer.Hide(); });
	ActivePrimarySceneRoot.If([](PrimarySceneRoot &root) { root.ResetSceneRoot(); });
}

void TavroSceneManager::SetActiveScene(SceneType sceneType)
{
	// A type without a file or a scene that is not loaded leaves the active scene unchanged,
	// without an error.
	if(const int buildIndex = GetSceneBuildIndex(sceneType); buildIndex >= 0)
		if(Scene *scene = Scene::Find(buildIndex))
			Scene::SetActive(*scene);
}

void TavroSceneManager::SetActivePopupEnvironment(bool active)
{
	GetSceneRoot(SceneType::PopupEnvironment).If([=](SceneRoot &root) { root.ActiveScene(active); });
}

void TavroSceneManager::SetStartFromLauncher(const SceneRoot &sceneRoot)
{
	// Counts only for a launcher root that appears before a primary scene is active, so a later
	// return to the launcher changes nothing here.
	if(ActivePrimarySceneRoot || sceneRoot.SceneType() != SceneType::Launcher)
		return;
	_startFromLauncher = true;
	CurrentSceneType = SceneType::Launcher;
}

void TavroSceneManager::SetAsyncOperationProgressViewer(Ref<IAsyncOperationProgressViewer> viewer)
{
	// An empty reference does not replace the present viewer.
	if(viewer)
		_asyncOperationProgressViewer = viewer;
}

void TavroSceneManager::ShowAddressableProgressViewer(float amount, bool hideOnComplete)
{
	_asyncOperationProgressViewer.If([=](IAsyncOperationProgressViewer &viewer) {
		viewer.BindAddressableManager(amount, hideOnComplete);
		viewer.Show();
	});
}

void TavroSceneManager::EndLoadingScreen()
{
	// Without this test, the call would bring up a loading screen that is not showing.
	if(IsProgressViewerEnabled())
		ShowAddressableProgressViewer(10, true);
}

void TavroSceneManager::SetProgressViewerCallback(TavroType::FunctionNoParam onLoadComplete)
{
	// With no viewer set, the callback is dropped and never runs.
	_asyncOperationProgressViewer.If(
	    [&](IAsyncOperationProgressViewer &viewer) { viewer.SetLoadCompleteCallback(std::move(onLoadComplete)); });
}

} // namespace Tavro
