/*
 * Runs a pay button: what it costs, whether it can be pressed, and what a press does. Each setter
 * that gives a new price goes through Begin, which wipes the former price, lacks and disable
 * reason, and then fills in the new one. A press on an enabled button runs _callback; on a
 * disabled one OnButton shows a notice chosen from _disableReason and _lacks. Refresh repeats the
 * last setup from the remembered _currencies or _singleType.
 */
#include "CurrencyButton.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Popup/ToastPopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Animation/Animator.h"
#include "HttpConnection/AppVersionInfo.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(CurrencyButton, PriceView, TouchButton, DisabledCover, ButtonHandler, SupportLongClick, OnRepeatButton, OnRepeatEnd,
         ToastPopupPosY, OnButton, OnRepeatPress, OnRepeatFinished, OnDisabledButton)

/// The reason of a button that only looks switched off. It has no text.
static constexpr const char *External = "external";

void CurrencyButton::OnCreate()
{
	if(!TouchButton)
		TouchButton = Owner().Get<TavroButton>();
	if(!ButtonHandler)
		ButtonHandler = Owner().Get<LongPressHandler>();
}

void CurrencyButton::OnEnable()
{
	// A change of SupportLongClick reaches the handler only at the next enabling.
	ButtonHandler.If([this](LongPressHandler &handler) { handler.SupportLongClick = SupportLongClick; });
	PriceView::OnEnable();
}

void CurrencyButton::Begin(const std::string &message)
{
	_disableReason.clear();
	_lacks = 0;
	_currencies.reset();
	_singleType = Currency_None;
	ShowCover(false);
	SetCaption(message);
	SetEnabled(true);
}

void CurrencyButton::Invalidate(const std::string &message, std::optional<PriceList> currencies,
                                TavroType::FunctionBoolParam callback, TavroType::FunctionNoParam disabledCallback)
{
	Begin(message);
	SetCallback(std::move(callback), std::move(disabledCallback));
	_currencies = std::move(currencies);
	ShowPrice("lang.character.talent.free", TextDataManager::GetText("lang.character.talent.free"));
}

void CurrencyButton::InvalidateSimple(const std::string &message, std::optional<PriceList> currencies,
                                      TavroType::FunctionBoolParam callback, TavroType::FunctionNoParam disabledCallback)
{
	Invalidate(message, std::move(currencies), std::move(callback), std::move(disabledCallback));
	SetActive(Value, false);
}

void CurrencyButton::InvalidateCurrency(const std::string &message, const Currency &currency,
                                        TavroType::FunctionBoolParam callback, TavroType::FunctionNoParam disabledCallback)
{
	PriceList currencies;
	*currencies.Add() = currency;
	Invalidate(message, std::move(currencies), std::move(callback), std::move(disabledCallback));
}

void CurrencyButton::SetSingle(const std::string &message, CurrencyType type, int64_t amount)
{
	Begin(message);
	_singleType = type;
	_singleAmount = amount;
	ShowPrice(type, amount);
	// Without a character there is nothing to compare with: the amount turns grey and the button
	// stays enabled from Begin.
	if(!UserManager::Instance()->CurrentCharacter())
		return SetValueColor({128, 128, 128});
	const bool isEnough = GetOwned(type) >= amount;
	NoteLack(type, !isEnough);
	SetEnabled(isEnough);
}

void CurrencyButton::SetGold(const std::string &message, int64_t value, int64_t current, TavroType::FunctionBoolParam callback)
{
	// Neither _currencies nor _singleType is set afterwards, so Refresh doesn't recompute this
	// price. With value 500 and current 300 the lack is noted and the button disabled.
	Begin(message);
	_callback = std::move(callback);
	ShowPrice(Currency_Gold, value);
	NoteLack(Currency_Gold, current < value);
	SetEnabled(current >= value);
}

void CurrencyButton::SetCallback(TavroType::FunctionBoolParam callback, TavroType::FunctionNoParam disabledCallback)
{
	_callback = std::move(callback);
	// An empty disabledCallback keeps the earlier one; Refresh relies on this, as it passes none.
	if(disabledCallback)
		_disabledCallback = std::move(disabledCallback);
}

void CurrencyButton::Refresh()
{
	// Begin clears _disableReason, so it is saved here and applied again after the price is set
	// up.
	const std::string reason = _disableReason;
	// _currencies has to be copied, since Begin resets it before the argument is stored.
	if(_currencies)
		Invalidate(std::string(_message), std::optional(_currencies), _callback);
	else if(_singleType != Currency_None && _singleAmount > 0)
		SetSingle(std::string(_message), _singleType, _singleAmount);
	if(reason == External)
		SetEnabledUI(false);
	else if(!reason.empty())
		DisableButton(reason);
}

