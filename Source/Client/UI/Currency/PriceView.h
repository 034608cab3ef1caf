#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "Rules/Prices.h"

#include <optional>

namespace Tavro {

/// What something costs: a caption, the icon of one currency and the amount, whose colour tells whether the player can pay it.
/// The base of the buttons that take money and of the labels that only name it.
///
/// A price is a list: the first entry that is not 0 counts, but blue gems that the player lacks give way to the next one.
class PriceView : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	/// Shows the price as free.
	void SetFreeCurrency();
	virtual void SetEnabled(bool enable) = 0;
	const std::optional<PriceList> &Currencies() const { return _currencies; }
	bool HasEnoughCurrency() const { return _hasEnoughCurrency; }

	/// Of the selected character; 0 for an unknown currency.
	static int64_t GetOwned(GameData::CurrencyType type, uint64_t itemUid = 0);

	Ref<TavroImage> GoldIcon, RedGem, BlueGem, AncientCoinIcon, IronStone, Mythril, SoulStone, ArenaToken;
	Ref<FitToChildText> Value, Message;

protected:
	/// Shows the last price again, against what the player has now.
	virtual void Refresh() = 0;
	void SetCaption(const std::string &message);
	/// The list, as it is paid now. `unknown`: in place of an amount while there is no list, or no character to pay it.
	/// `noCurrency`: the text for an entry that has an amount but no currency.
	void ShowPrice(Key unknown, const std::string &noCurrency);
	/// One amount in full.
	void ShowPrice(GameData::CurrencyType type, int64_t amount);
	void SetValueColor(Color color);
	virtual void NoteLack(GameData::CurrencyType, bool) {}

	std::string _message;
	std::optional<PriceList> _currencies;
	bool _hasEnoughCurrency = false;

private:
	void ShowValue(GameData::CurrencyType type, const std::string &text);
};

} // namespace Tavro
