/*
 * Supplies the text side of a content update for the language that TextDataManager names. Take
 * keeps the language's revision and path, and Load reads each listed file into TextDataManager,
 * whose LangDataReady flag is also what IsLoaded reports. A file that can't be loaded throws
 * before the flag is set.
 */
#include "GameDataManager/Update/TextUpdate.h"

#include "GameDataManager/Tables/TextDataManager.h"
#include "HttpConnection/DownloadManager.h"
#include "Utils/TavroLog.h"

namespace Tavro {

TextUpdate::TextUpdate()
    : ContentUpdate(TextDataManager::Instance(), TextDataManager::Instance().Checking, TextDataManager::Instance().LangLoading,
                    {.Store = "TextDataManager",
                     .PackageFolder = "Lang",
                     .NoPackageList = "Lang files are not found in StreamingAssets folder.",
                     .NoPackageFiles = "Fail to dump file",
                     .UnknownSize = "0",
                     .TrustsUnchecked = false})
{
}

bool TextUpdate::IsLoaded() const
{
	return TextDataManager::Instance().LangDataReady;
}

void TextUpdate::OnNothingToDownload(bool hasRevisionInfo) const
{
	TavroLog::LogError(hasRevisionInfo ? "No file to download" : "No RevisionInfo");
}

std::string TextUpdate::Folder() const
{
	return DownloadManager::LangDataPathRoot();
}

std::string TextUpdate::ListName() const
{
	return "text_file_list_" + TextDataManager::Instance().LangCode() + ".json";
}

std::string TextUpdate::Take(const Protocol::ResRevisionInfo &info)
{
	_state.Revision = info.RevisionLang();
	return info.PathLang();
}

Routine TextUpdate::Load()
{
	TextDataManager &texts = TextDataManager::Instance();
	const auto list = GameDataListFile::LoadFromFile(Folder(), ListName());
	co_await NextFrame();
	// Where nobody could say which texts there are, the game would show nothing but keys.
	if(!list && texts.LoadFailed)
		throw std::runtime_error("There are no texts in " + texts.LangCode());
	// A missing list without an earlier failure is no error: nothing is read, and the texts still
	// count as ready.
	if(list) {
		texts.LoadProgress = 0;
		texts.ProgressMax = static_cast<int>(list->FileList.size());
		for(std::string name : list->FileList) {
			// A list may leave out the ending: with the language code "en", "ui" becomes
			// "ui_en.pb", while "ui.pb" stays as it is.
			if(!name.ends_with(".pb"))
				name += '_' + texts.LangCode() + ".pb";
			if(!texts.LoadTextDataAsset(Folder(), name))
				throw std::runtime_error("Cannot load text file " + name);
			if(++texts.LoadProgress % 10 == 0)
				co_await NextFrame();
		}
		co_await NextFrame();
	}
	texts.LangDataReady = true;
}

} // namespace Tavro
