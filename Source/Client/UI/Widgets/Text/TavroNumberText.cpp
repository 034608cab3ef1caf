/*
 * Keeps a number together with its format, and writes the whole text anew whenever a setter
 * changes one of them. The setters all end in Render, which formats the number and puts it between
 * prefix and postfix.
 */
#include "TavroNumberText.h"

#include "Utils/TavroUtil.h"

namespace Tavro {

DESCRIBE(TavroNumberText, TavroText, UseComma, UsePercent, DecimalPlace, PrefixText, PostfixText)

void TavroNumberText::SetNumber(const TavroText::Number &number)
{
	Number = number;
	Render();
}

void TavroNumberText::SetUseCommaValue(bool use)
{
	UseComma = use;
	Render();
}

void TavroNumberText::SetUsePercentValue(bool use)
{
	UsePercent = use;
	Render();
}

void TavroNumberText::SetDecimalPlaceCount(uint32_t places)
{
	DecimalPlace = places;
	Render();
}

void TavroNumberText::Render()
{
	// The visit hands the number over in the type it is held in, without a common type in between.
	std::string number =
	    std::visit([this](auto n) { return TavroUtil::GetNumberText(n, UseComma, UsePercent, DecimalPlace); }, Number);
	SetText(PrefixText + number + PostfixText);
}

} // namespace Tavro
