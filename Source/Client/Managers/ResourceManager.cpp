#include "ResourceManager.h"

#include "Engine/Templates/Template.h"

namespace Tavro {

DESCRIBE(ResourceManager, Component)

Ref<Object> ResourceManager::Instantiate(const std::string &path, bool pooled, Ref<Object> parent, int prePoolCount)
{
	const auto make = [&](Object *under) {
		const Ref<Object> made = Template::Make(path, under);
		if(!made)
			World::Warn("There is no prefab : " + path);
		return made;
	};
	if(!pooled)
		return make(parent.Get());
	const Ref<Object> instance = _prefabPools.Take(path, parent.Get(), prePoolCount, make);
	instance.If([](Object &object) { object.SetActive(true); });
	return instance;
}

Assets::Asset ResourceManager::Load(const std::string &assetPath, bool addToPool)
{
	if(const auto cached = _resourceCache.find(assetPath); cached != _resourceCache.end())
		return cached->second;
	const Assets::Asset asset = Assets::Get().LoadNow(assetPath);
	if(addToPool && asset)
		AddCache(assetPath, asset);
	return asset;
}

void ResourceManager::LoadAsync(const std::string &assetPath, Callback<const Assets::Asset &> callback)
{
	if(const auto cached = _resourceCache.find(assetPath); cached != _resourceCache.end())
		return callback(cached->second);
	Assets::Get().Load(assetPath, {this, [=, this](const Assets::Asset &asset) {
		                               if(asset)
			                               AddCache(assetPath, asset);
		                               callback(asset);
	                               }});
}

void ResourceManager::ClearCache()
{
	for(const auto &[path, asset] : std::exchange(_resourceCache, {}))
		Assets::Get().Release(asset);
}

void ResourceManager::UnloadAll()
{
	ClearCache();
	ClearPool();
}

void ResourceManager::OnPreReload()
{
	Tween::Cancel(*this);
	ClearPool();
}

void ResourceManager::Destroy(Ref<Object> instance)
{
	if(!instance)
		return;
	const Ref<ResourceManager> manager = IsLoaded() ? Instance() : nullptr;
	if(manager && manager->_prefabPools.GiveBack(*instance))
		return;
	instance->SetActive(false);
	instance->DestroyNow();
}

void ResourceManager::StoreInResourcePark(Object &instance)
{
	instance.SetActive(false);
	_prefabPools.GiveBack(instance);
}

void ResourceManager::DestroyAfter(Ref<Object> instance, float delay)
{
	if(instance)
		Tween::Call(*instance, delay, {instance.Get(), [instance] { Destroy(instance); }});
}

bool ResourceManager::IsPooledObject(const Object &object)
{
	const Ref<ResourceManager> manager = IsLoaded() ? Instance() : nullptr;
	return manager && manager->_prefabPools.Contains(object);
}

} // namespace Tavro
