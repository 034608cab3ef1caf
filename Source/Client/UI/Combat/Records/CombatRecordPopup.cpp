#include "CombatRecordPopup.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Combat/BossInfoUI.h"
#include "Client/UI/Combat/Records/InstanceCombatRecordBar.h"
#include "Client/UI/Combat/TimelineSkillIcon.h"
#include "Client/UI/Combat/UnitBaseView.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SkillTooltip.h"
#include "Client/UI/Widgets/Images/TavroBar.h"
#include "Client/UI/Widgets/Images/TavroImageLabel.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "Client/UI/Widgets/Layout/TavroScrollRect.h"
#include "Client/UI/Widgets/Text/TavroLangHelper.h"
#include "Client/UI/Widgets/Text/TavroNumberText.h"
#include "Engine/Time/GameTime.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroTime.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(CombatRecordPopup, TavroPopup, TimelineTimeSample, TimelineSkillSample, StageName, RunTime, ScrollView, Content,
         TimeAnchor, Boss, Characters, BossAnchor, CharacterAnchors, MeterButton, ChangeDamageMeterType, OnClickOk,
         OnClickHelpButton)
DESCRIBE(InstanceCombatRecordPopup, CombatRecordPopup, CollapseButton, ExpandButton, OnClickCollapseButton, OnClickExitButton)
DESCRIBE(WorldBossCombatRecordPopup, InstanceCombatRecordPopup)

constexpr float BossIconScale = 1.4f;

static float InSeconds(uint64_t milliseconds)
{
	return float(milliseconds) * .001f;
}

// ---- Setting up

void CombatRecordPopup::Init(std::shared_ptr<ICombatRecordProvider> provider)
{
	Clear();
	if(!provider)
		return TavroLog::LogError("CombatRecordPopup.Init() - ICombatRecordProvider is null.");
	CombatRecordProvider = std::move(provider);
	CombatRecordProvider->ReprocessFromTheFirst();
	_stageUid = CombatRecordProvider->StageUid();
	InvalidateBoss();
	SetStageName();
	AddTimeAxisUnit(0, Lang("lang.common.select.start"));
	BindCharacters();
	InvalidateDamageMeters();
}

void CombatRecordPopup::Clear()
{
	SetTitleLangKey("lang.adventure.timeline");
	ShowRunTime(0);
	SetActive(TimelineTimeSample, false);
	SetActive(TimelineSkillSample, false);
	_lastUpdateTimestamp = 0;
	_damageMeterType = DamageMeterType::Damage;
	_timeCount = _lastUpdateTime = 0;
	_autoSlide = true;
	_isFinished = _lastUpdate = false;
	_damageMeters.clear();
	_castingIcons.clear();
	for(const Ref<Object> &clone : std::exchange(_clones, {}))
		clone.If([](Object &present) { present.DestroyNow(); });
	Content.If([](Object &content) { content.Width = 0.f; });
	ScrollView.If([this](TavroScrollRect &view) {
		view.SetHorizontalPosition(0);
		view.BeginDragCallback = {this, [this](const PointerEvent &) { OnBeginDrag(); }};
		view.EndDragCallback = {this, [this](const PointerEvent &) { OnEndDrag(); }};
	});
	Boss.If([](BossInfoUI &boss) { boss.Clear(); });
	SetStageNameText("");
	for(const auto &view : Characters)
		SetActive(view, false);
}

void CombatRecordPopup::BindCharacters()
{
	const auto *party = DungeonManager::Instance().SharedCharList();
	const size_t count = party ? party->size() : 0;
	_units.assign(Characters.size(), {});
	for(size_t place = 0; place < Characters.size(); ++place) {
		SetActive(Characters[place], place < count);
		if(place < CharacterAnchors.size())
			SetActive(CharacterAnchors[place], place < count);
		if(place >= count || !Characters[place])
			continue;
		const SharedCharacter &character = (*party)[place];
		Characters[place]->BindUnit(character.objectId);
		_units[place] = CombatRecordProvider->UnitOf(character);
		if(!_units[place])
			_units[place] = character.objectId;
	}
}

void CombatRecordPopup::SetStageName()
{
	SetStageNameText(TavroLangHelper::GetStageName(_stageUid));
}

void CombatRecordPopup::SetStageNameText(const std::string &name)
{
	SetText(StageName, name);
}

void CombatRecordPopup::InvalidateBoss()
{
	if(const auto *stage = GameDataManager::GetData<AdventureStageInfoSpec>(_stageUid))
		Fill(Boss, stage);
}

// ---- Going on

