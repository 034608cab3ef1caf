#pragma once

#include "Client/UI/Currency/PriceView.h"

namespace Tavro {

/// Names a price, in red when the player can't pay it.
class CurrencyLabel : public PriceView {
public:
	void Describe(Description &d) override;

	void Invalidate(const std::string &message, std::optional<PriceList> currencies);
	void SetGold(const std::string &message, int64_t gold);
	/// Against another amount than the character's own.
	void SetGold(const std::string &message, int64_t value, int64_t current);
	void SetEnabled(bool enable) override;

	/// Otherwise it is never red.
	bool IndicateLackOfCurrency = false;

protected:
	void Refresh() override;
};

/// A price in one line, with what it is for behind it.
class CurrentLayout : public Component {
public:
	void Describe(Description &d) override;
	/// Without a list it is free.
	void Invalidate(const PriceList *currencies, const std::string &trailer);

	Ref<TavroImage> Icon;
	Ref<FitToChildText> Value, Trailer;

private:
	/// Hides the icon and the amount when it is 0.
	void Show(const char *icon, uint32_t amount);
	void ShowFree();
};

} // namespace Tavro
