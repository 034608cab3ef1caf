#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// All loaded scenes, and the main loop's only entry into them.
class World {
public:
	/// One frame: starts, fixed steps, frame steps, delayed calls, routines, tweens, late steps, destruction, layout.
	/// Time comes from the caller, so that a test can play minutes in a second.
	static void Frame(float realSeconds);
	/// Runs frames for this many seconds.
	static void Run(float realSeconds, float each = 1 / 60.f);
	static void Pause(bool paused);
	static void Quit();

	/// Finds any live component of this class or interface.
	template <class T> static Ref<T> Find(bool evenInactive = false);
	template <class T> static std::vector<Ref<T>> FindAll(bool evenInactive = false);
	/// By path from the roots of a scene: "/Stage/Units", or by the name of a root.
	static Ref<Object> FindObject(std::string_view path);
	static Ref<Object> FindTagged(std::string_view tag);

	/// Each call from the loop into game code goes through here: an exception ends that call, is logged once, and the frame goes
	/// on. `what` says in the log where it was.
	template <class F> static void Guard(const Component &in, const char *what, F &&call);
	template <class F> static void Guard(const char *what, F &&call);
	/// The number of guarded calls that have thrown.
	static int failures;
	/// Logs a warning about a harmless mistake.
	static void Warn(const std::string &line);

private:
	static void Failed(const Component *in, const char *what);
	static std::vector<std::shared_ptr<Object>> Roots();
	/// Registers the component for the per-frame calls, which it gets while enabled.
	static void List(Component &component);
	/// Keeps the memory of something destroyed until the end of the frame.
	static void Bury(std::shared_ptr<Entity> entity);
	static void DestroyLater(Object &object, float seconds);
	static void CallLater();
	static void DestroyDue();
	static void Clean();
	friend class Object;
	friend class Component;
	friend class Scene;
};

template <class T> Ref<T> World::Find(bool evenInactive)
{
	for(const auto &root : Roots())
		if(auto found = root->Below<T>(evenInactive))
			return found;
	return {};
}

template <class T> std::vector<Ref<T>> World::FindAll(bool evenInactive)
{
	std::vector<Ref<T>> all;
	for(const auto &root : Roots())
		for(auto &one : root->AllBelow<T>(evenInactive))
			all.push_back(one);
	return all;
}

template <class F> void World::Guard(const Component &in, const char *what, F &&call)
{
	try {
		call();
	}
	catch(...) {
		Failed(&in, what);
	}
}

template <class F> void World::Guard(const char *what, F &&call)
{
	try {
		call();
	}
	catch(...) {
		Failed(nullptr, what);
	}
}

} // namespace Tavro
