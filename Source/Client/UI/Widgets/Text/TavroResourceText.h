#pragma once

#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// Shows a required amount, in red when the player owns less. With `ShowOwnResource`, the owned amount stands above it.
class TavroResourceText : public TavroText {
public:
	void Describe(Description &d) override;

	using TavroText::SetRequirement;
	void SetRequirement(const Number &requirement, const Number &own) override;
	bool IsEnough() const;
	void SetShowOwnResourceProp(bool show);
	void SetDivTextProp(std::string text);

	bool UseComma = true, ShowOwnResource = false;
	/// Stands before the price when both are shown.
	std::string DivText = "/";
	Number Own = int64_t(0), Requirement = int64_t(0);

private:
	void Render();
};

} // namespace Tavro
