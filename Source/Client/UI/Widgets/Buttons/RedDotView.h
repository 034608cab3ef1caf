#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

/// The red dot on a button behind which something waits for the player.
class RedDotView : public TavroView {
public:
	void Describe(Description &d) override;

	virtual std::string RedDotKey() const { return "RedDotKey"; }
	/// Load and save what the player has already seen, for subclasses that decide by themselves when to show the dot.
	virtual void LoadState() {}
	virtual void SaveState() {}
	virtual void ShowRedDot(bool visible);

	Ref<TavroImage> RedDotImage;
	bool IsVisible = false, IsInitialized = false;
};

} // namespace Tavro
