#include "EndToEnd/VisitTest.h"

#include "Client/Managers/GuideConditions.h"

namespace Tavro {
namespace {

using GuideConditionsTest = VisitTest;

TEST_F(GuideConditionsTest, TheyFollowWhereThePlayerIs)
{
	Player.Arrive();
	Player.Run(3);
	const auto chapters = GameDataManager::GetDataList<GameData::ChapterInfoSpec>();
	const std::string first = std::to_string(chapters[0]->Uid()), current = std::to_string(User().AdventureChapterUid);
	const uint32_t danger = User().PartyInstance->DangerGrade();
	using enum GuideConditionType;
	const std::pair<GuideCondition, bool> cases[] = {
	    {{ChapterDone, {first}}, true},
	    {{ChapterDone, {current}}, false},
	    {{AdventureChapterUid, {first}}, false},
	    {{AdventureChapterUid, {current}}, true},
	    {{InLeague, {}}, false},
	    {{RecentInstanceDungeonResult, {"DctChapter", "Victory"}}, false},
	    {{PartyDangerGrade, {std::to_string(danger)}}, true},
	    {{PartyDangerGradeGe, {std::to_string(danger + 1)}}, false},
	    {{InstanceDungeonPopupChapterGrade, {"0"}}, false},
	    {{InstanceDungeonPopupChapterGradeGe, {"0"}}, false},
	    {{IsCombatViewRunning, {"Adventure"}}, true},
	    {{IsCombatViewRunning, {"Arena"}}, false},
	};
	for(const auto &[condition, holds] : cases)
		EXPECT_EQ(IsQualified(condition), holds) << NamesOf<GuideConditionType>().NameOf(int(condition.Type));
}

} // namespace
} // namespace Tavro
