#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

/// All routines at work, in the order in which they started.
class Routines {
public:
	static RoutineHandle Start(Component &of, Routine routine);
	/// Ends those of a component: none of them takes a further step.
	static void End(Component &of);
	/// Steps all that wait for this kind of step.
	static void Step(Wait::Kind tick);
	/// Frees those that are over. Not while any of them runs.
	static void Clean();

private:
	struct Running;
	static std::vector<std::shared_ptr<Running>> &All();
};

} // namespace Tavro
