#pragma once

#include "Engine/Net/WebRequest.h"
#include "Engine/Objects/MonoSingleton.h"

#include <deque>

namespace Tavro {

/// A download queue: fetches files one at a time, from a web server or the program's package, and writes each complete file into
/// a folder on the device. To wait for many files, poll `DownloadCount`.
class DownloadManager : public MonoSingleton<DownloadManager> {
public:
	/// Receives the folder that the file was written to, not the file's path.
	using OnDownloaded = Callback<const std::string &>;
	/// Receives the error. Without this callback, `OnDownloaded` is called with "".
	using OnFailed = Callback<const std::string &>;

	struct DownloadRequest {
		/// A web URL or a path in the package; one is never treated as the other.
		std::string Url;
		std::string Path;
		OnDownloaded Callback;
		OnFailed ErrorCallback;
		bool IsInPackage = false;
		WebResult Result = WebResult::InProgress;
		std::string ErrorString = {};
	};

	/// The number of files finished or failed since the last batch was queued.
	int DownloadCount = 0;

	void DownloadFile(const std::string &baseUrl, std::string downloadRoot, std::string_view filename, OnDownloaded callback,
	                  OnFailed errorCallback = {});
	void DumpFile(std::string path, std::string downloadRoot, OnDownloaded callback, OnFailed errorCallback = {});
	/// The first callback runs for the last file, the second for each failure. A failure does not stop the others.
	void DownloadGameData(const std::string &baseUrl, const std::string &downloadRoot, const std::vector<std::string> &filenames,
	                      OnDownloaded callback, OnFailed errorCallback = {});
	/// Both callbacks are for the last file.
	void DumpGameData(const std::string &downloadRoot, const std::vector<std::string> &filenames, OnDownloaded callback,
	                  OnFailed errorCallback = {});
	/// Drops the queued requests. The running download completes, without its callbacks.
	void ClearQueue();

	// The root folder of downloads. Without a data folder there is none, and nothing is written.
	static std::string DownloadPathRoot();
	/// Whether files can be written there now. It may be missing, read-only or full.
	static bool CanDownload();
	static std::string GameDataDownloadPathRoot() { return DownloadPathRoot() + "/current"; }
	static std::string GameDataDownloadPathRoot(uint32_t revision)
	{
		return DownloadPathRoot() + "/rev_" + std::to_string(revision);
	}
	static std::string LangDataPathRoot() { return DownloadPathRoot() + "/lang/current"; }
	static std::string LangDataPathRoot(uint32_t revision)
	{
		return DownloadPathRoot() + "/lang/rev_" + std::to_string(revision);
	}
	/// Throws when the folder cannot be created.
	static void CreateDirectoryRecursively(const std::string &path);

	/// Deletes settings, texts and game data of single revisions; what the next start needs anyway stays.
	Routine ResetDownloadFolder();
	Routine DeleteAllFilesInDirectory(std::string root);

	void OnFixedStep() override;

private:
	void Add(DownloadRequest request);
	Routine DownloadProc();
	/// Starts one request; its `Result` tells when it has ended.
	static void DownloadFile(std::shared_ptr<DownloadRequest> request);
	static void Report(const DownloadRequest &request);

	std::deque<std::shared_ptr<DownloadRequest>> _downloadQueue;
	RoutineHandle _downloadProc;
	float _elapse = 0;
};

} // namespace Tavro
