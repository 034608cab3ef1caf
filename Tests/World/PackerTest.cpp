#include "Utils/TavroFile.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>

namespace Tavro {
namespace {

/// What the packer says to a small world.
std::string Pack(const std::string &gameData, const std::string &texts = "")
{
	const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("packer-test-" + std::to_string(getpid()));
	std::filesystem::create_directories(folder / "GameData");
	std::filesystem::create_directories(folder / "Lang");
	TavroFile::WriteFile((folder / "GameData").string(), "World.txt", gameData);
	TavroFile::WriteFile((folder / "Lang").string(), "Interface.txt", texts);
	std::string output;
	const std::string path = folder.string();
	FILE *pipe = popen((PACKER " world " + path + " " + path + "/out 2>&1").c_str(), "r");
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
	    {"for a  b\n\t: 1\n\tmonsterInfo m$a\n", "", "GameData/World.txt:2: the row has 1 cells, the table 2 columns"},
	    {"monsterInfo m$(a + 1)\n", "", "GameData/World.txt:1: nothing is called a"},
	    {skill + "{Active_ApFactor.1}% | {Active_ApFactor.1}%\n", "",
	     "GameData/World.txt:2: the skill has no component for {Active_ApFactor.1}"},
	    {skill + "{Active_ApFactor.1}% | {Active_ApFactor.1}%\n\tonActive Target .hit\n\tskillActiveInfo .hit\n", "",
	     "GameData/World.txt:2: the component for {Active_ApFactor.1} has no such value"},
	    {"", "lang.a {0} days | 일\n", "Lang/Interface.txt:1: the places for values in \"ko\" are not those of the English text"},
	    {"", "lang.a {0 days | {0 일\n", "Lang/Interface.txt:1: a \"{\" stands alone"},
	};
	for(const auto &[gameData, texts, message] : cases)
		EXPECT_THAT(Pack(gameData, texts), testing::HasSubstr(message));
}

TEST(PackerTest, WritesOutRulesAndTellsWhatItMade)
{
	const std::string world =
	    "define beast id name\n\tmonsterInfo monster.$id  $name\n\t\tmaxHP $(hp * 2)\n\t\tbody\n"
	    "for id  hp  name\n\t: rat  5  Rat | 쥐\n\t: bat  4  Bat | 박쥐\n\tbeast $id $name\n\t\tskillInfo .bite\n";
	EXPECT_THAT(Pack(world, "lang.a A | 가\n"),
	            testing::MatchesRegex("4 records in 2 tables, revision [0-9]+; [0-9]+ texts, revision [0-9]+\n"));
}

} // namespace
} // namespace Tavro
