/*
 * Runs one frame of the game and keeps the process-wide lists that it walks: components to start
 * and step, delayed calls, objects due for destruction, and destroyed entities awaiting release.
 * List, Schedule, DestroyLater and Bury fill them, and Frame works through them in a fixed order
 * that ends with Clean. Disabled components and cancelled calls are skipped at once but erased
 * only in Clean, so game code can change things while a loop is running. Component callbacks run
 * inside Guard, which passes exceptions to Failed.
 */
#include "Engine/Objects/World.h"

#include "Engine/Scenes/Scene.h"
#include "Engine/Time/GameTime.h"
#include "Engine/Time/Routines.h"
#include "Engine/Time/Tween.h"
#include "Utils/PlatformLog.h"

#include <algorithm>

namespace Tavro {

int World::failures = 0;

namespace {
/// A pending delayed call of a component.
struct Delayed {
	Component *of;
	// Null marks an entry that is finished or cancelled; Clean erases it.
	void (Component::*call)();
	double due;
	// Seconds between repeats; 0 makes it a single call.
	float every;
	// CallLater skips an entry during the frame that scheduled it, so even a delay of 0 waits for
	// the next frame.
	unsigned scheduledIn;
};
struct Doomed {
	Ref<Object> object;
	double due;
};

/// The lists that the loop iterates. Raw pointers are safe, since `Clean` removes destroyed entries before they are freed.
struct Lists {
	std::vector<Component *> toStart, fixedStep, frame, lateFrame;
	std::vector<Delayed> delayed;
	std::vector<Doomed> doomed;
	// Owns destroyed entities until Clean has taken their raw pointers out of the lists above.
	std::vector<std::shared_ptr<Entity>> graveyard;
};
Lists &Live()
{
	// Never destroyed: what is left at the very end of the program may still ask for it.
	static auto &lists = *new Lists;
	return lists;
}
} // namespace

void World::Frame(float realSeconds)
{
	GameTime::Advance(realSeconds);
	Scene::Step();

	// A component is marked as started before its OnStart runs, so neither a duplicate entry nor
	// an exception makes it start twice.
	Lists &live = Live();
	// Each call may add to the lists.
	for(size_t i = 0; i < live.toStart.size(); ++i)
		if(Component *c = live.toStart[i]; c->_enabled && !std::exchange(c->_started, true))
			Guard(*c, "OnStart", [&] { c->OnStart(); });
	// A component that was disabled when its turn came is dropped unstarted; List queues it again,
	// since `_started` is still false.
	live.toStart.clear();

	// Both flags are tested right before each call, because an earlier callback may have disabled
	// this component, or added one whose OnStart has yet to run.
	auto each = [](std::vector<Component *> &all, const char *what, auto &&call) {
		for(size_t i = 0; i < all.size(); ++i)
			if(Component *c = all[i]; c->_enabled && c->_started)
				Guard(*c, what, [&] { call(*c); });
	};
	while(GameTime::TakeFixedStep()) {
		each(live.fixedStep, "OnFixedStep", [](Component &c) { c.OnFixedStep(); });
		Routines::Step(Wait::FixedStep);
	}
	each(live.frame, "OnFrame", [](Component &c) { c.OnFrame(GameTime::Step); });
	CallLater();
	Routines::Step(Wait::Frame);
	Tween::StepAll();
	each(live.lateFrame, "OnLateFrame", [](Component &c) { c.OnLateFrame(); });
	DestroyDue();
	Layout::Run();
	Clean();
}

void World::Run(float realSeconds, float each)
{
	// Half a step of tolerance absorbs rounding. With 1 second in steps of .25 the limit is .875,
	// so frames begin at 0, .25, .5 and .75, and there is no fifth.
	for(double end = GameTime::RealNow + realSeconds - each / 2; GameTime::RealNow < end;)
		Frame(each);
}

void World::CallLater()
{
	auto &all = Live().delayed;
	// The count is taken once, so entries added by these calls are first looked at in the next
	// frame.
	for(size_t i = 0, count = all.size(); i < count; ++i) {
		// The call may add others, and so move this one.
		Delayed &one = all[i];
		Component *of = one.of;
		auto call = one.call;
		if(!call || !of->IsPresent() || one.scheduledIn == GameTime::Frame || GameTime::IsBefore(one.due))
			continue;
		// Repeats that were missed collapse into one call: with `every` 1, `due` 5 and the time at
		// 7.5, `due` moves on to 8. This happens before the call, since `one` may dangle
		// afterwards.
		if(one.every > 0)
			while(!GameTime::IsBefore(one.due))
				one.due += one.every;
		else
			one.call = nullptr;
		Guard(*of, "delayed call", [&] { (of->*call)(); });
	}
}

void Component::Schedule(DelayedCall call, float seconds, float every)
{
	if(!IsPresent())
		throw Absent("a destroyed " + ClassName(typeid(*this)) + " calls nothing later");
	if(call)
		Live().delayed.push_back({this, call, GameTime::Now + seconds, every, GameTime::Frame});
}

void Component::Cancel(DelayedCall call)
{
	// Blanks the entries instead of erasing them, because CallLater may be walking this list by
	// index right now.
	for(Delayed &one : Live().delayed)
		if(one.of == this && one.call == call)
			one.call = nullptr;
}

void Component::CancelInvoke()
{
	for(Delayed &one : Live().delayed)
		if(one.of == this)
			one.call = nullptr;
}

bool Component::IsScheduled(DelayedCall call) const
{
	auto &all = Live().delayed;
	// Blanked entries hold null, so a null `call` must be ruled out first or it would match them.
	return call && std::any_of(all.begin(), all.end(), [&](const Delayed &one) { return one.of == this && one.call == call; });
}

void World::List(Component &component)
{
	Lists &live = Live();
	if(!component._started)
		live.toStart.push_back(&component);
	// A component switched off and on again within a frame is still in the lists; the flag keeps
	// it from being stepped twice.
	if(std::exchange(component._listed, true))
		return;
	const ComponentClass &type = ComponentClass::Of(component);
	if(type.hasFixedStep)
		live.fixedStep.push_back(&component);
	if(type.hasFrame)
		live.frame.push_back(&component);
	if(type.hasLateFrame)
		live.lateFrame.push_back(&component);
}

void World::Bury(std::shared_ptr<Entity> entity)
{
	Live().graveyard.push_back(std::move(entity));
}

void World::DestroyLater(Object &object, float seconds)
{
	Live().doomed.push_back({object, GameTime::Now + seconds});
}

void World::DestroyDue()
{
	// Destroying may schedule more objects for destruction; they go in the same frame.
	auto &all = Live().doomed;
	// The reference is moved out before DestroyNow, because that may grow the list and move its
	// entries. The emptied entry is then erased below, as are those whose object was destroyed in
	// some other way.
	for(size_t i = 0; i < all.size(); ++i)
		if(!GameTime::IsBefore(all[i].due))
			if(Ref<Object> object = std::exchange(all[i].object, nullptr))
				object->DestroyNow();
	std::erase_if(all, [](const Doomed &one) { return !one.object; });
}

void World::Clean()
{
	// Free the routines while their components' memory is still valid.
	Routines::Clean();
	Lists &live = Live();
	// A destroyed component may be in any list; one that is only disabled comes back by `List`.
	std::vector<Component *> out;
	for(auto *list : {&live.fixedStep, &live.frame, &live.lateFrame})
		std::erase_if(*list, [&](Component *c) {
			if(!c->_enabled)
				out.push_back(c);
			return !c->_enabled;
		});
	// Lets List add the component again when it is next enabled; without this it would never be
	// stepped again.
	for(Component *c : out)
		c->_listed = false;
	std::erase_if(live.toStart, [](Component *c) { return !c->_enabled; });
	std::erase_if(live.delayed, [](const Delayed &one) { return !one.call || !one.of->IsPresent(); });
	// Destructors may destroy further entities.
	std::exchange(live.graveyard, {});
}

void World::Pause(bool paused)
{
	// The result is a snapshot of weak references, so a component that an earlier callback
	// destroyed reads as absent and is skipped.
	for(const auto &component : FindAll<Component>())
		if(component && component->_enabled)
			Guard(*component, "OnPause", [&] { component->OnPause(paused); });
}

void World::Quit()
{
	// Asks for `_created` rather than `_enabled`, so being disabled does not by itself keep a
	// component from hearing of the end.
	for(const auto &component : FindAll<Component>())
		if(component && component->_created)
			Guard(*component, "OnQuit", [&] { component->OnQuit(); });
}

std::vector<std::shared_ptr<Object>> World::Roots()
{
	// The copied pointers keep the roots alive and the iteration valid even if a caller's work
	// changes the scenes.
	std::vector<std::shared_ptr<Object>> roots;
	for(const auto &scene : Scene::Loaded())
		for(const auto &root : scene->Roots())
			roots.push_back(root);
	return roots;
}

Ref<Object> World::FindObject(std::string_view path)
{
	path.remove_prefix(path.starts_with('/'));
	size_t slash = path.find('/');
	// Root names may repeat: if "/Stage/Units" finds no Units under the first Stage, the search
	// goes on with the next root.
	for(const auto &root : Roots())
		if(root->Name == path.substr(0, slash))
			if(Ref<Object> found = slash == std::string_view::npos ? Ref<Object>(*root) : root->Child(path.substr(slash + 1)))
				return found;
	return {};
}

Ref<Object> World::FindTagged(std::string_view tag)
{
	for(const Ref<Object> &object : FindAll<Object>())
		if(object->Tag == tag)
			return object;
	return {};
}

void World::Failed(const Component *in, const char *what)
{
	++failures;
	std::string where = what;
	if(in) {
		// Unnamed objects, such as rows, are reported by their nearest named ancestor.
		const Object *named = &in->Owner();
		while(named->Name.empty() && named->_parent)
			named = named->_parent;
		where = ClassName(typeid(*in)) + "." + what + " in " + named->Name;
	}
	// Rethrows the exception being handled to learn its type. This works only while a catch block
	// is active, as in Guard; elsewhere it would terminate the program.
	try {
		throw;
	}
	catch(const std::exception &error) {
		Warn(where + ": " + error.what());
	}
	catch(...) {
		Warn(where + " failed");
	}
}

void World::Warn(const std::string &line)
{
	WritePlatformLog(LogChannel::Error, line);
}

} // namespace Tavro
