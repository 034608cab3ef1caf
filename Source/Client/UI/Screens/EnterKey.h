#pragma once

#include "Engine/UI/Button.h"

namespace Tavro {

/// Makes the enter key in a text field press the form's main button, whenever a finger could press it too:
///
///     <TextField is="EnterKey" presses="SignInButton"/>
class EnterKey : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	/// Tells the enter key from a loss of focus: a text field is submitted by either.
	static bool IsDown();

	Ref<Button> Presses;

private:
	void OnSubmitted();
};

} // namespace Tavro
