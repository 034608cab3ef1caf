/*
 * Shows a required amount, alone or beneath the amount owned, and colours the first amount scarlet
 * when too little is owned. Both amounts are kept, so a change of form can be rendered without
 * asking for them again.
 */
#include "TavroResourceText.h"

#include "Utils/TavroColor.h"
#include "Utils/TavroUtil.h"

namespace Tavro {

DESCRIBE(TavroResourceText, TavroText, UseComma, ShowOwnResource, DivText)

void TavroResourceText::SetRequirement(const Number &requirement, const Number &own)
{
	Own = own;
	Requirement = requirement;
	Render();
}

void TavroResourceText::SetShowOwnResourceProp(bool show)
{
	ShowOwnResource = show;
	Render();
}

void TavroResourceText::SetDivTextProp(std::string text)
{
	DivText = std::move(text);
	// DivText appears only next to the owned amount; otherwise there is nothing to redraw.
	if(ShowOwnResource)
		Render();
}

bool TavroResourceText::IsEnough() const
{
	return std::visit(
	    [](auto own, auto needed) {
		    // Integers are compared by value across signs: -1 is less than an unsigned 5, where a
		    // plain >= could turn it into a huge number. Going through double would blur integers
		    // beyond 2^53.
		    if constexpr(std::is_integral_v<decltype(own)> && std::is_integral_v<decltype(needed)>)
			    return std::cmp_greater_equal(own, needed);
		    else
			    return double(own) >= double(needed);
	    },
	    Own, Requirement);
}

void TavroResourceText::Render()
{
	auto text = [this](const Number &amount) {
		return std::visit([this](auto n) { return TavroUtil::GetNumberText(n, UseComma, false, 0); }, amount);
	};
	std::string first = text(ShowOwnResource ? Own : Requirement);
	if(!IsEnough())
		first = "<color=#" + TavroColor::GetHexaDecimalCode(TavroColor::Scarlet) + ">" + first + "</color>";
	// With 50 owned, 100 needed and "/" as DivText, a scarlet 50 stands above "/100".
	SetText(ShowOwnResource ? first + "\n" + DivText + text(Requirement) : first);
}

} // namespace Tavro
