#include "BossInfoUI.h"

#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/Skills/UnitCombat.h"
#include "Client/UI/Combat/Records/CombatStatusInfoPopup.h"
#include "Client/UI/Instances/RiftRankView.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "Engine/UI/Toggle.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Formulas.h"
#include "GameLogic/Units/Monster.h"
#include "Rules/Stages.h"
#include "Utils/TavroLog.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(BossInfoUI, Component, Level, LevelText, Name, Portrait, ElementType, SubElementType, AttributeAdvantage, DetailButton,
         DetailSection, TabSection, RiftRankFrame, BossStatFrame, Stats, RiftRanks, Skills, OnDetail, OnTabStatDetail,
         OnTabRiftRank, OnStatDetailButton)

void BossInfoUI::OnCreate()
{
	for(const Ref<UI::SkillSlot> &slot : Skills)
		slot.If([](UI::SkillSlot &present) { present.EnableDefaultTooltip = true; });
}

// ---- Where the boss comes from

/// Of a stage that has bosses; none when the data doesn't know it.
static const MonsterInfoSpec *FindBoss(const auto &stageSpec)
{
	if(stageSpec.BossUids().empty())
		return nullptr;
	const auto *boss = GameDataManager::GetData<MonsterInfoSpec>(stageSpec.BossUids()[0]);
	if(!boss)
		TavroLog::LogError("Invalid Monster Uid {0}", stageSpec.BossUids()[0]);
	return boss;
}

static uint32_t FirstLevel(const auto *stageSpec)
{
	return stageSpec && !stageSpec->BossLevels().empty() ? stageSpec->BossLevels()[0] : 0;
}

void BossInfoUI::Invalidate(const AdventureStageInfoSpec *stageSpec)
{
	if(stageSpec)
		SetBossInfo(FindBoss(*stageSpec), FirstLevel(stageSpec), 1);
	else
		Clear();
}

template <class Spec> bool BossInfoUI::ShowGraded(const Spec *stageSpec, uint32_t level, int grade)
{
	if(!stageSpec) {
		Clear();
		return false;
	}
	if(stageSpec->BossUids().empty())
		return true;
	const auto *boss = FindBoss(*stageSpec);
	if(!boss)
		return false;
	constexpr bool isRift = std::is_same_v<Spec, InstanceRiftInfoSpec>;
	const std::string key = (isRift ? "rift_grade." : "instance_grade.") + std::to_string(grade);
	const auto *gradeSpec = GameDataManager::GetData<InstanceGradeInfoSpec>(UidOf(key));
	if(gradeSpec)
		SetBossInfo(boss, level, gradeSpec->MonsterMod() + 1);
	else
		TavroLog::LogError("Invalid {0} dungeon grade: {1}", isRift ? "rift" : "chapter", key);
	return gradeSpec;
}

void BossInfoUI::Invalidate(const DBInstanceChapter &stage, const InstanceChapterInfoSpec *stageSpec)
{
	if(ShowGraded(stageSpec, uint32_t(stage.Level()), stage.Grade()))
		ResetSections(false);
}

void BossInfoUI::Invalidate(const DBInstanceMine &, const InstanceMineInfoSpec *stageSpec)
{
	if((stageSpec && stageSpec->BossLevels().empty()) || ShowGraded(stageSpec, FirstLevel(stageSpec), 0))
		ResetSections(false);
}

void BossInfoUI::Invalidate(const DBInstanceBastion &stage, const InstanceBastionInfoSpec *stageSpec)
{
	if(ShowGraded(stageSpec, uint32_t(stage.Level()), 1))
		ResetSections(false);
}

void BossInfoUI::Invalidate(const DBInstanceLabyrinth &, const InstanceLabyrinthInfoSpec *stageSpec)
{
	if(ShowGraded(stageSpec, FirstLevel(stageSpec), 1))
		ResetSections(false);
}

void BossInfoUI::Invalidate(const DBInstanceWorldBoss &, const InstanceWorldBossSpec *stageSpec)
{
	if(!stageSpec)
		return Clear();
	const auto *boss = FindBoss(*stageSpec);
	if(!boss && !stageSpec->BossUids().empty())
		return;
	SetBossInfo(boss);
	OpenDetail(false);
	SetActive(DetailButton, false);
}

void BossInfoUI::Invalidate(const DBInstanceRift &stage, const InstanceRiftInfoSpec *stageSpec)
{
	if(!ShowGraded(stageSpec, uint32_t(stage.Level()), stage.Grade()))
		return;
	SetPartyInfo(&stage, stageSpec);
	ResetSections(true);
}

void BossInfoUI::SetPartyInfo(const DBInstanceRift *stage, const InstanceRiftInfoSpec *stageSpec)
{
	if(stage && stageSpec)
		DungeonPartyRankElem::FillAll(RiftRanks,
		                              RiftMemberRank::GenerateRiftMemberRanks(*stage, {.PartyOnly = true, .NeedsTry = false}));
}

// ---- The details

void BossInfoUI::ResetSections(bool isRift)
{
	OpenDetail(isRift);
	SetActive(TabSection, isRift);
	// The tab of the ranking is the last.
	if(isRift && TabSection)
		if(const auto tabs = TabSection->AllBelow<Toggle>(); !tabs.empty())
			tabs.back()->SetIsOn(true);
	if(isRift)
		OnTabRiftRank(true);
	else
		OnTabStatDetail(true);
}

void BossInfoUI::OpenDetail(bool open)
{
	_detailOpened = open;
	SetActive(DetailSection, open);
}

