/*
 * Checks how texts are found by key or uid, and what is built from them. Until texts are loaded
 * the built-in ones answer in the chosen language; afterwards GetText relies on the loaded ones
 * and marks what is missing, while GetStaticText still finds the built-in ones. The later tests
 * cover names and colours for numeric values, with their limits, and the wording of the time left.
 */
#include "SampleTables.h"

#include "GameDataManager/Tables/StaticLang.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroTime.h"
#include "Utils/TavroUtil.h"

#include <gtest/gtest.h>
#include <messages.h>

using namespace Tavro;
using namespace Tavro::GameData;

namespace {

// Clock, phone flag and language are shared by the whole program, so they are put back after each
// test, even one that failed.
class TextTest : public testing::Test {
protected:
	~TextTest() override
	{
		DeviceClock::Resume();
		TavroUtil::RunsOnPhone = false;
		TextDataManager::Instance().InitLanguageCode("en");
	}
};

/// The places of a text, such as "{0}", in the order of their numbers.
std::vector<std::string> PlacesOf(std::string_view text)
{
	std::vector<std::string> places;
	// In "{0}h {1}m" this finds places at 0 and 5. A brace that is never closed takes the rest of
	// the text, because npos + 1 wraps to 0 and the length becomes huge.
	for(size_t at = 0; (at = text.find('{', at)) != text.npos; ++at)
		places.emplace_back(text.substr(at, text.find('}', at) + 1 - at));
	// Translations may order their places differently, so only the set of places is compared.
	std::sort(places.begin(), places.end());
	return places;
}

} // namespace

TEST_F(TextTest, BuiltInTextsSpeakEveryLanguage)
{
	TextDataManager &store = TextDataManager::Instance();
	for(const StaticLang &text : StaticLangList) {
		EXPECT_TRUE(text.UidString.starts_with("lang."));
		for(size_t i = 0; i < Languages.size(); ++i) {
			EXPECT_FALSE(text.Lang[i].empty()) << text.UidString << ' ' << Languages[i];
			// Language 1 serves as the model. A translation that lost or gained a place would no
			// longer fit the values passed for it.
			EXPECT_EQ(PlacesOf(text.Lang[i]), PlacesOf(text.Lang[1])) << text.UidString << ' ' << Languages[i];
		}
	}
	store.InitLanguageCode("de");
	EXPECT_EQ(TextDataManager::GetText("lang.common.yes"), "Ja");
	EXPECT_EQ(TextDataManager::GetText("lang.item.a.name"), "lang.item.a.name");
	EXPECT_EQ(TextDataManager::GetText("lang.item.a.name", "iron"), "iron");
	// In an unknown language even built-in texts are missing: the key is shown, or the default if
	// there is one. An empty code means English.
	store.InitLanguageCode("xx");
	EXPECT_EQ(TextDataManager::GetText("lang.common.yes"), "lang.common.yes");
	EXPECT_EQ(TextDataManager::GetStaticText("lang.common.yes", "yes"), "yes");
	store.InitLanguageCode("");
	EXPECT_EQ(store.SimpleLangCode(), "en");
}

