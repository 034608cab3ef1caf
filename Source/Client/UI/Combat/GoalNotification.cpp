#include "GoalNotification.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/ShortCutManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Screens/Fill.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

namespace Tavro {

using GameData::MissionInfoSpec;
using GameData::MissionScheduleInfoSpec;

DESCRIBE(GoalNotification, Component, Body, Title, GoalDesc, Icon, NotiAnimation, OnMove)

void GoalNotification::OnCreate()
{
	Instance = this;
	SetActive(Body, false);
}

void GoalNotification::OnEnable()
{
	if(!UserManager::IsLoaded())
		return;
	UserManager::Instance()->OnMissionUpdate.Add({WhileEnabled(), [this](const auto &) { Invalidate(false); }});
	TavroSceneManager::Instance().OnCurrentSceneTypeUpdate.Add({WhileEnabled(), [this](SceneType scene) {
		                                                            if(scene == SceneType::Combat)
			                                                            Invalidate(true);
	                                                            }});
	Invalidate(true);
}

void GoalNotification::Activate(bool isUnlocked)
{
	UserManager::Instance()->GoalActivated = true;
	_unlocked = isUnlocked;
	Invalidate(true);
}

const MissionInfoSpec *GoalNotification::FindGoal()
{
	const UserManager &user = *UserManager::Instance();
	const auto missing = [](const char *what) {
		TavroLog::LogError(what);
		return nullptr;
	};
	if(!user.MissionReward)
		return missing("No Mission Reward");
	if(!GameDataManager::GetData<MissionScheduleInfoSpec>(user.MissionReward->ScheduleUid()))
		return missing("No Mission Schedule");
	const auto missions = GameDataManager::GetDataList<MissionInfoSpec>();
	if(missions.empty())
		return missing("No Mission Spec");
	for(const MissionInfoSpec *mission : missions) {
		if(mission->MissionType() != GameData::Mission_Daily && mission->MissionType() != GameData::Mission_Weekly)
			continue;
		const auto progress = user.CurrentMissions.Find(mission->uid());
		_count = progress ? uint32_t((*progress)->Count()) : 0;
		if(!progress || _count < mission->AchieveCount())
			return mission;
	}
	return nullptr;
}

void GoalNotification::Invalidate(bool force)
{
	if(!UserManager::Instance()->GoalActivated || !Body)
		return;
	_unlocked = _unlocked || UserManager::Instance()->GetGameLockInfo("game_lock.test.29");
	const MissionInfoSpec *goal = _unlocked ? FindGoal() : nullptr;
	const uint64_t previous = std::exchange(_goalUid, goal ? goal->uid() : 0);
	Body->SetActive(goal);
	if(!goal)
		return;
	const bool isDaily = goal->MissionType() == GameData::Mission_Daily;
	Title.If([=](TavroText &label) { label.SetLangKey(isDaily ? "lang.mission.daily.mission" : "lang.mission.weekly.mission"); });
	GoalDesc.If([=, this](TavroText &label) {
		label.SetText(TavroString::Format("{0} ({1}/{2})", goal->desc(), _count, goal->AchieveCount()));
	});
	if(!goal->IconName().empty())
		Icon.If([=](TavroImage &icon) { icon.SetIcon(goal->IconName()); });
	if(force || previous != _goalUid)
		NotiAnimation.If([](ClipPlayer &clips) { clips.Play(); });
}

void GoalNotification::OnMove()
{
	const MissionInfoSpec *goal = _goalUid ? GameDataManager::GetData<MissionInfoSpec>(_goalUid) : nullptr;
	if(goal && !goal->LinkTag().empty())
		ShortCutManager::Instance()->MoveTo(goal->LinkTag());
}

} // namespace Tavro
