#pragma once

#include "GameDataManager/Tables/Key.h"
#include "GameDataManager/Tables/LoadState.h"
#include "GameDataManager/Tables/UidTable.h"
#include "Utils/Color.h"
#include "Utils/Singleton.h"
#include "Utils/TavroString.h"

#include <map>
#include <unordered_set>

namespace Tavro {

namespace GameData {
class LangData;
enum ClassType : int;
enum RankGradeType : int;
enum StatType : int;
} // namespace GameData

using TextMap = UidTable<std::string>;

/// All localized texts, in the current language. Until the text files are loaded, the few built-in texts are used; after that, a
/// text that the files lack shows a red mark.
class TextDataManager : public Singleton<TextDataManager>, public LoadState {
public:
	static constexpr std::string_view MissingMark = "<color=#ff0000>$</color>";

	static constexpr Color GradeNormalColor{0x80, 0x80, 0x80};
	static constexpr Color GradeUncommonColor{0x35, 0xbe, 0x2c};
	static constexpr Color GradeRareColor{0x24, 0x94, 0xd6};
	static constexpr Color GradeEpicColor{0xba, 0x54, 0xc8};
	static constexpr Color GradeLegendaryColor{0xd6, 0x9d, 0x22};
	static constexpr Color GradeTranscendenceColor{0xd6, 0x3e, 0x24};
	static constexpr Color MythologyColor{0x70, 0x79, 0xf0};

	bool Checking = false;
	bool LangLoading = false;
	/// True once the current language's files are loaded; the built-in texts are no longer used then.
	bool LangDataReady = false;
	/// The texts of the language that was loaded last; none before the first load.
	const TextMap *CurrentText = nullptr;

	void Init() override;
	/// Chooses the language, also for the way in which numbers are written.
	void InitLanguageCode(std::string_view lang);
	const std::string &LangCode() const { return _langCode; }
	/// The same, or English where there is none.
	const std::string &SimpleLangCode();
	void InitStaticLangMap();
	/// Before a load of text files.
	void InitLoad();
	/// Adds a file's texts in the current language. False, and a line in the log, when it has none.
	bool LoadTextDataAsset(std::string_view pathRoot, std::string_view filename);
	/// Stores one language's texts, replacing those with the same keys.
	const TextMap &LoadLang(const GameData::LangData &data);

	/// A built-in text, whatever is loaded.
	static std::string GetStaticText(Key key, std::string_view defaultValue = {});
	static std::string GetText(Key key, std::string_view defaultValue = {});
	/// From the loaded texts only.
	static std::string GetText(uint64_t uid, std::string_view defaultValue = {});
	/// A loaded text with its placeholders filled in; empty when there is none.
	static std::string GetFormattedText(Key key, const auto &...args) { return GetFormattedText(key.Uid, args...); }
	static std::string GetFormattedText(uint64_t uid, const auto &...args)
	{
		const std::string *text = FindText(uid);
		return text && !text->empty() ? TavroString::Format(*text, args...) : std::string();
	}
	/// The key of a loaded text; empty when unknown.
	static const std::string &GetStrByUid(uint64_t uid);

	// The display names of enumeration values. A value without a name gives an empty text.
	static std::string GetSkillTypeText(uint32_t type);
	static std::string GetGradeText(uint32_t grade);
	static std::string GetSkillGradeText(uint32_t grade) { return GetGradeText(grade); }
	static std::string GetMasteryGradeText(uint32_t grade);
	static std::string ExploreGradeToString(uint32_t grade);
	static std::string RiftGradeToString(uint32_t grade) { return ExploreGradeToString(grade); }
	static std::string BindingGradeToString(uint32_t grade);
	static std::string GetSkillAttrText(uint32_t attribute);
	static std::string GetAttributeFilterText(uint32_t attribute);
	static std::string GetItemTypeText(uint32_t type);
	static std::string GetClassString(GameData::ClassType type);
	static std::string ClassToString(GameData::ClassType type) { return GetClassString(type); }
	static std::string GetEquipTypeText(uint32_t type);
	static std::string StatToString(GameData::StatType type);
	static std::string StatDescToString(GameData::StatType type);
	static std::string RankTypeToString(GameData::RankGradeType type);
	/// How steeply a monster's stat grows with its level.
	static int GetMonsterSpecMax(GameData::StatType type);

	static Color GetGradeColor(uint32_t grade);
	static Color GetExploreGradeColor(uint32_t grade);
	static Color GetRiftGradeColor(uint32_t grade) { return GetExploreGradeColor(grade); }
	static Color GetBindingGradeColor(uint32_t grade);
	static Color GetMasteryGradeColor(uint32_t grade);
	static Color GetSkillTypeColor(uint32_t type);
	/// For texts with colours in them.
	static std::string_view GetGradeColorString(uint32_t grade);
	static std::string GetColoredSkillGradeText(uint32_t grade);

	/// The time left until a moment in one unit, rounded up.
	static std::string SimpleLeftTime(uint64_t timestamp);
	/// The time left in up to two units: "2 hours 10 minutes".
	static std::string LeftTime(uint64_t timestamp);

private:
	static const std::string *FindText(uint64_t uid);

	std::string _langCode = "en";
	std::map<std::string, UidTable<std::string_view>, std::less<>> _staticTextMap;
	std::map<std::string, TextMap, std::less<>> _textMap;
	TextMap _uidMap;
	/// The uids seen in the current load, to report duplicates.
	std::unordered_set<uint64_t> _loadedUids;
};

} // namespace Tavro
