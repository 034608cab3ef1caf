#include "AddressableManager.h"

#include "Engine/Objects/World.h"
#include "Engine/Time/Tween.h"
#include "Utils/TavroLog.h"
#include "Utils/Text.h"

#include <algorithm>

namespace Tavro {

static void ResetPlace(Object &object)
{
	object.SetLocalScale({1, 1, 1});
	object.SetLocalPosition({});
	object.SetLocalRotation({});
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
	_resourcePools.Destroy(key);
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
		const auto original = std::dynamic_pointer_cast<Object>(asset);
		if(!original)
			return TavroLog::LogError("There is no asset : " + key);
		// The caller may have been destroyed during the load; its instance would stay in view with nobody to release it.
		if(onComplete.IsDropped())
			return;
		const Ref<Object> instance = _resourcePools.Take(key, parent ? parent.Get() : &ResourcePools::Park(), prePoolCount,
		                                                 [&](Object *under) { return Ref<Object>(original->Clone(under)); });
		if(initTransform)
			ResetPlace(*instance);
		instance->SetActive(true);
		onComplete(key, handleId, instance);
	};
	if(!Load(key, handleId, {this, handOut}, handleOnFailed))
		TavroLog::LogError("Load failed : " + key + " / " + handleId);
	return handleId;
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
	if(_resourcePools.GiveBack(*instance))
		return true;
	if(!Assets::Get().ReleaseInstance(*instance))
		return false;
	instance->SetActive(false);
	return true;
}

void AddressableManager::DestroyAfter(Ref<Object> instance, float delay)
{
	if(instance)
		Tween::Call(*instance, delay, {this, [this, instance] { Destroy(instance); }});
}

} // namespace Tavro