TEST_F(TextTest, LoadedTextsAnswerAlone)
{
	// The text holds a backslash and an n, which become a real line break when it is read.
	SampleTexts texts{{"lang.item.a.name", "Iron\\nStone"}, {"lang.item.count", "{0} of {1}"}, {"lang.empty", ""}};
	EXPECT_EQ(TextDataManager::GetText("lang.item.a.name"), "Iron\nStone");
	EXPECT_EQ(TextDataManager::GetText("lang.common.yes"), "<color=#ff0000>$</color>lang.common.yes");
	EXPECT_EQ(TextDataManager::GetStaticText("lang.common.yes"), "Yes");
	EXPECT_EQ(TextDataManager::GetText("lang.common.yes", "yes"), "<color=#ff0000>$</color>yes");
	// A default that already carries the mark doesn't get a second one.
	EXPECT_EQ(TextDataManager::GetText("lang.common.yes", "<color=#ff0000>$</color>yes"), "<color=#ff0000>$</color>yes");
	TavroUtil::RunsOnPhone = true;
	// On a phone a default appears without the mark, but a bare key keeps it.
	EXPECT_EQ(TextDataManager::GetText("lang.common.yes", "yes"), "yes");
	EXPECT_EQ(TextDataManager::GetText("lang.common.yes"), "<color=#ff0000>$</color>lang.common.yes");

	// An empty key gives an empty text, even with a default. So does an unknown uid, but there a
	// default is used.
	EXPECT_EQ(TextDataManager::GetText("", "default"), "");
	EXPECT_EQ(TextDataManager::GetText("lang.common.yes"_uid), "");
	EXPECT_EQ(TextDataManager::GetText("lang.common.yes"_uid, "yes"), "<color=#ff0000>$</color>yes");
	EXPECT_EQ(TextDataManager::GetFormattedText("lang.item.count", 2, 3), "2 of 3");
	// An empty or missing pattern gives an empty text, not the key.
	EXPECT_EQ(TextDataManager::GetFormattedText("lang.empty", 2), "");
	EXPECT_EQ(TextDataManager::GetFormattedText("lang.common.yes"), "");
	EXPECT_EQ(TextDataManager::GetStrByUid("lang.item.count"_uid), "lang.item.count");

	// A later load replaces texts in their places.
	SampleTexts later{{"lang.item.a.name", "Iron"}};
	EXPECT_EQ(TextDataManager::GetText("lang.item.a.name"), "Iron");
	EXPECT_EQ(TextDataManager::GetFormattedText("lang.item.count", 2, 3), "2 of 3");
}

TEST_F(TextTest, ValuesHaveNamesAndColours)
{
	// Before a load a text that isn't built in reads as its key.
	EXPECT_EQ(TextDataManager::GetSkillTypeText(13), "lang.common.channeling");
	EXPECT_EQ(TextDataManager::GetSkillTypeText(1), "");
	// 12 is the last grade with a name; one past the end gives an empty text here and in the
	// similar calls below.
	EXPECT_EQ(TextDataManager::GetGradeText(12), "lang.equip.grade.mythologyplus");
	EXPECT_EQ(TextDataManager::GetGradeText(13), "");
	EXPECT_EQ(TextDataManager::GetMasteryGradeText(5), "lang.equip.grade.transcendence");
	EXPECT_EQ(TextDataManager::GetMasteryGradeText(6), "");
	EXPECT_EQ(TextDataManager::RiftGradeToString(6), "lang.equip.grade.mythology");
	EXPECT_EQ(TextDataManager::BindingGradeToString(0), "");
	// Binding grades count from 1, so 1 is already the normal grade and 0 has no name.
	EXPECT_EQ(TextDataManager::BindingGradeToString(1), "lang.equip.grade.normal");
	EXPECT_EQ(TextDataManager::BindingGradeToString(7), "lang.equip.grade.mythology");
	EXPECT_EQ(TextDataManager::GetItemTypeText(8), "");
	EXPECT_EQ(TextDataManager::GetItemTypeText(13), "lang.mission.medal.reward");
	EXPECT_EQ(TextDataManager::GetAttributeFilterText(0), "lang.skill.attribute.select.all");
	EXPECT_EQ(TextDataManager::StatToString(ST_None), "");
	// An unknown stat reads "none", whereas ST_None gives an empty text.
	EXPECT_EQ(TextDataManager::StatToString(static_cast<StatType>(10)), "none");
	EXPECT_EQ(TextDataManager::GetColoredSkillGradeText(3), "<color=#2494D6>lang.equip.grade.rare</color>");
	EXPECT_EQ(TextDataManager::GetColoredSkillGradeText(0), "<color=#808080></color>");
	EXPECT_EQ(TextDataManager::GetGradeColorString(13), "#FFFFFF");

	const Color clear{0, 0, 0, 0}, normal = TextDataManager::GradeNormalColor;
	// Grade 0 is fully transparent, but a grade past the end falls back to the normal colour.
	EXPECT_EQ(TextDataManager::GetGradeColor(0), clear);
	EXPECT_EQ(TextDataManager::GetGradeColor(4), TextDataManager::GradeRareColor);
	EXPECT_EQ(TextDataManager::GetGradeColor(13), normal);
	EXPECT_EQ(TextDataManager::GetExploreGradeColor(7), normal);
	EXPECT_EQ(TextDataManager::GetBindingGradeColor(1), normal);
	EXPECT_EQ(TextDataManager::GetBindingGradeColor(2), TextDataManager::GradeUncommonColor);
	EXPECT_EQ(TextDataManager::GetBindingGradeColor(8), normal);
	EXPECT_EQ(TextDataManager::GetMasteryGradeColor(6), normal);
	EXPECT_EQ(TextDataManager::GetSkillTypeColor(1), clear);

	SampleTexts texts{
	    {"lang.league.top.percent", "Top {0}%"}, {"lang.league.ranking.all", "All"}, {"lang.league.ranking.2th", "Top 10"}};
	EXPECT_EQ(TextDataManager::RankTypeToString(RankGrade_in10), "Top 10");
	EXPECT_EQ(TextDataManager::RankTypeToString(static_cast<RankGradeType>(7)), "Top 1%");
	// Values 9 and 26 fit steps of five percent: 10 + 17 * 5 = 95.
	EXPECT_EQ(TextDataManager::RankTypeToString(static_cast<RankGradeType>(9)), "Top 10%");
	EXPECT_EQ(TextDataManager::RankTypeToString(static_cast<RankGradeType>(26)), "Top 95%");
	EXPECT_EQ(TextDataManager::RankTypeToString(RankGrade_in100Percent), "All");

	SampleTables tables;
	tables.SetConfig("config.combat.factor.stat.hit", 300);
	// A setting decides the maximum where there is one; without it the critical damage answers
	// 500.
	EXPECT_EQ(TextDataManager::GetMonsterSpecMax(ST_Hit), 300);
	EXPECT_EQ(TextDataManager::GetMonsterSpecMax(ST_CritDmg), 500);
}

