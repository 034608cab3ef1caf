#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

/// The scheduler of all running routines, in start order.
class Routines {
public:
	static RoutineHandle Start(Component &of, Routine routine);
	/// Stops all routines of a component.
	static void End(Component &of);
	/// Steps all that wait for this kind of step.
	static void Step(Wait::Kind tick);
	/// Frees finished routines. Must not be called while a routine runs.
	static void Clean();

private:
	struct Running;
	static std::vector<std::shared_ptr<Running>> &All();
};

} // namespace Tavro
