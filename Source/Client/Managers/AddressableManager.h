#pragma once

#include "Client/Managers/ResourcePools.h"
#include "Engine/Assets/Assets.h"
#include "Utils/Singleton.h"

#include <set>

namespace Tavro {

/// Loads what the game names by a key: models, effects, timelines, sounds, atlases. A loaded asset is delivered synchronously,
/// any other some frames later; concurrent requests share one load.
///
/// Use `InstantiatePool` for short-lived objects: a released instance is deactivated and reused.
class AddressableManager : public Singleton<AddressableManager>, public Mortal {
public:
	using Asset = Assets::Asset;
	/// The key, the handle of the request, and what came; null for a failure that the caller wants to hear of.
	using OnAsset = Callback<const std::string &, const std::string &, const Asset &>;
	using OnInstance = Callback<const std::string &, const std::string &, Ref<Object>>;

	/// False only without a key. `handleOnFailed`: a failure calls back too.
	bool Load(std::string_view key, const std::string &handleId = "", OnAsset onComplete = {}, bool handleOnFailed = false);
	/// Null (and logged) when it is not loaded; null when it is of another class.
	template <class T> std::shared_ptr<T> Get(std::string_view key) const { return std::dynamic_pointer_cast<T>(Find(key)); }
	bool IsLoaded(std::string_view key) const { return _loadedAssets.contains(key); }
	bool IsLoading(std::string_view key) const { return _loadingKeys.contains(key); }
	int LoadingAssetCount() const { return int(_loadingKeys.size()); }
	bool IsLoadingAsset() const { return !_loadingKeys.empty(); }

	/// A copy of its own, under the parent. These two give the handle that the callback names, empty without a key.
	std::string Instantiate(std::string_view key, Ref<Object> parent = {}, bool initTransform = true, OnInstance onComplete = {},
	                        bool handleOnFailed = false);
	/// Takes an instance from the pool, which is filled to at least `prePoolCount`. Without a parent it outlives all scenes.
	/// Failures are only logged.
	std::string InstantiatePool(std::string_view key, int prePoolCount, Ref<Object> parent, bool initTransform,
	                            OnInstance onComplete, bool handleOnFailed = false);
	void Preload(std::string_view key, int count = 1);
	/// Releases an instance: to its pool, to the loader, or else by destroying it.
	void Destroy(Ref<Object> instance);
	/// Like `Destroy`, but returns false and does nothing for an object that this manager did not create.
	bool GiveBack(Ref<Object> instance);
	void DestroyAfter(Ref<Object> instance, float delay);

	/// Releases the asset with its pool and all its instances.
	void Release(std::string_view key);
	void Release(const std::vector<std::string> &keys);
	/// Releases all assets whose keys have this prefix, ignoring case.
	void ReleaseAll(std::string_view prefix);
	/// All of exactly this class.
	template <class T> void ReleaseAll()
	{
		ReleaseIf([](const std::string &, const Asset &asset) {
			const auto *kept = asset.get();
			return kept && typeid(*kept) == typeid(T);
		});
	}
	void DontReleaseOnDispose(const std::string &key);
	void ReleaseOnDispose(const std::string &key) { _dontReleaseOnDispose.erase(key); }
	/// Forgets everything; what is marked stays in memory for who still uses it.
	void Dispose();
	std::vector<std::string> CollectLoadedAssetsKeys() const;
	/// The pool's free and total counts, for developers.
	std::string GetPoolInfo(std::string_view key) const { return _resourcePools.GetInfo(key); }

private:
	static std::string GetAddressableHandleId(const std::string &key);
	Asset Find(std::string_view key) const;
	void OnLoaded(const std::string &key, const Asset &asset);
	void ReleaseIf(const std::function<bool(const std::string &, const Asset &)> &isUnwanted);

	/// An asset is released with the last instance of its pool.
	ResourcePools _resourcePools{{this, [this](const std::string &key) { Release(key); }}};
	std::map<std::string, Asset, std::less<>> _loadedAssets;
	std::set<std::string, std::less<>> _loadingKeys, _dontReleaseOnDispose;
	std::map<std::string, std::vector<std::function<void(const Asset &)>>> _loadCompleteCallbacks;
};

} // namespace Tavro
