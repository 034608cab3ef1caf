#pragma once

#include "Engine/UI/Label.h"

namespace Tavro {

/// Marks a text that lies on a bow. It is drawn straight.
class TavroCurlyUI : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	Ref<Label> UiGraphic;
};

} // namespace Tavro
