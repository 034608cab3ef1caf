#pragma once

#include "Engine/Net/WebRequest.h"
#include "Engine/Objects/MonoSingleton.h"

#include <deque>

namespace Tavro {

/// Fetches files one at a time and puts each of them, whole, into a folder on the device: from a web server, or out of
/// the program's own package. Whoever waits for many of them watches `DownloadCount`.
class DownloadManager : public MonoSingleton<DownloadManager> {
public:
	/// Hears the folder into which the file went, never the file's own path.
	using OnDownloaded = Callback<const std::string &>;
	/// Hears why not. Without such a callback, the other one hears "".
	using OnFailed = Callback<const std::string &>;

	struct DownloadRequest {
		/// Of a web server, or of a file in the package: neither ever opens the other.
		std::string Url;
		std::string Path;
		OnDownloaded Callback;
		OnFailed ErrorCallback;
		bool IsInPackage = false;
		WebResult Result = WebResult::InProgress;
		std::string ErrorString = {};
	};

	/// Files that have come or failed since the last list of them was asked for.
	int DownloadCount = 0;

	void DownloadFile(const std::string &baseUrl, std::string downloadRoot, std::string_view filename, OnDownloaded callback,
	                  OnFailed errorCallback = {});
	void DumpFile(std::string path, std::string downloadRoot, OnDownloaded callback, OnFailed errorCallback = {});
	/// The first callback is for the last file, the second for each that fails. The others still come.
	void DownloadGameData(const std::string &baseUrl, const std::string &downloadRoot, const std::vector<std::string> &filenames,
	                      OnDownloaded callback, OnFailed errorCallback = {});
	/// Both callbacks are for the last file.
	void DumpGameData(const std::string &downloadRoot, const std::vector<std::string> &filenames, OnDownloaded callback,
	                  OnFailed errorCallback = {});
	/// Forgets what waits. A file that is on its way still arrives, but nobody hears of it.
	void ClearQueue();

	// Where files are kept. Without a data folder there is no such place, and nothing is written.
	static std::string DownloadPathRoot();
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
	/// Throws when it can't be made.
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
