/*
 * Brings a local folder to the revision that the server announces, through a staging folder that
 * is swapped in as a whole. Check settles on a list, taken from the folder, the package or the
 * server in that order, and sorts its files into those already staged and those to fetch. Download
 * fetches the latter, and MoveIn then puts everything in place. The steps share `_list`,
 * `_downloadList` and `_arrived`, which Check fills, so it has to run before Download. LoadWhole
 * needs neither, but first completes a move that was cut short.
 */
#include "GameDataManager/Update/ContentUpdate.h"

#include "Engine/Net/Network.h"
#include "HttpConnection/AppVersionInfo.h"
#include "HttpConnection/DownloadManager.h"
#include "HttpConnection/NetworkManager.h"
#include "HttpConnection/NetworkSystem.h"
#include "Utils/Find.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroSecurity.h"
#include "Utils/Text.h"

#include <charconv>
#include <filesystem>

namespace Tavro {

namespace fs = std::filesystem;

// A std::exception from `work` ends here: whoever awaits this routine sees a normal end and has to
// look at `failed`.
Routine ContentUpdate::Run(bool *busy, bool *failed, Routine work)
{
	*busy = true;
	*failed = false;
	try {
		co_await std::move(work);
	}
	catch(const std::exception &error) {
		TavroLog::LogError("{0}", error.what());
		*failed = true;
	}
	*busy = false;
}

namespace {

bool HasChecksum(const GameDataFileInfo &file)
{
	return !file.Checksum.empty() && file.Checksum != "0";
}

/// Whether the file in the folder matches its entry in the list.
bool IsWhole(const std::string &folder, const GameDataFileInfo &file, bool trustsUnchecked)
{
	const auto bytes = TavroFile::ReadFile(folder, file.Filename);
	// An unreadable file fails either way; a readable one without a checksum passes if
	// `trustsUnchecked` is set.
	if(!bytes || !HasChecksum(file))
		return bytes && trustsUnchecked;
	const std::string digest = TavroSecurity::HashSha1(*bytes);
	// Only the listed side is lowered, so a listed "AB12" equals a digest "ab12". With both ends
	// given, a different length is a mismatch too.
	return std::equal(digest.begin(), digest.end(), file.Checksum.begin(), file.Checksum.end(),
	                  [](char a, char b) { return a == ToLower(b); });
}

// Collected before use, because the callers rename or delete entries while they go through the
// names.
std::vector<fs::path> NamesIn(const std::string &folder)
{
	std::vector<fs::path> names;
	for(const fs::directory_entry &entry : fs::directory_iterator(folder))
		names.push_back(entry.path().filename());
	return names;
}

/// Lists are untrusted: a name must not escape the folder.
bool IsFilename(std::string_view name)
{
	// The explicit length 3 keeps the zero byte in the set; without it the literal would end after
	// the backslash.
	return !name.empty() && name != "." && name != ".." && name.find_first_of(std::string_view("/\\\0", 3)) == name.npos;
}

} // namespace

std::optional<ContentUpdate::List> ContentUpdate::Read(std::optional<std::string> text)
{
	auto files = text ? GameDataListFile::CreateFromJson(*text) : std::nullopt;
	// One without files is damaged: with it, each start would load nothing.
	if(!files || files->FileList.empty())
		return std::nullopt;
	for(const std::string &name : files->FileList)
		if(!IsFilename(name)) {
			TavroLog::LogError("The list names no file: '{0}'", name);
			return std::nullopt;
		}
	// The text is kept beside the parsed list because staged and stored lists are recognised by
	// comparing it verbatim.
	return List{*std::move(text), *std::move(files)};
}

Routine ContentUpdate::Check()
{
	Begin();
	// Has to precede the reading of the list, or a half-moved folder would be judged by a mixture
	// of two revisions.
	FinishMove();
	if(NetworkSystem::Instance().ServerUrl().empty())
		co_return;
	if(DownloadManager::DownloadPathRoot().empty())
		throw std::runtime_error("There is no folder for downloads");
	_baseUrl.clear();
	_infoList.clear();
	_downloadList.clear();
	co_await AskServer();

	const std::string name = ListName();
	_list = Read(TavroFile::ReadFile(Folder(), name));
	// Builds for the closed test stay with the list that they have.
	if(AppVersionInfo::GetMode() != ServerMode::Zuz && !IsCurrent(_list))
		co_await TakeFromPackage();
	if(!_list) {
		const auto answer = Network::Get().Fetch(_baseUrl + "/" + name);
		while(!answer->IsDone())
			co_await NextFrame();
		_list = answer->Answer.IsSuccess() ? Read(std::move(answer->Answer.Body)) : std::nullopt;
		if(!_list)
			throw std::runtime_error("Fail to Download " + name + ' ' + answer->Answer.Error);
	}

	const GameDataListFile &files = _list->Files;
	_state.ProgressMax = static_cast<int>(files.FileList.size()) + 1;
	_state.LoadProgress = 0;
	co_await NextFrame();
	// The checksums and sizes may be shorter than the names: with 3 names and 2 checksums, the
	// third file counts as unchecked.
	for(size_t i = 0; i < files.FileList.size(); ++i)
		_infoList.push_back({files.FileList[i], i < files.Checksum.size() ? files.Checksum[i] : "",
		                     i < files.FileSize.size() ? files.FileSize[i] : std::string(_settings.UnknownSize)});
	// Even with nothing to fetch, files staged by an earlier run or a changed list may still have
	// to move in.
	if(VerifyChecksumForCachedFiles())
		MoveIn();
}

Routine ContentUpdate::AskServer()
{
	// The answer may come after this routine was ended.
	struct Asked {
		std::optional<Protocol::ResRevisionInfo> Info;
		bool IsOver = false;
	};
	const auto asked = std::make_shared<Asked>();
	Asked *const raw = asked.get();
	const HttpConnectionHandler::OnResponseDelegate<Protocol::ResRevisionInfo> onAnswer{
	    asked, [raw](const Protocol::ResRevisionInfo &info) { raw->Info = info; }};
	const Callback<bool> onEnded{asked, [raw](bool) { raw->IsOver = true; }};
	NetworkManager::Instance().RequestRevisionInfo(onAnswer, onEnded);
	// Waits for the end of the request, not for an answer, so a request that fails without one
	// also leaves the loop.
	while(!asked->IsOver)
		co_await NextFrame();
	if(!asked->Info)
		throw std::runtime_error("[" + std::string(_settings.Store) + "] Fail to retrieve RevisionInfo");
	_baseUrl = Take(*asked->Info);
}

// Leaves either a current list with its files staged, or no list, which makes Check ask the
// server. The staged files are not noted in `_arrived` here; VerifyChecksumForCachedFiles finds
// them.
Routine ContentUpdate::TakeFromPackage()
{
	const std::string name = ListName(), folder = TavroFile::StreamingPath + "/" + std::string(_settings.PackageFolder) + "/";
	const auto answer = Network::Get().ReadPackage(folder + name);
	while(!answer->IsDone())
		co_await NextFrame();
	if(!answer->Answer.IsSuccess())
		TavroLog::LogError(_settings.NoPackageList);
	_list = answer->Answer.IsSuccess() ? Read(std::move(answer->Answer.Body)) : std::nullopt;
	if(!IsCurrent(_list)) {
		// The package's data is usually older than the server's.
		_list.reset();
		co_return;
	}
	PrepareNewFolder();
	std::vector<std::string> files = _list->Files.FileList;
	for(std::string &file : files)
		file.insert(0, folder);
	co_await Fetch(true, std::move(files));
	if(!_isFetched) {
		TavroLog::LogError(_settings.NoPackageFiles);
		_list.reset();
	}
}

bool ContentUpdate::VerifyChecksumForCachedFiles()
{
	_downloadList.clear();
	_arrived.clear();
	// Staged files count only if they were gathered for exactly this list. If A is whole there, B
	// is whole in the old folder and C is in neither, A goes to `_arrived`, C to `_downloadList`,
	// and B to neither.
	const bool hasNewFolder = TavroFile::ReadFile(NewFolder(), ListName()) == _list->Text;
	for(const GameDataFileInfo &file : _infoList)
		if(hasNewFolder && IsWhole(NewFolder(), file, _settings.TrustsUnchecked))
			_arrived.push_back(file.Filename);
		else if(!IsWhole(Folder(), file, _settings.TrustsUnchecked))
			_downloadList.push_back(file);
	return _downloadList.empty();
}

int64_t ContentUpdate::DownloadSize() const
{
	// Unsigned, so that absurd sizes wrap around instead of causing undefined signed overflow.
	uint64_t sum = 0;
	for(const GameDataFileInfo &file : _downloadList) {
		int64_t size = 0;
		const char *const end = file.Size.data() + file.Size.size();
		const auto [last, error] = std::from_chars(file.Size.data(), end, size);
		// The whole string must be a number: "12" adds 12, while "12KB" and an empty size add
		// nothing.
		if(error == std::errc() && last == end)
			sum += static_cast<uint64_t>(size);
	}
	return static_cast<int64_t>(sum);
}

Routine ContentUpdate::Download()
{
	if(IsLoaded())
		co_return;
	if(_downloadList.empty())
		co_return OnNothingToDownload(!_baseUrl.empty());
	PrepareNewFolder();
	std::vector<std::string> files;
	for(const GameDataFileInfo &file : _downloadList)
		files.push_back(file.Filename);
	co_await Fetch(false, std::move(files));
	// Each file is examined whatever `_isFetched` says, so those that came before a failure are
	// kept. Passing true accepts a readable file without a checksum, which could otherwise never
	// leave the list.
	std::erase_if(_downloadList, [this](const GameDataFileInfo &file) {
		// The server has only the files of its own revision, which the checksums of another list don't describe.
		const bool isWhole = IsCurrent(_list) ? IsWhole(NewFolder(), file, true) : fs::exists(NewFolder() + "/" + file.Filename);
		if(isWhole)
			_arrived.push_back(file.Filename);
		return isWhole;
	});
	if(!_downloadList.empty()) {
		// A damaged list asks for what doesn't exist. The next try takes the server's.
		if(IsCurrent(_list) && TavroFile::ReadFile(Folder(), ListName()) == _list->Text)
			fs::remove(Folder() + "/" + ListName());
		throw std::runtime_error("Fail to download " + _downloadList.front().Filename);
	}
	MoveIn();
}

Routine ContentUpdate::LoadWhole()
{
	// Failing here is better than loading the files of two revisions.
	FinishMove();
	co_await Load();
}

Routine ContentUpdate::Fetch(bool fromPackage, std::vector<std::string> files)
{
	struct Outcome {
		bool HasLast = false, HasFailed = false;
	};
	const auto outcome = std::make_shared<Outcome>();
	Outcome *const raw = outcome.get();
	const DownloadManager::OnDownloaded onLast{outcome, [raw](const std::string &) { raw->HasLast = true; }};
	const DownloadManager::OnFailed onFailed{outcome, [raw](const std::string &) { raw->HasFailed = true; }};
	const Ref<DownloadManager> queue = DownloadManager::Instance();
	_state.ProgressMax = static_cast<int>(files.size());
	if(fromPackage)
		queue->DumpGameData(NewFolder(), files, onLast, onFailed);
	else
		queue->DownloadGameData(_baseUrl, NewFolder(), files, onLast, onFailed);
	// Without files there is no callback to wait for, and the fetch counts as successful.
	while(!files.empty() && !outcome->HasLast && !outcome->HasFailed) {
		_state.LoadProgress = queue->DownloadCount;
		co_await NextFrame();
	}
	_isFetched = !outcome->HasFailed;
	if(_isFetched)
		_state.LoadProgress = _state.ProgressMax;
	else
		// Another try would have to wait until each of the others has failed, too.
		queue->ClearQueue();
}

// Can be called repeatedly: a folder with the same list keeps its files, any other is emptied.
// `_list` must be set.
void ContentUpdate::PrepareNewFolder() const
{
	if(TavroFile::ReadFile(NewFolder(), ListName()) == _list->Text)
		return;
	fs::remove_all(NewFolder());
	fs::create_directories(NewFolder());
	TavroFile::WriteFile(NewFolder(), ListName(), _list->Text);
}

void ContentUpdate::MoveIn()
{
	// A changed list alone is reason enough to go on, as it has to reach the old folder too.
	if(_arrived.empty() && TavroFile::ReadFile(Folder(), ListName()) == _list->Text) {
		fs::remove_all(NewFolder());
		return;
	}
	PrepareNewFolder();
	// What failed its checksum must not replace a sound file.
	for(const fs::path &name : NamesIn(NewFolder()))
		if(name != ListName() && !Contains(_arrived, name.string()))
			fs::remove_all(NewFolder() / name);
	_arrived.clear();
	// The turning point: before it the old files stand untouched, after it FinishMove can complete
	// the move at any later start.
	fs::rename(NewFolder(), CompleteFolder());
	FinishMove();
}

void ContentUpdate::FinishMove() const
{
	if(!fs::exists(CompleteFolder()))
		return;
	fs::create_directories(Folder());
	// Resumable, since moved files are gone from here: if 2 of 5 were moved before a crash, the
	// next call moves the other 3. Old files that have no namesake here stay.
	for(const fs::path &name : NamesIn(CompleteFolder()))
		fs::rename(CompleteFolder() / name, Folder() / name);
	fs::remove(CompleteFolder());
}

} // namespace Tavro
