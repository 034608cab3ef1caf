#pragma once

#include "Engine/UI/Button.h"

namespace Tavro {

/// Makes the back key press the button on the same object, until it is gone or a newer one takes over.
class HandleBackKey : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;

	void Invoke();
};

} // namespace Tavro
