/*
 * Fills the instance dungeon popup for each kind of record: labyrinth, bastion, chapter, mine,
 * world boss and rift. An Invalidate overload keeps the renderer it is given, lets BeginView reset
 * the view and look up the stage data, turns on the parts its kind needs, and ends with FinishView
 * for the boss, the model and the entrance. BeginView must come first, because it hides what an
 * earlier kind left visible and stores the type, end time and stage that later steps read. When it
 * returns null the popup has already been refused, so the overload stops there.
 */
#include "InstanceDungeonPopup.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/User.h"
#include "Client/Managers/GuideManager.h"
#include "Client/UI/Combat/Records/DungeonMemberState.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Models/ModelRenderTexture.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SkillItemSlot.h"
#include "Client/UI/Slots/AffixItemSlot.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "Client/UI/World/InstanceDungeon.h"
#include "Client/UI/World/RiftDungeon.h"
#include "Client/UI/World/WorldBossDungeon.h"
#include "Engine/UI/StageView.h"
#include "Utils/TavroTime.h"

using namespace Tavro::GameData;

namespace Tavro {

// Passes the player's run of this setting to GetStageUid along with the setting. The run can be
// null when the player has none.
static uint64_t StageOf(const auto &setting)
{
	return GetStageUid(setting, User().GetDungeonProcess(setting.Dbid()).get());
}

// A stage without boss levels gives 0, so callers needn't check for an empty list.
static uint32_t FirstLevel(const auto &stage)
{
	return stage.BossLevels().empty() ? 0 : stage.BossLevels()[0];
}

/// The slot comes with its block.
static void ShowReward(const Ref<Object> &block, const Ref<RewardSlot> &slot, auto... what)
{
	SetActive(block, true);
	SetActive(slot, true);
	Fill(slot, what...);
}

// ---- What all kinds have

void InstanceDungeonPopup::Refuse(const char *mistake)
{
	// The log entry comes first, then the popup takes the same way out as its close button.
	TavroLog::LogError("{0}", mistake);
	OnCloseButton();
}

void InstanceDungeonPopup::ClearBanner()
{
	for(const auto &banner : {DefaultBanner, MythrilBanner, WorldBossBanner, RiftBanner})
		SetActive(banner, false);
}

void InstanceDungeonPopup::ClearView()
{
	// Brings all kinds back to one starting point: optional parts hidden, the free challenge
	// button shown. A kind therefore only turns on what it needs, and a new optional part must be
	// added here or it stays visible when the popup is filled with another kind.
	ClearBanner();
	for(const auto &part : {HpBarObject, WorldbossBlockNotice, Affixes, MemberInfos, ScoreSection, RewardChapter, RewardParty,
	                        RewardWorld, MythrilWeeklyObject, MythrilBonusObject})
		SetActive(part, false);
	for(const auto &slot : {MainReward, SubReward})
		SetActive(slot, false);
	SetActive(Grade, false);
	SetActive(ListButton, false);
	SetActive(RankButton, false);
	SetActive(PaidChallengeButton, false);
	// The button is shown again because a rift with a price replaces it with the paid one.
	SetActive(ChallengeButton, true);
}

// Returns null after closing the popup when the stage uid has no data, so a caller must test the
// result before using it.
template <class Spec, class Setting>
const Spec *InstanceDungeonPopup::BeginView(DungeonCriteriaType type, const Setting &setting, uint64_t stageUid,
                                            const Ref<Object> &banner)
{
	ClearView();
	SetActive(banner, true);
	// These four fields are set before the lookup and before UpdateRemainTime, which reads the
	// type and the end time. FinishView later takes the area from the stage uid.
	_type = type;
	_settingId = setting.Dbid();
	_endTimestamp = setting.EndTimestamp();
	_currentStageUid = stageUid;
	const auto *spec = GameDataManager::GetData<Spec>(stageUid);
	if(!spec) {
		Refuse("Invalid stage");
		return nullptr;
	}
	SetText(Title, spec->Name());
	// No run counts as not cleared. A completed run turns the caption into the success text and
	// locks the button. World boss and rift set the button again afterwards by their own rules.
	const auto run = User().GetDungeonProcess(_settingId);
	const bool isCleared = run && run->Complete();
	SetText(ChallengeButtonCaption, isCleared ? Lang("lang.instance.challenge.success") : Lang("lang.adventure.challenge"));
	SetInteractable(ChallengeButton, !isCleared);
	UpdateRemainTime();
	return spec;
}

void InstanceDungeonPopup::UpdateRemainTime()
{
	// The end itself already counts as over: with an end of 1000, time is left at 999 and none at
	// 1000. After that, bastion, world boss and rift show the common end text, the other kinds the
	// season's.
	if(TavroTime::UtcNowULong() < _endTimestamp)
		SetLang(RemainTime, "lang.instance.dungeon.lefttime", TextDataManager::LeftTime(_endTimestamp));
	else if(_type == DCT_Bastion || _type == DCT_WorldBoss || _type == DCT_Rift)
		SetLang(RemainTime, "lang.common.end");
	else
		SetLang(RemainTime, "lang.mission.season.end");
}

// Comes last in an overload, since it starts the entrance. A stage without bosses gets its boss
// info filled but no model, animation or guide event, and neither does one whose boss has no data.
template <class Spec, class Setting>
void InstanceDungeonPopup::FinishView(const Setting &setting, const Spec &spec, uint32_t bossLevel)
{
	Fill(BossInfo, setting, &spec);
	if(spec.BossUids().empty())
		return;
	// Only the first boss of the stage is shown, with the level that the caller worked out for its
	// kind.
	_bossInfo = {GameDataManager::GetData<MonsterInfoSpec>(spec.BossUids()[0]), bossLevel};
	if(!_bossInfo.BossSpec)
		return TavroLog::LogError("There no no monster spec for uid {0}", spec.BossUids()[0]);
	UpdateSkillInfo(*_bossInfo.BossSpec);
	// The area may be unknown. SetBossModel then gets no area type and sets no background.
	_areaInfo = MonsterModelRenderer::GetInstanceAreaInfo(_currentStageUid);
	if(const auto *model = GameDataManager::GetData<ArtModelInfoSpec>(_bossInfo.BossSpec->ModelUid()))
		SetBossModel(model->ModelName(), _areaInfo ? std::optional(_areaInfo->AreaType()) : std::nullopt);

	// A running entrance is cancelled before the body moves one screen height away, so that it
	// can't move the body at the same time. The new one starts after AnimationDuration.
	_popAnimation.Cancel();
	Body.If([](Object &body) { body.Offset = {0, Layout::Screen.h}; });
	InvokeAfter(&InstanceDungeonPopup::DoShowAnimation, AnimationDuration);
	GuideManager::Instance().DispatchGuideEvent(GuideEventType::UiInvalidate, {"InstanceDungeonPopup"});
}

void InstanceDungeonPopup::UpdateSkillInfo(const MonsterInfoSpec &boss)
{
	// The basic attack goes before the skills if there is one. Attack 7 with skills 8 and 9 fills
	// the slots with 7, 8, 9, and without an attack with 8, 9.
	std::vector<uint64_t> skills(boss.Skills().begin(), boss.Skills().end());
	if(boss.AttackUid())
		skills.insert(skills.begin(), boss.AttackUid());
	// Slots past the last skill are filled with 0, which replaces what an earlier boss left there.
	// Skills beyond the number of slots aren't shown.
	for(size_t i = 0; i < SkillSlots.size(); ++i)
		Fill(SkillSlots[i], i < skills.size() ? skills[i] : 0);
}

void InstanceDungeonPopup::UpdateAffixInfo(const std::vector<uint64_t> &affixes)
{
	// Without affixes the whole block is hidden. Otherwise the slots that are left over get 0, as
	// with the skills.
	SetActive(Affixes, !affixes.empty());
	for(size_t i = 0; i < AffixSlots.size(); ++i)
		Fill(AffixSlots[i], i < affixes.size() ? affixes[i] : 0);
}

void InstanceDungeonPopup::SetBossModel(const std::string &modelKey, const std::optional<AreaType> &areaType)
{
	// The renderer is optional. Without it the popup still works, only with no model.
	if(!_modelRender)
		return;
	SetActive(_modelRender, true);
	ModelView.If([this](StageView &view) { view.Camera = _modelRender->Camera; });
	// The renderer also gets the world boss state, so that state must be final before FinishView
	// leads here.
	_modelRender->SetModel(modelKey, RenderCameraAnchorType::Instance, _worldBossState);
	// The background's key is the area type's name after a fixed prefix, so renaming an enum value
	// also changes which background is asked for.
	if(areaType)
		_modelRender->SetBackground("Entrance_" + NamesOf<AreaType>().NameOf(*areaType));
}

// Puts the rewards into the slots by position and lets the caller's function fill each one, as the
// kinds describe their rewards differently. With three slots and two rewards the third slot is
// hidden, and with four rewards the last isn't shown.
void InstanceDungeonPopup::UpdateWorldReward(const auto &rewards, const auto &fill)
{
	SetActive(RewardWorld, true);
	for(int i = 0; const auto &slot : WorldRewards) {
		SetActive(slot, i < rewards.size());
		// An unassigned slot is skipped but still uses up its position, so its reward doesn't move
		// on to the next slot.
		if(slot && i < rewards.size())
			fill(*slot, rewards[i]);
		++i;
	}
}

// ---- The kinds

void InstanceDungeonPopup::Invalidate(Record<DBInstanceLabyrinth> labyrinth, Renderer modelRenderer)
{
	if(!labyrinth)
		return Refuse("Invalid labyrinth");
	_modelRender = modelRenderer;
	const auto *spec = BeginView<InstanceLabyrinthInfoSpec>(DCT_Labyrinth, *labyrinth, StageOf(*labyrinth), DefaultBanner);
	if(!spec)
		return;
	SetActive(ListButton, true);
	SetLang(ListButtonCaption, "lang.instance.labyrinth.dungeon.list");
	// Labyrinth rewards are plain item uids, which need neither level nor grade.
	UpdateWorldReward(spec->RewardItemUids(), [](RewardSlot &slot, uint64_t uid) { slot.Invalidate(uid); });
	FinishView(*labyrinth, *spec, FirstLevel(*spec));
}

void InstanceDungeonPopup::Invalidate(Record<DBInstanceBastion> bastion, Renderer modelRenderer)
{
	if(!bastion)
		return Refuse("Invalid bastion");
	_modelRender = modelRenderer;
	const auto *spec = BeginView<InstanceBastionInfoSpec>(DCT_Bastion, *bastion, StageOf(*bastion), DefaultBanner);
	if(!spec)
		return;
	// Before the first run there is no grade yet, so the rewards are shown for grade 1.
	const auto run = User().GetDungeonProcess(_settingId);
	// Capturing by reference is fine here, because UpdateWorldReward calls the function before it
	// returns and doesn't keep it.
	UpdateWorldReward(spec->InstancePersonalReward(), [&](RewardSlot &slot, int type) {
		slot.Invalidate(InstanceRewardType(type), bastion->Level(), run ? run->Grade() : 1);
	});
	FinishView(*bastion, *spec, uint32_t(bastion->Level()));
}

void InstanceDungeonPopup::Invalidate(Record<DBInstanceChapter> chapterInfo, Renderer modelRenderer)
{
	if(!chapterInfo)
		return Refuse("Invalid chapterInfo");
	_modelRender = modelRenderer;
	_instanceChapter = chapterInfo;
	const auto *spec = BeginView<InstanceChapterInfoSpec>(DCT_Chapter, *chapterInfo, StageOf(*chapterInfo), DefaultBanner);
	if(!spec)
		return;
	// The grade is signed. The tag shows a negative one as 0, while the rewards below receive it
	// unchanged.
	const int level = chapterInfo->Level(), grade = chapterInfo->Grade();
	Fill(Grade, uint32_t(std::max(grade, 0)));
	UpdateAffixInfo(GetAffixes(*chapterInfo));
	InvalidateMemberInfos(*chapterInfo);
	// The personal grade reward is the main one and the personal reward the second, both in the
	// same block, while the party reward has its own. Only the first entry of each list is used,
	// and an empty list leaves its slot as ClearView hid it.
	if(!spec->InstancePersonalGradeReward().empty())
		ShowReward(RewardChapter, MainReward, InstanceGradeRewardType(spec->InstancePersonalGradeReward()[0]), level, grade);
	if(!spec->InstancePersonalReward().empty())
		ShowReward(RewardChapter, SubReward, InstanceRewardType(spec->InstancePersonalReward()[0]), level, grade);
	if(!spec->InstancePartyReward().empty())
		ShowReward(RewardParty, PartyReward, InstanceRewardType(spec->InstancePartyReward()[0]), level, grade);
	FinishView(*chapterInfo, *spec, uint32_t(level));
}

// Members take the slots in the order in which they joined, and the slots left over are hidden.
// Someone who joined is marked as cleared if the list of clearing members has them too: joined 4,
// 5 and cleared 5 marks only the second slot.
void InstanceDungeonPopup::InvalidateMemberInfos(const DBInstanceChapter &chapter)
{
	SetActive(MemberInfos, true);
	const auto &joined = chapter.JoinMembers(), &cleared = chapter.ClearMembers();
	for(int i = 0; const auto &member : Members) {
		SetActive(member, i < joined.size());
		if(i < joined.size())
			Fill(member, joined[i], std::find(cleared.begin(), cleared.end(), joined[i]) != cleared.end());
		++i;
	}
}

void InstanceDungeonPopup::ShowMythrilLimit()
{
	const auto character = User().CurrentCharacter();
	// Without a current character the count is shown as 0.
	SetLang(MythrilWeeklyReward, "lang.mithril.max", character ? character->MithrilLimitCount() : 0,
	        GameDataManager::GetConfigNumber("config.mithril.weekly.max.count", 10));
}

void InstanceDungeonPopup::Invalidate(Record<DBInstanceMine> mineInfo, Renderer modelRenderer, uint64_t currentStageUid)
{
	if(!mineInfo)
		return Refuse("Invalid chapterInfo");
	_modelRender = modelRenderer;
	_instanceMine = mineInfo;
	const auto *mine = GameDataManager::GetData<InstanceDungeonInfoSpec>(mineInfo->DungeonUid());
	// The best stage is worked out from the party's progress, and the party may be null. It is
	// only needed when the caller names no stage, so its absence is an error only if
	// currentStageUid is 0 as well.
	const auto *best = mine ? GetCurrentMineStage(*mine, User().PartyInstance.get()) : nullptr;
	if(!mine || (!currentStageUid && !best)) {
		if(mine)
			TavroLog::LogError("There is no mine stage info for dungeon {0}", mineInfo->DungeonUid());
		else
			TavroLog::LogError("Invalid DungeonUid {0}", mineInfo->DungeonUid());
		return ClosePopupOf(*this);
	}
	// A stage named by the caller wins over the best one. The check above makes sure that best
	// isn't null when it is read here.
	const auto *spec =
	    BeginView<InstanceMineInfoSpec>(DCT_Mine, *mineInfo, currentStageUid ? currentStageUid : best->Uid(), MythrilBanner);
	if(!spec)
		return;
	Fill(Grade, uint32_t(spec->Grade()));
	SetActive(ListButton, true);
	SetLang(ListButtonCaption, "lang.dungeon.grade.select");
	// The bonus is shown from 1 percent on.
	SetActive(MythrilBonusObject, User().MythrilMiningBonus() >= 1);
	SetLang(MythrilBonus, "lang.common.percent", User().MythrilMiningBonus());
	SetActive(MythrilWeeklyObject, true);
	ShowMythrilLimit();
	// At most two rewards are shown: the first in the main slot, the second in the other. Both
	// share the chapter's reward block.
	for(int i = 0; i < std::min(spec->RewardItemUids().size(), 2); ++i)
		ShowReward(RewardChapter, i ? SubReward : MainReward, uint64_t{spec->RewardItemUids()[i]}, true);
	FinishView(*mineInfo, *spec, FirstLevel(*spec));

	// The flag belongs to the mine's chapter. It is cleared and written out before the list opens,
	// so the list comes up by itself once and not on each visit.
	const std::string isNew = MythrilDungeon::NewMineKey(mineInfo->ChapterUid());
	if(CharacterSetting *settings = SettingManager::Instance().CharacterData(); settings && settings->GetBoolValue(isNew)) {
		settings->SetValue(isNew, false);
		settings->Flush();
		OnStageList();
	}
}

void InstanceDungeonPopup::Invalidate(Record<DBInstanceWorldBoss> worldBoss, uint64_t bestScore, uint64_t todayBestScore,
                                      Renderer modelRenderer)
{
	// Reset before anything can fail, so the state of an earlier boss doesn't outlive a refused
	// record.
	_worldBossState = WorldBossState::None;
	if(!worldBoss)
		return Refuse("Invalid worldBoss");
	_modelRender = modelRenderer;
	const auto *spec = BeginView<InstanceWorldBossSpec>(DCT_WorldBoss, *worldBoss, StageOf(*worldBoss), WorldBossBanner);
	if(!spec)
		return;
	SetActive(RankButton, true);
	// One score is enough to show the section; the other then reads 0.
	SetActive(ScoreSection, bestScore || todayBestScore);
	SetText(BestScore, TavroString::Format("{0:n0}", bestScore));
	SetText(TodayBestScore, TavroString::Format("{0:n0}", todayBestScore));

	_worldBossState = WorldBossDungeon::GetStateForParty(*worldBoss);
	const bool isBlocked = _worldBossState == WorldBossState::Unavailable;
	// A blocked boss counts as having no chances left, whatever the run says. An active one
	// without chances becomes OutOfTicket, while other states stay as they are. Active with 2
	// chances gives an enabled button with a 2 in its caption; active with 0 gives a disabled one
	// with a 0.
	const int left = isBlocked ? 0 : GetWorldBossChances(User().GetDungeonProcess(_settingId).get());
	if(!left && _worldBossState == WorldBossState::Active)
		_worldBossState = WorldBossState::OutOfTicket;
	SetActive(WorldbossBlockNotice, isBlocked);
	// Replaces the caption and lock from BeginView: here the boss state decides, not whether the
	// run is complete.
	SetLang(ChallengeButtonCaption, "lang.worldboss.challenge", left);
	SetInteractable(ChallengeButton, _worldBossState == WorldBossState::Active);

	SetActive(HpBarObject, true);
	if(HpSlider)
		HpSlider->Amount = GetHealthShare(worldBoss->CurrentHp(), worldBoss->MaxHp());
	SetText(HpCaption, GetWorldBossHealthText(*worldBoss));
	SetLang(WorldRewardCaption, "lang.worldboss.challenge.reward");
	UpdateWorldReward(spec->EnterRewardItemUids(), [](RewardSlot &slot, uint64_t uid) { slot.Invalidate(uid); });
	// The boss has no level to show here, so 0 is passed.
	FinishView(*worldBoss, *spec, 0);
}

void InstanceDungeonPopup::Invalidate(Record<DBInstanceRift> rift, Renderer modelRenderer)
{
	if(!rift)
		return Refuse("Invalid rift");
	_modelRender = modelRenderer;
	_instanceRift = rift;
	_elapse = 0;
	// The rift's record names its stage itself, so the player's run isn't asked for it.
	const auto *spec = BeginView<InstanceRiftInfoSpec>(DCT_Rift, *rift, rift->StageUid(), RiftBanner);
	if(!spec)
		return;
	Fill(Grade, RiftGradeType(rift->Grade()));
	UpdateRiftTries(*rift);
	ShowRiftHealth(*rift, HpBarObject, HpSlider, HpCaption);
	// The party reward goes into the main slot. The slot is tested because its methods are called
	// directly, and it also needs the character's level and the rift's to work out the penalty.
	if(!spec->InstancePartyReward().empty() && MainReward) {
		SetActive(RewardChapter, true);
		MainReward->Show();
		MainReward->InvalidateRift(InstanceRewardType(spec->InstancePartyReward()[0]), rift->Level(), rift->Grade(),
		                           GetRiftPenalty(User().CurrentCharacterLevel(), rift->Level()));
	}
	FinishView(*rift, *spec, uint32_t(rift->Level()));
}

// Decides between the free and the paid button. Without a try count for this character the free
// button stays locked, with the caption from BeginView.
void InstanceDungeonPopup::UpdateRiftTries(const DBInstanceRift &rift)
{
	const auto tries = GetTryCount(rift, User().CharacterId);
	SetInteractable(ChallengeButton, tries && !rift.Complete());
	if(!tries)
		return;
	const RiftChallenge next = GetRiftChallenge(*tries);
	// Free tries put their number into the caption of the normal button.
	if(next.FreeLeft)
		SetLang(ChallengeButtonCaption, "lang.rift.challenge", next.FreeLeft);
	if(!next.Price || !PaidChallengeButton)
		return;
	// Only one of the two buttons is visible. The paid one leads to the same challenge, but only
	// if the player can pay.
	SetActive(ChallengeButton, false);
	SetActive(PaidChallengeButton, true);
	PaidChallengeButton->Invalidate(Lang("lang.adventure.challenge"), next.Price->Currencies(), {this, [this](bool canPay) {
		                                                                                             if(canPay)
			                                                                                             OnChallengeButton();
	                                                                                             }});
	// A completed rift keeps its price in view, but the button is disabled with the reason.
	if(rift.Complete())
		PaidChallengeButton->DisableButton("lang.error_code.er_rift_closed");
}

void InstanceDungeonPopup::InvalidateTest(const std::string &modelKey, AreaType areaType, Renderer modelRenderer)
{
	// Shows a model without any record or stage data. The boss info is cleared since there is
	// nothing to fill it with, and no entrance is played.
	ClearView();
	SetActive(DefaultBanner, true);
	BossInfo.If([](BossInfoUI &info) { info.Clear(); });
	_modelRender = modelRenderer;
	SetBossModel(modelKey, areaType);
}

} // namespace Tavro
