#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

/// Offers a package that has just opened for the player.
class ConditionalPurchasePopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(uint64_t uid) { PackageUid = uid; }

	uint64_t PackageUid = 0;
};

} // namespace Tavro