void BossInfoUI::OnTabStatDetail(bool set)
{
	if(!set)
		return;
	SetActive(BossStatFrame, true);
	SetActive(RiftRankFrame, false);
	if(_monsterSpec)
		UpdateStats(*_monsterSpec, _bossLevel, _gradeMod);
}

void BossInfoUI::OnTabRiftRank(bool set)
{
	if(!set)
		return;
	SetActive(BossStatFrame, false);
	SetActive(RiftRankFrame, true);
}

void BossInfoUI::OnStatDetailButton()
{
	PopUp<CombatStatusInfoPopup>(_monsterSpec, _bossLevel, _gradeMod);
}

// ---- The boss

void BossInfoUI::SetBossInfo(const MonsterInfoSpec *monsterSpec, uint32_t bossLevel, float gradeMod)
{
	if(!monsterSpec)
		return;
	_monsterSpec = monsterSpec;
	_bossLevel = bossLevel;
	_gradeMod = gradeMod;
	if(const std::string name = monsterSpec->Name(); !name.empty())
		SetText(Name, name);
	SetBossPortrait(monsterSpec->Uid());
	UpdateStats(*monsterSpec, bossLevel, gradeMod);
	UpdateMonsterAttribute(monsterSpec->Uid());
	UpdateSkillInfo(GetShownSkills(*monsterSpec));
	SetLevelText(bossLevel ? std::to_string(bossLevel) : Lang("lang.common.unknown"));
}

void BossInfoUI::SetBossInfo(const MonsterInfoSpec *monsterSpec)
{
	if(monsterSpec)
		Stats.clear();
	SetBossInfo(monsterSpec, 0, 1);
}

void BossInfoUI::SetBossPortrait(uint64_t uid)
{
	const std::string portrait = UnitReference::GetMonsterPortraitName(uid);
	Portrait.If([&](TavroImage &image) { image.SetPortrait(portrait.empty() ? "troll.ice" : portrait); });
}

void BossInfoUI::UpdateStats(const MonsterInfoSpec &monster, uint32_t level, float gradeMod)
{
	static constexpr StatType shown[] = {ST_AttackPower, ST_AttackSpeed, ST_Hit,     ST_Crit,
	                                     ST_MaxHP,       ST_Defence,     ST_Evasion, ST_Resilience};
	if(Stats.size() < std::size(shown))
		return;
	for(size_t i = 0; i < std::size(shown); ++i) {
		const int factor = TextDataManager::GetMonsterSpecMax(shown[i]);
		const int64_t value = Monster::GetStat(shown[i], monster, level, factor, gradeMod);
		Stats[i].If([&](StatValueUI &row) {
			row.Owner().SetActive(true);
			row.SetValue(TextDataManager::StatToString(shown[i]), TavroString::NumberFormat(value));
		});
	}
}

void BossInfoUI::UpdateSkillInfo(const std::vector<uint64_t> &skills)
{
	for(size_t i = 0; i < Skills.size(); ++i)
		Skills[i].If([&](UI::SkillSlot &slot) {
			slot.Owner().SetActive(i < skills.size());
			if(i < skills.size())
				slot.SetBossSkill(skills[i]);
		});
}

void BossInfoUI::InvalidateAttributeAdvantage(const std::string &characterId, CombatSettingType settingType, uint64_t monsterUid,
                                              DungeonCriteriaType dungeonType, uint64_t stageUid, uint32_t grade)
{
	_settingType = settingType;
	_monsterUid = monsterUid;
	_dungeonType = dungeonType;
	_stageUid = stageUid;
	_grade = grade;
	InvalidateAttributeAdvantage(characterId);
}

void BossInfoUI::InvalidateAttributeAdvantage(const std::string &characterId)
{
	_characterId = characterId;
	InvalidateAttributeAdvantage();
}

void BossInfoUI::InvalidateAttributeAdvantage()
{
	const auto loadout = CombatSettingManager::Instance().GetCombatSetting(_settingType, _characterId);
	const AttributeRelationType relation =
	    UnitCombat::GetAttributeAdvantage(loadout.get(), _monsterUid, _dungeonType, _stageUid, _grade);
	AttributeAdvantage.If([=](TavroImage &mark) { mark.SetSprite(TavroSpriteHelper::GetAttributeAdvantageInfo(relation)); });
}

void BossInfoUI::HideAttributeAdvantage()
{
	AttributeAdvantage.If([](TavroImage &mark) { mark.Hide(); });
}

void BossInfoUI::Clear()
{
	_monsterSpec = nullptr;
	SetLevelText("");
	// A blank keeps the height of its frame.
	SetText(Level, " ");
	Name.If([](FitToChildText &label) { label.SetText(""); });
	for(const Ref<TavroImage> &image : {Portrait, ElementType, SubElementType})
		image.If([](TavroImage &present) { present.Hide(); });
	for(const Ref<StatValueUI> &row : Stats)
		row.If([](StatValueUI &present) { present.Hide(); });
	UpdateSkillInfo({});
}

void BossInfoUI::SetLevelText(const std::string &levelText)
{
	Level.If([&](FitToChildText &label) { label.SetText(levelText); });
	LevelText.If([&](TavroText &label) { label.SetText(levelText); });
}

void BossInfoUI::UpdateMonsterAttribute(uint64_t uid)
{
	int second = 0;
	const int first = UnitReference::GetAttributeType(uid, second);
	// One without a picture hides the image.
	const auto show = [](TavroImage &image, int attribute) {
		image.SetSprite(TavroSpriteHelper::GetSkillAttributeSpriteInfo(SkillAttributeType(attribute)));
	};
	ElementType.If([=](TavroImage &image) { show(image, first); });
	SubElementType.If([=](TavroImage &image) { show(image, second); });
}

} // namespace Tavro
