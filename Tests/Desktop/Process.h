#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace Tavro {

/// Another program, whose output goes to a file. It does not outlive this object, nor this process.
class Process {
public:
	/// `environment`: entries "NAME=value" to set, or "NAME" to remove. It works in the folder of `log`.
	Process(std::vector<std::string> command, std::filesystem::path log, std::vector<std::string> environment = {});
	~Process();
	Process(const Process &) = delete;
	Process &operator=(const Process &) = delete;

	/// All that it has written so far.
	std::string Output() const;
	bool HasWritten(const std::string &words) const { return Output().find(words) != std::string::npos; }
	/// None while it runs; 128 and the signal's number when a signal has ended it.
	std::optional<int> ExitStatus();

private:
	const std::filesystem::path _log;
	int _id;
	std::optional<int> _status;
};

} // namespace Tavro
