/*
 * Takes a draw from the button to the last result. A press goes through `Craft` to an animation
 * and then to the derived class's `Request`; the answer opens the drawn items, their closing leads
 * to the mileage reward, and that ends in `OnMileageRewardOk`, as does a failed request.
 * `_crafting` is set on the way and keeps out further presses. The code also decides between price
 * and ticket buttons, and holds special offers back until the screen is free.
 */
#include "DrawSection.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Draws/MileageProgress.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Utils/TavroLog.h"

namespace Tavro {

DESCRIBE(DrawSection, Component, UISection, BottomCover, OneTime, TenTimes, OneTimeItem, TenTimesItem, OneTimeItemCaption,
         TenTimesItemCaption, EffectAnimator, Mileage, OnOneTimeItem, OnTenTimesItem)

/// The duration of the draw animation before the request is sent, in seconds.
static constexpr float ShowTime = 2.3f;

void DrawTerms::Offer(bool ten, const Ref<CurrencyButton> &paid, const Ref<Object> &byTicket, const Ref<TavroText> &ticketCaption,
                      Callback<> onPaid) const
{
	// Tickets must cover the whole draw: with 9 of them, one draw is offered for a ticket but ten
	// for the price.
	const uint64_t count = ten ? 10 : 1;
	const bool hasTickets = UserManager::Instance()->GetItemCount(Ticket.Uid) >= count;
	SetActive(byTicket, hasTickets);
	SetLang(ticketCaption, Caption, count);
	SetActive(paid, !hasTickets);
	if(hasTickets || !paid)
		return;
	// For ten, `config.equip.gacha` becomes `config.equip.gacha10`.
	const std::string key = std::string(Price) + (ten ? "10" : "");
	const Callback<bool> onPress(paid.Get(), [onPaid](bool yes) {
		if(yes)
			onPaid();
	});
	if(const PriceList *price = GetConfigPrice(Key(key)))
		return paid->Invalidate(Lang(Caption, count), *price, onPress);
	TavroLog::LogError("Fail to get {0}", key);
	// The button is left without caption and price; a press has a callback only for ten, and only
	// if the terms allow it.
	paid->Invalidate("", std::nullopt, ten && OffersUnpricedTen ? onPress : Callback<bool>());
}

void OfferWatch::Begin(Component &screen, const char *location, std::function<bool()> isBusy)
{
	_isBusy = std::move(isBusy);
	const auto look = [this, &screen, location] {
		UserManager::Instance()->UpdateConditionalPackageItems(location);
		// A new look replaces the wait of the last one, so that several updates in a row do not
		// open several offers.
		_waitForGuide.Stop();
		_waitForGuide = screen.StartRoutine(WaitForGuide(this, location));
	};
	UserManager::Instance()->OnAchievementUpdated.Add({screen.WhileEnabled(), look});
	look();
}

Routine OfferWatch::WaitForGuide(const OfferWatch *watch, const char *location)
{
	// An offer lies on the screen, which is still being opened or told of its answer.
	co_await NextFrame();
	while(watch->_isBusy())
		co_await Seconds(1);
	while(GuideManager::Instance().IsPlayingGuide())
		co_await NextFixedStep();
	UserManager::Instance()->ShowLatestConditionalPopup(location);
}

void DrawSection::OnDisable()
{
	_around.Restore();
	// An animation that is cut short has cost nothing.
	if(std::exchange(_crafting, false)) {
		SetActive(BottomCover, false);
		SetActive(UISection, true);
	}
}

void DrawSection::Invalidate()
{
	SetActive(BottomCover, false);
	SetActive(UISection, true);
	Terms().Offer(false, OneTime, OneTimeItem, OneTimeItemCaption, {this, [this] { Craft(false, false); }});
	Terms().Offer(true, TenTimes, TenTimesItem, TenTimesItemCaption, {this, [this] { Craft(true, false); }});
	Fill(Mileage);
}

void DrawSection::Craft(bool ten, bool item)
{
	// The order matters: a press refused because of `_draw` must leave `_crafting` as it was, or
	// the flag would be set with no routine to clear it.
	if(!_draw.IsUnderWay() && !std::exchange(_crafting, true))
		StartRoutine(CraftProc(ten, item));
}

Routine DrawSection::CraftProc(bool ten, bool item)
{
	_around.HideTopBar();
	SetActive(BottomCover, true);
	SetActive(UISection, false);
	if(EffectAnimator)
		EffectAnimator->SetTrigger("Explode");
	SoundManager::Instance().PlaySound("Snd_UI_Equipment_Making");
	co_await Seconds(ShowTime);
	Request(ten, item);
}

void DrawSection::OnCraft(const Gains &drawn, const std::string &guide, Callback<> onClosed)
{
	// With no items or no popup there is nothing to close, so the next step is called directly;
	// otherwise the draw would never reach its end and the buttons would stay hidden.
	const auto popup = drawn.List().empty() ? nullptr : PopUp<ItemAcquirementPopup>(drawn, onClosed);
	if(popup)
		popup->SetOneLineGuideText(guide);
	else
		onClosed();
}

void DrawSection::OnResultOk(const Gains &reward)
{
	ShowAcquiredIfReward(reward, {this, [this] { OnMileageRewardOk(); }});
}

void DrawSection::OnMileageRewardOk()
{
	_crafting = false;
	_around.HideTopBar(false);
	if(EffectAnimator)
		EffectAnimator->SetTrigger("Reset");
	Invalidate();
}

} // namespace Tavro
