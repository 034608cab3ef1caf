#pragma once

#include "GameDataManager/Update/ContentUpdate.h"
#include "Utils/Singleton.h"

namespace Tavro {

/// Updates and loads the texts of the current language. They are loaded before the tables, whose records take their names from
/// them.
class TextUpdate : public ContentUpdate, public Singleton<TextUpdate> {
public:
	TextUpdate();

	Routine CheckLangRevisionProc() { return CheckProc(); }
	Routine DownloadLangDataProc() { return DownloadProc(); }
	/// Succeeded when the texts are ready (`LangDataReady`).
	Routine LoadLocalTextDataFilesForRevision() { return LoadProc(); }

protected:
	bool IsLoaded() const override;
	void OnNothingToDownload(bool hasRevisionInfo) const override;
	std::string Folder() const override;
	std::string ListName() const override;
	std::string Take(const Protocol::ResRevisionInfo &info) override;
	Routine Load() override;
};

} // namespace Tavro