void CurrencyButton::ShowCover(bool show)
{
	SetActive(DisabledCover, show);
}

void CurrencyButton::SetEnabled(bool enable)
{
	static constexpr Color DisabledColor{224, 63, 68};
	// DisableButton clears only _enabled, so _hasEnoughCurrency still tells a lack of money from
	// another reason; OnDisabledButton depends on the difference.
	_enabled = _hasEnoughCurrency = enable;
	SetValueColor(enable ? Color{255, 255, 255} : DisabledColor);
	ShowCover(!enable);
}

void CurrencyButton::SetEnabledUI(bool enable)
{
	ShowCover(!enable);
	_disableReason = External;
}

void CurrencyButton::DisableButton(const std::string &reasonKey)
{
	_enabled = false;
	_disableReason = reasonKey;
	ShowCover(true);
}

void CurrencyButton::SetDelayGap(float seconds)
{
	if(auto *handler = dynamic_cast<LongPressCustomHandler *>(ButtonHandler.Get()); handler && SupportLongClick)
		handler->DelayGap = seconds;
}

void CurrencyButton::CancelTouch()
{
	ButtonHandler.If([](LongPressHandler &handler) { handler.CancelTouch(); });
}

void CurrencyButton::OnButton()
{
	if(_blocked)
		return;
	// Before the callback, which may open what covers this button, or close it. Hidden and shown again within a double tap, the
	// button stays blocked.
	_blocked = true;
	InvokeAfter(&CurrencyButton::OnReleaseBlock, .3f);
	if(_enabled)
		_callback(true);
	else
		ShowLackToast();
}

void CurrencyButton::OnRepeatPress()
{
	// _blocked is not consulted here, so repeats can come faster than the .3 seconds between
	// clicks.
	if(!_enabled)
		return _disabledCallback();
	Owner().Get<Animator>().If([](Animator &animator) { animator.SetTrigger("Flinch"); });
	OnRepeatButton.Fire(*this);
}

void CurrencyButton::OnRepeatFinished()
{
	if(_enabled)
		OnRepeatEnd.Fire(*this);
	else
		_disabledCallback();
}

void CurrencyButton::OnDisabledButton()
{
	if(_hasEnoughCurrency)
		_disabledCallback();
}

void CurrencyButton::NoteLack(CurrencyType type, bool isLacking)
{
	// The bit is cleared before it is set, so a currency that suffices again is no longer
	// reported. For type 3, _lacks 1010 in binary becomes 0010 when isLacking is false and stays
	// 1010 when it is true.
	_lacks = (_lacks & ~(1u << type)) | unsigned(isLacking) << type;
}

void CurrencyButton::ShowLackToast()
{
	const Ref<UIManager> ui = UIManager::Instance();
	const auto toast = [&](const std::string &key) {
		ui->ShowToastPopupWithLangKey(key).If([this](ToastPopup &popup) { popup.SetPositionY(ToastPopupPosY); });
	};
	// A reason from DisableButton outranks the currencies. External has no text, so it falls
	// through to them.
	if(!_disableReason.empty() && _disableReason != External)
		return toast(_disableReason);
	if(_lacks & 1u << Currency_RedGem) {
		const auto goShopping = [this](MessagePopupResult answer) {
			if(answer != MessagePopupResult::Yes)
				return;
			// The callback hears of it before the shop opens, and any other answer leaves it
			// uncalled.
			_callback(false);
			UIManager::Instance()->OpenGemShop();
		};
		if(AppVersionInfo::GetMode() == ServerMode::Xarn)
			ui->ShowToastPopup(TextDataManager::GetStaticText("lang.static.redgem.lack"));
		else
			ui->ShowMessageBoxWithLangKey("lang.link.redgem.lack", "lang.link.redgem", {this, goShopping});
		return;
	}
	// The first match wins, so the order sets the priority: with gold and mithril both short, only
	// gold is named.
	static constexpr std::pair<CurrencyType, const char *> notices[] = {
	    {Currency_Gold, "lang.toast.gold.lack"},           {Currency_AncientCoin, "lang.toast.ancientcoin.lack"},
	    {Currency_BlueGem, "lang.toast.bluegem.lack"},     {Currency_Mithril, "lang.toast.mithril.lack"},
	    {Currency_SoulStone, "lang.toast.soulstone.lack"}, {Currency_Uid, "lang.toast.arena.token.lack"}};
	for(const auto &[type, key] : notices)
		if(_lacks & 1u << type)
			return toast(key);
}

} // namespace Tavro
