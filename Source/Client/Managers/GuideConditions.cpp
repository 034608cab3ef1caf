#include "GuideConditions.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/UserManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Utils/TavroEnum.h"

#include <charconv>

namespace Tavro {

/// Thrown for a parameter that can't be read.
struct BadCondition {};

static int64_t Number(const std::string &text)
{
	int64_t number = 0;
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	if(error != std::errc() || end != text.data() + text.size())
		throw BadCondition();
	return number;
}

/// Written as a number or as a key.
static uint64_t Uid(const std::string &text)
{
	uint64_t uid = 0;
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), uid);
	if(error != std::errc() || end != text.data() + text.size())
		uid = GameDataManager::GetUidByString(text);
	if(!uid || text.empty())
		throw BadCondition();
	return uid;
}

static int PartyMemberCount(const UserManager &user)
{
	const DBParty *party = user.Party.get();
	return party ? !party->User0Id().empty() + !party->User1Id().empty() + !party->User2Id().empty() + !party->User3Id().empty() : 0;
}

static bool IsInDungeon(DungeonType type)
{
	return DungeonManager::Instance().CurDungeonType() == type && TavroSceneManager::Instance().CurrentSceneType == SceneType::Combat;
}

static bool Holds(GuideConditionType type, const std::vector<std::string> &params)
{
	using Type = GuideConditionType;
	const UserManager &user = *UserManager::Instance();
	const auto param = [&](size_t i) { return i < params.size() ? params[i] : throw BadCondition(); };
	const Record<DBCharacter> character = user.CurrentCharacter();
	const Record<DBAdventure> &adventure = user.CurrentAdventure;
	switch(type)
	{
	case Type::GuideDone:
	case Type::GuideNotDone:
	{
		const uint64_t uid = Uid(param(0));
		return !GameDataManager::GetStringByUid(uid).empty() && GuideManager::Instance().IsGuideDone(uid) == (type == Type::GuideDone);
	}
	case Type::ChapterDone:
	{
		const uint32_t chapter = user.AdventureChapterIndex(Uid(param(0)));
		return adventure && chapter < user.AdventureChapterIndex(adventure->MaxChapterUid());
	}
	case Type::StageDone:
	{
		const uint64_t stage = user.GetAdventureWholeStageIndex(Uid(param(0)));
		return adventure && stage < user.GetAdventureWholeStageIndex(adventure->MaxStageUid());
	}
	case Type::CharacterLevel:
	{
		const int64_t level = Number(param(0));
		return character && character->Level() >= level;
	}
	case Type::RecentInstanceDungeonResult:
	{
		const auto expected = TavroEnum::ParseEnum<DungeonState>(param(1));
		const DungeonState result = user.GetRecentInstanceDungeonResult(TavroEnum::ParseEnum<GameData::DungeonCriteriaType>(param(0)));
		return result != DungeonState::None && result == expected;
	}
	case Type::EverBeenFailedForChallenge:
	{
		const std::string expected = TavroString::ToSnakeCase(param(0));
		if(expected != "true" && expected != "false")
			throw BadCondition();
		return user.EverBeenFailedForChallenge() == (expected == "true");
	}
	case Type::InMainServer: return character && character->LeagueId().empty();
	case Type::InLeague: return character && !character->LeagueId().empty();
	case Type::PartyDangerGrade: return user.PartyInstance && user.PartyInstance->DangerGrade() == Number(param(0));
	case Type::PartyDangerGradeGe: return user.PartyInstance && user.PartyInstance->DangerGrade() >= Number(param(0));
	case Type::PartyMemberCount: return PartyMemberCount(user) == Number(param(0));
	case Type::PartyMemberCountGe: return PartyMemberCount(user) >= Number(param(0));
	case Type::OwnGoldGe: return user.CurrentGold() >= Number(param(0));
	case Type::AdventureChapterUid: return user.AdventureChapterUid == Uid(param(0));
	case Type::InAdventureDungeon: return IsInDungeon(DungeonType::Adventure);
	case Type::InInstanceDungeon: return IsInDungeon(DungeonType::Instance);
	case Type::InTutorialDungeon: return IsInDungeon(DungeonType::Tutorial);
	case Type::CurrentDungeonClear:
	case Type::CurrentDungeonSelect:
	case Type::InstanceDungeonPopupChapterGrade:
	case Type::InstanceDungeonPopupChapterGradeGe:
	case Type::IsCombatViewRunning:
	case Type::Disable:
	case Type::Test: return false;
	default: return true;
	}
}

std::optional<bool> IsQualified(const GuideCondition &condition)
{
	try {
		return Holds(condition.Type, condition.Params);
	}
	catch(const BadCondition &) {
		TavroLog::LogError("{0}: the parameters can't be read", condition.Type);
		return std::nullopt;
	}
}

} // namespace Tavro
