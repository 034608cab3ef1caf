#include "InstanceDungeonEnterPopup.h"

#include "Client/Game/User/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "Client/UI/World/InstanceDungeon.h"
#include "Rules/Instances.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;
using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(InstanceDungeonEnterPopup, Component, DefaultBanner, MythrilBanner, Title, Grade, MainRewardObject, ClearReward,
         SubRewardObject, SubReward, NoSubRewardObject, BossPortrait, MythrilIcon, BossDesc, BossGradeFrame, GradePlus, OnOk,
         OnClose)

void InstanceDungeonEnterPopup::Invalidate(const ChapterInfoSpec *spec, Callback<const Record<DBInstanceChapter> &> callback)
{
	_callback = std::move(callback);
	OpenDungeon(spec, DCT_Chapter);
}

void InstanceDungeonEnterPopup::Invalidate(const ChapterInfoSpec *spec, Callback<const Record<DBInstanceMine> &> callback)
{
	_mineCallback = std::move(callback);
	OpenDungeon(spec, DCT_Mine);
}

void InstanceDungeonEnterPopup::OpenDungeon(const ChapterInfoSpec *spec, DungeonCriteriaType type)
{
	SetActive(DefaultBanner, true);
	for(const auto &part : {MythrilBanner, MythrilIcon, MainRewardObject, SubRewardObject, NoSubRewardObject})
		SetActive(part, false);
	SetActive(BossPortrait, false);
	SetActive(Grade, false);
	for(const auto &frame : BossGradeFrame)
		Tavro::SetEnabled(frame, false);
	Tavro::SetEnabled(GradePlus, false);
	if(!spec) {
		TavroLog::LogError("Invalid ChapterInfoSpec");
		return ClosePopupOf(*this);
	}
	ReqInstanceCloseAndOpen request;
	request.SetCharacterId(UserManager::Instance()->CharacterId);
	request.SetChapterUid(spec->Uid());
	request.SetInstanceDungeonType(type);
	_opening.Send(
	    request, [=, this](const ResInstanceCloseAndOpen &answer) { OnOpenDungeon(answer, type); },
	    [this] { ClosePopupOf(*this); });
}

void InstanceDungeonEnterPopup::OnOpenDungeon(const ResInstanceCloseAndOpen &answer, DungeonCriteriaType type)
{
	if(type == DCT_Chapter && answer.HasInstanceChapter())
		_chapterInfo = std::make_shared<DBInstanceChapter>(answer.InstanceChapter());
	else if(type == DCT_Mine && answer.HasInstanceMine())
		_mineInfo = std::make_shared<DBInstanceMine>(answer.InstanceMine());
	else
		TavroLog::LogError("[OnOpenDungeon] Invalid response");
	if(_chapterInfo ? ShowChapter() : _mineInfo && ShowMine())
		SoundManager::Instance().PlaySound("Snd_UI_Popup_Indungeon");
	else
		ClosePopupOf(*this);
}

bool InstanceDungeonEnterPopup::ShowChapter()
{
	const auto run = UserManager::Instance()->GetDungeonProcess(_chapterInfo->Dbid());
	const auto *spec = GameDataManager::GetData<InstanceChapterInfoSpec>(GetStageUid(*_chapterInfo, run.get()));
	if(!spec)
		return TavroLog::LogError("Invalid stage"), false;
	SetText(Title, spec->Name());
	const int level = _chapterInfo->Level(), grade = _chapterInfo->Grade();
	const auto &byGrade = spec->InstancePersonalGradeReward(), &personal = spec->InstancePersonalReward();
	const auto &party = spec->InstancePartyReward();
	SetActive(MainRewardObject, !byGrade.empty() || !personal.empty());
	SetActive(SubRewardObject, !party.empty());
	SetActive(NoSubRewardObject, party.empty());
	if(!byGrade.empty())
		Fill(ClearReward, InstanceGradeRewardType(byGrade[0]), level, grade);
	else if(!personal.empty())
		Fill(ClearReward, InstanceRewardType(personal[0]), level, grade);
	if(!party.empty())
		Fill(SubReward, InstanceRewardType(party[0]), level, grade);

	if(spec->BossUids().empty())
		return true;
	const auto *boss = GameDataManager::GetData<MonsterInfoSpec>(spec->BossUids()[0]);
	if(!boss)
		return TavroLog::LogError("Invalid stage"), false;
	SetText(BossDesc, TavroString::Format(spec->Desc(), boss->Name()));
	SetActive(BossPortrait, true);
	Fill(BossPortrait, boss->Uid());
	ShowGradeFrame(BossGradeFrame, GradePlus, grade);
	Fill(Grade, uint32_t(std::max(grade, 0)));
	return true;
}

bool InstanceDungeonEnterPopup::ShowMine()
{
	const auto *mine = GameDataManager::GetData<InstanceDungeonInfoSpec>(_mineInfo->DungeonUid());
	if(!mine)
		return TavroLog::LogError("Invalid DungeonUid {0}", _mineInfo->DungeonUid()), false;
	const auto *spec = GetCurrentMineStage(*mine, UserManager::Instance()->PartyInstance.get());
	if(!spec)
		return TavroLog::LogError("There is no mine stage info for dungeon {0}", mine->Uid()), false;
	SetText(Title, spec->Name());
	SetText(BossDesc, spec->Desc());
	SetActive(DefaultBanner, false);
	for(const auto &part : {MythrilBanner, MythrilIcon, NoSubRewardObject})
		SetActive(part, true);
	SetActive(MainRewardObject, !spec->RewardItemUids().empty());
	if(!spec->RewardItemUids().empty())
		Fill(ClearReward, uint64_t{spec->RewardItemUids()[0]}, true);
	return true;
}

void InstanceDungeonEnterPopup::OnClose()
{
	if(_opening.IsUnderWay())
		return;
	_chapterInfo ? _callback(_chapterInfo) : _mineCallback(_mineInfo);
	ClosePopupOf(*this);
}

} // namespace Tavro
