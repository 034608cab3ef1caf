/*
 * Runs a program as a child with fork and exec, and sends its standard output and errors to one
 * log file that can be read back at any time. The exit status is polled without blocking and then
 * cached, because a child can be reaped just once; the destructor relies on that cache to see
 * whether there is still something to stop.
 */
#include "Desktop/Process.h"

#include <csignal>
#include <fcntl.h>
#include <fstream>
#include <sstream>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Tavro {

Process::Process(std::vector<std::string> command, std::filesystem::path log, std::vector<std::string> environment)
    : _log(std::move(log))
{
	std::vector<char *> arguments;
	for(std::string &word : command)
		arguments.push_back(word.data());
	// execvp finds the end of the arguments by this null pointer.
	arguments.push_back(nullptr);
	const std::filesystem::path folder = _log.parent_path();
	const int output = open(_log.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_APPEND | O_CLOEXEC, 0644);
	_id = fork();
	if(_id == 0) {
		prctl(PR_SET_PDEATHSIG, SIGKILL);
		dup2(output, STDOUT_FILENO);
		dup2(output, STDERR_FILENO);
		for(std::string &entry : environment)
			putenv(entry.data());
		if(chdir(folder.c_str()) == 0)
			execvp(arguments[0], arguments.data());
		// Reached when the folder or the program can't be used; the copied parent must not run on.
		_exit(127);
	}
	close(output);
	if(_id < 0)
		throw std::runtime_error("cannot start " + command[0]);
}

Process::~Process()
{
	if(ExitStatus())
		return;
	// It may tidy up, for a few seconds.
	kill(_id, SIGTERM);
	for(int tries = 0; tries < 500 && !ExitStatus(); ++tries)
		usleep(10'000);
	if(!_status) {
		kill(_id, SIGKILL);
		waitpid(_id, nullptr, 0);
	}
}

std::string Process::Output() const
{
	std::ostringstream text;
	text << std::ifstream(_log).rdbuf();
	return text.str();
}

std::optional<int> Process::ExitStatus()
{
	if(int status; !_status && waitpid(_id, &status, WNOHANG) == _id)
		_status = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
	return _status;
}

} // namespace Tavro
