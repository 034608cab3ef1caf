/*
 * Checks how names from the game are turned into pictures, figures and kinds of assets. Lists of
 * patterns give a name its words, and the catalogue builds looks from them, with a fallback for
 * what it does not know. The first test feeds a small list from a temporary file, while the others
 * read the real content. Names that ended in a fallback are remembered by the catalogue, which
 * lets a test prove that nothing the game asks for is unknown.
 */
#include "Engine/Assets/Catalogue.h"
#include "Engine/Rendering/Drawing.h"

#include <gtest/gtest.h>

#include <fstream>
#include <unistd.h>

namespace Tavro {
namespace {

using Words = std::map<std::string, std::string, std::less<>>;

TEST(PatternList, TakesEachWordFromTheFirstLineThatHasIt)
{
	// The process number keeps test runs at the same time from writing to one file.
	const auto file = std::filesystem::temp_directory_path() / ("list" + std::to_string(getpid()) + ".xml");
	// The faulty lines, down to the tag that is cut off at the end, are counted as mistakes, and
	// the good ones before them still work. `Other` gives no words, so "TROLL" gets its shape from
	// the last pattern.
	std::ofstream(file) << R"(<List>
	<Sprite name="*fire* ~ice" tint="warm"/>
	<Sprite name="skill_?1*" tint="red"/>
	<Sprite name="*troll*" icon="troll" tint="green"/>
	<Other name="*troll*" shape="not of this kind"/>
	<Sprite tint="nobody"/>
	<Sprite name="item_*_old" icon="*"/>
	<Sprite name="*" shape="tile"/>
	<Broken)";
	// The counter is shared by all lists, so it has to start from 0 here.
	PatternList::mistakes = 0;
	const PatternList list(file, "name");
	EXPECT_EQ(PatternList::mistakes, 3);
	// Each word is looked for on its own: "troll.fire" takes its tint from the first line, its
	// icon from the troll line, whose green comes too late, and its shape from `*`. Case does not
	// matter. `~ice` wants a whole word, so it fits "IceWolf" and "wolf.ice" but not "dice" or
	// "icecream". A `*` as the value stands for what the pattern's `*` matched, here "war_axe".
	const std::pair<const char *, Words> cases[] = {
	    {"troll.fire", {{"tint", "warm"}, {"icon", "troll"}, {"shape", "tile"}}},
	    {"TROLL", {{"tint", "green"}, {"icon", "troll"}, {"shape", "tile"}}},
	    {"skill_21000001", {{"tint", "red"}, {"shape", "tile"}}},
	    {"item_war_axe_old", {{"icon", "war_axe"}, {"shape", "tile"}}},
	    {"TL_IceWolf_01", {{"tint", "warm"}, {"shape", "tile"}}},
	    {"wolf.ice", {{"tint", "warm"}, {"shape", "tile"}}},
	    {"dice", {{"shape", "tile"}}},
	    {"icecream", {{"shape", "tile"}}},
	    {"", {{"shape", "tile"}}},
	};
	for(const auto &[name, words] : cases)
		EXPECT_EQ(list.Find(name).Words, words) << name;
	std::filesystem::remove(file);
}

class CatalogueTest : public testing::Test {
protected:
	CatalogueTest()
	{
		// Pretends that one icon exists, so the tests on names taken from icons do not depend on
		// the picture pack.
		catalogue.HasIcon = [](const std::string &icon) { return icon == "war-axe"; };
	}

