#pragma once

#include "Engine/Objects/Object.h"

#include <map>

namespace Tavro {

/// Instances that are shown again and again, pooled by the key or path that they are made from. One that is given back waits,
/// inactive, under an object that outlives all scenes; the last one given back is the first to go out.
class ResourcePools : public Mortal {
public:
	/// Makes an instance under the parent; none when it can't.
	using Source = std::function<Ref<Object>(Object *parent)>;

	/// `onEmptied` receives the key of a pool whose last instance was destroyed.
	explicit ResourcePools(Callback<const std::string &> onEmptied = {}) : _onEmptied(std::move(onEmptied)) {}

	/// The parent of all free instances.
	static Object &Park();

	/// Takes an instance out of the pool, which first is filled to `count`, or makes one. The caller activates it.
	Ref<Object> Take(const std::string &key, Object *parent, int count, const Source &make);
	/// Deactivates the instance and returns it to its pool, only once even if called twice. False for one that is in none.
	bool GiveBack(Object &instance);
	bool Contains(const Object &instance) { return FindPool(instance); }
	/// Destroys the pool and all its instances.
	void Destroy(std::string_view key);
	/// Destroys the free instances of all pools at once.
	void DestroyFree();
	/// The counts of the pool, for developers; empty without one.
	std::string GetInfo(std::string_view key) const;

private:
	struct Pool {
		std::vector<Ref<Object>> Free, Used;
	};

	Pool *FindPool(const Object &instance);
	void OnDestroyed(const std::string &key, const Object &instance);

	std::map<std::string, Pool, std::less<>> _pools;
	Callback<const std::string &> _onEmptied;
};

} // namespace Tavro
