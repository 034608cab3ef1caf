#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

/// Which element beats which. Its template says so; this puts in the pictures that the slots use too.
class AttributeInfoPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void Invalidate() override {}

	Ref<TavroImage> FireIcon, IceIcon, EarthIcon, LightningIcon, HolyIcon, ShadowIcon;
};

} // namespace Tavro