	Catalogue catalogue{"Content"};
};

/// Expands a range of names: "icon_ele#6" is icon_ele1 to 6, "slot#06" is slot01 to 06.
std::vector<std::string> Numbered(const std::string &names)
{
	std::vector<std::string> all;
	std::istringstream in(names);
	for(std::string name; in >> name;) {
		// A name without `#` is taken once as it is. In "slot#06" the digits give the last number,
		// 6, and their leading 0 asks for a 0 before each number. That 0 is added whatever the
		// number is, so such a range must end at 9 or below: 10 would become "010".
		const size_t mark = name.find('#');
		const int last = mark == name.npos ? 1 : std::stoi(name.substr(mark + 1));
		for(int i = 1; i <= last; ++i)
			all.push_back(mark == name.npos ? name
			                                : name.substr(0, mark) + (name[mark + 1] == '0' ? "0" : "") + std::to_string(i));
	}
	return all;
}

TEST_F(CatalogueTest, HasAPictureForEveryNameThatTheGameAsksFor)
{
	const std::pair<const char *, const char *> asked[] = {
	    {"Common",
	     "icon_redDot class1_warrior_#4 class2_rogue_#4 class3_mage_#4 class4_druid_#4 slot_skillT#06 slot_itemT00 slot_itemT#06 "
	     "slot_itemT00_relic stone_itemT00 stone_itemT#06 slot_equipEmpty#06 slot_equipEmptyRelic icon_equipSilhouette#06 "
	     "icon_equipCategory#06 icon_equipOptionT#05 icon_eleFire icon_eleWater icon_eleEarth icon_eleLightning icon_eleHoly "
	     "icon_eleShadow icon_eleCategory#06 icon_meterDeal icon_meterHeal icon_meterDamage graph_red graph_green graph_yellow "
	     "icon_compareAtt#05 ui_slot_buff ui_slot_debuff frame_bossSkill_D frame_bossSkill_PD frame_bossSkill_PDCasting "
	     "frame_bossSkill_PDChanneling skillFrameBookT#06 skillBookCover_T#6 skillBookCover_T1_back skillBookCover_T1_side "
	     "skillBookCover_T1_side2 btn_greenS_nor btn_orangeS_nor icon_addFriend icon_cancelFriend icon_addParty "
	     "icon_friendGiftSend icon_friendGiftReceive icon_friendGiftInactive icon_attackSuccess icon_attackFailure "
	     "icon_defenseSuccess icon_defenseFailure icon_rank1st icon_rank2nd icon_rank3rd common_maxhp common_attackpower "
	     "common_defence common_hit common_evasion common_crit common_resilience common_critdamage"},
	    {"IconEtc",
	     "gold_icon exp_icon level_icon icon_rewardGold icon_rewardEXP icon_rewardBlueGem icon_rewardRedGem icon_rewardMythril "
	     "icon_rewardSoulstone icon_ancientCoin icon_smallMedal icon_riftStone#06 icon_party#09 icon_trrMenu#08 icon_trrMenu10 "
	     "icon_rank1st icon_rank2nd icon_rank3rd Icon_rank01 icon_packageShopGem_#09 icon_packageShop_growpack#03"},
	    {"IconSkill", "skill_21000004 skill_22000004 skill_23000004 skill_24000004 skill_15000015 skill_26000011 skill_anything"},
	    {"IconEquip", "equip_11000001 equip_anything"},
	    {"IconItem", "item_00710001 items_potion item_anything"},
	    {"Portrait", "troll.ice troll.fire Turn monster_dragonturtle_none monster_troll_fire anybody"},
	    {"GuideSpeaker", "anybody"},
	    {"DialogCharacter", "event_orla01"},
	    {"ShopNpc", "shopDecoNPC01 ConditionalPurchasePopupBG01"},
	    {"LoadingBg", "loadingBG01 loadingBG02 loadingBG03 loadingBG06"},
	};
	for(const auto &[atlas, names] : asked)
		for(const std::string &name : Numbered(names)) {
			// A name passes if some line of the lists knows it. Colours must be empty or begin
			// with `#`, so a colour word that was left untranslated is noticed.
			const SpriteLook &look = catalogue.Sprite(atlas, name);
			EXPECT_FALSE(look.IsFallback) << atlas << "/" << name;
			EXPECT_TRUE(look.Tint.empty() || look.Tint[0] == '#') << look.Tint;
			EXPECT_TRUE(look.Ground.empty() || look.Ground[0] == '#') << look.Ground;
		}
	EXPECT_TRUE(catalogue.Fallbacks().empty());

	// The pack has every icon that the lists name; a missing one would be drawn as a gem.
	const PictureStore &pictures = Drawing::Get().Pictures;
	for(const std::string &icon : catalogue.Icons())
		EXPECT_TRUE(pictures.HasIcon(icon)) << icon;
}

TEST_F(CatalogueTest, KnowsWhenItDoesNotKnow)
{
	EXPECT_TRUE(catalogue.Sprite("Common", "no_such_thing").IsFallback);
	// Asked a second time on purpose: the list of fallbacks below must name it once.
	EXPECT_TRUE(catalogue.Sprite("Common", "no_such_thing").IsFallback);
	EXPECT_TRUE(catalogue.Sprite("NoAtlas", "icon_redDot").IsFallback);
	EXPECT_EQ(catalogue.Fallbacks(), (std::vector<std::string>{"Common/no_such_thing", "NoAtlas/icon_redDot"}));
	// A sprite may be named after an icon, but only after an existing one.
	EXPECT_EQ(catalogue.Sprite("IconEquip", "equip_war_axe").Icon, "war-axe");
	// The fixture knows no such icon, so the name alone must not be turned into one.
	EXPECT_NE(catalogue.Sprite("IconEquip", "equip_peace_axe").Icon, "peace-axe");
	// Neighbours differ, and each has the same icon in every run.
	EXPECT_NE(catalogue.Sprite("IconSkill", "skill_21000001").Icon, catalogue.Sprite("IconSkill", "skill_21000002").Icon);
	// A second catalogue has to come to the same choice, which rules out anything random or
	// dependent on earlier questions.
	EXPECT_EQ(Catalogue("Content").Sprite("IconSkill", "skill_21000001").Icon,
	          catalogue.Sprite("IconSkill", "skill_21000001").Icon);

	// The kind follows from the form of the key, such as its ending or its first part. An empty
	// key, one that starts with a slash and one that climbs up with `..` get an empty kind.
	const std::pair<const char *, const char *> kinds[] = {{"spriteAtlas.Common", "Atlas"},
	                                                       {"TavroAudioMixer.mixer", "Mixer"},
	                                                       {"UI/Popup/MissionPopup", "Template"},
	                                                       {"Snd_BGM_Title", "AudioSource"},
	                                                       {"voice_story_1_en", "AudioSource"},
	                                                       {"UI/../../secret", ""},
	                                                       {"/etc/passwd", ""},
	                                                       {"", ""}};
	for(const auto &[key, kind] : kinds)
		EXPECT_EQ(catalogue.Find(key).Kind, kind) << key;
}

TEST_F(CatalogueTest, FindsSomebodyForEveryModel)
{
	const PictureStore &pictures = Drawing::Get().Pictures;
	// The last model is in no list by that name, yet it too needs an icon from the pack, a usable
	// height and a tint of seven characters, `#` and six digits.
	for(const char *model : {"character.warrior.1", "character.npc.4", "lobby.character.mage.4", "monster.goblin",
	                         "monster.adv.troll.earth.1", "monster.dragonturtle.none", "monster.nobody.knows"}) {
		const FigureLook look = catalogue.Figure(model);
		EXPECT_TRUE(pictures.HasIcon(look.Icon)) << model << " " << look.Icon;
		EXPECT_GT(look.Height, .5f);
		EXPECT_EQ(look.Tint.size(), 7u);
	}
	// Both names mean a troll, though one has an additional part and a number, so they share the
	// icon. Fire and ice must still differ in the element.
	EXPECT_EQ(catalogue.Figure("monster.troll.fire").Icon, catalogue.Figure("monster.adv.troll.ice.2").Icon);
	EXPECT_NE(catalogue.Figure("monster.troll.fire").Element, catalogue.Figure("monster.adv.troll.ice.2").Element);
}

} // namespace
} // namespace Tavro
