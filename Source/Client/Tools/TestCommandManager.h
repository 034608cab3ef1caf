#pragma once

#include <optional>
#include <string>
#include <vector>

namespace Tavro {

/// Receives the lines that developers write into the chat behind "//". No command is built in.
class TestCommandManager {
public:
	static void ExecuteTestCommand(const std::string & /*commandLine*/) {}
	/// The words of the line in lower case; none for an empty one.
	static std::optional<std::vector<std::string>> GetCommandParams(const std::string &commandLine);
};

} // namespace Tavro
