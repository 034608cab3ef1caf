#pragma once

#include "Client/UI/Currency/PriceView.h"
#include "Client/UI/ShortCut/IShortCutTrigger.h"
#include "Client/UI/Widgets/Buttons/LongPressHandler.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Utils/TavroType.h"

namespace Tavro {

/// A pay button. It tracks the player's currencies; when one is short, a press says which.
///
/// Its template binds the click of its `TavroButton` to `OnButton`; one that repeats while it is held binds the three
/// events of its press handler instead.
class CurrencyButton : public PriceView, public IShortCutTrigger {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;

	/// `callback` gets true for an affordable press, and false when the player went to buy gems instead. `disabledCallback` runs
	/// when the disabled button is pressed or held.
	void Invalidate(const std::string &message, std::optional<PriceList> currencies, TavroType::FunctionBoolParam callback,
	                TavroType::FunctionNoParam disabledCallback = {});
	/// Without the amount.
	void InvalidateSimple(const std::string &message, std::optional<PriceList> currencies, TavroType::FunctionBoolParam callback,
	                      TavroType::FunctionNoParam disabledCallback = {});
	void InvalidateCurrency(const std::string &message, const GameData::Currency &currency, TavroType::FunctionBoolParam callback,
	                        TavroType::FunctionNoParam disabledCallback = {});
	/// These two leave the callback as it is.
	void SetGold(const std::string &message, int64_t gold) { SetSingle(message, GameData::Currency_Gold, gold); }
	void SetMythril(const std::string &message, int64_t mythril) { SetSingle(message, GameData::Currency_Mithril, mythril); }
	/// Against another amount than the character's own.
	void SetGold(const std::string &message, int64_t value, int64_t current, TavroType::FunctionBoolParam callback);
	void SetCallback(TavroType::FunctionBoolParam callback, TavroType::FunctionNoParam disabledCallback = {});

	void SetEnabled(bool enable) override;
	/// Changes only the look: a press still runs the callback, which can say why it refuses.
	void SetEnabledUI(bool enable);
	/// For a reason other than the price, which a press tells by this key.
	void DisableButton(const std::string &reasonKey);
	/// Sets the repeat interval while the button is held.
	void SetDelayGap(float seconds);
	void CancelTouch();

	bool IsInteractable() const override { return _interactable; }
	void SetInteractable(bool interactable) override { _interactable = interactable; }
	void Trigger() override { OnButton(); }

	void OnButton();
	void OnRepeatPress();
	void OnRepeatFinished();
	void OnDisabledButton();

	Ref<TavroButton> TouchButton;
	Ref<Image> DisabledCover;
	Ref<LongPressHandler> ButtonHandler;
	bool SupportLongClick = false;
	BoundEvent<> OnRepeatButton, OnRepeatEnd;
	/// Where the notice of what is missing appears.
	float ToastPopupPosY = 0;

protected:
	void Refresh() override;
	void NoteLack(GameData::CurrencyType type, bool isLacking) override;

private:
	void Begin(const std::string &message);
	void SetSingle(const std::string &message, GameData::CurrencyType type, int64_t amount);
	void ShowCover(bool show);
	void ShowLackToast();
	void OnReleaseBlock() { _blocked = false; }

	TavroType::FunctionBoolParam _callback;
	TavroType::FunctionNoParam _disabledCallback;
	GameData::CurrencyType _singleType = GameData::Currency_None;
	int64_t _singleAmount = 0;
	std::string _disableReason;
	/// One bit for each currency that is short.
	unsigned _lacks = 0;
	bool _enabled = false, _blocked = false, _interactable = true;
};

} // namespace Tavro