TEST_F(TextTest, TellsTheTimeLeft)
{
	SampleTexts texts{
	    {"lang.common.minute", "{0}m"},           {"lang.common.hour", "{0}h"},          {"lang.common.day", "{0}d"},
	    {"lang.common.hour.minute", "{0}h {1}m"}, {"lang.common.day.hour", "{0}d {1}h"}, {"lang.common.month.day", "{0}M {1}d"},
	};
	const DateTime now(2026, 12, 26);
	// The device clock stands still and TavroTime is set to the same moment, so no second can pass
	// between computing an end and reading it.
	DeviceClock::Stop(now);
	TavroTime::TuneUpTimestamp(TavroTime::FromDateTime(now));
	constexpr int hour = 3600, day = 24 * hour;
	// Time is rounded up: 61 seconds are 2m, and 2h 10m is 3h in the simple form. Past a day that
	// form ignores odd minutes, so a day and 5 minutes stays 1d while a day and 2 hours is 2d.
	// Months follow the calendar: from 26 December one month is 31 days, so 40 days leave 9.
	const struct {
		int seconds;
		std::string_view simple, full;
	} cases[] = {
	    {-5, "0m", "0m"},
	    {0, "0m", "0m"},
	    {61, "2m", "2m"},
	    {59 * 60 + 30, "60m", "60m"},
	    {2 * hour + 10 * 60, "3h", "2h 10m"},
	    {2 * hour + 59 * 60 + 1, "3h", "3h"},
	    {day + 5 * 60, "1d", "1d 1h"},
	    {day + 2 * hour, "2d", "1d 2h"},
	    {day + 23 * hour + 60, "2d", "2d"},
	    {40 * day, "40d", "1M 9d"},
	    {31 * day, "31d", "1M 0d"},
	};
	for(const auto &[seconds, simple, full] : cases) {
		// Ends are in milliseconds. Forty days are 3,456,000,000 of them, too many for a 32-bit
		// int, hence the wide type.
		const uint64_t end = TavroTime::FromDateTime(now) + 1000 * int64_t{seconds};
		EXPECT_EQ(TextDataManager::SimpleLeftTime(end), simple);
		EXPECT_EQ(TextDataManager::LeftTime(end), full);
	}
}
