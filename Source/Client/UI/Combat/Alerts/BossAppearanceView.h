#pragma once

#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

/// Announces a stage's boss.
class BossAppearanceView : public TavroView {
public:
	void Describe(Description &d) override;
	using TavroView::Show;
	void Show() override;
	void Invalidate() override {}
};

} // namespace Tavro
