/*
 * Fetches files one after another and stores them below the device's data folder. The public calls
 * turn their arguments into requests on one queue, and a single routine takes them off, starts
 * each and waits frame by frame until its Result changes. The network's answer is written to disk
 * first and sets Result after that, so the request's callbacks run from the routine and not from
 * the network. A request's destination is checked against the data folder before it is sent.
 * Cleaning up old folders is spread over many frames as well.
 */
#include "HttpConnection/DownloadManager.h"

#include "Engine/Device/Device.h"
#include "Engine/Net/Network.h"
#include "Engine/Time/GameTime.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroFile.h"

#include <filesystem>

namespace Tavro {

namespace fs = std::filesystem;

void DownloadManager::DownloadFile(const std::string &baseUrl, std::string downloadRoot, std::string_view filename,
                                   OnDownloaded callback, OnFailed errorCallback)
{
	Add({baseUrl + "/" + std::string(filename), std::move(downloadRoot), std::move(callback), std::move(errorCallback)});
}

void DownloadManager::DumpFile(std::string path, std::string downloadRoot, OnDownloaded callback, OnFailed errorCallback)
{
	Add({std::move(path), std::move(downloadRoot), std::move(callback), std::move(errorCallback), true});
}

void DownloadManager::DownloadGameData(const std::string &baseUrl, const std::string &downloadRoot,
                                       const std::vector<std::string> &filenames, OnDownloaded callback, OnFailed errorCallback)
{
	DownloadCount = 0;
	// The last file is told by its address, so a name that occurs twice does not run the callback
	// twice. With an empty list no callback runs.
	for(const std::string &name : filenames)
		DownloadFile(baseUrl, downloadRoot, name, &name == &filenames.back() ? callback : OnDownloaded(), errorCallback);
}

void DownloadManager::DumpGameData(const std::string &downloadRoot, const std::vector<std::string> &filenames,
                                   OnDownloaded callback, OnFailed errorCallback)
{
	DownloadCount = 0;
	for(const std::string &path : filenames) {
		const bool isLast = &path == &filenames.back();
		DumpFile(path, downloadRoot, isLast ? callback : OnDownloaded(), isLast ? errorCallback : OnFailed());
	}
}

void DownloadManager::ClearQueue()
{
	// Stopping the routine is what drops the callbacks, as Report is called only there.
	_downloadProc.Stop();
	_downloadQueue.clear();
}

void DownloadManager::Add(DownloadRequest request)
{
	_downloadQueue.push_back(std::make_shared<DownloadRequest>(std::move(request)));
	if(!_downloadProc)
		_downloadProc = StartRoutine(DownloadProc());
}

void DownloadManager::OnFixedStep()
{
	_elapse += GameTime::FixedStep;
	if(_elapse < 1)
		return;
	_elapse = 0;
	// Restarts the routine should it have ended while requests were left.
	if(!_downloadProc && !_downloadQueue.empty())
		_downloadProc = StartRoutine(DownloadProc());
}

Routine DownloadManager::DownloadProc()
{
	while(!_downloadQueue.empty()) {
		const auto request = _downloadQueue.front();
		_downloadQueue.pop_front();
		// An empty URL fails without an error text, so the error callback gets an empty string.
		if(request->Url.empty())
			request->Result = WebResult::DataProcessingError;
		else
			DownloadFile(request);
		// A request that failed before it was sent already has its result here, and no frame is
		// spent waiting.
		while(request->Result == WebResult::InProgress)
			co_await NextFrame();
		World::Guard(*this, "the end of a download", [&request] { Report(*request); });
		// Counted after the report, so a callback still sees the count without its own file.
		++DownloadCount;
		co_await NextFrame();
	}
}

void DownloadManager::Report(const DownloadRequest &request)
{
	if(request.Result == WebResult::Success)
		request.Callback(request.Path);
	else if(request.ErrorCallback)
		request.ErrorCallback(request.ErrorString);
	else
		request.Callback("");
}

namespace {

using DownloadRequest = DownloadManager::DownloadRequest;

std::string_view FilenameOf(std::string_view url)
{
	// Without a slash, npos + 1 is 0 and the whole text is the name; after a trailing slash the
	// name is empty.
	return url.substr(url.rfind('/') + 1);
}

/// Makes the folder for a request's file. Throws when the file may not or cannot go there.
void PrepareDestination(const DownloadRequest &request)
{
	const fs::path root = DownloadManager::DownloadPathRoot();
	// Compared by path parts, not as text: with the root "/data", "/data/rev_7" gives "rev_7" and
	// passes. "/data2" gives "../data2", and "/data/../x" becomes "/x" and gives "../x", so both
	// are refused.
	const fs::path inside = fs::path(request.Path).lexically_normal().lexically_relative(root.lexically_normal());
	if(root.empty() || inside.empty() || *inside.begin() == "..")
		throw std::runtime_error("not in the data folder: " + request.Path);
	if(const std::string_view name = FilenameOf(request.Url); name.empty() || name == "." || name == "..")
		throw std::runtime_error("no file name");
	DownloadManager::CreateDirectoryRecursively(request.Path);
}

/// Logs here and not with the report, which a request that outlives its queue never gets.
void Fail(DownloadRequest &request, WebResult result, std::string error)
{
	request.Result = result;
	request.ErrorString = std::move(error);
	if(!request.ErrorCallback)
		WritePlatformLog(LogChannel::Error, request.ErrorString + "\nFail to download file " + request.Url);
}

void Store(DownloadRequest &request, WebAnswer &answer)
{
	if(!answer.IsSuccess())
		return Fail(request, answer.Result, std::move(answer.Error));
	try {
		// Result changes only once the file is written, since the routine reports as soon as it
		// sees the change.
		TavroFile::WriteFile(request.Path, FilenameOf(request.Url), answer.Body);
		request.Result = WebResult::Success;
	}
	catch(const std::exception &error) {
		Fail(request, WebResult::DataProcessingError, error.what());
	}
}

} // namespace

void DownloadManager::DownloadFile(std::shared_ptr<DownloadRequest> request)
{
	try {
		PrepareDestination(*request);
	}
	catch(const std::exception &error) {
		return Fail(*request, WebResult::DataProcessingError, error.what());
	}
	// The lambda has just a raw pointer. The request goes along as the callback's owner, because
	// the routine's own reference may be gone after ClearQueue.
	const Tavro::Callback<WebAnswer &> store{request, [raw = request.get()](WebAnswer &answer) { Store(*raw, answer); }};
	// No total timeout for a large file, as long as data arrives.
	if(request->IsInPackage)
		Network::Get().ReadPackage(request->Url, store);
	else
		Network::Get().Send({.Address = request->Url, .TimeLimit = 0}, store);
}

std::string DownloadManager::DownloadPathRoot()
{
	return Device::Get().DataFolder();
}

bool DownloadManager::CanDownload()
{
	const std::string root = DownloadPathRoot(), probe = "probe";
	if(root.empty())
		return false;
	try {
		CreateDirectoryRecursively(root);
		TavroFile::WriteFile(root, probe, probe);
		return fs::remove(fs::path(root) / probe);
	}
	catch(const std::exception &error) {
		WritePlatformLog(LogChannel::Error, error.what());
		return false;
	}
}

void DownloadManager::CreateDirectoryRecursively(const std::string &path)
{
	fs::create_directories(path);
}

namespace {

/// Listed before anything is deleted. What can't be read is empty.
std::vector<fs::path> EntriesOf(const std::string &folder, bool folders)
{
	std::vector<fs::path> entries;
	std::error_code error;
	for(fs::directory_iterator i(folder, error), end; !error && i != end; i.increment(error))
		// A link is deleted like a file, and what it leads to stays.
		if((i->symlink_status(error).type() == fs::file_type::directory) == folders)
			entries.push_back(i->path());
	return entries;
}

} // namespace

Routine DownloadManager::ResetDownloadFolder()
{
	const std::string root = DownloadPathRoot();
	std::error_code error;
	if(root.empty())
		co_return;
	// Both lists are taken before the first wait, so deleting across frames does not disturb a
	// running iteration.
	const auto files = EntriesOf(root, false), folders = EntriesOf(root, true);
	for(const fs::path &file : files) {
		const std::string name = file.filename().string();
		if(name == "revisionInfo.pb" || name.ends_with("settings") || name.ends_with(".json") || name.ends_with(".log"))
			fs::remove(file, error);
		co_await NextFrame();
	}
	for(const fs::path &folder : folders) {
		const std::string name = folder.filename().string();
		// "rev_12" goes and "current" stays, but "lang" goes as a whole, with the current texts in
		// it.
		if(name.find("lang") != name.npos || name.find("rev_") != name.npos)
			co_await DeleteAllFilesInDirectory(folder.string());
		co_await NextFrame();
	}
}

// Takes the path by value, as the routine may outlive the caller's string. Subfolders go first,
// with a frame between them, so that a single remove_all has little to do. The folder itself is
// deleted too.
Routine DownloadManager::DeleteAllFilesInDirectory(std::string root)
{
	std::error_code error;
	const auto folders = EntriesOf(root, true);
	for(const fs::path &folder : folders) {
		co_await DeleteAllFilesInDirectory(folder.string());
		co_await NextFrame();
	}
	fs::remove_all(root, error);
}

} // namespace Tavro
