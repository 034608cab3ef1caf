/*
 * Shows a message and hides it once the fixed steps add up to its duration.
 */
#include "ToastTestPopup.h"

#include "Client/UI/Screens/Fill.h"
#include "Engine/Time/GameTime.h"

namespace Tavro {

DESCRIBE(ToastTestPopup, TavroView, Message, ClosePopup)

void ToastTestPopup::SetText(const std::string &text)
{
	Tavro::SetText(Message, text);
}

void ToastTestPopup::Invalidate(const std::string &message, float duration)
{
	SetText(message);
	_duration = duration;
	Show();
}

void ToastTestPopup::OnFixedStep()
{
	_elapse += GameTime::FixedStep;
	if(_elapse < _duration)
		return;
	// Cleared for the next count, which would otherwise end at once.
	_elapse = 0;
	Hide();
}

} // namespace Tavro
