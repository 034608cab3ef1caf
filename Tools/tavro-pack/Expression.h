#pragma once

#include <functional>
#include <string_view>

namespace Tavro {

/// The sums in the rules of a text: + - * / % ^, comparisons, `c ? a : b`, and floor, round, min, max.
/// `valueOf` gives the value of a name. Throws std::runtime_error.
double Calculate(std::string_view expression, const std::function<double(std::string_view)> &valueOf);

} // namespace Tavro
