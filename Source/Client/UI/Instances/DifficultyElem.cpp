#include "DifficultyElem.h"

namespace Tavro {

DESCRIBE(DifficultyElem, Component, Difficulty, Condition, Check)

} // namespace Tavro
