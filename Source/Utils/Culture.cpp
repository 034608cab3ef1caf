/*
 * Finds number formats in a constant table and keeps the current one as an atomic pointer into it,
 * so references handed out stay valid after a switch.
 */
#include "Utils/Culture.h"

#include <atomic>

namespace Tavro {

namespace {

constexpr Culture Cultures[] = {
    {"en", ",", ".", "%"}, {"ko", ",", ".", "%"},       {"zh", ",", ".", "%"},
    {"tw", ",", ".", "%"}, {"de", ".", ",", "\u00a0%"}, {"fr", "\u202f", ",", "\u202f%"},
    {"th", ",", ".", "%"}, {"id", ".", ",", "%"},       {"pt", ".", ",", "%"},
};

std::atomic<const Culture *> CurrentCulture = &Cultures[0];

} // namespace

const Culture &Culture::Of(std::string_view code)
{
	for(const auto &culture : Cultures) {
		// The match is exact: "de-DE" or "DE" gets English.
		if(culture.Code == code)
			return culture;
	}
	return Cultures[0];
}

const Culture &Culture::Current()
{
	return *CurrentCulture;
}

void Culture::SetCurrent(std::string_view code)
{
	CurrentCulture = &Of(code);
}

} // namespace Tavro
