#pragma once

#include "Engine/UI/Button.h"

namespace Tavro {

/// Makes the back key press the button on the same object, while it is active and no newer one is.
class HandleBackKey : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;

	void Invoke();
};

} // namespace Tavro
