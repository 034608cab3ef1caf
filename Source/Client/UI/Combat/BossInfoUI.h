#pragma once

#include "Client/UI/Slots/SkillSlot.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Text/StatValueUI.h"

namespace Tavro {

enum class CombatSettingType : int32_t;

/// A boss and its level; 0 when nobody knows.
struct InstanceBossInfo {
	const GameData::MonsterInfoSpec *BossSpec = nullptr;
	uint32_t BossLevel = 0;
};

/// Who the boss of a fight is: its name, its portrait, its level, the elements that it is made of, and as much of its
/// stats and skills as there is room for. A mark tells how the player's skills do against it.
class BossInfoUI : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	Ref<FitToChildText> Level, Name;
	Ref<TavroText> LevelText;
	Ref<TavroImage> Portrait, ElementType, SubElementType, AttributeAdvantage;
	/// Eight of them, or none is shown.
	std::vector<Ref<StatValueUI>> Stats;
	std::vector<Ref<UI::SkillSlot>> Skills;

	/// Nobody changes nothing. `gradeMod`: how much stronger the dungeon makes it.
	void Invalidate(const InstanceBossInfo &boss, float gradeMod = 1);
	/// The boss of a stage; a stage that isn't there empties the panel.
	void Invalidate(const GameData::AdventureStageInfoSpec *stageSpec);
	void SetLevelText(const std::string &levelText);
	void UpdateStats(const GameData::MonsterInfoSpec &monster, uint32_t level, float gradeMod);
	void UpdateMonsterAttribute(uint64_t uid);
	void UpdateSkillInfo(const std::vector<uint64_t> &skills);
	void InvalidateAttributeAdvantage(const std::string &characterId, CombatSettingType settingType, uint64_t monsterUid,
	                                  GameData::DungeonCriteriaType dungeonType, uint64_t stageUid, uint32_t grade);
	void HideAttributeAdvantage();
	void Clear();
};

} // namespace Tavro
