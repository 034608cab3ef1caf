#pragma once

#include "Client/Managers/ResourcePools.h"
#include "Engine/Assets/Assets.h"
#include "Engine/Objects/MonoSingleton.h"
#include "Engine/Time/Tween.h"

namespace Tavro {

/// Instantiates templates by path: popups, cells, small effects. Pass `pooled` for short-lived ones: a released instance is
/// deactivated and reused.
class ResourceManager : public MonoSingleton<ResourceManager> {
public:
	void Describe(Description &d) override;

	/// Active, under the parent or in the active scene. None, and a line in the log, when there is no such thing. A new pool
	/// starts with `prePoolCount` copies.
	Ref<Object> Instantiate(const std::string &path, bool pooled = false, Ref<Object> parent = {}, int prePoolCount = 1);
	/// The same, when the object has a component of this class.
	template <class T> Ref<T> Instantiate(const std::string &path, bool pooled = false, Ref<Object> parent = {});
	/// Anything else of the package: settings, atlases. Whoever asks again gets the same once it is in the cache.
	Assets::Asset Load(const std::string &assetPath, bool addToPool = false);
	/// Some frames later; at once from the cache, where it stays.
	void LoadAsync(const std::string &assetPath, Callback<const Assets::Asset &> callback);
	void AddCache(const std::string &path, const Assets::Asset &asset) { _resourceCache.emplace(path, asset); }
	void ClearCache();

	/// Returns the instance to its pool, or destroys it at once.
	static void Destroy(Ref<Object> instance);
	static void DestroyAfter(Ref<Object> instance, float delay);
	/// Deactivates the instance; a pooled one returns to its pool, only once even if released twice.
	void StoreInResourcePark(Object &instance);
	static bool IsPooledObject(const Object &object);
	/// Destroys all free instances.
	void ClearPool() { _prefabPools.DestroyFree(); }
	void UnloadAll();
	void OnPreReload() override;

private:
	std::map<std::string, Assets::Asset, std::less<>> _resourceCache;
	ResourcePools _prefabPools;
};

template <class T> Ref<T> ResourceManager::Instantiate(const std::string &path, bool pooled, Ref<Object> parent)
{
	Ref<Object> made = Instantiate(path, pooled, parent);
	if(!made)
		return {};
	if(Ref<T> found = made->Get<T>())
		return found;
	made->DestroyNow();
	World::Warn("There is no component " + ClassName(typeid(T)) + " in the prefab " + path);
	return {};
}

} // namespace Tavro
