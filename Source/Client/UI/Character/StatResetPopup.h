#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

class CurrencyButton;
class StatTag;

/// Resets all talent points that were spent on stats.
class StatResetPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// The callback runs after the reset, and after a failed one.
	void Invalidate(Callback<> callback);
	void OnResetButton(bool use);

	std::vector<Ref<StatTag>> StatTags;
	Ref<TavroText> ResetPoints;
	Ref<CurrencyButton> ResetButton;

private:
	Errand _reset;
	Callback<> _callback;
	int _prevTotalPoint = 0;
};

} // namespace Tavro
