/*
 * Makes the assets that the catalogue names, shares them and counts their uses. Load and
 * Instantiate only queue a request; Update serves a few per frame through LoadNow, which takes one
 * use for the receiver. A receiver gives it back with Release, whereas an instance holds its
 * template's use until ReleaseInstance, or until Update finds the object gone.
 */
#include "Engine/Assets/Assets.h"

#include "Engine/Objects/World.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Templates/Template.h"

#include <algorithm>

namespace Tavro {

namespace {

auto &Makers()
{
	// Created on first use, because Register is called during static initialisation.
	static auto &makers = *new std::map<std::string, Assets::Maker, std::less<>>;
	return makers;
}

// Serves the kinds without a registered maker. Problems are thrown to the guard in LoadNow, which
// leaves the asset null.
Assets::Asset MakeObject(const AssetEntry &entry)
{
	const std::string file(entry.Word("file"));
	std::shared_ptr<Object> made = file.empty() ? std::make_shared<Object>() : Template::Build(file);
	if(!made)
		throw std::runtime_error("there is no template " + file);
	made->Name = entry.Key;
	Ref<Component> component;
	// A component that the template already has is filled instead of adding a second one; with
	// several of the class, the last is used.
	for(const auto &one : made->Components())
		if(ComponentClass::Of(*one).name == entry.Kind)
			component = one.get();
	if(!component)
		component = made->Add(entry.Kind);
	if(!component)
		throw std::runtime_error("there is no component " + entry.Kind);
	for(const auto &[word, value] : entry.Words)
		if(word != "file") {
			const Field *field = ComponentClass::DescriptionOf(*component).FindField(word);
			if(!field || !field->kind->read)
				throw std::runtime_error(entry.Kind + " has no field " + word);
			field->kind->read(field->At(&*component), value);
		}
	return made;
}

const bool madeFromFile = Assets::Register("Template", [](const AssetEntry &entry) {
	const std::string file(entry.Word("file", entry.Key));
	// Parameters are passed only if there are words besides "file": with just "file" the test is 1
	// > 1, with one more it is 2 > 1.
	const auto made = entry.Words.size() > entry.Words.count("file") ? Template::Build(file, entry.Words) : Template::Build(file);
	if(made && entry.Words.contains("file"))
		made->Name = entry.Key;
	return made;
});

} // namespace

Assets::Assets(const std::filesystem::path &content) : Catalogue(content)
{
	// Drawing is looked up at each call, so it need not exist yet when the assets are constructed.
	Catalogue.HasIcon = [](const std::string &icon) { return Drawing::Get().Pictures.HasIcon(icon); };
}

bool Assets::Register(const std::string &kind, Maker maker)
{
	Makers()[kind] = std::move(maker);
	// The result lets a registration be the initialiser of a static constant.
	return true;
}

Assets::Asset Assets::LoadNow(std::string_view key)
{
	if(const auto found = _loaded.find(key); found != _loaded.end()) {
		++found->second.uses;
		return found->second.asset;
	}
	const AssetEntry entry = Catalogue.Find(key);
	if(entry.Kind.empty())
		return nullptr;
	Asset asset;
	const auto maker = Makers().find(entry.Kind);
	World::Guard(("loading " + entry.Key).c_str(),
	             [&] { asset = maker == Makers().end() ? MakeObject(entry) : maker->second(entry); });
	// A failure is not stored, so the next request for the key tries again.
	if(asset)
		_loaded[entry.Key] = {asset, 1};
	return asset;
}

void Assets::Load(std::string key, Callback<Asset> done)
{
	_waiting.push_back({std::move(key), [this, done = std::move(done)](const Asset &asset) {
		                    // Without a callback nobody could release the asset, so the use that
		                    // LoadNow took is given back at once.
		                    if(done)
			                    done(asset);
		                    else
			                    Release(asset);
	                    }});
}

bool Assets::Release(const Asset &asset)
{
	const auto found = std::find_if(_loaded.begin(), _loaded.end(), [&](const auto &one) { return one.second.asset == asset; });
	if(!asset || found == _loaded.end())
		return false;
	if(--found->second.uses == 0)
		_loaded.erase(found);
	return true;
}

void Assets::Instantiate(std::string key, Object *parent, Callback<Ref<Object>> done)
{
	_waiting.push_back({std::move(key), [this, parent = Ref<Object>(parent), done = std::move(done)](const Asset &asset) {
		                    const auto *original = dynamic_cast<Object *>(asset.get());
		                    // The cast gives null for a failed load and for assets that are not
		                    // objects, such as sounds. As no instance will hold the use, it is
		                    // returned here.
		                    if(!original || !done || TavroUtil::IsFakeNull(parent)) {
			                    Release(asset);
			                    return done({});
		                    }
		                    const Ref<Object> made = original->Clone(parent.Get());
		                    _instances.push_back({made, asset});
		                    done(made);
	                    }});
}

bool Assets::ReleaseInstance(Object &object)
{
	const auto found = std::find_if(_instances.begin(), _instances.end(),
	                                [&](const Instance &one) { return one.object == Ref<Object>(object); });
	if(found == _instances.end())
		return false;
	// Copied, because erasing the entry destroys its pointer while Release still needs it.
	const Asset made = found->made;
	_instances.erase(found);
	object.Destroy();
	Release(made);
	return true;
}

void Assets::Update()
{
	// Backwards, so that erasing an entry does not shift those still to be visited.
	for(size_t i = _instances.size(); i-- > 0;)
		if(!_instances[i].object) {
			Release(_instances[i].made);
			_instances.erase(_instances.begin() + std::ptrdiff_t(i));
		}
	// Loads that these callbacks request wait for the next frame.
	for(size_t left = std::min(_waiting.size(), LoadsInAFrame); left > 0; --left) {
		const Request request = std::move(_waiting.front());
		const Asset asset = LoadNow(request.key);
		// Removed after loading, so LoadingCount still includes the asset while it is made, and
		// before the callback, which may queue more.
		_waiting.pop_front();
		World::Guard(request.key.c_str(), [&] { request.done(asset); });
	}
}

} // namespace Tavro
