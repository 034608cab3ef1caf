#pragma once

#include "Engine/UI/Image.h"

namespace Tavro {

/// Fades the image beside it out and in again, for ever.
class TavroAlphaBlink : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnFixedStep() override;

	/// Seconds for fading out.
	float Period = 1, Min = 0, Max = 1;

private:
	Ref<Image> _target;
	float _alpha = 1;
	bool _fadeout = true;
};

} // namespace Tavro
