/*
 * Fills temporary tables with a few numbered rows and checks how rows are found again by prefix,
 * number or shortcut, and how script text is turned into conditions and events. Each table test
 * creates a SampleTables before it calls the lookups, which take keys, uids or a row but never the
 * tables themselves. The script tests need no rows. They compare parsed terms with expected text,
 * and one of them also counts the log lines that bad input leaves.
 */
#include "Rules/Chains.h"
#include "Rules/Guides.h"
#include "SampleTables.h"
#include "Utils/LogRecorder.h"

#include <gmock/gmock.h>

using namespace Tavro;
using namespace Tavro::GameData;
using testing::ElementsAre;

TEST(Chains, EndAtAGap)
{
	SampleTables tables;
	// Number 3 is left out on purpose: the chain stops after 2 and never reaches 4.
	for(const int n : {1, 2, 4})
		tables.Add<InstanceMineInfoSpec>("mine.a." + std::to_string(n));
	EXPECT_EQ(GetChain<InstanceMineInfoSpec>("mine.a").size(), 2u);
	EXPECT_EQ(GetChain<InstanceMineInfoSpec>("mine.b").size(), 0u);
}

TEST(Chains, FindTheSameThingAtAnotherGrade)
{
	SampleTables tables;
	const uint64_t first = tables.Add<EquipSpec>("equip.warrior.axe.1").Uid();
	const EquipSpec &third = tables.Add<EquipSpec>("equip.warrior.axe.3");
	// The address is compared, so the result must be the table's own row and not an equal one.
	EXPECT_EQ(GetSibling<EquipSpec>(first, 3), &third);
	EXPECT_EQ(GetSibling<EquipSpec>(first, 2), nullptr);
	EXPECT_EQ(GetPlace<EquipSpec>(third.Uid()), 2u);
	EXPECT_EQ(GetPlace<EquipSpec>(7), 0u);

	// A uid can be written as its key or as its decimal digits, and both read as the same value.
	EXPECT_EQ(ReadUid("equip.warrior.axe.1"), first);
	EXPECT_EQ(ReadUid(std::to_string(first)), first);
	EXPECT_EQ(ReadUid(""), ""_uid);
}

TEST(Guides, GroupCommandsByStep)
{
	SampleTables tables;
	// The guide has no row of its own here, so its uid is tied to its text by hand.
	GameDataManager::Instance().AddUid("guide.a"_uid, "guide.a");
	// The pairs are row number and step. Unlike a chain, the search crosses the gap from 2 to 5,
	// and row 5 joins the first group because both have step 2. Row 20 lies too far behind the gap
	// and is not found. Groups keep the order in which their step first appears, so step 2 comes
	// before step 1.
	for(const auto &[n, step] : {std::pair(1, 2), std::pair(2, 1), std::pair(5, 2), std::pair(20, 3)})
		tables.Add<GuideStepInfoSpec>("guide.a." + std::to_string(n)).SetStep(step);
	std::vector<std::vector<uint32_t>> steps;
	for(const auto &commands : GetGuideSteps("guide.a"_uid)) {
		steps.emplace_back();
		for(const auto *command : commands)
			steps.back().push_back(command->Step());
	}
	EXPECT_THAT(steps, ElementsAre(ElementsAre(2, 2), ElementsAre(1)));

	for(const int n : {0, 1, 3, 6})
		tables.Add<TalkTextInfoSpec>("talk.a." + std::to_string(n));
	TalkInfoSpec &talk = tables.Add<TalkInfoSpec>("talk");
	talk.SetTalkTextPrefix("talk.a");
	// Three of the four rows count as lines, so the missing number 2 does not end the talk.
	EXPECT_EQ(GetTalkLines(talk).size(), 3u);
	for(int n = 0; n <= 100; ++n)
		tables.Add<TalkTextInfoSpec>("talk.long." + std::to_string(n));
	talk.SetTalkTextPrefix("talk.long");
	// 101 rows still give no more than 100 lines.
	EXPECT_EQ(GetTalkLines(talk).size(), 100u);

	GameLockInfoSpec &lock = tables.Add<GameLockInfoSpec>("lock.1");
	lock.SetShortCutKey("inn");
	tables.Add<GameLockInfoSpec>("lock.2").SetShortCutKey("inn");
	// Two locks share the shortcut, and the one added first is found.
	EXPECT_EQ(FindGameLock("inn"), &lock);
	EXPECT_EQ(FindGameLock("shop"), nullptr);
}

