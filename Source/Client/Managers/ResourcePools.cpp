#include "ResourcePools.h"

#include "Client/Managers/ResourceObject.h"
#include "Engine/Scenes/Scene.h"
#include "Utils/TavroString.h"

#include <algorithm>

namespace Tavro {

Object &ResourcePools::Park()
{
	static Ref<Object> park;
	if(!park) {
		park = Object::Make("ResourcePark");
		Scene::Persist(*park);
	}
	return *park;
}

Ref<Object> ResourcePools::Take(const std::string &key, Object *parent, int count, const Source &make)
{
	const auto makeInstance = [&](Object *under) {
		const Ref<Object> made = make(under);
		if(made) {
			ResourceObject &pooled = made->Require<ResourceObject>();
			pooled.Key = key;
			pooled.DestroyCallback = {this, [this, key](Object &instance) { OnDestroyed(key, instance); }};
		}
		return made;
	};
	Pool &pool = _pools[key];
	// A single instance is made where it is wanted, not parked first.
	const int missing = count > 1 ? count - int(pool.Free.size() + pool.Used.size()) : 0;
	for(int i = 0; i < missing; ++i)
		if(const Ref<Object> spare = makeInstance(&Park())) {
			spare->SetActive(false);
			pool.Free.insert(pool.Free.begin(), spare);
		}
	Ref<Object> instance;
	while(!instance && !pool.Free.empty()) {
		instance = pool.Free.back();
		pool.Free.pop_back();
	}
	if(instance)
		instance->SetParent(parent);
	else
		instance = makeInstance(parent);
	std::erase_if(pool.Used, [](const Ref<Object> &one) { return !one; });
	if(instance)
		pool.Used.push_back(instance);
	return instance;
}

ResourcePools::Pool *ResourcePools::FindPool(const Object &instance)
{
	const Ref<ResourceObject> pooled = instance.Get<ResourceObject>();
	const auto found = pooled ? _pools.find(pooled->Key) : _pools.end();
	if(found == _pools.end())
		return nullptr;
	const auto isInstance = [&](const Ref<Object> &one) { return one.Get() == &instance; };
	Pool &pool = found->second;
	return std::ranges::any_of(pool.Used, isInstance) || std::ranges::any_of(pool.Free, isInstance) ? &pool : nullptr;
}

bool ResourcePools::GiveBack(Object &instance)
{
	if(!Contains(instance))
		return false;
	instance.SetActive(false);
	// Looked up again, because what is deactivated may destroy or return instances itself.
	Pool *pool = FindPool(instance);
	if(pool && std::erase(pool->Used, Ref<Object>(instance))) {
		instance.SetParent(&Park());
		pool->Free.push_back(instance);
	}
	return true;
}

void ResourcePools::Destroy(std::string_view key)
{
	const auto found = _pools.find(key);
	if(found == _pools.end())
		return;
	const Pool pool = std::move(found->second);
	_pools.erase(found);
	for(const auto *instances : {&pool.Used, &pool.Free})
		for(const Ref<Object> &instance : *instances)
			instance.If([](Object &object) { object.Destroy(); });
}

void ResourcePools::DestroyFree()
{
	std::vector<Ref<Object>> free;
	for(const auto &[key, pool] : _pools)
		free.insert(free.end(), pool.Free.begin(), pool.Free.end());
	for(const Ref<Object> &instance : free)
		instance.If([](Object &object) { object.DestroyNow(); });
}

void ResourcePools::OnDestroyed(const std::string &key, const Object &instance)
{
	const auto found = _pools.find(key);
	if(found == _pools.end())
		return;
	Pool &pool = found->second;
	for(auto *instances : {&pool.Free, &pool.Used})
		std::erase_if(*instances, [&](const Ref<Object> &one) { return !one || one.Get() == &instance; });
	if(pool.Free.empty() && pool.Used.empty())
		_onEmptied(key);
}

std::string ResourcePools::GetInfo(std::string_view key) const
{
	const auto pool = _pools.find(key);
	if(pool == _pools.end())
		return {};
	const size_t used = pool->second.Used.size();
	return TavroString::Format("{0} - using : {1} / total : {2}", key, used, used + pool->second.Free.size());
}

} // namespace Tavro
