#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Rows.h"

namespace Tavro {

class CurrencyButton;
class CurrencyLabel;
class TavroImageLabel;
class Toggle;

/// Offers hours of hunting at once, for a price that rises with each use of the day.
class AutoHuntingPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override { CancelInvoke(&AutoHuntingPopup::ResetTimeUpdate); }

	void Init();
	void Invalidate() override { Init(); }
	void UpdateCurrencyButton();
	void ResetTimeUpdate();
	void OnStartButton(bool use);
	void OnDisabledStartButton();
	void OnClickInfoButton();
	void OnCloseButton() { Close(); }

	/// Challenges bosses one after another during the hunt.
	Ref<Toggle> SerialBossToggle;
	Ref<TavroImage> AutoHuntingIcon;
	Ref<TavroText> ResetText;
	Ref<CurrencyButton> AutoHuntingButton;
	/// In the button's place when all uses are gone.
	Ref<Object> NoUseMessage;

private:
	uint64_t _resetTimestamp = 0;
};

/// The table of those prices, with the uses that each still holds for the player and for the party.
class AutoHuntingInfoPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	void Invalidate() override;
	void OnCloseButton() { Close(); }

	Ref<Object> RowConsumeValue, RowMyUse, RowPartyUse;
	Ref<CurrencyLabel> CurrencyBoxSample;
	Ref<TavroImageLabel> InfoBoxSample;
	Ref<TavroText> InfoText0, InfoText1;

private:
	Rows<CurrencyLabel> _prices;
	Rows<TavroImageLabel> _uses;
};

} // namespace Tavro
