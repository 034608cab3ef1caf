/*
 * Draws a console over the game that lists recorded log lines and hands typed commands to
 * TestCommandManager. Toggle registers ConsoleWindow with the overlay and ties it to an object
 * that lives as long as the window is shown. The recorder exists only between OnEnable and
 * OnDisable, so the code that reads or clears the log checks for it.
 */
#include "DebugConsole.h"

#include "Client/Tools/Overlay.h"
#include "Client/Tools/TestCommandManager.h"
#include "Engine/Device/Device.h"
#include "Engine/UI/Input.h"

namespace Tavro {

DESCRIBE(DebugConsole, Component, ToggleKey)

void DebugConsole::OnFrame(float)
{
	// The build is checked only for the key; a direct call to Toggle opens the console in any
	// build.
	if(Device::Get().IsDevelopmentBuild && Input::Get().DidKeyGoDown(ToggleKey))
		Toggle();
}

void DebugConsole::Clear()
{
	if(_log)
		_log->Clear();
}

bool DebugConsole::ExecuteGmCommand(const std::string &command)
{
	WritePlatformLog(LogChannel::Info, ">> Execute a GM Command : '" + command + "'");
	// The outcome of the command is not passed on: the result is true for every command.
	TestCommandManager::ExecuteTestCommand(command);
	return true;
}

void DebugConsole::Toggle()
{
	_command = {};
	_shown = _shown ? nullptr : std::make_unique<Mortal>();
	if(_shown)
		Overlay::Show(Owner(), {_shown.get(), [this] { ConsoleWindow(); }});
}

std::vector<LogRecorder::Line> DebugConsole::ListedLines() const
{
	// Indexed by the channel's number, so the order must follow LogChannel, as must the colours in
	// ConsoleWindow.
	const bool isWanted[] = {LogDefault, LogWarning, LogError};
	const auto lines = _log ? _log->Lines() : std::deque<LogRecorder::Line>();
	std::vector<LogRecorder::Line> listed;
	// Collapse compares a line with the one recorded just before it, even if that one is filtered
	// out. A, A, B, A is listed as A, B, A.
	for(size_t i = 0; i < lines.size(); ++i)
		if(isWanted[int(lines[i].Channel)] && !(Collapse && i && lines[i].Text == lines[i - 1].Text))
			listed.push_back(lines[i]);
	return listed;
}

/// Drops what is typed beyond the longest command.
static int CutCommand(ImGuiInputTextCallbackData *line)
{
	// Bytes of the form 10xxxxxx continue a UTF-8 character and are not counted. The cut falls on
	// the first byte of character 101, so no character is split, and the shortened length ends the
	// loop.
	for(int at = 0, characters = 0; at < line->BufTextLen; ++at)
		if((line->Buf[at] & 0xC0) != 0x80 && ++characters > DebugConsole::LongestCommand)
			line->DeleteChars(at, line->BufTextLen - at);
	return 0;
}

void DebugConsole::ConsoleWindow()
{
	static constexpr float Margin = 20;
	const ImVec2 screen = ImGui::GetIO().DisplaySize;
	// Applied only when the window appears, so it can be moved and resized afterwards.
	ImGui::SetNextWindowPos({Margin, Margin}, ImGuiCond_Appearing);
	ImGui::SetNextWindowSize({screen.x - 2 * Margin, screen.y / 2}, ImGuiCond_Appearing);
	ImGui::Begin("Console", nullptr, ImGuiWindowFlags_NoCollapse);
	Overlay::SetFontSize(_fontSize);
	// Adds a tooltip to the last control, and puts the next one beside it.
	const auto explain = [](bool isPressed, const char *tooltip) {
		if(ImGui::IsItemHovered())
			ImGui::SetTooltip("%s", tooltip);
		ImGui::SameLine();
		return isPressed;
	};

	if(explain(ImGui::Button("-"), "Font Size Down"))
		Overlay::ChangeFontSize(_fontSize, -2);
	if(explain(ImGui::Button("+"), "Font Size Up"))
		Overlay::ChangeFontSize(_fontSize, 2);
	ImGui::NewLine();
	explain(ImGui::Checkbox(" LOG ", &LogDefault), "Toggle default log messages.");
	explain(ImGui::Checkbox(" WARNING ", &LogWarning), "Toggle warning messages.");
	explain(ImGui::Checkbox(" ERROR ", &LogError), "Toggle Error messages.");
	explain(ImGui::Checkbox("Collapse", &Collapse), "Hide repeated messages.");
	ImGui::NewLine();

	// The negative height leaves two rows free below the list, for the input line and the buttons.
	ImGui::BeginChild("Lines", {0, -2 * ImGui::GetFrameHeightWithSpacing()});
	for(const LogRecorder::Line &line : ListedLines()) {
		static const ImVec4 colors[] = {{1, 1, 1, 1}, {1, 1, 0, 1}, {1, 0, 0, 1}};
		Overlay::Write(line.Text, colors[int(line.Channel)]);
	}
	ImGui::EndChild();

	ImGui::SetNextItemWidth(-1);
	ImGui::InputText("##InputText", _command.data(), _command.size(), ImGuiInputTextFlags_CallbackEdit, CutCommand);
	// The exchange empties the input line before the command runs, and the old text lives on until
	// the call returns.
	if(explain(ImGui::Button("Submit"), "Submit a GM Command"))
		ExecuteGmCommand(std::exchange(_command, {}).data());
	if(explain(ImGui::Button("Clear"), "Clear the contents of the console."))
		Clear();
	if(explain(ImGui::Button("Close"), "Close the console."))
		Toggle();
	ImGui::End();
}

} // namespace Tavro
