/*
 * Joins a player's achievement with its data and current step, and puts the step's goal into the
 * description. A text that can't be formatted is logged and shown raw.
 */
#include "AchievementInfo.h"

#include "Utils/TavroLog.h"

namespace Tavro {

// `Spec` reads the member, not the moved parameter, so `Achievement` must stay declared before it.
AchievementInfo::AchievementInfo(Record<DBAchievement> achievement)
    : Achievement(std::move(achievement)), Spec(GameDataManager::GetData<GameData::AchievementInfoSpec>(Achievement->Uid()))
{
	const AchievementStep step = GetStep(*Achievement);
	State = step.State;
	AchieveCount = State == AchievementState::Complete ? 0 : step.Goal;
}

static std::string DescWithGoal(const GameData::AchievementInfoSpec &spec, const auto &goal)
{
	if(const auto text = TavroString::TryFormat(spec.Desc(), goal))
		return *text;
	TavroLog::LogError("[Mission] Invalid Desc : {0}", spec.Uid());
	return spec.Desc();
}

std::string AchievementInfo::GetDesc() const
{
	return Spec ? DescWithGoal(*Spec, TavroString::NumberFormat(AchieveCount)) : "";
}

std::string AchievementInfo::GetDesc(const GameData::AchievementInfoSpec &spec)
{
	// Without any goals there is nothing to insert, and no first element to read.
	return spec.AchieveCounts().empty() ? spec.Desc() : DescWithGoal(spec, spec.AchieveCounts()[0]);
}

} // namespace Tavro
