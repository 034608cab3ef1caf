#include "EnterKey.h"

#include "Client/Managers/UIManager.h"
#include "Engine/UI/TextInput.h"

namespace Tavro {

DESCRIBE(EnterKey, Component, Presses)

void EnterKey::OnCreate()
{
	Owner().Get<TextInput>()->Submitted.Add({this, [this](const std::string &) { OnSubmitted(); }});
}

bool EnterKey::IsDown()
{
	return Input::Get().DidKeyGoDown(SDLK_RETURN) || Input::Get().DidKeyGoDown(SDLK_KP_ENTER);
}

void EnterKey::OnSubmitted()
{
	if(!IsDown() || !Presses || !IsActiveAndEnabled())
		return;
	// The field keeps the keyboard, so that the key can be pressed again after the wait.
	if(UIManager::Instance()->IsWaiting())
		Owner().Get<TextInput>()->Focus();
	else if(Presses->CanBeUsed() && EventSystem::Reaches(Presses->Owner(), Presses->Owner().ScreenArea().Center()))
		Presses->OnPointerClick({});
}

} // namespace Tavro
