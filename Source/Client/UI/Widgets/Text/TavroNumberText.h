#pragma once

#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// Shows a number between two fixed texts, with separators, as a share of a hundred or with decimals.
class TavroNumberText : public TavroText {
public:
	void Describe(Description &d) override;

	using TavroText::SetNumber;
	void SetNumber(const Number &number) override;
	const Number &Value() const { return _number; }
	/// Seen at the next change of anything else.
	void SetValue(const Number &number) { _number = number; }
	void SetUseComma(bool use) { UseComma = use, Render(); }
	void SetUsePercent(bool use) { UsePercent = use, Render(); }
	void SetDecimalPlace(uint32_t places) { DecimalPlace = places, Render(); }

	bool UseComma = true, UsePercent = false;
	uint32_t DecimalPlace = 0;
	std::string PrefixText, PostfixText;

private:
	void Render();

	Number _number = int64_t(0);
};

} // namespace Tavro
