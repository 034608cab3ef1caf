#include "BossInfoUI.h"

#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/Skills/UnitCombat.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Formulas.h"
#include "Rules/Stages.h"
#include "Utils/TavroLog.h"
#include "Utils/Trunc.h"

namespace Tavro {

DESCRIBE(BossInfoUI, Component, Level, LevelText, Name, Portrait, ElementType, SubElementType, AttributeAdvantage, Stats, Skills)

void BossInfoUI::OnCreate()
{
	for(const Ref<UI::SkillSlot> &slot : Skills)
		slot.If([](UI::SkillSlot &present) { present.EnableDefaultTooltip = true; });
}

void BossInfoUI::Invalidate(const InstanceBossInfo &boss, float gradeMod)
{
	const auto *spec = boss.BossSpec;
	if(!spec)
		return;
	if(const std::string name = spec->Name(); !name.empty())
		Name.If([&](FitToChildText &label) { label.SetText(name); });
	Portrait.If([&](TavroImage &image) {
		const std::string portrait = UnitReference::GetMonsterPortraitName(spec->Uid());
		image.SetPortrait(portrait.empty() ? "troll.ice" : portrait);
	});
	UpdateStats(*spec, boss.BossLevel, gradeMod);
	UpdateMonsterAttribute(spec->Uid());
	UpdateSkillInfo(GetShownSkills(*spec));
	SetLevelText(boss.BossLevel ? std::to_string(boss.BossLevel) : TextDataManager::GetText("lang.common.unknown"));
}

void BossInfoUI::Invalidate(const GameData::AdventureStageInfoSpec *stageSpec)
{
	if(!stageSpec)
		return Clear();
	if(stageSpec->BossUids().empty())
		return;
	const uint64_t uid = stageSpec->BossUids()[0];
	const auto *boss = GameDataManager::GetData<GameData::MonsterInfoSpec>(uid);
	if(!boss)
		return TavroLog::LogError("Invalid Monster Uid {0}", uid);
	Invalidate({boss, stageSpec->BossLevels().empty() ? 0 : stageSpec->BossLevels()[0]});
}

void BossInfoUI::UpdateStats(const GameData::MonsterInfoSpec &monster, uint32_t level, float gradeMod)
{
	using namespace GameData;
	static constexpr StatType shown[] = {ST_AttackPower, ST_AttackSpeed, ST_Hit, ST_Crit, ST_MaxHP, ST_Defence, ST_Evasion, ST_Resilience};
	if(Stats.size() < std::size(shown))
		return;
	for(size_t i = 0; i < std::size(shown); ++i) {
		const int64_t value = GetMonsterStat(shown[i], monster, level, TextDataManager::GetMonsterSpecMax(shown[i]));
		const int64_t scaled = shown[i] == ST_AttackSpeed ? value : TruncToInt64(float(value) * gradeMod);
		Stats[i].If([&](StatValueUI &row) { row.SetValue(TextDataManager::StatToString(shown[i]), TavroString::NumberFormat(scaled)); });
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
                                              GameData::DungeonCriteriaType dungeonType, uint64_t stageUid, uint32_t grade)
{
	const auto loadout = CombatSettingManager::Instance().GetCombatSetting(settingType, characterId);
	const AttributeRelationType relation = UnitCombat::GetAttributeAdvantage(loadout.get(), monsterUid, dungeonType, stageUid, grade);
	AttributeAdvantage.If([=](TavroImage &mark) { mark.SetSprite(TavroSpriteHelper::GetAttributeAdvantageInfo(relation)); });
}

void BossInfoUI::HideAttributeAdvantage()
{
	AttributeAdvantage.If([](TavroImage &mark) { mark.Hide(); });
}

void BossInfoUI::Clear()
{
	SetLevelText("");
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
		image.SetSprite(TavroSpriteHelper::GetSkillAttributeSpriteInfo(GameData::SkillAttributeType(attribute)));
	};
	ElementType.If([=](TavroImage &image) { show(image, first); });
	SubElementType.If([=](TavroImage &image) { show(image, second); });
}

} // namespace Tavro
