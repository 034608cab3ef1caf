#include "GuideConditions.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Instances/InstanceDungeonPopup.h"
#include "Rules/Parties.h"
#include "Utils/ReadNumber.h"
#include "Utils/TavroEnum.h"

namespace Tavro {

namespace {

/// The parameters of a condition, converted to what its kind reads.
struct Given {
	int64_t Number = 0;
	uint64_t Uid = 0;
	const std::vector<std::string> &Params;
};

/// The type of the parameters. `Name` and `TwoNames` are parsed by the condition itself.
enum class Reads { Nothing, Int, UInt, Long, Uid, UidOrKey, Flag, Name, TwoNames };

NAMED_ENUM(Flag, False = 0, True = 1)

struct Kind {
	GuideConditionType Type;
	const char *Name;
	Tavro::Reads Reads;
	bool (*Holds)(const UserManager &user, const Given &given);
};

/// -1 while no chapter's dungeon is shown.
int ShownChapterGrade()
{
	const auto popup = UIManager::Instance()->GetModalOpened<InstanceDungeonPopup>();
	return popup ? popup->InstanceChapterGrade() : -1;
}

template <class T> bool ReadWhole(const std::string &text, int64_t &number)
{
	const auto read = ReadNumber<T>(text);
	number = int64_t(read.value_or(0));
	return read.has_value();
}

bool Read(const Kind &kind, Given &given)
{
	const size_t count = given.Params.size();
	if(kind.Reads == Reads::Nothing)
		return true;
	if(!count)
		return false;
	const std::string &text = given.Params[0];
	switch(kind.Reads) {
	case Reads::Int:
		return ReadWhole<int32_t>(text, given.Number);
	case Reads::UInt:
		return ReadWhole<uint32_t>(text, given.Number);
	case Reads::Long:
		return ReadWhole<int64_t>(text, given.Number);
	case Reads::Uid:
		return ReadWhole<uint64_t>(text, given.Number) && given.Number;
	case Reads::UidOrKey:
		return !text.empty() && (given.Uid = ReadUid(text));
	case Reads::Flag: {
		const std::optional<int> flag = NamesOf<Flag>().Parse(text, true);
		given.Number = flag.value_or(0);
		return flag.has_value();
	}
	case Reads::TwoNames:
		return count > 1;
	default:
		return true;
	}
}

bool IsKnown(uint64_t uid)
{
	return !GameDataManager::GetStringByUid(uid).empty();
}

template <DungeonType Type> bool IsInDungeon(const UserManager &, const Given &)
{
	return DungeonManager::Instance().CurDungeonType() == Type &&
	       TavroSceneManager::Instance().CurrentSceneType == SceneType::Combat;
}

int PartyMemberCount(const UserManager &user)
{
	return user.Party ? GetMemberCount(*user.Party) : 0;
}

bool Never(const UserManager &, const Given &)
{
	return false;
}

using Type = GuideConditionType;
const Kind Kinds[] = {
    // GuideConditionCurrentDungeonClear, under a shorter name in the log.
    {Type::CurrentDungeonClear, "GuideConditionDungeonClear", Reads::Uid, Never},
    // GuideConditionCurrentDungeonSelect, under a shorter name in the log.
    {Type::CurrentDungeonSelect, "GuideConditionDungeonSelect", Reads::Uid, Never},
    {Type::GuideDone, "GuideConditionGuideDone", Reads::UidOrKey,
     [](auto &, auto &given) { return IsKnown(given.Uid) && GuideManager::Instance().IsGuideDone(given.Uid); }},
    {Type::GuideNotDone, "GuideConditionGuideNotDone", Reads::UidOrKey,
     [](auto &, auto &given) { return IsKnown(given.Uid) && !GuideManager::Instance().IsGuideDone(given.Uid); }},
    {Type::ChapterDone, "GuideConditionChapterDone", Reads::UidOrKey,
     [](auto &user, auto &given) {
	     const auto &adventure = user.CurrentAdventure;
	     return adventure && user.AdventureChapterIndex(given.Uid) < user.AdventureChapterIndex(adventure->MaxChapterUid());
     }},
    {Type::StageDone, "GuideConditionStageDone", Reads::UidOrKey,
     [](auto &user, auto &given) {
	     const auto &adventure = user.CurrentAdventure;
	     return adventure &&
	            user.GetAdventureWholeStageIndex(given.Uid) < user.GetAdventureWholeStageIndex(adventure->MaxStageUid());
     }},
    {Type::CharacterLevel, "GuideConditionCharacterLevel", Reads::Int,
     [](auto &user, auto &given) { return user.CurrentCharacter() && user.CurrentCharacter()->Level() >= given.Number; }},
    {Type::RecentInstanceDungeonResult, "GCRecentInstanceDungeonResult", Reads::TwoNames,
     [](auto &user, auto &given) {
	     const DungeonState result =
	         user.GetRecentInstanceDungeonResult(TavroEnum::ParseEnum<GameData::DungeonCriteriaType>(given.Params[0]));
	     return result != DungeonState::None && result == TavroEnum::ParseEnum<DungeonState>(given.Params[1]);
     }},
    {Type::EverBeenFailedForChallenge, "GCEverBeenFailedForChallenge", Reads::Flag,
     [](auto &user, auto &given) { return user.EverBeenFailedForChallenge() == bool(given.Number); }},
    {Type::InMainServer, "GuideConditionInMainServer", Reads::Nothing,
     [](auto &user, auto &) { return user.CurrentCharacter() && user.CurrentCharacter()->LeagueId().empty(); }},
    {Type::InLeague, "GuideConditionInLeague", Reads::Nothing,
     [](auto &user, auto &) { return user.CurrentCharacter() && !user.CurrentCharacter()->LeagueId().empty(); }},
    {Type::PartyDangerGrade, "GuideConditionPartyDangerGrade", Reads::UInt,
     [](auto &user, auto &given) { return user.PartyInstance && user.PartyInstance->DangerGrade() == given.Number; }},
    {Type::PartyDangerGradeGe, "GuideConditionPartyDangerGradeGe", Reads::UInt,
     [](auto &user, auto &given) { return user.PartyInstance && user.PartyInstance->DangerGrade() >= given.Number; }},
    {Type::PartyMemberCount, "GuideConditionPartyMemberCount", Reads::UInt,
     [](auto &user, auto &given) { return PartyMemberCount(user) == given.Number; }},
    {Type::PartyMemberCountGe, "GuideConditionPartyMemberCountGe", Reads::UInt,
     [](auto &user, auto &given) { return PartyMemberCount(user) >= given.Number; }},
    // GCInstanceDungeonPopupChapterGrade, under a shorter name in the log.
    {Type::InstanceDungeonPopupChapterGrade, "GCInstanceChapterGrade", Reads::UInt,
     [](auto &, auto &given) { return ShownChapterGrade() == given.Number; }},
    // GcInstanceDungeonPopupChapterGradeGe, under a shorter name in the log.
    {Type::InstanceDungeonPopupChapterGradeGe, "GCInstanceChapterGradeGe", Reads::UInt,
     [](auto &, auto &given) { return ShownChapterGrade() >= given.Number; }},
    {Type::OwnGoldGe, "GuideConditionOwnGoldGe", Reads::Long,
     [](auto &user, auto &given) { return user.CurrentGold() >= given.Number; }},
    {Type::AdventureChapterUid, "GuideConditionAdventureChapterUid", Reads::UidOrKey,
     [](auto &user, auto &given) { return user.AdventureChapterUid == given.Uid; }},
    {Type::InAdventureDungeon, "GuideConditionInAdventureDungeon", Reads::Nothing, IsInDungeon<DungeonType::Adventure>},
    {Type::InInstanceDungeon, "GuideConditionInInstanceDungeon", Reads::Nothing, IsInDungeon<DungeonType::Instance>},
    {Type::InTutorialDungeon, "GuideConditionInTutorialDungeon", Reads::Nothing, IsInDungeon<DungeonType::Tutorial>},
    {Type::IsCombatViewRunning, "GuideConditionIsCombatViewRunning", Reads::Name,
     [](auto &, auto &given) {
	     const Ref<CombatSceneRoot> &scene = CombatSceneRoot::Instance;
	     return scene && scene->IsRunning() &&
	            scene->CombatViewManager()->CombatViewType() == TavroEnum::ParseEnum<CombatViewType>(given.Params[0]);
     }},
    {Type::Disable, "GuideConditionDisable", Reads::Nothing, Never},
    {Type::Test, "GuideConditionTest", Reads::Nothing, Never},
};
/// A condition of an unlisted type always holds.
const Kind Enable{Type::Enable, "GuideConditionEnable", Reads::Nothing, [](auto &, auto &) { return true; }};

const Kind *FindKind(const GuideCondition &condition, Given &given)
{
	const Kind *found = std::ranges::find(Kinds, condition.Type, &Kind::Type);
	const Kind &kind = found == std::end(Kinds) ? Enable : *found;
	if(Read(kind, given))
		return &kind;
	TavroLog::LogError("{0}'s Parse() is failed", kind.Name);
	return nullptr;
}

} // namespace

std::optional<bool> IsQualified(const GuideCondition &condition)
{
	Given given{.Params = condition.Params};
	const Kind *kind = FindKind(condition, given);
	return kind ? std::optional(kind->Holds(*UserManager::Instance(), given)) : std::nullopt;
}

bool IsReadable(const GuideCondition &condition)
{
	Given given{.Params = condition.Params};
	return FindKind(condition, given);
}

} // namespace Tavro
