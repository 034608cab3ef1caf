/*
 * Hands drawing callbacks to one shared ImGui sheet, which the first request creates, and wraps
 * the font and text calls that they use.
 */
#include "Overlay.h"

#include "Engine/Objects/World.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/DeveloperWindows.h"

namespace Tavro::Overlay {

void Show(Object &host, Callback<> draw)
{
	DeveloperWindows::Show.Add(std::move(draw));
	if(World::Find<DeveloperWindows>())
		return;
	Object &sheet = Object::Make("DeveloperWindows", &host);
	sheet.Add<Canvas>().Order = std::numeric_limits<int>::max();
	sheet.Add<DeveloperWindows>();
}

void SetFontSize(int size)
{
	// The scale is relative to the font's own size: with a font of 26, a size of 52 gives 2.
	ImGui::SetWindowFontScale(float(size) / ImGui::GetFont()->FontSize);
}

void ChangeFontSize(int &size, int by)
{
	size = std::clamp(size + by, 10, 50);
}

void Write(const std::string &text, ImVec4 color)
{
	ImGui::PushStyleColor(ImGuiCol_Text, color);
	ImGui::PushTextWrapPos();
	// Taken as it is, so a percent sign in the text isn't read as a format.
	ImGui::TextUnformatted(text.data(), text.data() + text.size());
	ImGui::PopTextWrapPos();
	ImGui::PopStyleColor();
}

} // namespace Tavro::Overlay
