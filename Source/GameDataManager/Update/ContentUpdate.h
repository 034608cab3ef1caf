#pragma once

#include "Engine/Time/Routine.h"
#include "GameDataManager/Tables/GameDataListFile.h"
#include "GameDataManager/Tables/LoadState.h"

namespace Tavro::Protocol {
class ResRevisionInfo;
}

namespace Tavro {

/// One file that the server has.
struct GameDataFileInfo {
	std::string Filename, Checksum, Size;
};

/// Brings the files of a store up to what the server has, at every start. The steps are routines, which the derived classes
/// offer; the store's state tells the start-up screen how far a step is and how it ended:
///   CheckProc()      asks for the revision and finds out which files are missing or changed;
///   DownloadProc()   fetches them;
///   LoadProc()       reads all files into the store.
/// New files gather in a folder beside the old ones and take their place together once all of them are whole: whatever
/// goes wrong before that, the game still has what it had yesterday; a move that was cut short is finished before the
/// files are used again.
class ContentUpdate {
public:
	virtual ~ContentUpdate() = default;

	/// Of the files to fetch, in bytes. A list without sizes can make it 0 although there are some.
	int64_t DownloadSize() const;
	bool HasDownloads() const { return !_downloadList.empty(); }

protected:
	/// The settings that differ between game data and texts.
	struct Settings {
		/// The store's name in the log.
		std::string_view Store;
		/// The store's folder in the program's package.
		std::string_view PackageFolder;
		/// Logged when the package has no list, and when its files can't be copied.
		std::string_view NoPackageList, NoPackageFiles;
		/// The size assumed for a file whose size is not listed.
		std::string_view UnknownSize;
		/// Accept an existing file when the list has no checksum for it.
		bool TrustsUnchecked;
	};
	ContentUpdate(LoadState &state, bool &isChecking, bool &isLoading, Settings settings)
	    : _state(state), _isChecking(isChecking), _isLoading(isLoading), _settings(settings)
	{
	}

	Routine CheckProc() { return Run(&_isChecking, &_state.LoadFailed, Check()); }
	Routine DownloadProc() { return Run(&_state.Downloading, &_state.DownloadFailed, Download()); }
	Routine LoadProc() { return Run(&_isLoading, &_isBroken, LoadWhole()); }

	/// Called before a revision check.
	virtual void Begin() { _state.LoadProgress = _state.ProgressMax = 0; }
	/// True once the store is loaded, when it is too late for a download.
	virtual bool IsLoaded() const { return false; }
	/// A download was started with no file to fetch.
	virtual void OnNothingToDownload(bool /*hasRevisionInfo*/) const {}
	virtual std::string Folder() const = 0;
	virtual std::string ListName() const = 0;
	/// Stores the revision and returns the base URL of its files. Throws when none is available.
	virtual std::string Take(const Protocol::ResRevisionInfo &info) = 0;
	virtual Routine Load() = 0;

	LoadState &_state;

private:
	/// A parsed file list and its original text.
	struct List {
		std::string Text;
		GameDataListFile Files;
	};

	/// Runs one step. An exception is logged and marks the step as failed.
	static Routine Run(bool *busy, bool *failed, Routine work);
	Routine Check();
	Routine AskServer();
	Routine TakeFromPackage();
	Routine Download();
	Routine LoadWhole();
	/// Lets the download queue put files into the new folder, and waits. `_isFetched` tells whether all is well.
	Routine Fetch(bool fromPackage, std::vector<std::string> files);

	static std::optional<List> Read(std::optional<std::string> text);
	bool IsCurrent(const std::optional<List> &list) const { return list && list->Files.Revision == _state.Revision; }
	bool VerifyChecksumForCachedFiles();
	/// The staging folder for new files and their list. Files of another list are not reused.
	std::string NewFolder() const { return Folder() + ".new"; }
	void PrepareNewFolder() const;
	/// The staging folder is renamed to this once complete: from then on the move must be finished, even after a crash.
	std::string CompleteFolder() const { return Folder() + ".complete"; }
	void MoveIn();
	void FinishMove() const;

	bool &_isChecking, &_isLoading;
	const Settings _settings;
	/// The base URL of the files; empty until the server has answered.
	std::string _baseUrl;
	std::optional<List> _list;
	std::vector<GameDataFileInfo> _infoList, _downloadList;
	/// The files that are completely downloaded.
	std::vector<std::string> _arrived;
	bool _isFetched = false, _isBroken = false;
};

} // namespace Tavro
