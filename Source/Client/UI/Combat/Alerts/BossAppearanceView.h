#pragma once

#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

/// The boss of a stage comes.
class BossAppearanceView : public TavroView {
public:
	void Describe(Description &d) override;
	using TavroView::Show;
	void Show() override;
	void Invalidate() override {}
};

} // namespace Tavro
