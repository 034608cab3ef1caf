#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

/// Explains which attribute is strong against which. The texts are in the template; the code sets the icons that skill slots use.
class AttributeInfoPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void Invalidate() override {}

	Ref<TavroImage> FireIcon, IceIcon, EarthIcon, LightningIcon, HolyIcon, ShadowIcon;
};

} // namespace Tavro
