#pragma once

#include "Engine/Assets/Catalogue.h"
#include "Engine/Device/Device.h"
#include "Engine/Objects/Object.h"

#include <deque>
#include <functional>

namespace Tavro {

/// Loads what the catalogue names: templates of objects, sounds, atlases, settings. Assets are shared and reference-counted: one
/// is dropped with its last `Release`.
///
/// How an asset is made depends on its kind. Classes register their own, beside themselves:
///   static const bool registered = Assets::Register("Atlas", [](const AssetEntry &entry) { ... });
/// The other attributes of a "Template" are the values of the parameters in its file.
/// Any other kind is an object with a component of that class, whose fields are filled from the entry's other attributes. It is
/// made from the template that the attribute `file` names, or else from an empty object.
class Assets : public Facility<Assets> {
public:
	/// An asset is any `Mortal`; its class is its type. Objects are loaded to be cloned.
	using Asset = std::shared_ptr<Mortal>;
	using Maker = std::function<Asset(const AssetEntry &)>;

	explicit Assets(const std::filesystem::path &content = Device::Get().ContentFolder);

	Tavro::Catalogue Catalogue;
	static bool Register(const std::string &kind, Maker maker);

	/// Loads in a later `Update`; the callback gets null when that fails.
	void Load(std::string key, Callback<Asset> done);
	/// Loads synchronously. Null when there is no such asset.
	Asset LoadNow(std::string_view key);
	/// Releases one reference. False when it was not loaded here, or is already released.
	bool Release(const Asset &asset);

	/// Loads a template and puts a copy of it under `parent`, or into the active scene. Null when there is none, or when
	/// the parent is gone by then.
	void Instantiate(std::string key, Object *parent, Callback<Ref<Object>> done);
	/// Destroys an object that `Instantiate` made, and releases its template. False for any other object.
	bool ReleaseInstance(Object &object);

	/// The number of pending loads.
	std::size_t LoadingCount() const { return _waiting.size(); }
	/// Once a frame. Loads the next few assets, and forgets instances that went with their scene.
	void Update();

private:
	/// A fixed count, not a time budget, so that tests are deterministic.
	static constexpr std::size_t LoadsInAFrame = 8;

	struct Loaded {
		Asset asset;
		int uses = 0;
	};
	struct Request {
		std::string key;
		std::function<void(const Asset &)> done;
	};
	struct Instance {
		Ref<Object> object;
		Asset made;
	};

	std::map<std::string, Loaded, std::less<>> _loaded;
	std::deque<Request> _waiting;
	std::vector<Instance> _instances;
};

} // namespace Tavro
