#pragma once

#include <string>

namespace Tavro {

/// The text of a template for a component class that has no file yet: one below the other, whatever its described
/// fields point to, and a button for each operation. Enough to run its code, never for players.
std::string PlainTemplate(const std::string &className);

} // namespace Tavro
