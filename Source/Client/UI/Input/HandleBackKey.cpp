/*
 * Registers with `UIManager` while enabled, and turns the back key into a click event of its
 * object's button.
 */
#include "HandleBackKey.h"

#include "Client/Managers/UIManager.h"

namespace Tavro {

DESCRIBE(HandleBackKey, Component)

void HandleBackKey::OnEnable()
{
	UIManager::Instance().If([this](UIManager &ui) { ui.RegisterBackKey(*this); });
}

void HandleBackKey::OnDisable()
{
	// The manager may be gone before this component is disabled.
	if(UIManager::IsLoaded())
		UIManager::Instance().If([this](UIManager &ui) { ui.UnregisterBackKey(*this); });
}

void HandleBackKey::Invoke()
{
	Owner().Get<Button>().If([](Button &button) { button.Click.Fire(button); });
}

} // namespace Tavro
