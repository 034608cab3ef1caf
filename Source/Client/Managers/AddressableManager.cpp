#include "AddressableManager.h"

#include "Client/Managers/ResourceObject.h"
#include "Engine/Objects/World.h"
#include "Engine/Scenes/Scene.h"
#include "Engine/Time/Tween.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroString.h"
#include "Utils/Text.h"

#include <algorithm>

namespace Tavro {

static void ResetPlace(Object &object)
{
	object.SetLocalScale({1, 1, 1});
	object.SetLocalPosition({});
	object.SetLocalRotation({});
}

/// The parent of the pools' free instances.
static Object &AddressableResourcePark()
{
	static Ref<Object> lot;
	if(!lot) {
		lot = Object::Make("[MS] AddressableResourcePark");
		Scene::Persist(*lot);
	}
	return *lot;
}

std::string AddressableManager::GetAddressableHandleId(const std::string &key)
{
	static uint32_t count = 0;
	return key + "_cid" + std::to_string(++count);
}

// ---- Assets

bool AddressableManager::Load(std::string_view untrimmed, const std::string &handleId, OnAsset onComplete, bool handleOnFailed)
{
	const std::string key(Trimmed(untrimmed));
	if(key.empty())
		return false;
	if(const auto loaded = _loadedAssets.find(key); loaded != _loadedAssets.end()) {
		onComplete(key, handleId, Asset(loaded->second));
		return true;
	}
	// The caller that starts the load decides whether a failure is reported; later callers are always notified.
	const bool isFirst = _loadingKeys.insert(key).second;
	_loadCompleteCallbacks[key].push_back([=](const Asset &asset) {
		if(asset || handleOnFailed || !isFirst)
			onComplete(key, handleId, asset);
	});
	if(isFirst)
		Assets::Get().Load(key, {this, [this, key](const Asset &asset) { OnLoaded(key, asset); }});
	return true;
}

void AddressableManager::OnLoaded(const std::string &key, const Asset &asset)
{
	_loadingKeys.erase(key);
	if(asset)
		_loadedAssets.emplace(key, asset);
	else
		TavroLog::LogError("Failed to load an asset <" + key + ">");
	const auto waiting = _loadCompleteCallbacks.extract(key);
	if(waiting)
		for(const auto &callback : waiting.mapped())
			World::Guard(key.c_str(), [&] { callback(asset); });
}

AddressableManager::Asset AddressableManager::Find(std::string_view untrimmed) const
{
	const std::string key(Trimmed(untrimmed));
	const auto found = _loadedAssets.find(key);
	if(found != _loadedAssets.end())
		return found->second;
	if(!key.empty())
		TavroLog::LogError("The asset <" + key + "> isn't loaded.");
	return nullptr;
}

void AddressableManager::Release(std::string_view untrimmed)
{
	const std::string key(Trimmed(untrimmed));
	if(const auto pool = _resourcePools.extract(key))
		for(const auto *instances : {&pool.mapped().Used, &pool.mapped().Free})
			for(const Ref<Object> &instance : *instances)
				instance.If([](Object &object) { object.Destroy(); });
	if(const auto loaded = _loadedAssets.extract(key))
		Assets::Get().Release(loaded.mapped());
}

void AddressableManager::Release(const std::vector<std::string> &keys)
{
	for(const std::string &key : keys)
		Release(key);
}

void AddressableManager::ReleaseIf(const std::function<bool(const std::string &, const Asset &)> &isUnwanted)
{
	std::vector<std::string> keys;
	for(const auto &[key, asset] : _loadedAssets)
		if(isUnwanted(key, asset))
			keys.push_back(key);
	Release(keys);
}

void AddressableManager::ReleaseAll(std::string_view untrimmed)
{
	const std::string prefix(Trimmed(untrimmed));
	const auto isSame = [](char a, char b) { return ToLower(a) == ToLower(b); };
	if(!prefix.empty())
		ReleaseIf([&](const std::string &key, const Asset &) {
			return key.size() >= prefix.size() &&
			       std::ranges::equal(prefix, std::string_view(key).substr(0, prefix.size()), isSame);
		});
}

void AddressableManager::DontReleaseOnDispose(const std::string &key)
{
	if(!key.empty())
		_dontReleaseOnDispose.insert(key);
}

void AddressableManager::Dispose()
{
	ReleaseIf([this](const std::string &key, const Asset &) { return !_dontReleaseOnDispose.contains(key); });
	_loadedAssets.clear();
}

std::vector<std::string> AddressableManager::CollectLoadedAssetsKeys() const
{
	std::vector<std::string> keys;
	for(const auto &[key, asset] : _loadedAssets)
		keys.push_back(key);
	return keys;
}

// ---- Instances

std::string AddressableManager::Instantiate(std::string_view untrimmed, Ref<Object> parent, bool initTransform,
                                            OnInstance onComplete, bool handleOnFailed)
{
	const std::string key(Trimmed(untrimmed));
	if(key.empty())
		return {};
	const std::string handleId = GetAddressableHandleId(key);
	Assets::Get().Instantiate(key, parent.Get(), {this, [=](Ref<Object> made) {
		                                              if(!made)
			                                              TavroLog::LogError("Failed to instantiate an asset <" + key + ">");
		                                              else if(initTransform)
			                                              ResetPlace(*made);
		                                              if(made || handleOnFailed)
			                                              onComplete(key, handleId, made);
	                                              }});
	return handleId;
}

std::string AddressableManager::InstantiatePool(std::string_view untrimmed, int prePoolCount, Ref<Object> parent,
                                                bool initTransform, OnInstance onComplete, bool handleOnFailed)
{
	if(untrimmed.empty())
		return {};
	const std::string key(Trimmed(untrimmed));
	const std::string handleId = GetAddressableHandleId(key);
	const auto handOut = [=, this](const std::string &, const std::string &, const Asset &asset) {
		if(!std::dynamic_pointer_cast<Object>(asset))
			return TavroLog::LogError("There is no asset : " + key);
		// The caller may have been destroyed during the load; its instance would stay in view with nobody to release it.
		if(onComplete.IsDropped())
			return;
		const Ref<Object> instance = TakeFromPool(key, prePoolCount, TavroUtil::IsFakeNull(parent) ? nullptr : parent);
		if(initTransform)
			ResetPlace(*instance);
		instance->SetActive(true);
		onComplete(key, handleId, instance);
	};
	if(!Load(key, handleId, {this, handOut}, handleOnFailed))
		TavroLog::LogError("Load failed : " + key + " / " + handleId);
	return handleId;
}

Ref<Object> AddressableManager::TakeFromPool(const std::string &key, int prePoolCount, Ref<Object> parent)
{
	AddressableResourcePool &pool = _resourcePools[key];
	const auto original = std::static_pointer_cast<Object>(_loadedAssets.at(key));
	const auto make = [&](Object *under) {
		Object &made = original->Clone(under);
		ResourceObject &pooled = made.Require<ResourceObject>();
		pooled.Key = key;
		pooled.IsAddressable = true;
		pooled.DestroyCallback = {this, [this, key](Object &instance) { OnDestroyResourceObject(key, instance); }};
		return Ref<Object>(made);
	};
	// A single instance is made where it is wanted, not parked first.
	while(prePoolCount > 1 && pool.Free.size() + pool.Used.size() < size_t(prePoolCount)) {
		const Ref<Object> spare = make(&AddressableResourcePark());
		spare->SetActive(false);
		pool.Free.insert(pool.Free.begin(), spare);
	}
	Ref<Object> instance;
	while(!instance && !pool.Free.empty()) {
		instance = pool.Free.back();
		pool.Free.pop_back();
	}
	if(!instance)
		instance = make(parent ? parent.Get() : &AddressableResourcePark());
	else if(parent)
		instance->SetParent(parent.Get());
	std::erase_if(pool.Used, [](const Ref<Object> &one) { return !one; });
	pool.Used.push_back(instance);
	return instance;
}

void AddressableManager::Preload(std::string_view key, int count)
{
	InstantiatePool(key, count, {}, true,
	                {this, [this](const std::string &, const std::string &, Ref<Object> made) { Destroy(made); }});
}

void AddressableManager::Destroy(Ref<Object> instance)
{
	if(!instance || GiveBack(instance))
		return;
	instance->SetActive(false);
	instance->Destroy();
}

bool AddressableManager::GiveBack(Ref<Object> instance)
{
	if(!instance)
		return false;
	const Ref<ResourceObject> pooled = instance->Get<ResourceObject>();
	const bool isPooled = pooled && pooled->IsAddressable;
	if(!isPooled && !Assets::Get().ReleaseInstance(*instance))
		return false;
	instance->SetActive(false);
	if(isPooled)
		AddToResourcePark(pooled->Key, *instance);
	return true;
}

void AddressableManager::AddToResourcePark(const std::string &key, Object &instance)
{
	const auto pool = _resourcePools.find(key);
	if(pool == _resourcePools.end())
		return instance.Destroy();
	// An instance that is released twice is pooled only once.
	if(!std::erase(pool->second.Used, Ref<Object>(instance)))
		return;
	instance.SetParent(&AddressableResourcePark());
	pool->second.Free.push_back(instance);
}

void AddressableManager::DestroyAfter(Ref<Object> instance, float delay)
{
	if(instance)
		Tween::Call(*instance, delay, {this, [this, instance] { Destroy(instance); }});
}

/// The asset is released with the last instance of its pool.
void AddressableManager::OnDestroyResourceObject(const std::string &key, const Object &instance)
{
	const auto pool = _resourcePools.find(key);
	if(pool == _resourcePools.end())
		return;
	for(auto *instances : {&pool->second.Free, &pool->second.Used})
		std::erase_if(*instances, [&](const Ref<Object> &one) { return !one || one.Get() == &instance; });
	if(pool->second.Free.empty() && pool->second.Used.empty())
		Release(key);
}

std::string AddressableManager::GetPoolInfo(std::string_view key) const
{
	const auto pool = _resourcePools.find(key);
	if(pool == _resourcePools.end())
		return {};
	const size_t used = pool->second.Used.size();
	return TavroString::Format("{0} - using : {1} / total : {2}", key, used, used + pool->second.Free.size());
}

} // namespace Tavro
