/*
 * Keeps every started routine in one list and steps those still running at each tick. Start runs
 * the first step at once, and Step runs the later ones through the same guard. A routine that
 * finishes, throws or is stopped only has its flag cleared; Clean frees it afterwards.
 */
#include "Engine/Time/Routines.h"

#include "Engine/Objects/World.h"
#include "Engine/Time/GameTime.h"

namespace Tavro {

struct Routines::Running {
	Component *of;
	Routine routine;
	std::shared_ptr<bool> running = std::make_shared<bool>(true);

	void Step(Wait::Kind tick)
	{
		// Stays false if the step throws, which ends the routine. The `&=` below keeps a stop made
		// during the step.
		bool more = false;
		World::Guard(*of, "routine", [&] { more = routine.Step(tick); });
		*running &= more;
	}
};

std::vector<std::shared_ptr<Routines::Running>> &Routines::All()
{
	static auto &all = *new std::vector<std::shared_ptr<Running>>;
	return all;
}

RoutineHandle Routines::Start(Component &of, Routine routine)
{
	auto started = std::make_shared<Running>(Running{&of, std::move(routine)});
	of._hasRoutines = true;
	All().push_back(started);
	started->Step(Wait::Frame);
	RoutineHandle handle;
	handle._running = started->running;
	return handle;
}

void Routines::End(Component &of)
{
	if(std::exchange(of._hasRoutines, false))
		for(const auto &one : All())
			if(one->of == &of)
				*one->running = false;
}

void Routines::Step(Wait::Kind tick)
{
	// Routines that start during this loop have had their first step already.
	for(size_t i = 0, count = All().size(); i < count; ++i) {
		// A copy, since a step may start routines and so reallocate the list.
		auto one = All()[i];
		if(*one->running)
			one->Step(tick);
	}
}

void Routines::Clean()
{
	// Destroying a routine's locals may stop other routines.
	std::vector<std::shared_ptr<Running>> over;
	auto &all = All();
	for(size_t i = 0; i < all.size(); ++i)
		if(!*all[i]->running)
			over.push_back(std::move(all[i]));
	std::erase(all, nullptr);
}

} // namespace Tavro
