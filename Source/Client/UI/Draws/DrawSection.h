#pragma once

#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Surroundings.h"
#include "Engine/Objects/Object.h"
#include "GameDataManager/Tables/Key.h"

namespace Tavro {

class Animator;
class CurrencyButton;
class Gains;
class MileageProgress;
class TavroText;

/// The prices and button captions of one gacha.
struct DrawTerms {
	Key Ticket;
	/// The setting with the price of one; that of ten ends in "10".
	std::string_view Price;
	Key Caption;
	/// Ten can be asked for even when the data has no price for them; the server judges.
	bool OffersUnpricedTen = false;

	/// Shows one of the two buttons for one draw or for ten: that for tickets as long as there are enough.
	void Offer(bool ten, const Ref<CurrencyButton> &paid, const Ref<Object> &byTicket, const Ref<TavroText> &ticketCaption,
	           Callback<> onPaid) const;
};

/// Opens the newest special offer of a location, once neither its screen nor a guide is busy.
class OfferWatch {
public:
	/// From each `OnEnable` of the screen. It looks again whenever an achievement changes.
	void Begin(Component &screen, const char *location, std::function<bool()> isBusy);

private:
	static Routine WaitForGuide(const OfferWatch *watch, const char *location);

	std::function<bool()> _isBusy;
	RoutineHandle _waitForGuide;
};

/// The base of the gacha screens, with single and tenfold draws: buttons, animation, request, results and mileage rewards.
/// However a draw ends, the buttons and the top bar are restored.
class DrawSection : public Component {
public:
	void Describe(Description &d) override;
	void OnDisable() override;

	void Invalidate();
	void OnOneTimeItem() { Craft(false, true); }
	void OnTenTimesItem() { Craft(true, true); }

	/// All that is hidden during a draw, and what covers the rest then.
	Ref<Object> UISection, BottomCover;
	Ref<CurrencyButton> OneTime, TenTimes;
	/// The same for tickets.
	Ref<Object> OneTimeItem, TenTimesItem;
	Ref<TavroText> OneTimeItemCaption, TenTimesItemCaption;
	/// The draw animation: "Explode", and "Reset" afterwards.
	Ref<Animator> EffectAnimator;
	Ref<MileageProgress> Mileage;

protected:
	virtual DrawTerms Terms() const = 0;
	/// Calls `Send` with the place's own request.
	virtual void Request(bool ten, bool item) = 0;
	/// `drawn`: the list of the answer that holds what was drawn.
	template <class Req, class List>
	void Send(const std::string &characterId, bool ten, bool item, const List &(Req::Answer::*drawn)() const,
	          std::string guide = "");

	Surroundings _around;
	/// From the press until the last result is closed.
	bool _crafting = false;

private:
	void Craft(bool ten, bool item);
	Routine CraftProc(bool ten, bool item);
	void OnCraft(const Gains &drawn, const std::string &guide, Callback<> onClosed);
	void OnResultOk(const Gains &reward);
	/// The end of every draw, also of a refused one.
	void OnMileageRewardOk();

	Errand _draw;
};

template <class Req, class List>
void DrawSection::Send(const std::string &characterId, bool ten, bool item, const List &(Req::Answer::*drawn)() const,
                       std::string guide)
{
	Req request;
	request.SetCharacterId(characterId);
	request.SetSerial(ten);
	request.SetUseItem(item);
	_draw.Send(
	    request,
	    [=, this](const typename Req::Answer &answer) {
		    OnCraft((answer.*drawn)(), guide, {this, [this, answer] { OnResultOk(answer); }});
	    },
	    [this] { OnMileageRewardOk(); });
}

} // namespace Tavro
