#include "ResourceManager.h"

#include "Client/Managers/ResourceObject.h"
#include "Engine/Templates/Template.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(ResourceManager, Component)

Ref<Object> ResourceManager::Instantiate(const std::string &path, bool pooled, Ref<Object> parent, int prePoolCount)
{
	if(pooled && prePoolCount > 1 && !_parked.contains(path))
		for(int i = 0; i < prePoolCount; ++i)
			Destroy(MakeInstance(path, true, parent));
	if(pooled)
		for(std::vector<Ref<Object>> &parked = _parked[path]; !parked.empty();) {
			Ref<Object> instance = parked.back();
			parked.pop_back();
			if(!instance)
				continue;
			instance->SetParent(parent.Get());
			instance->SetActive(true);
			return instance;
		}
	return MakeInstance(path, pooled, parent);
}

Ref<Object> ResourceManager::MakeInstance(const std::string &path, bool pooled, Ref<Object> parent)
{
	Ref<Object> made = Template::Make(path, parent.Get());
	if(!made)
		World::Warn("There is no prefab : " + path);
	else if(pooled)
		made->Add<ResourceObject>().Key = path;
	return made;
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

void ResourceManager::Destroy(Ref<Object> instance)
{
	if(!instance)
		return;
	instance->SetActive(false);
	if(IsPooledObject(*instance) && IsLoaded())
		Instance()->StoreInResourcePark(*instance);
	else
		instance->DestroyNow();
}

void ResourceManager::StoreInResourcePark(Object &instance)
{
	instance.SetActive(false);
	if(!IsPooledObject(instance))
		return;
	AddToResourcePark(instance);
	std::vector<Ref<Object>> &parked = _parked[instance.Get<ResourceObject>()->Key];
	if(std::ranges::find(parked, Ref<Object>(instance)) == parked.end())
		parked.push_back(instance);
}

void ResourceManager::AddToResourcePark(Object &instance)
{
	if(!_resourcePark)
		_resourcePark = Object::Make("ResourcePark", &Owner());
	instance.SetParent(_resourcePark.Get());
}

void ResourceManager::DestroyAfter(Ref<Object> instance, float delay)
{
	if(instance)
		Tween::Call(*instance, delay, {instance.Get(), [instance] { Destroy(instance); }});
}

bool ResourceManager::IsPooledObject(const Object &object)
{
	const Ref<ResourceObject> pooled = object.Get<ResourceObject>();
	return pooled && !pooled->IsAddressable;
}

void ResourceManager::ClearPool()
{
	for(const auto &[path, parked] : std::exchange(_parked, {}))
		for(const Ref<Object> &instance : parked)
			instance.If([](Object &object) { object.DestroyNow(); });
}

} // namespace Tavro
