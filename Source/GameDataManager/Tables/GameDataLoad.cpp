/*
 * Replaces the live tables step by step: `Begin` checks the list and loads the uid files before it
 * empties anything, `Next` loads the others, and `Finish` completes the set.
 */
#include "GameDataManager/Tables/GameDataLoad.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

namespace Tavro {

bool GameDataLoad::Begin(std::string folder)
{
	auto files = GameDataListFile::LoadFromFile(folder, "file_list.json");
	if(!files) {
		TavroLog::LogError("\ninvalid file_list.json for gamedata");
		return false;
	}
	GameDataManager &store = GameDataManager::Instance();
	if(!store.LoadUidFiles(folder))
		return false;
	store.EmptyTables();
	_folder = std::move(folder);
	_files = *std::move(files);
	_next = 0;
	return true;
}

bool GameDataLoad::Next()
{
	while(_next < _files.FileList.size()) {
		const std::string &name = _files.FileList[_next++];
		// `Begin` has dealt with the uid files, so they don't use up a step.
		if(name.ends_with("uid.pb"))
			continue;
		if(!GameDataManager::Instance().LoadGameDataAsset(_folder, name))
			TavroLog::LogError("Cannot load gamedata file {0}/{1}", _folder, name);
		// Also true after a failed load, so that the caller's loop goes on to the remaining files.
		return true;
	}
	return false;
}

void GameDataLoad::Finish(uint32_t revision)
{
	GameDataManager &store = GameDataManager::Instance();
	store.KeepRevision(revision);
	store.PostProcessForLoad();
	// Set last, once post-processing is done.
	store.GameDataReady = true;
}

} // namespace Tavro
