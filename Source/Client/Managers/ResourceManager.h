#pragma once

#include "Engine/Assets/Assets.h"
#include "Engine/Objects/MonoSingleton.h"
#include "Engine/Time/Tween.h"

#include <map>

namespace Tavro {

/// Makes what the game keeps under a path: popups, cells, small effects. Those that come and go all the time are asked
/// for `pooled`: given back, they wait switched off for the next one who wants one.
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

	/// Gives it back, or destroys it at once.
	static void Destroy(Ref<Object> instance);
	static void DestroyAfter(Ref<Object> instance, float delay);
	/// Deactivates it; one of a pool waits for the next who wants one. Given back twice, it waits once.
	void StoreInResourcePark(Object &instance);
	static bool IsPooledObject(const Object &object);
	/// Destroys all that wait.
	void ClearPool();
	void UnloadAll();
	void OnPreReload() override { Tween::Cancel(*this); }

private:
	Ref<Object> MakeInstance(const std::string &path, bool pooled, Ref<Object> parent);
	void AddToResourcePark(Object &instance);

	Ref<Object> _resourcePark;
	std::map<std::string, Assets::Asset, std::less<>> _resourceCache;
	std::map<std::string, std::vector<Ref<Object>>, std::less<>> _parked;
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
