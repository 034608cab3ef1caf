#pragma once

#include "Engine/Assets/Catalogue.h"
#include "Engine/Device/Facility.h"
#include "Utils/Callback.h"

#include <deque>
#include <functional>

namespace Tavro {

class Object;

/// Loads what the catalogue names: templates of objects, sounds, atlases, settings. What is loaded is shared and
/// counted; it is dropped when everybody who asked for it has released it.
class Assets : public Facility<Assets> {
public:
	/// An asset is anything that can be gone; its class is its type.
	using Asset = std::shared_ptr<Mortal>;
	/// Makes the asset of one kind. What it throws is logged, and the load fails.
	using Maker = std::function<Asset(const AssetEntry &)>;

	Assets();
	explicit Assets(const std::filesystem::path &content);

	Tavro::Catalogue Catalogue;
	/// Says how assets of a kind are made, for all loaders of the process.
	static bool Register(const std::string &kind, Maker maker);

	/// Loads in a later `Update`; the callback gets null when that fails.
	void Load(std::string key, Callback<Asset> done);
	/// Loads inside the call, as files of the package are. Null when there is no such asset.
	Asset LoadNow(const std::string &key);
	/// Gives one `Load` back. False when it was not loaded here.
	bool Release(const Asset &asset);

	/// Loads a template and makes an object from it under `parent`, or in the active scene.
	void Instantiate(std::string key, Object *parent, Callback<std::shared_ptr<Object>> done);
	/// Destroys an object that `Instantiate` made, and releases its template. False for any other object.
	bool ReleaseInstance(Object &object);

	/// Loads that have not ended.
	std::size_t LoadingCount() const { return _waiting.size(); }
	/// Once a frame. Goes on with loading for a few milliseconds, by one asset at least.
	void Update();

private:
	struct Loaded {
		Asset asset;
		int uses = 0;
	};
	struct Instance {
		std::weak_ptr<Object> object;
		Asset made;
	};
	struct Request {
		std::string key;
		Callback<Asset> done;
	};
	std::map<std::string, Loaded, std::less<>> _loaded;
	std::deque<Request> _waiting;
	std::vector<Instance> _instances;
};

} // namespace Tavro