namespace {

// Writes each term as its type and its parameters in brackets, with a space after every parameter,
// so one string covers order, type and contents: "GuideDone(guide.a )". It takes conditions and
// events alike, since it needs only Type and Params.
std::string Spell(const auto &terms)
{
	std::string text;
	for(const auto &term : terms) {
		text += TavroString::Format("{0}(", term.Type);
		for(const std::string &param : term.Params)
			text += param + ' ';
		text += ')';
	}
	return text;
}

} // namespace

TEST(Guides, ReadTheirScripts)
{
	LogRecorder log;
	// Names match in any letter case and numbers become text. An entry that is not a list ends the
	// reading, so "Enable" after "stray" is lost. An empty entry means Disable, an unknown name is
	// kept as Unknown, and text that is no list gives no terms.
	const std::pair<std::string_view, std::string_view> conditions[] = {
	    {R"([["characterLevel", 10], ["GUIDEDONE", "guide.a"]])", "CharacterLevel(10 )GuideDone(guide.a )"},
	    {R"([["InLeague"], "stray", ["Enable"]])", "InLeague()"},
	    {R"([[], ["NoSuchThing"]])", "Disable()Unknown()"},
	    {"", ""},
	    {R"({"InLeague": 1})", ""},
	    {"[[", ""},
	};
	for(const auto &[text, terms] : conditions)
		EXPECT_EQ(Spell(ReadGuideConditions(text)), terms) << text;
	EXPECT_EQ(log.Lines().size(), 3u);
	// Without this the count after the events would include the three lines from the conditions.
	log.Clear();

	// A single event may stand without an outer list, as in the first case. An unknown event is
	// dropped, where an unknown condition would be kept.
	const std::pair<std::string_view, std::string_view> events[] = {
	    {R"(["click", "inn"])", "Click(inn )"},
	    {R"([["UiOpen", "ShopPopup"], ["NoEvent"], ["ChallengeFinished"]])", "UiOpen(ShopPopup )ChallengeFinished()"},
	    {R"([["Click", "inn"], "stray", ["Click", "shop"]])", "Click(inn )"},
	    {"[]", ""},
	    {"inn", ""},
	};
	for(const auto &[text, terms] : events)
		EXPECT_EQ(Spell(ReadGuideEvents(text)), terms) << text;
	EXPECT_EQ(log.Lines().size(), 2u);

	EXPECT_EQ(ReadLockCondition("[]")->Type, GuideConditionType::Disable);
	EXPECT_EQ(ReadLockCondition(R"(["StageDone", "adv.chapter1.5"])")->Params[0], "adv.chapter1.5");
	// A bare word is not a list, so there is no condition at all, which differs from the Disable
	// that an empty list gives.
	EXPECT_FALSE(ReadLockCondition("StageDone"));
}

TEST(Guides, ReadWhatOpensAPackage)
{
	// Spaces and letter case don't matter, and "=" works like ":". A later index replaces an
	// earlier one, so the third case ends with 1. A level that is no number is passed over in
	// favour of the league, while a stage without its second number gives nothing.
	const struct {
		std::string_view text;
		std::optional<OpenConditionType> kind;
		int number = 0, stage = 0;
	} cases[] = {
	    {"[ Level : 20 , chapter:3]", OpenConditionType::Level, 20},
	    {"[stage=3-12]", OpenConditionType::Stage, 3, 12},
	    {"[index:2,achievement:ach.kill,index:1]", OpenConditionType::Achievement, 1},
	    {"[level:high,league:5]", OpenConditionType::League, 5},
	    {"[stage:3]", std::nullopt},
	    {"[level]", std::nullopt},
	    {"", std::nullopt},
	};
	for(const auto &[text, kind, number, stage] : cases) {
		const auto condition = ParseCondition(text);
		// Ends the test on a mismatch, so past the check for an empty condition both sides hold a
		// value.
		ASSERT_EQ(condition.has_value(), kind.has_value()) << text;
		if(!condition)
			continue;
		EXPECT_EQ(condition->Type, kind) << text;
		EXPECT_EQ(condition->Value, number) << text;
		EXPECT_EQ(condition->Value2, stage) << text;
		EXPECT_EQ(condition->Uid, kind == OpenConditionType::Achievement ? "ach.kill"_uid : 0) << text;
	}
}