void CombatRecordPopup::OnFixedStep()
{
	if(_isFinished) {
		if(!_lastUpdate)
			Invalidate();
		_lastUpdate = true;
	}
	else if((_timeCount += GameTime::FixedStep) >= RefreshTime) {
		_timeCount -= RefreshTime;
		Invalidate();
	}
}

void CombatRecordPopup::Invalidate()
{
	if(!CombatRecordProvider)
		return;
	InvalidateTimeAxis();
	InvalidateDamageMeters();
	for(const CombatRecordLogNode &entry : CombatRecordProvider->LogNodes())
		InvalidateTimeline(entry);
	CombatRecordProvider->OnProcessComplete();
}

// ---- The time

void CombatRecordPopup::AddTimeAxisUnit(float unitTime, const std::string &unitText)
{
	if(!TimelineTimeSample)
		return;
	const Ref<TavroImageLabel> mark = Clone(TimelineTimeSample, TimeAnchor.Get());
	_clones.push_back(mark->Owner());
	mark->Owner().SetActive(true);
	mark->Owner().Offset = {OffsetX + PixelPerSecond * unitTime, 0};
	mark->SetLabelText(unitText);
	SetActive(mark->SubImage, !unitText.empty());
}

void CombatRecordPopup::InvalidateTimeAxis()
{
	if(_isFinished || !TimeAnchor || !TimelineTimeSample)
		return;
	SetStageName();
	const uint64_t now = TavroTime::UtcNowULong();
	const float time = InSeconds(CombatRecordProvider->CurrentTime()), passed = std::max(time - _lastUpdateTime, 0.f);
	// The fight arrives in steps; the clock keeps running between them.
	const bool isBetweenSteps = time > 0 && time == _lastUpdateTime && _lastUpdateTimestamp;
	const float shown = time + (isBetweenSteps ? InSeconds(ElapsedMs(now, _lastUpdateTimestamp)) : 0);
	ShowRunTime(shown);
	for(const auto &[skillId, icon] : _castingIcons)
		icon.If([=](TimelineSkillIcon &bar) { bar.UpdateCastingBarSize(passed * PixelPerSecond, uint64_t(passed * 1000)); });
	for(int second = int(_lastUpdateTime) + 1; second <= int(time); ++second)
		AddTimeAxisUnit(float(second), "");
	_isFinished = CombatRecordProvider->IsFinished();
	if(_isFinished)
		AddTimeAxisUnit(InSeconds(CombatRecordProvider->EndTime()), Lang("lang.common.end"));
	UpdateContentWidth(OffsetX + 100 + shown * PixelPerSecond);
	_lastUpdateTime = time;
	_lastUpdateTimestamp = now;
	_autoSlide = _autoSlide && !_isFinished;
}

void CombatRecordPopup::ShowRunTime(float seconds)
{
	if(!RunTime)
		return;
	RunTime->PrefixText = "<size='36'>" + Lang("lang.timeline.duration") + " </size>";
	RunTime->PostfixText = "<size='36'>" + Lang("lang.timeline.duration.sec") + "</size>";
	RunTime->DecimalPlace = 1;
	RunTime->SetNumber(seconds);
}

void CombatRecordPopup::UpdateContentWidth(float width)
{
	if(!Content)
		return;
	Content->Width = std::max(Content->Width.units, width);
	if(_autoSlide)
		SlideToEnd();
}

void CombatRecordPopup::SlideToEnd()
{
	ScrollView.If([](TavroScrollRect &view) { view.SetHorizontalPosition(1); });
}

void CombatRecordPopup::OnBeginDrag()
{
	CancelInvoke(&CombatRecordPopup::ResetAutoSlide);
	_autoSlide = false;
}

void CombatRecordPopup::OnEndDrag()
{
	if(!_isFinished && ScrollView && ScrollView->NormalizedPosition().x >= .95f)
		ResetAutoSlide();
	else
		InvokeAfter(&CombatRecordPopup::ResetAutoSlide, HoldAutoSlideTime);
}

void CombatRecordPopup::ResetAutoSlide()
{
	_autoSlide = !_isFinished;
	if(_autoSlide)
		SlideToEnd();
}

// ---- The meters

void CombatRecordPopup::ChangeDamageMeterType()
{
	_damageMeterType = DamageMeterType((int(_damageMeterType) + 1) % 3);
	InvalidateDamageMeters();
}

const DamageMeterValue *CombatRecordPopup::GetDamageMeterValue(const ObjectId &unitId)
{
	if(!_lastUpdate)
		if(const DamageMeterValue *value = CombatRecordProvider->GetDamageMeterValue(unitId))
			_damageMeters[unitId] = *value;
	const auto kept = _damageMeters.find(unitId);
	return kept == _damageMeters.end() ? nullptr : &kept->second;
}

