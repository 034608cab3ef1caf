/*
 * Supplies the game data's side of a content update: where the files lie, what is kept of the
 * server's revision info and how the files become tables. Take leaves the revision number in
 * _state, and Load hands whatever number is there to the loader after the last file.
 */
#include "GameDataManager/Update/GameDataUpdate.h"

#include "GameDataManager/Tables/GameDataLoad.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "HttpConnection/DownloadManager.h"
#include "Utils/TavroFile.h"

namespace Tavro {

GameDataUpdate::GameDataUpdate()
    : ContentUpdate(GameDataManager::Instance(), GameDataManager::Instance().CheckRevision,
                    GameDataManager::Instance().GameDataLoading,
                    {.Store = "GameDataManager",
                     .PackageFolder = "GameData",
                     .NoPackageList = "file_list.json file is not found in StreamingAssets folder.",
                     .NoPackageFiles = "Game Data files are not found in StreamingAssets folder.",
                     .UnknownSize = "10",
                     .TrustsUnchecked = true})
{
}

void GameDataUpdate::Begin()
{
	GameDataManager::Instance().InitLoad();
}

std::string GameDataUpdate::Folder() const
{
	return DownloadManager::GameDataDownloadPathRoot();
}

std::string GameDataUpdate::Take(const Protocol::ResRevisionInfo &info)
{
	// Written before the list is checked, so the info reaches the disk even when an empty list
	// then throws.
	TavroFile::WriteFile(DownloadManager::DownloadPathRoot(), "revisionInfo.pb", info.SerializeAsString());
	_state.Revision = info.Revision();
	if(info.FileList().empty())
		throw std::runtime_error("[GameDataManager] There is not file list");
	return info.Path();
}

Routine GameDataUpdate::Load()
{
	GameDataLoad load;
	if(!load.Begin(Folder()))
		co_return;
	_state.LoadProgress = 0;
	_state.ProgressMax = load.FileCount();
	// Gives a frame back after every fifth file: with 12 files, after the 5th and the 10th.
	while(load.Next())
		if(++_state.LoadProgress % 5 == 0)
			co_await NextFrame();
	load.Finish(_state.Revision);
}

} // namespace Tavro
