#pragma once

#include "Utils/TavroString.h"
#include "Utils/Trunc.h"

namespace Tavro {

class TavroMath {
public:
	/// Adds a half and truncates towards zero: -1.5 gives -1.
	static constexpr int64_t RoundToLong(double v) { return TruncToInt64(v + 0.5); }
	static constexpr double Clamp(double v, double min, double max) { return v < min ? min : v > max ? max : v; }
	static std::string ToCurrency(const auto &val) { return TavroString::Format("{0:n0}", val); }
	/// The result has the sign of `x`. Throws std::domain_error when it is undefined.
	static int Modulus(int64_t x, int64_t y);
	/// The value of "(2*3+4)" without precedence: each operator takes everything to its right, here 14. Throws
	/// std::invalid_argument where a number is missing.
	static double Evaluate(std::string_view input);
	static double Eval(std::string_view input) { return Evaluate(input); }
};

} // namespace Tavro
