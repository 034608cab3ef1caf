#pragma once

#include "Engine/Objects/MonoSingleton.h"
#include "Utils/LogRecorder.h"

#include <optional>

namespace Tavro {

/// The log in a window over the game, with a line for commands. In a development build its key shows and hides it.
class DebugConsole : public MonoSingleton<DebugConsole> {
public:
	void Describe(Description &d) override;
	void OnEnable() override { _log.emplace(); }
	void OnDisable() override { _log.reset(); }
	void OnFrame(float) override;

	void Clear();
	bool ExecuteGmCommand(const std::string &command);
	void Toggle();
	/// What the switches let through.
	std::vector<LogRecorder::Line> ListedLines() const;

	/// In characters.
	static constexpr int LongestCommand = 100;

	int ToggleKey = '`';
	bool Collapse = false, LogDefault = false, LogWarning = true, LogError = true;

private:
	void ConsoleWindow();

	std::optional<LogRecorder> _log;
	/// Exists only while the window is shown, so it costs players nothing.
	std::unique_ptr<Mortal> _shown;
	/// In UTF-8, of which a character takes up to four bytes.
	std::array<char, 4 * LongestCommand + 1> _command{};
	int _fontSize = 28;
};

} // namespace Tavro
