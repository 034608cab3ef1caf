#include "RiftDungeon.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Instances/RiftRankView.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Time/GameTime.h"
#include "GameLogic/Log/Snapshots.h"
#include "Rules/Instances.h"
#include "Utils/TavroTime.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(RiftMonsterIcon, Component, EmptyState, Portrait, GradeObject, EffectObject, GradeFrame1, GradeFrame2, GradeFrame3,
         GradeFrame4, GradeFrame5, GradeEffect1, GradeEffect2, GradeEffect3, GradeEffect4, GradeEffect5, Animator)
DESCRIBE(RiftDungeon, MapNode, RiftInactive, RiftActive, ExpireTime, HpBar, PartyClearTag, UnavailableTag, BossIcon, BossHpSlider,
         BossHpCaption, RiftButton, OnClick)
DESCRIBE(RiftOpenEffect, Component, Message)

/// 0 when the data has none.
static uint64_t GetBossUid(uint64_t stageUid)
{
	const auto *stage = GameDataManager::GetData<InstanceRiftInfoSpec>(stageUid);
	return stage && !stage->BossUids().empty() ? stage->BossUids()[0] : 0;
}

void ShowRiftHealth(const DBInstanceRift &rift, const Ref<Object> &bar, const Ref<Image> &fill, const Ref<TavroText> &caption)
{
	const SharedRift *snapshot = GetRiftSnapshot(rift);
	SetActive(bar, snapshot);
	const float share = snapshot ? GetHealthShare(snapshot->curHp, snapshot->maxHp) : 0;
	if(fill)
		fill->Amount = share;
	SetText(caption, TavroString::Format("{0:f1}%", share * 100));
}

// ---- Its boss

void RiftMonsterIcon::Invalidate(const Record<DBInstanceRift> &dungeon)
{
	if(dungeon)
		ShowStage(dungeon->StageUid(), dungeon->Grade());
	else
		Inactive();
}

void RiftMonsterIcon::Invalidate(uint64_t uid)
{
	const auto *stone = GameDataManager::GetData<RiftStoneInfoSpec>(uid);
	if(stone)
		ShowStage(stone->StageUid(), stone->riftgrade());
	else
		Inactive();
}

void RiftMonsterIcon::ShowStage(uint64_t stageUid, int grade)
{
	const uint64_t bossUid = GetBossUid(stageUid);
	ShowMonster(bossUid);
	if(!bossUid)
		return;
	Fill(Portrait, bossUid);
	SetGrade(RiftGradeType(grade));
	DoActive();
}

void RiftMonsterIcon::ShowMonster(bool show)
{
	SetActive(Portrait, show);
	SetActive(GradeObject, show);
	SetActive(EffectObject, show);
	SetActive(EmptyState, !show);
}

void RiftMonsterIcon::SetGrade(RiftGradeType grade)
{
	const int shown = grade >= 2 && grade <= 5 ? int(grade) : 1;
	for(int number = 0; const auto &frame : {GradeFrame1, GradeFrame2, GradeFrame3, GradeFrame4, GradeFrame5})
		SetActive(frame, ++number == shown);
	for(int number = 0; const auto &effect : {GradeEffect1, GradeEffect2, GradeEffect3, GradeEffect4, GradeEffect5})
		SetActive(effect, ++number == shown);
}

void RiftMonsterIcon::Fire(const char *trigger)
{
	Animator.If([=](Tavro::Animator &animator) { animator.SetTrigger(trigger); });
}

// ---- Its place

static RiftState GetRiftState(const DBInstanceRift &rift)
{
	switch(GetState(rift, UserManager::Instance()->CharacterId)) {
	case InstanceState::Open:
		return RiftState::Active;
	case InstanceState::Defeated:
		return RiftState::Dead;
	case InstanceState::Unavailable:
		return RiftState::Unavailable;
	default:
		return RiftState::Expired;
	}
}

void RiftDungeon::Invalidate(const Record<DBInstanceRift> &dungeon, OnEnter callback)
{
	_dungeon = dungeon;
	_callback = std::move(callback);
	_state = dungeon ? GetRiftState(*dungeon) : RiftState::None;
	const bool isOpen = _state == RiftState::Active || _state == RiftState::Unavailable;
	SetActive(RiftInactive, true);
	SetActive(RiftActive, isOpen);
	SetActive(PartyClearTag, false);
	SetActive(UnavailableTag, _state == RiftState::Unavailable);
	SetActive(ExpireTime, isOpen || _state == RiftState::Dead);
	if(dungeon && ExpireTime)
		ExpireTime->InvalidateLeft(dungeon->EndTimestamp());
	if(!isOpen)
		return SetActive(HpBar, false);
	Fill(BossIcon, dungeon);
	ShowRiftHealth(*dungeon, HpBar, BossHpSlider, BossHpCaption);
}

void RiftDungeon::OnFixedStep()
{
	if(_state == RiftState::None || _state == RiftState::Expired || (_elapse += GameTime::FixedStep) < 1)
		return;
	_elapse -= 1;
	if(_state != RiftState::Dead && TavroTime::UtcNowULong() > _dungeon->EndTimestamp())
		return Invalidate(_dungeon, _callback);
	ExpireTime.If([this](RemainTime &label) { label.InvalidateLeft(_dungeon->EndTimestamp()); });
}

void RiftDungeon::OnClick()
{
	if(std::exchange(_isAsking, true))
		return;
	Tavro::SetInteractable(RiftButton, false);
	CheckInstances({this, [this](const auto &) { OnInstanceCheck(); }},
	               {this, [this](bool isAnswered) { InvokeAfter(&RiftDungeon::ReleaseButton, isAnswered ? 1 : 0); }});
}

void RiftDungeon::ReleaseButton()
{
	_isAsking = false;
	Tavro::SetInteractable(RiftButton, true);
}

void RiftDungeon::OnInstanceCheck()
{
	Invalidate(UserManager::Instance()->GetLastRift(), _callback);
	if(_state == RiftState::Unavailable)
		Toast("lang.error_code.er_party_join_instance_limit");
	else
		_callback(_state, _dungeon);
}

uint64_t RiftDungeon::JoinTimestamp(const DBParty *party, std::string_view characterId)
{
	if(!party || characterId.empty())
		return 0;
	return characterId == party->Character0Id()   ? party->User0JoinTimestamp()
	       : characterId == party->Character1Id() ? party->User1JoinTimestamp()
	       : characterId == party->Character2Id() ? party->User2JoinTimestamp()
	       : characterId == party->Character3Id() ? party->User3JoinTimestamp()
	                                              : 0;
}

// ---- Its herald

bool RiftOpenEffect::Invalidate()
{
	Hide();
	const auto rift = UserManager::Instance()->GetLastRift();
	CharacterSetting *settings = SettingManager::Instance().CharacterData();
	const uint64_t now = TavroTime::UtcNowULong();
	if(!rift || !settings || now < rift->StartTimestamp() || now > rift->EndTimestamp() ||
	   settings->GetBoolValue(GetKey(rift.get())))
		return false;
	settings->SetValue(GetKey(rift.get()), true);
	const auto *boss = GameDataManager::GetData<MonsterInfoSpec>(GetBossUid(rift->StageUid()));
	if(!boss)
		return false;
	Owner().SetActive(true);
	SetLang(Message, "lang.rift.appear.monster", boss->Name());
	CancelInvoke();
	InvokeAfter(&RiftOpenEffect::Hide, 5);
	return true;
}

} // namespace Tavro
