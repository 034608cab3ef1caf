/*
 * Turns text keys and the game's numeric types into texts and colours of the current language.
 * Texts built into the program serve until LangDataReady is set; from then on GetText reads the
 * map that CurrentText points to, which LoadTextDataAsset fills. The language code has to be set
 * before a file is loaded, as it selects the part of the file to keep. The functions for grades,
 * types and stats map a number to a key in a fixed list and pass it to GetText, so they follow the
 * same fallbacks.
 */
#include "GameDataManager/Tables/TextDataManager.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Tables/StaticLang.h"
#include "Utils/Find.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroTime.h"
#include "Utils/TavroUtil.h"

#include <messages.h>

namespace Tavro {

using namespace std::chrono_literals;

namespace {

std::string Marked(std::string_view text)
{
	return std::string(TextDataManager::MissingMark).append(text);
}

/// The text of an enumeration value, whose key has the value as its index. Empty for an empty key or a value beyond the list.
std::string TextAt(std::span<const Key> keys, size_t value)
{
	// Taking size_t covers negative values too: they convert to huge numbers and fail the range
	// check.
	return value < keys.size() ? TextDataManager::GetText(keys[value]) : std::string();
}

/// The six grades of most things, 1 to 6.
Color TierColor(uint32_t tier)
{
	constexpr Color colors[] = {
	    {0, 0, 0, 0},
	    TextDataManager::GradeUncommonColor,
	    TextDataManager::GradeRareColor,
	    TextDataManager::GradeEpicColor,
	    TextDataManager::GradeLegendaryColor,
	    TextDataManager::GradeTranscendenceColor,
	    TextDataManager::MythologyColor,
	};
	// Tier 0 has the zero colour, while a tier above 6 gets that of normal grade.
	return tier < std::size(colors) ? colors[tier] : TextDataManager::GradeNormalColor;
}

/// Grades of equipment and skills have a "plus" between each other: 1 and 2 are the first tier.
uint32_t TierOf(uint32_t grade)
{
	// Halves rounding up: 3 gives 1 + 1 = 2, 4 gives 2 + 0 = 2, and 12 gives 6. Grade 0 stays 0.
	return grade / 2 + grade % 2;
}

} // namespace

void TextDataManager::Init()
{
	ProgressMax = 100;
	InitStaticLangMap();
}

void TextDataManager::InitLanguageCode(std::string_view lang)
{
	_langCode = TavroString::LangCode = lang;
}

const std::string &TextDataManager::SimpleLangCode()
{
	// The fallback is stored, so from then on static texts and text files are looked up in English
	// too.
	if(_langCode.empty())
		_langCode = "en";
	return _langCode;
}

void TextDataManager::InitStaticLangMap()
{
	// The built-in texts don't change, so one pass is enough however often Init is called.
	if(!_staticTextMap.empty())
		return;
	for(const StaticLang &text : StaticLangList)
		for(size_t i = 0; i < Languages.size(); ++i)
			_staticTextMap[std::string(Languages[i])].Add(UidOf(text.UidString), text.Lang[i]);
}

void TextDataManager::InitLoad()
{
	// The texts themselves stay in _textMap, but GetText turns to the built-in ones until
	// LangDataReady is set again. Forgetting the loaded uids keeps a reload from reporting every
	// text as a duplicate.
	LoadProgress = ProgressMax = 0;
	LoadFailed = LangDataReady = false;
	_loadedUids.clear();
}

bool TextDataManager::LoadTextDataAsset(std::string_view pathRoot, std::string_view filename)
{
	const auto bytes = TavroFile::ReadFile(pathRoot, filename);
	GameData::MsgText file;
	if(!bytes || !file.ParseFromString(*bytes)) {
		TavroLog::LogError("Cannot read {0}/{1}", pathRoot, filename);
		return false;
	}
	// One file holds several languages; the others are dropped with the parsed message. On either
	// failure CurrentText keeps pointing to what it did before.
	const auto language = file.Lang().find(_langCode);
	if(language == file.Lang().end()) {
		TavroLog::LogError("There is no data for lang {0}", _langCode);
		return false;
	}
	CurrentText = &LoadLang(language->second);
	return true;
}

const TextMap &TextDataManager::LoadLang(const GameData::LangData &data)
{
	// Files of one language add to the same map, so a text may come from any of them.
	TextMap &texts = _textMap[data.Language()];
	for(const GameData::LangText &entry : data.Array()) {
		// A duplicate is only reported: Set below lets the later text replace the earlier one. The
		// uids are remembered across files and languages until InitLoad.
		if(!_loadedUids.insert(entry.Uid()).second)
			WritePlatformLog(LogChannel::Warning, TavroString::Format("Duplicated uid {0}", entry.Uid()));
		std::string text = entry.Text();
		// The files write a line break as a backslash and an "n". Two characters become one, and
		// ++at steps past it: in a text with "a", the pair and "b", the pair is found at 1 and the
		// search goes on at 2, the "b".
		for(size_t at = 0; (at = text.find("\\n", at)) != text.npos; ++at)
			text.replace(at, 2, "\n");
		texts.Set(entry.Uid(), std::move(text));
		_uidMap.Set(entry.Uid(), entry.UidString());
	}
	return texts;
}

const std::string *TextDataManager::FindText(uint64_t uid)
{
	const TextMap *texts = Instance().CurrentText;
	return texts ? texts->Find(uid) : nullptr;
}

std::string TextDataManager::GetStaticText(Key key, std::string_view defaultValue)
{
	// An empty key means that no text is wanted, so even the default is not used.
	if(key.Text.empty())
		return {};
	// A language that has no built-in texts, or a code that isn't set yet, leads to the default.
	const auto *texts = FindIn(Instance()._staticTextMap, Instance()._langCode);
	const std::string_view *text = texts ? texts->Find(key.Uid) : nullptr;
	return std::string(text ? *text : defaultValue);
}

std::string TextDataManager::GetText(Key key, std::string_view defaultValue)
{
	if(key.Text.empty())
		return {};
	if(!key.Uid)
		return Marked(key.Text);
	// Before the files are loaded, a text that isn't built in appears as the default or, without
	// one, as its plain key. The missing mark would mislead here, as the text may just not have
	// arrived.
	if(!Instance().LangDataReady)
		return GetStaticText(key, defaultValue.empty() ? key.Text : defaultValue);
	if(const std::string *text = FindText(key.Uid))
		return *text;
	// With no default, the marked key is shown on every platform. With the default "Fire", mobile
	// shows "Fire" and other platforms show it behind the mark.
	if(defaultValue.empty())
		return Marked(key.Text);
	// Players see the default; developers see that the text is missing.
	return TavroUtil::IsMobilePlatform() ? std::string(defaultValue) : GetText(key.Uid, defaultValue);
}

std::string TextDataManager::GetText(uint64_t uid, std::string_view defaultValue)
{
	if(const std::string *text = FindText(uid))
		return *text;
	// A default that already carries the mark, such as the result of an earlier GetText, is not
	// marked twice.
	return defaultValue.empty() || defaultValue.starts_with(MissingMark) ? std::string(defaultValue) : Marked(defaultValue);
}

const std::string &TextDataManager::GetStrByUid(uint64_t uid)
{
	static const std::string none;
	// Knows the keys that LoadLang has read, not those of the built-in texts.
	const std::string *key = Instance()._uidMap.Find(uid);
	return key ? *key : none;
}

std::string TextDataManager::GetSkillTypeText(uint32_t type)
{
	static constexpr Key keys[] = {"lang.common.active", "lang.common.passive", "lang.common.casting", "lang.common.channeling"};
	// Types run from 10 to 13. A smaller one wraps around to a huge index, which TextAt answers
	// with an empty text.
	return TextAt(keys, size_t{type} - 10);
}

std::string TextDataManager::GetGradeText(uint32_t grade)
{
	static constexpr Key keys[] = {
	    "",
	    "lang.equip.grade.uncommon",
	    "lang.equip.grade.uncommonplus",
	    "lang.equip.grade.rare",
	    "lang.equip.grade.rareplus",
	    "lang.equip.grade.epic",
	    "lang.equip.grade.epicplus",
	    "lang.equip.grade.legendary",
	    "lang.equip.grade.legendaryplus",
	    "lang.equip.grade.transcendence",
	    "lang.equip.grade.transcendenceplus",
	    "lang.equip.grade.mythology",
	    "lang.equip.grade.mythologyplus",
	};
	return TextAt(keys, grade);
}

std::string TextDataManager::GetMasteryGradeText(uint32_t grade)
{
	// Stops one grade before ExploreGradeToString, which also has a text for 6.
	return grade <= 5 ? ExploreGradeToString(grade) : std::string();
}

std::string TextDataManager::ExploreGradeToString(uint32_t grade)
{
	// Picks the grades without "plus" from the list of twelve: 1 gives 1 (uncommon), 2 gives 3
	// (rare), 6 gives 11 (mythology).
	return grade > 0 && grade <= 6 ? GetGradeText(2 * grade - 1) : std::string();
}

std::string TextDataManager::BindingGradeToString(uint32_t grade)
{
	// Shifted by one to make room for normal: 2 is uncommon and 7 mythology. For 0 the subtraction
	// wraps around, and the range check there returns an empty text.
	return grade == 1 ? GetText("lang.equip.grade.normal") : ExploreGradeToString(grade - 1);
}

std::string TextDataManager::GetSkillAttrText(uint32_t attribute)
{
	static constexpr Key keys[] = {
	    "",
	    "lang.skill.attribute.type.fire",
	    "lang.skill.attribute.type.ice",
	    "lang.skill.attribute.type.earth",
	    "lang.skill.attribute.type.lightning",
	    "lang.skill.attribute.type.holy",
	    "lang.skill.attribute.type.shadow",
	};
	return TextAt(keys, attribute);
}

std::string TextDataManager::GetAttributeFilterText(uint32_t attribute)
{
	static constexpr Key keys[] = {
	    "lang.skill.attribute.select.all", "lang.skill.attribute.fire",      "lang.skill.attribute.ice",
	    "lang.skill.attribute.earth",      "lang.skill.attribute.lightning", "lang.skill.attribute.holy",
	    "lang.skill.attribute.shadow",
	};
	return TextAt(keys, attribute);
}

std::string TextDataManager::GetItemTypeText(uint32_t type)
{
	// The position in the list is the item type, so the empty entries for 7 to 9 must stay to keep
	// 10 and later in place.
	static constexpr Key keys[] = {
	    "",
	    "lang.item.type.item_scroll",
	    "lang.item.type.item_ticket",
	    "lang.item.type.fragment",
	    "lang.item.type.stage_reward",
	    "lang.item.type.item_reward_items",
	    "lang.item.type.item_stone",
	    "",
	    "",
	    "",
	    "lang.item.type.equip_set_choice",
	    "lang.item.type.skill_attribute_choice",
	    "lang.item.ancient_coin.name",
	    "lang.mission.medal.reward",
	};
	return TextAt(keys, type);
}

std::string TextDataManager::GetClassString(GameData::ClassType type)
{
	static constexpr Key keys[] = {
	    "",
	    "lang.character.class.warrior",
	    "lang.character.class.rogue",
	    "lang.character.class.mage",
	    "lang.character.class.druid",
	};
	return TextAt(keys, type);
}

std::string TextDataManager::GetEquipTypeText(uint32_t type)
{
	static constexpr Key keys[] = {
	    "",
	    "lang.equip.weapon",
	    "lang.equip.armor",
	    "lang.equip.helmet",
	    "lang.equip.cape",
	    "lang.equip.gloves",
	    "lang.equip.shoes",
	};
	return TextAt(keys, type);
}

std::string TextDataManager::StatToString(GameData::StatType type)
{
	static constexpr Key keys[] = {
	    "",
	    "lang.character.stat.hp",
	    "lang.character.stat.attackspeed",
	    "lang.character.stat.attackpower",
	    "lang.character.stat.armor",
	    "lang.character.stat.accuracy",
	    "lang.character.stat.evasion",
	    "lang.character.stat.critical",
	    "lang.character.stat.resilience",
	    "lang.character.stat.critical.damage",
	};
	// An unknown value reads "none", but a valid one that the list doesn't reach gives an empty
	// text.
	return GameData::StatType_IsValid(type) ? TextAt(keys, type) : "none";
}

std::string TextDataManager::StatDescToString(GameData::StatType type)
{
	// Not simply the keys of StatToString with ".desc" added: the second entry says "speed"
	// instead of "attackspeed".
	static constexpr Key keys[] = {
	    "",
	    "lang.character.stat.hp.desc",
	    "lang.character.stat.speed.desc",
	    "lang.character.stat.attackpower.desc",
	    "lang.character.stat.armor.desc",
	    "lang.character.stat.accuracy.desc",
	    "lang.character.stat.evasion.desc",
	    "lang.character.stat.critical.desc",
	    "lang.character.stat.resilience.desc",
	    "lang.character.stat.critical.damage.desc",
	};
	return GameData::StatType_IsValid(type) ? TextAt(keys, type) : "none";
}

std::string TextDataManager::RankTypeToString(GameData::RankGradeType type)
{
	// The texts of the fourth and the sixth band have odd keys: so the files name them.
	static constexpr Key keys[] = {
	    "lang.league.ranking.all", "lang.league.ranking.1th",  "lang.league.ranking.2nd",  "lang.league.ranking.3rd",
	    "lang.league.ranking.2th", "lang.league.ranking.in20", "lang.league.ranking.11th",
	};
	// Values below the percent bands are positions in the list. Zero, negative values and those
	// past the last band all show the text for everyone.
	if(type < GameData::RankGrade_in1Percent || type > GameData::RankGrade_in95Percent)
		return TextAt(keys, type < GameData::RankGrade_in1Percent && type > 0 ? type : 0);
	// The first band is 1 percent and the rest go in steps of 5: the value after
	// RankGrade_in1Percent gives 5, the next one 10.
	const int percent = type == GameData::RankGrade_in1Percent ? 1 : 5 * (type - GameData::RankGrade_in1Percent);
	return TavroString::Format(GetText("lang.league.top.percent"), percent);
}

int TextDataManager::GetMonsterSpecMax(GameData::StatType type)
{
	static constexpr Key keys[] = {
	    "",
	    "config.combat.factor.stat.maxHP",
	    "config.combat.factor.stat.attackSpeed",
	    "config.combat.factor.stat.attackPower",
	    "config.combat.factor.stat.defence",
	    "config.combat.factor.stat.hit",
	    "config.combat.factor.stat.evasion",
	    "config.combat.factor.stat.crit",
	    "config.combat.factor.stat.resilience",
	};
	// A stat beyond the list, such as critical damage, uses the empty first key instead of reading
	// past the end. A setting that is missing or no whole number gives 500.
	return GameDataManager::GetConfigNumber(keys[static_cast<size_t>(type) < std::size(keys) ? type : 0], 500);
}

Color TextDataManager::GetGradeColor(uint32_t grade)
{
	return TierColor(TierOf(grade));
}

Color TextDataManager::GetExploreGradeColor(uint32_t grade)
{
	return TierColor(grade);
}

Color TextDataManager::GetBindingGradeColor(uint32_t grade)
{
	// Matches BindingGradeToString: 1 is normal, 2 the first tier. The check for 0 keeps the
	// subtraction from wrapping around, which would give the normal colour instead of the zero
	// one.
	return grade == 1 ? GradeNormalColor : TierColor(grade ? grade - 1 : 0);
}

Color TextDataManager::GetMasteryGradeColor(uint32_t grade)
{
	// Mastery ends at 5, so 6 gets the normal colour here and not that of mythology.
	return grade <= 5 ? TierColor(grade) : GradeNormalColor;
}

Color TextDataManager::GetSkillTypeColor(uint32_t type)
{
	switch(type) {
	case 10:
		return {154, 154, 154};
	case 11:
		return {113, 162, 140};
	case 12:
	case 13:
		return {126, 119, 161};
	}
	return {0, 0, 0, 0};
}

std::string_view TextDataManager::GetGradeColorString(uint32_t grade)
{
	constexpr std::string_view colors[] = {"#808080", "#35BE2C", "#2494D6", "#BA54C8", "#D69D22", "#D63E24", "#7079f0"};
	// Grade 0 has an entry of its own here, grey. Grades from 13 on are tier 7 or more and fall
	// back to white.
	return TierOf(grade) < std::size(colors) ? colors[TierOf(grade)] : "#FFFFFF";
}

std::string TextDataManager::GetColoredSkillGradeText(uint32_t grade)
{
	return "<color=" + std::string(GetGradeColorString(grade)) + '>' + GetSkillGradeText(grade) + "</color>";
}

std::string TextDataManager::SimpleLeftTime(uint64_t timestamp)
{
	// The three cases below show one unit each: 2 days and 1 hour give 3 days, but 2 days and 59
	// minutes give 2, since less than one whole smaller unit is ignored.
	const std::chrono::milliseconds left(ElapsedMs(timestamp, TavroTime::UtcNowULong()));
	// Rounded up: a remainder of the next smaller unit counts as one more.
	if(left >= 24h)
		return TavroString::Format(GetText("lang.common.day"), left / 24h + (left % 24h >= 1h));
	if(left >= 1h)
		return TavroString::Format(GetText("lang.common.hour"), left / 1h + (left % 1h >= 1min));
	return TavroString::Format(GetText("lang.common.minute"), left / 1min + (left % 1min >= 1s));
}

std::string TextDataManager::LeftTime(uint64_t timestamp)
{
	// Months are those of a calendar that begins now with January.
	const DateTime left = TavroTime::ToDateTime(ElapsedMs(timestamp, TavroTime::UtcNowULong()));
	// The remaining time is read as a date after the start of 1970. With 40 days left that is 10
	// February, so months is 12 * 0 + 2 - 1 = 1 and days is 10 - 1 = 9.
	const int months = 12 * (left.Year() - 1970) + left.Month() - 1, days = left.Day() - 1;
	const int hour = left.Hour(), minute = left.Minute(), second = left.Second();
	if(months)
		return TavroString::Format(GetText("lang.common.month.day"), months, days + (hour > 0));
	// Rounding 23 hours up would show "24 hours" beside the days, so 1 day, 23 hours and 10
	// minutes becomes 2 days.
	if(days && hour == 23 && minute)
		return TavroString::Format(GetText("lang.common.day"), days + 1);
	if(days)
		return TavroString::Format(GetText("lang.common.day.hour"), days, hour + (minute > 0));
	// Less than an hour: 12 minutes and 30 seconds show as 13.
	if(!hour)
		return TavroString::Format(GetText("lang.common.minute"), minute + (second > 0));
	// The same carry for minutes: 2 hours, 59 minutes and 10 seconds become 3 hours instead of 2
	// hours and 60 minutes.
	if(minute == 59 && second)
		return TavroString::Format(GetText("lang.common.hour"), hour + 1);
	return TavroString::Format(GetText("lang.common.hour.minute"), hour, minute + (second > 0));
}

} // namespace Tavro
