/*
 * Works out a sum while reading its text, without building a tree. Calculate() runs a Parser whose
 * methods call each other from the loosest operator to the tightest, down to Single(), which goes
 * back to Choice() for brackets and arguments. They share `_rest`, the text still unread, and take
 * what they understand off its front.
 */
#include "Expression.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <stdexcept>
#include <string>

namespace Tavro {

namespace {

// Holds a view of the text and a reference to `valueOf`, so both must outlive it.
class Parser {
public:
	Parser(std::string_view text, const std::function<double(std::string_view)> &valueOf) : _rest(text), _valueOf(valueOf) {}

	double All()
	{
		const double value = Choice();
		Skip();
		// Comparison() takes a single sign, so "1 < 2 < 3" ends here with "< 3" left over.
		if(!_rest.empty())
			throw std::runtime_error("\"" + std::string(_rest) + "\" does not belong in a sum");
		return value;
	}

private:
	void Skip() { _rest.remove_prefix(std::min(_rest.find_first_not_of(' '), _rest.size())); }
	bool Take(std::string_view sign)
	{
		Skip();
		if(!_rest.starts_with(sign))
			return false;
		_rest.remove_prefix(sign.size());
		return true;
	}
	void Expect(std::string_view sign)
	{
		if(!Take(sign))
			throw std::runtime_error("\"" + std::string(sign) + "\" is missing in a sum");
	}

	double Choice()
	{
		const double condition = Comparison();
		if(!Take("?"))
			return condition;
		// Both branches are worked out, since that is what moves `_rest` past them. A name in the
		// unused branch must be known too.
		const double yes = Choice();
		Expect(":");
		const double no = Choice();
		return condition != 0 ? yes : no;
	}
	double Comparison()
	{
		const double a = Sum();
		if(Take("=="))
			return a == Sum();
		if(Take("!="))
			return a != Sum();
		// The longer signs go first: Take("<") would match "<=" as well and leave the "=" behind.
		if(Take("<="))
			return a <= Sum();
		if(Take(">="))
			return a >= Sum();
		if(Take("<"))
			return a < Sum();
		if(Take(">"))
			return a > Sum();
		return a;
	}
	double Sum()
	{
		double value = Product();
		while(true) {
			if(Take("+"))
				value += Product();
			else if(Take("-"))
				value -= Product();
			else
				return value;
		}
	}
	double Product()
	{
		double value = Power();
		while(true) {
			if(Take("*"))
				value *= Power();
			else if(Take("/"))
				value /= Power();
			else if(Take("%"))
				value = std::fmod(value, Power());
			else
				return value;
		}
	}
	// The exponent is a Power() again, so 2^3^2 is 2^9 = 512. A minus belongs to Single() and
	// binds tighter, so -2^2 is 4.
	double Power()
	{
		const double value = Single();
		return Take("^") ? std::pow(value, Power()) : value;
	}
	double Single()
	{
		if(Take("-"))
			return -Single();
		if(Take("(")) {
			const double value = Choice();
			Expect(")");
			return value;
		}
		Skip();
		if(!_rest.empty() && (std::isdigit(static_cast<unsigned char>(_rest[0])) || _rest[0] == '.')) {
			// strtod() needs a terminating zero, which a view need not have.
			const std::string text(_rest);
			char *end;
			const double value = std::strtod(text.c_str(), &end);
			_rest.remove_prefix(end - text.c_str());
			return value;
		}
		const size_t length =
		    std::find_if(_rest.begin(), _rest.end(), [](unsigned char c) { return !std::isalnum(c) && c != '_'; }) -
		    _rest.begin();
		const std::string_view name = _rest.substr(0, length);
		if(name.empty())
			throw std::runtime_error("a sum ends too early");
		_rest.remove_prefix(length);
		// A bracket after a name makes it a function, and `_valueOf` isn't asked.
		if(!Take("("))
			return _valueOf(name);
		double value = Choice();
		if(name == "floor")
			value = std::floor(value);
		else if(name == "round")
			value = std::round(value);
		else if(name == "min" || name == "max")
			while(Take(",")) {
				const double other = Choice();
				value = name == "min" ? std::min(value, other) : std::max(value, other);
			}
		else
			throw std::runtime_error("nothing is called " + std::string(name) + "()");
		Expect(")");
		return value;
	}

	std::string_view _rest;
	const std::function<double(std::string_view)> &_valueOf;
};

} // namespace

double Calculate(std::string_view expression, const std::function<double(std::string_view)> &valueOf)
{
	const double value = Parser(expression, valueOf).All();
	// Infinity counts only if it reaches the end: with n = 0, "n == 0 ? 0 : 1 / n" is still 0.
	if(!std::isfinite(value))
		throw std::runtime_error("the sum has no result");
	return value;
}

} // namespace Tavro
