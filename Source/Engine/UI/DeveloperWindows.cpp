/*
 * Runs Dear ImGui inside a widget. OnFrame passes it the area and input, lets the listeners of
 * `Show` build their windows and ends the frame with Render; Draw turns the resulting vertex lists
 * into painter meshes. The context and the font picture are shared by all such widgets and made on
 * first use, so Draw and IsSolid check for a context before they ask ImGui anything. ImGui counts
 * y down from the top of the area and the engine counts it up, so positions are flipped on the way
 * in and out.
 */
#include "Engine/UI/DeveloperWindows.h"

#include "Engine/Objects/World.h"
#include "Engine/UI/Input.h"

#include <imgui.h>
#include <imgui_internal.h>

#include <algorithm>

namespace Tavro {

DESCRIBE(DeveloperWindows, Widget)

/// Letters are drawn larger than they are stored: a phone's screen has small pixels.
static const float Zoom = 2;

static Sprite &Ink()
{
	static Sprite ink;
	return ink;
}

/// Made when the first window is shown: players never pay for it.
static ImGuiIO &Open()
{
	if(ImGui::GetCurrentContext())
		return ImGui::GetIO();
	ImGui::CreateContext();
	ImGuiIO &io = ImGui::GetIO();
	// Without these names ImGui writes no settings or log file.
	io.IniFilename = io.LogFilename = nullptr;
	ImFontConfig font;
	font.SizePixels = 13 * Zoom;
	io.Fonts->AddFontDefault(&font);
	unsigned char *ink;
	int width, height;
	io.Fonts->GetTexDataAsAlpha8(&ink, &width, &height);
	Pixels pixels(width, height);
	for(size_t i = 0; i < pixels.Data.size(); ++i)
		pixels.Data[i].a = ink[i];
	Ink().Picture = std::make_shared<Picture>(std::move(pixels));
	ImGui::GetStyle().ScaleAllSizes(Zoom);
	// ImGui finds its named keys in KeysDown through this map, so Listen must fill that array by
	// scancode.
	constexpr std::pair<ImGuiKey, SDL_Scancode> KEYS[] = {{ImGuiKey_Tab, SDL_SCANCODE_TAB},
	                                                      {ImGuiKey_LeftArrow, SDL_SCANCODE_LEFT},
	                                                      {ImGuiKey_RightArrow, SDL_SCANCODE_RIGHT},
	                                                      {ImGuiKey_UpArrow, SDL_SCANCODE_UP},
	                                                      {ImGuiKey_DownArrow, SDL_SCANCODE_DOWN},
	                                                      {ImGuiKey_Home, SDL_SCANCODE_HOME},
	                                                      {ImGuiKey_End, SDL_SCANCODE_END},
	                                                      {ImGuiKey_Delete, SDL_SCANCODE_DELETE},
	                                                      {ImGuiKey_Backspace, SDL_SCANCODE_BACKSPACE},
	                                                      {ImGuiKey_Enter, SDL_SCANCODE_RETURN},
	                                                      {ImGuiKey_Escape, SDL_SCANCODE_ESCAPE}};
	for(const auto &[key, code] : KEYS)
		io.KeyMap[key] = code;
	return io;
}

void DeveloperWindows::Listen(float seconds) const
{
	ImGuiIO &io = Open();
	const Rect area = Owner().Area;
	const Input &input = Input::Get();
	io.DisplaySize = {area.w, area.h};
	// ImGui asserts that the time step is above 0.
	io.DeltaTime = std::max(seconds, 1e-4f);
	// With the area's top at 800, a pointer at y = 750 becomes 50.
	io.MousePos = {input.PointerPosition().x - area.x, area.Top() - input.PointerPosition().y};
	io.MouseDown[0] = input.IsPointerHeld();
	io.MouseWheel = input.Wheel();
	// Clearing first means a key counts as down only in frames where Typing reports it.
	std::fill(std::begin(io.KeysDown), std::end(io.KeysDown), false);
	for(const Input::Typed &typed : input.Typing())
		if(typed.Kind == Input::Typed::Text)
			io.AddInputCharactersUTF8(typed.Letters.c_str());
		else if(typed.Kind == Input::Typed::Key && typed.Pressed.scancode < std::size(io.KeysDown))
			io.KeysDown[typed.Pressed.scancode] = true;
}

void DeveloperWindows::OnFrame(float seconds)
{
	// Returning before Listen also means that no context is made while nobody listens.
	if(Show.IsEmpty() || Owner().Area.w <= 0)
		return;
	Listen(seconds);
	ImGui::NewFrame();
	World::Guard(*this, "developer windows", [] { Show(); });
	// A listener that threw may have left windows open.
	ImGui::ErrorCheckEndFrameRecover(nullptr);
	ImGui::Render();
}

void DeveloperWindows::Draw(Painter &painter)
{
	// ImGui keeps the last frame's draw data, so without listeners it must be ignored or old
	// windows would stay on the screen.
	if(const ImDrawData *data = Show.IsEmpty() || !ImGui::GetCurrentContext() ? nullptr : ImGui::GetDrawData())
		Draw(painter, *data);
}

void DeveloperWindows::Draw(Painter &painter, const ImDrawData &data) const
{
	const Rect area = Owner().Area;
	auto place = [&](float x, float y) { return Vec2{area.x + x, area.Top() - y}; };
	std::vector<Painter::Point> points;
	std::vector<int> triangles;
	for(const ImDrawList *list : std::span(data.CmdLists, size_t(data.CmdListsCount))) {
		points.clear();
		for(const ImDrawVert &vertex : list->VtxBuffer) {
			// ImGui's default packing has red in the lowest byte and alpha in the highest:
			// 0xFF0000FF is opaque red.
			const ImU32 c = vertex.col;
			points.push_back({place(vertex.pos.x, vertex.pos.y),
			                  {uint8_t(c), uint8_t(c >> 8), uint8_t(c >> 16), uint8_t(c >> 24)},
			                  {vertex.uv.x, vertex.uv.y}});
		}
		for(const ImDrawCmd &command : list->CmdBuffer) {
			// A command is a slice of the index buffer. Its indices refer to the vertices of the
			// whole list, so each mesh is given all the points.
			const auto from = list->IdxBuffer.begin() + command.IdxOffset;
			triangles.assign(from, from + command.ElemCount);
			const ImVec4 clip = command.ClipRect;
			// The clip is left, top, right, bottom with y down. In an area at x = 0 with its top
			// at 800, {10, 20, 110, 70} becomes corner {10, 730}, 100 wide and 50 high.
			const Vec2 corner = place(clip.x, clip.w);
			Painter::Scope scope(painter);
			scope.Clip({corner.x, corner.y, clip.z - clip.x, clip.w - clip.y});
			painter.Mesh(Ink(), points, triangles);
		}
	}
}

bool DeveloperWindows::IsSolid(Vec2) const
{
	// The answer is for the mouse position ImGui was last given, not for the point asked about.
	return ImGui::GetCurrentContext() && ImGui::GetIO().WantCaptureMouse && !Show.IsEmpty();
}

} // namespace Tavro
