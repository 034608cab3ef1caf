#pragma once

#include "GameDataManager/Tables/GameDataListFile.h"

namespace Tavro {

/// Loads a folder's files into the live tables, one file per step, so that the start-up screen can draw frames in between:
///   GameDataLoad load;
///   if(load.Begin(folder)) {
///       while(load.Next()) {}
///       load.Finish(revision);
///   }
class GameDataLoad {
public:
	/// False, and the tables stay as they are, when the folder has no list of files or of uids.
	bool Begin(std::string folder);
	/// Loads the next table file; false when there is none left. A file that can't be read is logged and left out.
	bool Next();
	/// Stores the tables under the revision's number and marks them ready.
	void Finish(uint32_t revision);

	/// How many files the folder lists.
	int FileCount() const { return static_cast<int>(_files.FileList.size()); }

private:
	std::string _folder;
	GameDataListFile _files;
	size_t _next = 0;
};

} // namespace Tavro
