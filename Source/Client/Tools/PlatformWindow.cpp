/*
 * Open makes a persistent object that keeps the title, the buttons and the callback, and registers
 * Draw with the overlay. Draw covers the whole screen in each frame until a button is pressed,
 * then destroys the window and reports the button's index.
 */
#include "PlatformWindow.h"

#include "Client/Tools/Overlay.h"
#include "Engine/Scenes/Scene.h"

namespace Tavro {

DESCRIBE(PlatformWindow, Component)

void PlatformWindow::Open(const std::string &title, const std::vector<std::string> &buttons, Choose choose)
{
	PlatformWindow &window = Object::Make("PlatformWindow").Add<PlatformWindow>();
	Scene::Persist(window.Owner());
	window._title = title;
	window._buttons = buttons;
	window._choose = std::move(choose);
	Overlay::Show(window.Owner(), {&window, [&window] { window.Draw(); }});
}

void PlatformWindow::Draw()
{
	const ImVec2 screen = ImGui::GetIO().DisplaySize;
	ImGui::SetNextWindowPos({});
	ImGui::SetNextWindowSize(screen);
	ImGui::SetNextWindowBgAlpha(1);
	ImGui::Begin("The publisher's platform", nullptr,
	             ImGuiWindowFlags_NoResize | ImGuiWindowFlags_NoMove | ImGuiWindowFlags_NoCollapse);
	Overlay::SetFontSize(52);
	ImGui::SetCursorPosY(screen.y / 3);
	Overlay::Write(_title, {1, 1, 1, 1});
	Overlay::SetFontSize(36);
	Overlay::Write("A phone shows the publisher's own view here.\n\n", {.7f, .7f, .7f, 1});
	// The choice is only noted here, so that Begin gets its End before the window goes.
	std::optional<size_t> chosen;
	for(size_t i = 0; i < _buttons.size(); ++i)
		if(ImGui::Button(_buttons[i].c_str(), {-1, 110}))
			chosen = i;
	ImGui::End();
	if(!chosen)
		return;
	// Moved into a local first, because the call comes after Destroy and must not depend on this
	// window's members.
	const Choose choose = std::exchange(_choose, nullptr);
	Owner().Destroy();
	choose(*chosen);
}

} // namespace Tavro
