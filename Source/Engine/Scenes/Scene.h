#pragma once

#include "Engine/Objects/Object.h"
#include "Engine/Scenes/AsyncOperation.h"

namespace Tavro {

/// A part of the world that is loaded and unloaded as one. Each has a number, its place in the build order, and a file
/// under Content/Scenes: a `<Scene>` with its root objects.
class Scene {
public:
	enum LoadMode { Single, Additive };

	/// The scenes by name; their places here are their build indices.
	static void SetBuildOrder(std::vector<std::string> names);
	/// Takes some frames. The operation completes after all objects are there; `Single` replaces all other scenes but
	/// leaves persistent objects. Null when there is no scene of this index.
	static std::shared_ptr<AsyncOperation> Load(int buildIndex, LoadMode mode = Single);
	static std::shared_ptr<AsyncOperation> Unload(int buildIndex);

	/// Null when the scene is not loaded.
	static Scene *Find(int buildIndex);
	/// In the order of loading; the first holds what is persistent, and is always there.
	static const std::vector<std::shared_ptr<Scene>> &Loaded();
	/// Where objects without a parent are made. There always is one.
	static Scene &Active();
	static void SetActive(Scene &scene);
	/// Makes this object a root that outlives all scenes.
	static void Persist(Object &object);
	static bool IsRoot(const Object &object);

	int BuildIndex() const { return _buildIndex; }
	const std::string &Name() const { return _name; }
	std::vector<std::shared_ptr<Object>> Roots() const { return _top->Children(); }
	/// The hidden object above the roots.
	Object &Top() const { return *_top; }
	/// Its index among the loaded scenes.
	int Place() const;

	Scene(std::string name, int buildIndex, std::shared_ptr<Object> top);
	~Scene();

private:
	struct Work;
	static std::vector<std::shared_ptr<Scene>> &All();
	static std::vector<Work> &Queue();
	static void Step();
	static void Close(Scene &scene);

	std::string _name;
	int _buildIndex;
	std::shared_ptr<Object> _top;
	friend class Object;
	friend class World;
};

} // namespace Tavro
