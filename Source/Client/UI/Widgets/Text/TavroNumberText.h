#pragma once

#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// Shows a number between two fixed texts, with separators, as a share of a hundred or with decimals.
class TavroNumberText : public TavroText {
public:
	void Describe(Description &d) override;

	using TavroText::SetNumber;
	void SetNumber(const TavroText::Number &number) override;
	void SetUseCommaValue(bool use);
	void SetUsePercentValue(bool use);
	void SetDecimalPlaceCount(uint32_t places);

	/// Written directly, these show at the next call of a setter.
	TavroText::Number Number = int64_t(0);
	bool UseComma = true, UsePercent = false;
	uint32_t DecimalPlace = 0;
	std::string PrefixText, PostfixText;

private:
	void Render();
};

} // namespace Tavro
