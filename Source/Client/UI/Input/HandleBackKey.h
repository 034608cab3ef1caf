#pragma once

#include "Engine/UI/Button.h"

namespace Tavro {

/// Makes the button beside it the one that the back key presses, for as long as it is there and no newer one comes.
class HandleBackKey : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;

	void Invoke();
};

} // namespace Tavro
