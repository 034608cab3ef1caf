#pragma once

#include <string>

namespace Tavro {

/// Generates a placeholder template for a component class without a file: a column of the widgets that its described fields refer
/// to, and a button for each operation. Enough to run its code, never for players.
std::string PlainTemplate(const std::string &className);

} // namespace Tavro
