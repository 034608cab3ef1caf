#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace Tavro {

/// A child process, whose output goes to a file. It ends with this object, and with this process.
class Process {
public:
	/// `environment`: "NAME=value" sets a variable, "NAME" removes one. The working folder is that of `log`.
	Process(std::vector<std::string> command, std::filesystem::path log, std::vector<std::string> environment = {});
	~Process();
	Process(const Process &) = delete;
	Process &operator=(const Process &) = delete;

	/// All that it has written so far.
	std::string Output() const;
	bool HasWritten(const std::string &words) const { return Output().find(words) != std::string::npos; }
	/// Empty while it runs; 128 plus the signal's number when a signal ended it.
	std::optional<int> ExitStatus();

private:
	const std::filesystem::path _log;
	int _id;
	std::optional<int> _status;
};

} // namespace Tavro
