#include "InstanceDungeonEnterPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Screens/OwnRequest.h"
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

static constexpr const char *FoundSound = "Snd_UI_Popup_Indungeon";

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
	if(!spec)
		return Refuse("Invalid ChapterInfoSpec");
	auto request = OwnRequest<ReqInstanceCloseAndOpen>();
	request.SetChapterUid(spec->Uid());
	request.SetInstanceDungeonType(type);
	_opening.Send(
	    request, [=, this](const ResInstanceCloseAndOpen &answer) { OnOpenDungeon(answer, type); }, [this] { ClosePopup(); });
}

void InstanceDungeonEnterPopup::OnOpenDungeon(const ResInstanceCloseAndOpen &answer, DungeonCriteriaType type)
{
	if(type == DCT_Chapter && answer.HasInstanceChapter())
		_chapterInfo = std::make_shared<DBInstanceChapter>(answer.InstanceChapter());
	else if(type == DCT_Mine && answer.HasInstanceMine())
		_mineInfo = std::make_shared<DBInstanceMine>(answer.InstanceMine());
	else
		return Refuse("[OnOpenDungeon] Invalid response");
	InvalidatePopup();
}

void InstanceDungeonEnterPopup::InvalidatePopup()
{
	if(_chapterInfo)
		ShowChapter();
	else
		ShowMine();
}

void InstanceDungeonEnterPopup::ShowChapter()
{
	const auto run = UserManager::Instance()->GetDungeonProcess(_chapterInfo->Dbid());
	const auto *spec = GameDataManager::GetData<InstanceChapterInfoSpec>(GetStageUid(*_chapterInfo, run.get()));
	if(!spec)
		return Refuse("Invalid stage");
	SetText(Title, spec->Name());
	UpdateChapterReward(*spec);
	if(spec->BossUids().empty())
		return;
	const auto *boss = GameDataManager::GetData<MonsterInfoSpec>(spec->BossUids()[0]);
	if(!boss)
		return Refuse("Invalid stage");
	SetText(BossDesc, TavroString::Format(spec->Desc(), boss->Name()));
	SetActive(BossPortrait, true);
	Fill(BossPortrait, boss->Uid());
	SetGrade(_chapterInfo->Grade());
	SoundManager::Instance().PlaySound(FoundSound);
}

void InstanceDungeonEnterPopup::ShowMine()
{
	const auto *mine = GameDataManager::GetData<InstanceDungeonInfoSpec>(_mineInfo->DungeonUid());
	if(!mine)
		return Refuse(TavroString::Format("Invalid DungeonUid {0}", _mineInfo->DungeonUid()));
	const auto *spec = GetCurrentMineStage(*mine, UserManager::Instance()->PartyInstance.get());
	if(!spec)
		return Refuse(TavroString::Format("There is no mine stage info for dungeon {0}", mine->Uid()));
	SetText(Title, spec->Name());
	SetText(BossDesc, spec->Desc());
	SetActive(DefaultBanner, false);
	SetActive(MythrilBanner, true);
	SetActive(MythrilIcon, true);
	UpdateChapterReward(*spec);
	SoundManager::Instance().PlaySound(FoundSound);
}

void InstanceDungeonEnterPopup::UpdateChapterReward(const InstanceChapterInfoSpec &spec)
{
	const int level = _chapterInfo->Level(), grade = _chapterInfo->Grade();
	const auto &byGrade = spec.InstancePersonalGradeReward(), &personal = spec.InstancePersonalReward();
	const auto &party = spec.InstancePartyReward();
	SetActive(MainRewardObject, !byGrade.empty() || !personal.empty());
	SetActive(SubRewardObject, !party.empty());
	SetActive(NoSubRewardObject, party.empty());
	if(!byGrade.empty())
		Fill(ClearReward, InstanceGradeRewardType(byGrade[0]), level, grade);
	else if(!personal.empty())
		Fill(ClearReward, InstanceRewardType(personal[0]), level, grade);
	if(!party.empty())
		Fill(SubReward, InstanceRewardType(party[0]), level, grade);
}

void InstanceDungeonEnterPopup::UpdateChapterReward(const InstanceMineInfoSpec &spec)
{
	SetActive(NoSubRewardObject, true);
	SetActive(MainRewardObject, !spec.RewardItemUids().empty());
	if(!spec.RewardItemUids().empty())
		Fill(ClearReward, uint64_t{spec.RewardItemUids()[0]}, true);
}

void InstanceDungeonEnterPopup::SetGrade(int grade)
{
	ShowGradeFrame(BossGradeFrame, GradePlus, grade);
	Fill(Grade, uint32_t(std::max(grade, 0)));
}

void InstanceDungeonEnterPopup::OnClose()
{
	if(_opening.IsUnderWay())
		return;
	if(_chapterInfo)
		_callback(_chapterInfo);
	else
		_mineCallback(_mineInfo);
	ClosePopup();
}

void InstanceDungeonEnterPopup::Refuse(const std::string &mistake)
{
	TavroLog::LogError("{0}", mistake);
	ClosePopup();
}

/// Through the UI manager, which tells the guides.
void InstanceDungeonEnterPopup::ClosePopup()
{
	UIManager::Instance()->ClosePopup(*this);
}

} // namespace Tavro