void CombatRecordPopup::InvalidateDamageMeters()
{
	static constexpr struct {
		const char *caption;
		int64_t DamageMeterValue::*amount;
		float (DamageMeterValue::*ratio)() const;
	} meters[] = {{"lang.timeline.meter.damage", &DamageMeterValue::Damage, &DamageMeterValue::DamageRatio},
	              {"lang.timeline.meter.heal", &DamageMeterValue::Heal, &DamageMeterValue::HealRatio},
	              {"lang.timeline.meter.hit", &DamageMeterValue::Hit, &DamageMeterValue::HitRatio}};
	if(!CombatRecordProvider)
		return;
	const auto &meter = meters[int(_damageMeterType)];
	MeterButton.If([&](TavroButton &button) {
		button.SetLabelText(Lang(meter.caption));
		button.SetButtonSprite(TavroSpriteHelper::GetDamageMeterTypeSpriteInfo(_damageMeterType));
	});
	for(size_t place = 0; place < _units.size(); ++place) {
		const Ref<TavroBar> bar = _units[place] ? Characters[place]->Owner().Get<TavroBar>() : nullptr;
		if(!bar)
			continue;
		const DamageMeterValue *value = GetDamageMeterValue(_units[place]);
		const DamageMeterType type = value ? _damageMeterType : DamageMeterType::Damage;
		bar->SetDecorationSprite(TavroSpriteHelper::GetDamageMeterTypeSpriteInfo(type));
		bar->SetBarSprite(TavroSpriteHelper::GetDamageMeterGraphSpriteInfo(type));
		bar->SetBar(value ? (value->*meter.ratio)() : 0, value ? value->*meter.amount : 0);
	}
}

// ---- The lanes

Ref<TimelineAnchor> CombatRecordPopup::LaneOf(const ObjectId &casterId) const
{
	for(size_t place = 0; place < std::min(_units.size(), CharacterAnchors.size()); ++place)
		if(casterId && _units[place] == casterId)
			return CharacterAnchors[place];
	// Somebody who has left the party since has no lane.
	return CombatRecordProvider->GetDamageMeterValue(casterId) || UnitReference::IsCharacter(casterId) ? nullptr : BossAnchor;
}

void CombatRecordPopup::InvalidateTimeline(const CombatRecordLogNode &entry)
{
	const SkillActionLogNode *node = entry.Node.get();
	const auto *skill = node ? GameDataManager::GetData<SkillInfoSpec>(node->SkillUid) : nullptr;
	if(!skill)
		return;
	const SkillType type = TavroSkillHelper::GetSkillType(skill->SkillType());
	const Ref<TimelineAnchor> lane = LaneOf(node->CasterId);
	if(!lane || (type != SkillType::Active && type != SkillType::Casting && type != SkillType::Channeling))
		return;
	const auto add = [&](const Ref<Object> &parent) { return CreateTimelineSkillIcon(parent, entry, lane == BossAnchor); };

	if(node->As<CompleteCastingLogNode>()) {
		if(node->IsChanneling)
			return;
		if(const auto bar = CloseCastingBar(node->SkillId))
			bar->SetCastingBarSize(PixelPerSecond * InSeconds(ElapsedMs(entry.LogTime, bar->LogTime())));
		else
			TavroLog::LogError("CompleteCastingLogNode - a missed casting Icon : {0} / {1} / {2}", node->CasterId.Text(),
			                   node->SkillId.Text(), entry.UidString());
	}
	else if(node->As<CancelCastingLogNode>()) {
		if(const auto bar = CloseCastingBar(node->SkillId))
			bar->SetCancelCastingBar(0);
		else if(!node->IsChanneling)
			TavroLog::LogError("cancelCastingLogNode - a missed casting Icon : {0} / {1}", node->SkillId.Text(),
			                   entry.UidString());
	}
	else if(node->As<SkillInvokeActionLogNode>()) {
		CloseCastingBar(node->SkillId);
		const Ref<Object> former = lane->SkillAnchor()->Child(0);
		add(lane->SkillAnchor()).If([&](TimelineSkillIcon &icon) {
			icon.SetIcon(skill->IconName(), node->ResultType == SkillResult_Interrupted);
			// Blows in quick succession are a fan behind the first, which tells the time.
			Object &made = icon.Owner();
			made.PlaceFirst();
			const float width = made.Width.units * (lane == BossAnchor ? BossIconScale : 1);
			if(!former || made.Offset.x - former->Offset.x >= width)
				icon.SetTimeText(TavroString::Format("{0:f1}s", InSeconds(entry.LogTime)));
		});
	}
	else if(node->As<ChannelingTickLogNode>() || (node->CastingTime && node->IsChanneling))
		add(lane->BarAnchor()).If([](TimelineSkillIcon &bar) { bar.SetChannelingBar(0); });
	else if(node->CastingTime) {
		CloseCastingBar(node->SkillId);
		add(lane->BarAnchor()).If([&](TimelineSkillIcon &bar) {
			bar.SetCastingBar(0, node->CastingTime);
			_castingIcons[node->SkillId] = bar;
		});
	}
}

