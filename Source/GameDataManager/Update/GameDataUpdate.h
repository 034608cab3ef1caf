#pragma once

#include "GameDataManager/Update/ContentUpdate.h"
#include "Utils/Singleton.h"

namespace Tavro {

/// Updates and loads the game data files.
class GameDataUpdate : public ContentUpdate, public Singleton<GameDataUpdate> {
public:
	GameDataUpdate();

	Routine CheckRevisionProc() { return CheckProc(); }
	Routine DownloadGamedataProc() { return DownloadProc(); }
	/// Succeeded when the tables are ready (`GameDataReady`).
	Routine LoadCurrentGameDataFiles() { return LoadProc(); }

protected:
	void Begin() override;
	std::string Folder() const override;
	std::string ListName() const override { return "file_list.json"; }
	std::string Take(const Protocol::ResRevisionInfo &info) override;
	Routine Load() override;
};

} // namespace Tavro
