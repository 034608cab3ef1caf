#include "WaitForQuiet.h"

#include "Client/Managers/UIManager.h"

namespace Tavro {

static bool IsPopupShown()
{
	UIManager &ui = *UIManager::Instance();
	const UIManager::Stack *top = ui.TopModalStack();
	return ui.ModalOpened() ||
	       (top && std::ranges::any_of(*top, [](const auto &entry) { return entry && entry->Owner().IsActive(); }));
}

Routine WaitForQuiet(float seconds)
{
	constexpr float glance = .1f;
	for(float quiet = 0; quiet < seconds; quiet = IsPopupShown() ? 0 : quiet + glance)
		co_await Seconds(glance);
}

} // namespace Tavro
