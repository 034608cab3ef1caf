/*
 * Shows prices that are only named, not paid. The label keeps its price list and caption so that
 * `Refresh` can repeat the same path when the character changes; a plain gold amount keeps the
 * look of its last call. The one-line layout stores no price and picks an entry of the list anew
 * on each call.
 */
#include "CurrencyLabel.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Fill.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(CurrencyLabel, PriceView, IndicateLackOfCurrency)
DESCRIBE(CurrentLayout, Component, Icon, Value, Trailer)

void CurrencyLabel::Refresh()
{
	if(_currencies)
		Invalidate(_message, _currencies);
}

void CurrencyLabel::Invalidate(const std::string &message, std::optional<PriceList> currencies)
{
	_currencies = std::move(currencies);
	SetCaption(message);
	// `ShowPrice` leaves the state alone when there is no list or no character, so the label
	// starts out as payable here.
	SetEnabled(true);
	ShowPrice("lang.shop.free", "");
}

void CurrencyLabel::SetGold(const std::string &message, int64_t value, int64_t current)
{
	// Without the list `Refresh` does nothing, so a character update cannot put an older price
	// over this amount.
	_currencies.reset();
	SetCaption(message);
	ShowPrice(Currency_Gold, value);
	SetEnabled(current >= value);
}

void CurrencyLabel::SetGold(const std::string &message, int64_t gold)
{
	const bool isAnybodyThere = bool(UserManager::Instance()->CurrentCharacter());
	// With no character the amount is compared with itself and passes as payable. The grey has to
	// come afterwards, because `SetEnabled` inside this call sets the colour too.
	SetGold(message, gold, isAnybodyThere ? GetOwned(Currency_Gold) : gold);
	if(!isAnybodyThere)
		SetValueColor({128, 128, 128});
}

void CurrencyLabel::SetEnabled(bool enable)
{
	_hasEnoughCurrency = enable || !IndicateLackOfCurrency;
	SetValueColor(_hasEnoughCurrency ? Color{255, 255, 255} : Color{255, 0, 0});
	// Pure red needs a light outline on a dark ground.
	if(Value && Value->ChildText)
		Value->ChildText->Style = _hasEnoughCurrency ? "count" : "count.lacking";
}

void CurrentLayout::Invalidate(const PriceList *currencies, const std::string &trailer)
{
	if(!trailer.empty())
		Trailer.If([&](FitToChildText &text) {
			text.Owner().SetActive(true);
			text.SetText(trailer);
		});
	if(!currencies || !UserManager::Instance()->CurrentCharacter())
		return ShowFree();
	for(const Currency &price : *currencies)
		switch(price.Type()) {
		case Currency_None:
			ShowFree();
			break;
		case Currency_Gold:
			return Show("icon_rewardGold", price.Value());
		case Currency_RedGem:
			return Show("icon_rewardRedGem", price.Value());
		case Currency_AncientCoin:
			return Show("icon_ancientCoin", price.Value());
		// Gems are drawn first, and the next entry handled here may overwrite them. For 5 gems,
		// then 100 gold, a player with 6 gems sees the gems and one with 5 sees the gold.
		case Currency_BlueGem:
			Show("icon_rewardBlueGem", price.Value());
			// The last gem is not spent while there is another way to pay.
			if(price.Value() && price.Value() < UserManager::Instance()->CurrentBlueGem())
				return;
			break;
		default:
			break;
		}
}

void CurrentLayout::Show(const char *icon, uint32_t amount)
{
	Icon.If([=](TavroImage &image) {
		image.SetActiveObject(amount);
		image.SetIcon(icon);
	});
	Value.If([=](FitToChildText &value) {
		value.Owner().SetActive(amount);
		value.SetText(TavroString::NumberFormat(amount));
	});
}

void CurrentLayout::ShowFree()
{
	SetActive(Icon, false);
	Value.If([](FitToChildText &value) {
		value.Owner().SetActive(true);
		value.SetText(TextDataManager::GetText("lang.character.talent.free"));
	});
}

} // namespace Tavro