Ref<TimelineSkillIcon> CombatRecordPopup::CloseCastingBar(const ObjectId &skillId)
{
	const auto open = _castingIcons.extract(skillId);
	const Ref<TimelineSkillIcon> bar = open ? open.mapped() : nullptr;
	bar.If([](TimelineSkillIcon &present) { present.SetComplete(); });
	return bar;
}

Ref<TimelineSkillIcon> CombatRecordPopup::CreateTimelineSkillIcon(const Ref<Object> &parent, const CombatRecordLogNode &entry,
                                                                  bool isBoss)
{
	if(!parent || !TimelineSkillSample)
		return {};
	const Ref<TimelineSkillIcon> icon = Clone(TimelineSkillSample, parent.Get());
	Object &made = icon->Owner();
	_clones.push_back(made);
	made.SetActive(true);
	made.Offset = {OffsetX + PixelPerSecond * InSeconds(entry.LogTime), 0};
	icon->Init(entry, {this, [this](const SkillActionLogNode &node) { OnClickSkill(node); }});
	// Only the picture is larger: the length of a bar is a time.
	if(isBoss && icon->SkillIcon)
		icon->SkillIcon->Owner().Scale = {BossIconScale, BossIconScale};
	return icon;
}

void CombatRecordPopup::OnClickSkill(const SkillActionLogNode &logNode)
{
	PopUp<SkillTooltip>(&logNode);
	OnBeginDrag();
	InvokeAfter(&CombatRecordPopup::ResetAutoSlide, HoldAutoSlideTime);
}

void CombatRecordPopup::OnClickHelpButton()
{
	ShowHelp("lang.timeline.desc.info");
}

// ---- Off the road

void InstanceCombatRecordPopup::Init(std::shared_ptr<ICombatRecordProvider> provider)
{
	CombatRecordPopup::Init(std::move(provider));
	Expand();
}

void InstanceCombatRecordPopup::Expand()
{
	SetActive(ExpandButton, false);
	SetActive(CollapseButton, true);
}

void InstanceCombatRecordPopup::SetStageName()
{
	SetStageNameText(UserManager::Instance()->GetTryingInstanceStageName());
}

template <class Stage> static InstanceBossInfo BossOf(const DBInstanceProcess &run)
{
	const auto *stage = GameDataManager::GetData<Stage>(run.StageUid());
	if(!stage || stage->BossUids().empty())
		return {};
	auto level = uint32_t(run.Level());
	if constexpr(std::is_same_v<Stage, InstanceLabyrinthInfoSpec> || std::is_same_v<Stage, InstanceMineInfoSpec>)
		level = stage->BossLevels().empty() ? 0 : stage->BossLevels()[0];
	else if constexpr(std::is_same_v<Stage, InstanceWorldBossSpec>)
		level = 0;
	return {GameDataManager::GetData<MonsterInfoSpec>(stage->BossUids()[0]), level};
}

void InstanceCombatRecordPopup::InvalidateBoss()
{
	const Record<DBInstanceProcess> run = UserManager::Instance()->TryingInstanceProcess;
	if(!run)
		return;
	switch(run->DungeonType()) {
	case DCT_Labyrinth:
		return Fill(Boss, BossOf<InstanceLabyrinthInfoSpec>(*run));
	case DCT_Bastion:
		return Fill(Boss, BossOf<InstanceBastionInfoSpec>(*run));
	case DCT_Chapter:
		return Fill(Boss, BossOf<InstanceChapterInfoSpec>(*run));
	case DCT_Mine:
		return Fill(Boss, BossOf<InstanceMineInfoSpec>(*run));
	case DCT_WorldBoss:
		return Fill(Boss, BossOf<InstanceWorldBossSpec>(*run));
	case DCT_Rift:
		return Fill(Boss, BossOf<InstanceRiftInfoSpec>(*run));
	default:
		return;
	}
}

void InstanceCombatRecordPopup::OnClickExitButton()
{
	AskToLeaveFight();
}

void InstanceCombatRecordPopup::OnClickHelpButton()
{
	ShowHelp("lang.dunegon.timeline.desc.info");
}

} // namespace Tavro
