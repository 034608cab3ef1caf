/*
 * Moves an alpha value between Min and Max at each fixed step and writes it into the image's
 * colour.
 */
#include "TavroAlphaBlink.h"

#include "Engine/Time/GameTime.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(TavroAlphaBlink, Component, Period, Min, Max)

void TavroAlphaBlink::OnCreate()
{
	_target = Owner().Get<Image>();
	_alpha = Max;
}

void TavroAlphaBlink::OnFixedStep()
{
	if(!_target || Period <= 0)
		return;
	// With Min 0.5, Max 1 and Period 1, fading out takes one second and fading in half of one.
	_alpha += GameTime::FixedStep / Period * (_fadeout ? Min - Max : 1);
	if(_alpha < Min || _alpha > Max)
		_fadeout = _alpha > Max;
	// std::clamp needs an upper bound that is not below the lower one.
	_alpha = std::clamp(_alpha, Min, std::max(Min, Max));
	_target->Color = Color().Fade(_alpha);
}

} // namespace Tavro
