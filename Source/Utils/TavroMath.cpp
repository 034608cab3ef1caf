/*
 * Evaluates small arithmetic texts and takes remainders in 32 bits. Evaluate works from the right
 * end of its text, reading each number with ToNumber and folding it into the result with Apply.
 */
#include "Utils/TavroMath.h"

#include "Utils/Text.h"

#include <charconv>
#include <stdexcept>

namespace Tavro {

namespace {

double ToNumber(std::string_view text)
{
	text = Trimmed(text);
	double number = 0;
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	if(error != std::errc() || end != text.data() + text.size())
		throw std::invalid_argument("Evaluate: not a number: " + std::string(text));
	return number;
}

double Apply(char sign, double left, double right)
{
	switch(sign) {
	case '+':
		return left + right;
	case '-':
		return left - right;
	case '*':
		return left * right;
	default:
		return left / right;
	}
}

} // namespace

int TavroMath::Modulus(int64_t x, int64_t y)
{
	// Only the low 32 bits count. Dividing in 64 bits avoids the overflow of INT_MIN by -1.
	const auto divisor = static_cast<int32_t>(y);
	if(divisor == 0)
		throw std::domain_error("Modulus by zero");
	return static_cast<int>(int64_t{static_cast<int32_t>(x)} % divisor);
}

double TavroMath::Evaluate(std::string_view input)
{
	if(input.starts_with('(') && input.ends_with(')'))
		input = input.substr(1, input.size() - 2);
	// Without an operator this is npos, and npos + 1 wraps to 0, so the whole text is read as one
	// number.
	auto sign = input.find_last_of("+-*/");
	double value = ToNumber(input.substr(sign + 1));
	// "2*3+4" starts with 4, then 3+4 gives 7 and 2*7 gives 14. A leading minus throws, for
	// nothing stands to its left.
	while(sign != input.npos) {
		const char operation = input[sign];
		input = input.substr(0, sign);
		sign = input.find_last_of("+-*/");
		value = Apply(operation, ToNumber(input.substr(sign + 1)), value);
	}
	return value;
}

} // namespace Tavro
