/*
 * Loads and unloads scenes through a queue that Step works off from the front. A load takes two
 * calls: the first builds the objects apart from the world and reports a progress of .9, the
 * second closes the other scenes if the mode is Single, lists the new one and switches its objects
 * on. An unload takes one call. Place 0 of the list belongs to the persistent objects, and neither
 * path closes it.
 */
#include "Engine/Scenes/Scene.h"

#include "Engine/Objects/World.h"
#include "Engine/Templates/Template.h"

#include <algorithm>

namespace Tavro {

/// A load or an unload under way. One after the other, so that an old scene is gone before the next one is set up.
struct Scene::Work {
	int buildIndex;
	bool isUnload;
	LoadMode mode;
	std::shared_ptr<AsyncOperation> operation = std::make_shared<AsyncOperation>();
	std::shared_ptr<Object> built = nullptr;
};

static std::vector<std::string> order;
// Weak, so that closing the active scene empties it and Active falls back to the persistent one.
static std::weak_ptr<Scene> active;

Scene::Scene(std::string name, int buildIndex, std::shared_ptr<Object> top)
    : _name(std::move(name)), _buildIndex(buildIndex), _top(std::move(top))
{
	_top->_rootsOf = this;
}

Scene::~Scene()
{
	// The object is shared and may outlive the scene, so its pointer back must not dangle.
	_top->_rootsOf = nullptr;
}

std::vector<std::shared_ptr<Scene>> &Scene::All()
{
	// Never deleted, so the list stays usable while other statics are destroyed at exit.
	static auto &all = *new std::vector{std::make_shared<Scene>("Persistent", -1, std::make_shared<Object>("Persistent"))};
	return all;
}

std::vector<Scene::Work> &Scene::Queue()
{
	static auto &queue = *new std::vector<Work>;
	return queue;
}

const std::vector<std::shared_ptr<Scene>> &Scene::Loaded()
{
	return All();
}

void Scene::SetBuildOrder(std::vector<std::string> names)
{
	order = std::move(names);
}

std::shared_ptr<AsyncOperation> Scene::Load(int buildIndex, LoadMode mode)
{
	// Step indexes the order by this number without a check of its own.
	if(buildIndex < 0 || buildIndex >= int(order.size()))
		return nullptr;
	Queue().push_back({buildIndex, false, mode});
	return Queue().back().operation;
}

std::shared_ptr<AsyncOperation> Scene::Unload(int buildIndex)
{
	Queue().push_back({buildIndex, true, Additive});
	return Queue().back().operation;
}

Scene *Scene::Find(int buildIndex)
{
	for(const auto &scene : All())
		if(scene->_buildIndex == buildIndex)
			return scene.get();
	return nullptr;
}

Scene &Scene::Active()
{
	auto scene = active.lock();
	return scene ? *scene : *All().front();
}

void Scene::SetActive(Scene &scene)
{
	// The scene must be in the list: for any other, Place gives the list's size, which is no valid
	// index.
	active = All()[scene.Place()];
}

void Scene::Persist(Object &object)
{
	Object &top = *All().front()->_top;
	if(object._parent != &top)
		top.Attach(object.Detach());
}

bool Scene::IsRoot(const Object &object)
{
	return object._parent && object._parent->_rootsOf;
}

int Scene::Place() const
{
	return int(std::find_if(All().begin(), All().end(), [this](const auto &scene) { return scene.get() == this; }) -
	           All().begin());
}

void Scene::Close(Scene &scene)
{
	// A share of its own keeps the scene valid until this returns, also after the list has dropped
	// it.
	std::shared_ptr<Scene> kept = All()[scene.Place()];
	kept->_top->DestroyNow();
	std::erase(All(), kept);
}

void Scene::Step()
{
	if(Queue().empty())
		return;
	// A copy, so that work queued meanwhile cannot invalidate it. It shares its operation with the
	// entry.
	Work work = Queue().front();
	if(!work.isUnload && !work.built) {
		std::shared_ptr<Object> built = Template::Build("Scenes/" + order[work.buildIndex]);
		if(!built)
			World::Warn("no file for the scene " + order[work.buildIndex]);
		// Without a file an empty object stands in, so the load still completes and the queue
		// moves on.
		Queue().front().built = built ? built : std::make_shared<Object>(order[work.buildIndex]);
		work.operation->Advance(.9f);
		return;
	}
	Queue().erase(Queue().begin());
	if(work.isUnload) {
		// The index -1 finds the persistent scene, which its place 0 rules out. When nothing is
		// closed, the operation completes all the same.
		if(Scene *scene = Find(work.buildIndex); scene && scene->Place() > 0)
			Close(*scene);
	}
	else {
		if(work.mode == Single)
			while(All().size() > 1)
				Close(*All().back());
		auto scene = std::make_shared<Scene>(order[work.buildIndex], work.buildIndex, work.built);
		All().push_back(scene);
		// An additive scene becomes the active one only when there is none.
		if(work.mode == Single || active.expired())
			active = scene;
		scene->_top->SwitchAll();
	}
	World::Guard("scene", [&] { work.operation->Finish(); });
}

} // namespace Tavro
