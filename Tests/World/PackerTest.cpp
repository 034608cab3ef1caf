#include "Players/BuildFolder.h"
#include "Utils/TavroFile.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>

namespace Tavro {
namespace {

/// Packs a small world and returns the packer's messages. With translations, also the untranslated texts that it reports, and the
/// German texts.
std::string Pack(const std::string &gameData, const std::string &texts = "", const std::string &translations = "",
                 const std::string &name = "World.txt")
{
	const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("packer-test-" + std::to_string(getpid()));
	std::filesystem::create_directories(folder / "GameData");
	std::filesystem::create_directories(folder / "Lang/Translations");
	TavroFile::WriteFile((folder / "GameData").string(), name, gameData);
	TavroFile::WriteFile((folder / "Lang").string(), "Interface.txt", texts);
	TavroFile::WriteFile((folder / "Lang/Translations").string(), "Words.txt", translations);
	std::string output;
	const std::string path = folder.string(), packer = '"' + (BuildFolder() / "bin/tavro-pack").string() + '"';
	const std::string then =
	    translations.empty() ? "" : " && " + packer + " untranslated " + path + " && cat " + path + "/out/Lang/text_de.pb";
	FILE *pipe = popen((packer + " world " + path + " " + path + "/out 2>&1" + then).c_str(), "r");
	for(int c; (c = std::fgetc(pipe)) != EOF;)
		output += static_cast<char>(c);
	pclose(pipe);
	std::filesystem::remove_all(folder);
	return output;
}

TEST(PackerTest, NamesFileAndLineOfEachMistake)
{
	const std::string skill = "skillInfo skill.a  A | 가\n\tdesc ";
	const std::tuple<std::string, std::string, std::string> cases[] = {
	    {"monsterInfo\n\ta\n\t\tattackUid b\n", "", "GameData/World.txt:3: there is no b"},
	    {"monsterInfo\n\ta\n\t\tattackUid a\n", "", "GameData/World.txt:3: a is no SkillInfoSpec"},
	    {"monsterInfo\n\ta\n\ta\n", "", "GameData/World.txt:3: a stands already at GameData/World.txt:2"},
	    {"monsterInfo\n\ta\n\t\tmaxHp 3\n", "", "GameData/World.txt:3: MonsterInfoSpec has no field \"maxHp\""},
	    {"monsterInfo\n\ta\n\t\tmaxHP three\n", "", "GameData/World.txt:3: \"three\" is no number"},
	    {"monstrInfo\n\ta\n", "", "GameData/World.txt:1: there is no table \"monstrInfo\""},
	    {"adventureDungeonInfo a\n\tstagePrefix b\n\tareaUid c\n", "", "GameData/World.txt:2: no key begins with b."},
	    {"skillPassiveInfo a\n\tparams continuousUid: skill.b\n", "", "GameData/World.txt:2: there is no skill.b"},
	    {"skillPassiveInfo a\n\tparams newCount: 4\n", "",
	     "GameData/World.txt:2: NumberParams.h lists no number called newCount"},
	    {"skillPassiveInfo a\n\tparams count: 1.5\n", "", "GameData/World.txt:2: count is a whole number, not 1.5"},
	    {"skillPassiveInfo a\n\tparams percent: half\n", "", "GameData/World.txt:2: \"half\" is no number"},
	    {"for a  b\n\t: 1\n\tmonsterInfo m$a\n", "", "GameData/World.txt:2: the row has 1 cells, the table 2 columns"},
	    {"monsterInfo m$(a + 1)\n", "", "GameData/World.txt:1: nothing is called a"},
	    {"monsterInfo m$(1 + 12\n", "", "GameData/World.txt:1: \")\" is missing in a sum"},
	    {skill + "{Active_ApFactor.1}% | {Active_ApFactor.1}%\n", "",
	     "GameData/World.txt:2: the skill has no component for {Active_ApFactor.1}"},
	    {skill + "{Active_ApFactor.1}% | {Active_ApFactor.1}%\n\tonActive Target .hit\n\tskillActiveInfo .hit\n", "",
	     "GameData/World.txt:2: the component for {Active_ApFactor.1} has no such value"},
	    {"", "lang.a {0} days | 일\n", "Lang/Interface.txt:1: the places for values in \"ko\" are not those of the English text"},
	    {"", "lang.a {0 days | {0 일\n", "Lang/Interface.txt:1: a \"{\" stands alone"},
	};
	for(const auto &[gameData, texts, message] : cases)
		EXPECT_THAT(Pack(gameData, texts), testing::HasSubstr(message));
	EXPECT_THAT(Pack("", "", "", "100%.txt"), testing::HasSubstr("GameData/100%.txt:0: the name of a file can't have"));
}

TEST(PackerTest, WritesOutRulesAndTellsWhatItMade)
{
	const std::string byteOrderMark = "\xEF\xBB\xBF";
	const std::string world =
	    "define beast id name\n\tmonsterInfo monster.$id  $name\n\t\tmaxHP $(hp * 2)\n\t\tbody\n"
	    "for id  hp  name\n\t: rat  5  Rat | 쥐\n\t: bat  4  Bat | 박쥐\n\tbeast $id $name\n\t\tskillInfo .bite\n";
	EXPECT_THAT(Pack(byteOrderMark + world, byteOrderMark + "lang.a A | 가\n"),
	            testing::MatchesRegex("4 records in 2 tables, revision [0-9]+; [0-9]+ texts, revision [0-9]+\n"));
}

TEST(PackerTest, FindsTranslationsByTheEnglishText)
{
	using testing::HasSubstr;
	const std::string output =
	    Pack("for n = 9..10\n\tmonsterInfo m$n  Rat $n of 12 | 쥐\n",
	         "lang.a Open | 가\nlang.b Open | 나\n\tde Offen\nlang.c <size=20>{0} in 3</size> | {0}\nlang.d Shut | 다\n",
	         "en Open\n\tde Aufmachen\nen Rat @1 of @2\n\tde Von @2 Ratte @1\nen Rat 10 of 12\n\tde Zehnte Ratte\n"
	         "en <size=20>{0} in @1</size>\n\tde {0} nach @1\nen Gone\n\tde Fort\n");
	for(const char *german : {"Aufmachen", "Offen", "Von 12 Ratte 9", "Zehnte Ratte", "{0} nach 3"})
		EXPECT_THAT(output, HasSubstr(german));
	EXPECT_THAT(output, HasSubstr("translations that no text uses: 1\n"));
	EXPECT_THAT(output, testing::ContainsRegex("Lang/Interface.txt:5\tlang.d\t[a-z ]*de[a-z ]*\tShut\n"));
	EXPECT_THAT(output, testing::Not(testing::ContainsRegex("\tlang.a\t[a-z ]*de")));
}

TEST(PackerTest, NamesFileAndLineOfAMistakenTranslation)
{
	const std::pair<std::string, std::string> cases[] = {
	    {"en {0} days\n\tfr {0} jours\n\tde Tage\n", "Words.txt:3: the places for values in \"de\""},
	    {"en Floor @1\n\tde Etage @2\n", "Words.txt:2: the places for values in \"de\""},
	    {"en A\n\txx B\n", "Words.txt:2: there is no language \"xx\""},
	    {"en A\nen A\n", "Words.txt:2: the text is translated already at Lang/Translations/Words.txt:1"},
	    {"A\n", "Words.txt:1: an entry begins with \"en\""},
	};
	for(const auto &[translations, message] : cases)
		EXPECT_THAT(Pack("", "", translations), testing::HasSubstr(message));
}

} // namespace
} // namespace Tavro
