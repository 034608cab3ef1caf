#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"

namespace Tavro {

/// Keeps the notice of a facility in sight when the facility itself has scrolled away: its emblem at the edge of the
/// screen.
class TerritoryNotiElm : public Component {
public:
	void Describe(Description &d) override;
	void OnFixedStep() override;

	/// By the name of the facility's short-cut.
	void SetIcon(const std::string &shortcut);
	void Show(bool show);

	Ref<TavroImage> Emblem;
	Ref<Image> Frame, RedDot;
	/// The lowest position of the marker, above the controls at the foot of the screen.
	float Lowest = 0;
};

} // namespace Tavro
