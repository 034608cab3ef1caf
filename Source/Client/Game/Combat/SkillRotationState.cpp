#include "SkillRotationState.h"

namespace Tavro {

static const bool isSkillRotationStateRegistered = StateBehaviour::Register<SkillRotationState>("SkillRotationState");

} // namespace Tavro
