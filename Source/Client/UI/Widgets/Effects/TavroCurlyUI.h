#pragma once

#include "Engine/UI/Label.h"

namespace Tavro {

/// Marks a curved text. It is drawn straight.
class TavroCurlyUI : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	Ref<Label> UiGraphic;
};

} // namespace Tavro
