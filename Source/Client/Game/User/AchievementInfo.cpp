#include "AchievementInfo.h"

#include "Utils/TavroLog.h"

namespace Tavro {

AchievementInfo::AchievementInfo(Record<DBAchievement> achievement)
    : Achievement(std::move(achievement)), Spec(GameDataManager::GetData<GameData::AchievementInfoSpec>(Achievement->Uid()))
{
	const AchievementStep step = GetStep(*Achievement);
	State = step.State;
	AchieveCount = State == AchievementState::Complete ? 0 : step.Goal;
}

std::string AchievementInfo::GetDesc() const
{
	if(!Spec)
		return {};
	if(const auto text = TavroString::TryFormat(Spec->Desc(), TavroString::NumberFormat(AchieveCount)))
		return *text;
	TavroLog::LogError("[Mission] Invalid Desc : {0}", Spec->Uid());
	return Spec->Desc();
}

} // namespace Tavro
