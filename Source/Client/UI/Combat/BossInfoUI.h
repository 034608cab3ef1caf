#pragma once

#include "Client/UI/Slots/SkillSlot.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Text/StatValueUI.h"

namespace Tavro {

class DungeonPartyRankElem;
enum class CombatSettingType : int32_t;

/// A boss and its level; 0 when unknown.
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
	/// The details have two pages in a rift: its stats, and who has hurt it most.
	Ref<Object> DetailButton, DetailSection, TabSection, RiftRankFrame, BossStatFrame;
	/// The stats are shown only if the template has rows for all eight.
	std::vector<Ref<StatValueUI>> Stats;
	std::vector<Ref<DungeonPartyRankElem>> RiftRanks;
	std::vector<Ref<UI::SkillSlot>> Skills;

	void Invalidate(const InstanceBossInfo &boss) { SetBossInfo(boss.BossSpec, boss.BossLevel, 1); }
	// The boss of a stage; a stage that isn't there empties the panel. Dungeons close the details, a rift opens them.
	void Invalidate(const GameData::AdventureStageInfoSpec *stageSpec);
	void Invalidate(const DBInstanceChapter &stage, const GameData::InstanceChapterInfoSpec *stageSpec);
	void Invalidate(const DBInstanceMine &stage, const GameData::InstanceMineInfoSpec *stageSpec);
	void Invalidate(const DBInstanceBastion &stage, const GameData::InstanceBastionInfoSpec *stageSpec);
	void Invalidate(const DBInstanceLabyrinth &stage, const GameData::InstanceLabyrinthInfoSpec *stageSpec);
	void Invalidate(const DBInstanceWorldBoss &stage, const GameData::InstanceWorldBossSpec *stageSpec);
	void Invalidate(const DBInstanceRift &stage, const GameData::InstanceRiftInfoSpec *stageSpec);

	/// Does nothing for a null spec. `gradeMod`: the dungeon's stat multiplier.
	void SetBossInfo(const GameData::MonsterInfoSpec *monsterSpec, uint32_t bossLevel, float gradeMod);
	/// Shows a boss without a level, and hides the stats for good.
	void SetBossInfo(const GameData::MonsterInfoSpec *monsterSpec);
	void SetBossPortrait(uint64_t uid);
	void SetLevelText(const std::string &levelText);
	void SetPartyInfo(const DBInstanceRift *stage, const GameData::InstanceRiftInfoSpec *stageSpec);
	void UpdateStats(const GameData::MonsterInfoSpec &monster, uint32_t level, float gradeMod);
	void UpdateMonsterAttribute(uint64_t uid);
	void UpdateSkillInfo(const std::vector<uint64_t> &skills);
	Ref<UI::SkillSlot> GetSkillSlot(int index) const { return size_t(index) < Skills.size() ? Skills[size_t(index)] : nullptr; }
	void Clear();

	/// Rates the player's skills against a boss. Arguments that an overload lacks keep their last values.
	void InvalidateAttributeAdvantage(const std::string &characterId, CombatSettingType settingType, uint64_t monsterUid,
	                                  GameData::DungeonCriteriaType dungeonType, uint64_t stageUid, uint32_t grade);
	void InvalidateAttributeAdvantage(const std::string &characterId);
	void InvalidateAttributeAdvantage();
	void HideAttributeAdvantage();

	void OnDetail() { OpenDetail(!_detailOpened); }
	void OnTabStatDetail(bool set);
	void OnTabRiftRank(bool set);
	/// Opens the popup that explains each stat.
	void OnStatDetailButton();

private:
	/// False when the tables lack the stage or its boss.
	template <class Spec> bool ShowGraded(const Spec *stageSpec, uint32_t level, int grade);
	void ResetSections(bool isRift);
	void OpenDetail(bool open);

	bool _detailOpened = false;
	const GameData::MonsterInfoSpec *_monsterSpec = nullptr;
	uint32_t _bossLevel = 0;
	float _gradeMod = 1;

	// The last arguments of `InvalidateAttributeAdvantage`.
	std::string _characterId;
	CombatSettingType _settingType{};
	GameData::DungeonCriteriaType _dungeonType{};
	uint64_t _monsterUid = 0, _stageUid = 0;
	uint32_t _grade = 0;
};

} // namespace Tavro
