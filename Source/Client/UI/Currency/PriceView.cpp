/*
 * Draws a price as a caption, one icon and an amount, and judges whether the current character can
 * pay it. While the view is enabled, each character update leads to `Refresh`, which the derived
 * classes implement. In `ShowPrice` one entry of the list is chosen, drawn and compared with
 * `GetOwned`, and the verdict goes to the derived `SetEnabled`.
 */
#include "PriceView.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Rules/Prices.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(PriceView, Component, GoldIcon, RedGem, BlueGem, AncientCoinIcon, IronStone, Mythril, SoulStone, ArenaToken, Value,
         Message)

void PriceView::OnEnable()
{
	UserManager::Instance()->OnCharacterUpdate.Add({WhileEnabled(), [this](const auto &) { Refresh(); }});
	// Updates that came while the view was disabled were not heard, so it is drawn anew.
	Refresh();
}

int64_t PriceView::GetOwned(CurrencyType type, uint64_t itemUid)
{
	const auto character = UserManager::Instance()->CurrentCharacter();
	if(!character)
		return 0;
	switch(type) {
	case Currency_Gold:
		return character->Gold();
	case Currency_BlueGem:
		return character->BlueGem();
	case Currency_RedGem:
		return character->RedGem();
	case Currency_AncientCoin:
		return character->AncientCoin();
	case Currency_Uid:
		return int64_t(UserManager::Instance()->GetItemCount(itemUid));
	case Currency_Mithril:
		return character->Mithril();
	case Currency_SoulStone:
		return character->SoulStone();
	default:
		return 0;
	}
}

void PriceView::SetCaption(const std::string &message)
{
	_message = message;
	Message.If([&](FitToChildText &caption) {
		caption.Owner().SetActive(!message.empty());
		if(!message.empty())
			caption.SetText(message);
	});
}

void PriceView::ShowValue(CurrencyType type, const std::string &text)
{
	// Lights at most the icon of `type`. `Currency_None` hides them all, so `IronStone`, which is
	// listed under it, stays dark.
	const std::pair<const Ref<TavroImage> &, CurrencyType> icons[] = {
	    {GoldIcon, Currency_Gold},       {RedGem, Currency_RedGem},
	    {BlueGem, Currency_BlueGem},     {AncientCoinIcon, Currency_AncientCoin},
	    {IronStone, Currency_None},      {Mythril, Currency_Mithril},
	    {SoulStone, Currency_SoulStone}, {ArenaToken, Currency_Uid}};
	for(const auto &[icon, of] : icons)
		SetActive(icon, type != Currency_None && of == type);
	Value.If([&](FitToChildText &value) {
		value.Owner().SetActive(true);
		value.SetText(text);
	});
}

void PriceView::SetFreeCurrency()
{
	ShowValue(Currency_None, TextDataManager::GetText("lang.shop.free"));
	SetEnabled(true);
}

void PriceView::ShowPrice(Key unknown, const std::string &noCurrency)
{
	// Nothing can be compared yet, so `SetEnabled` is not called and the caller's earlier state
	// stands.
	if(!_currencies || !UserManager::Instance()->User || !UserManager::Instance()->CurrentCharacter())
		return ShowValue(Currency_None, TextDataManager::GetText(unknown));
	// Null means that no entry was chosen. If one has an amount but no currency, the caller's text
	// is shown and the state is left alone; anything else, an empty list too, is free.
	if(const Currency *price = ChoosePrice(*_currencies, GetOwned(Currency_BlueGem))) {
		ShowValue(price->Type(), TavroString::ConvertBigNumber(price->Value()));
		const bool isEnough = GetOwned(price->Type(), price->Uid()) >= price->Value();
		// `NoteLack` runs first, so a derived class already knows the currency when `SetEnabled`
		// follows.
		NoteLack(price->Type(), !isEnough);
		SetEnabled(isEnough);
	}
	else if(std::ranges::any_of(*_currencies,
	                            [](const Currency &entry) { return entry.Value() && entry.Type() == Currency_None; }))
		ShowValue(Currency_None, noCurrency);
	else
		SetFreeCurrency();
}

void PriceView::ShowPrice(CurrencyType type, int64_t amount)
{
	ShowValue(type, TavroString::NumberFormat(amount));
}

void PriceView::SetValueColor(Color color)
{
	Value.If([=](FitToChildText &value) { value.SetColor(color); });
}

} // namespace Tavro
