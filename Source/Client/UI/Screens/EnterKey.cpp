#include "EnterKey.h"

#include "Client/Managers/UIManager.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/TextInput.h"

namespace Tavro {

DESCRIBE(EnterKey, Component, Presses)

/// True while a popup or a guide lies over the object.
static bool IsCoveredUp(Object &object)
{
	const auto hits = Interface::Hits(object.ScreenArea().Center());
	return hits.empty() || (hits[0].Get() != &object && !hits[0]->IsBelow(object));
}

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
	else if(Presses->CanBeUsed() && !IsCoveredUp(Presses->Owner()))
		Presses->OnPointerClick({});
}

} // namespace Tavro
