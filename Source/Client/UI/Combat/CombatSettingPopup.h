#pragma once

#include "Client/UI/Combat/BossInfoUI.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Surroundings.h"

namespace Tavro {

class ActiveSkillSection;
class MonsterModelRenderer;
class TavroToggleGroup;

/// Before a fight: its boss, and what each of the party takes along against it. The loadout section edits and saves; this
/// says whose loadout it shows, and how that does against the boss.
class CombatSettingPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;
	void OnStart() override;
	void OnHide(const TavroType::FunctionNoParam &callback) override;

	using TavroPopup::Invalidate;
	/// Against the boss of a stage of the adventure; without one there is none.
	void Invalidate(uint64_t stageUid, Tavro::CombatSettingType combatSettingType);
	void Invalidate(uint64_t stageUid, Tavro::CombatSettingType combatSettingType, GameData::DungeonCriteriaType criteriaType,
	                const InstanceBossInfo &bossInfo, const GameData::ArtAreaInfoSpec *areaInfo);
	void HideAdvantageTag();
	/// For developers: any model in any place.
	void InvalidateTest(const std::string &monsterModelKey, GameData::AreaType areaType);
	void InvalidateSkillSection(const std::string &characterId);
	void OnCharacterToggle();
	void OnSkillChange();
	void OnClickOk() { Close(); }

	Tavro::CombatSettingType CombatSettingType() const { return _combatSettingType; }
	/// The selected party member; empty for a free place.
	std::string SelectedCharacterId() const;

	Ref<BossInfoUI> BossInfo;
	/// One toggle for each place in the party, each with a `UnitBaseView`.
	Ref<TavroToggleGroup> CharacterTabBar;
	Ref<Tavro::ActiveSkillSection> ActiveSkillSection;
	Ref<MonsterModelRenderer> ModelRenderer;
	/// The section's.
	Ref<TavroButton> SkillMasterButton;

private:
	void FollowMembers();
	void ShowStage(uint64_t stageUid);
	void FollowParty();
	void ShowBoss(uint64_t bossUid, GameData::DungeonCriteriaType criteriaType, uint64_t stageUid,
	              const GameData::ArtAreaInfoSpec *areaInfo);
	void SelectFirstCharacter();
	void InvalidateBindings();

	Tavro::CombatSettingType _combatSettingType{};
	/// What the loadouts are rated against; without a boss they aren't.
	uint64_t _bossUid = 0, _stageUid = 0;
	GameData::DungeonCriteriaType _criteriaType{};
	Surroundings _around;
};

/// The same for the attack and the defence in the arena, where nobody knows the enemy.
class ArenaCombatSettingPopup : public CombatSettingPopup {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	using CombatSettingPopup::Invalidate;
	void Invalidate(Tavro::CombatSettingType type);
	void SetTitle(Tavro::CombatSettingType type);
	void OnClickHelpButton();

private:
	void RequestUnknownLoadouts();

	Errand _request;
};

} // namespace Tavro
