#include "TavroNumberText.h"

#include "Utils/TavroUtil.h"

namespace Tavro {

DESCRIBE(TavroNumberText, TavroText, UseComma, UsePercent, DecimalPlace, PrefixText, PostfixText)

void TavroNumberText::SetNumber(const Number &number)
{
	_number = number;
	Render();
}

void TavroNumberText::Render()
{
	std::string number =
	    std::visit([this](auto n) { return TavroUtil::GetNumberText(n, UseComma, UsePercent, DecimalPlace); }, _number);
	SetText(PrefixText + number + PostfixText);
}

} // namespace Tavro
