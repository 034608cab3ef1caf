#pragma once

#include "Client/Game/User/Loadouts/CombatSetting.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Rows.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"

namespace Tavro {

namespace UI {
class SkillSlot;
}
class ClipPlayer;
class RelicChangeSection;
class ReorderableList;
class SkillChangeSection;
class SkillReorderItem;
class TavroToggleGroup;

/// Edits the loadout of a character for one kind of fight: a list of its four skills or four relics, with the other four as
/// icons below. Rows can be dragged to reorder them and tapped to change them. Changes stay local until they are saved.
/// Another player's loadout is read-only.
class ActiveSkillSection : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	/// Both drop unsaved changes.
	void OnEnter();
	void OnExit();

	/// Without arguments it redraws the current loadout; initially that is the player's adventure loadout.
	void InvalidateSkill();
	void InvalidateSkill(CombatSettingType settingType, const std::string &characterId);
	void InvalidateSkill(const std::shared_ptr<Protocol::UserCharacterInfo> &info);
	void InvalidateRelic();
	void InvalidateRelic(CombatSettingType settingType, const std::string &characterId);
	void InvalidateRelic(const std::shared_ptr<Protocol::UserCharacterInfo> &info);
	/// Plays the binding animation of the rows that have both a skill and a relic.
	void InvalidateBindings();
	bool IsMasteryMode() const { return _masteryMode > 0; }
	void TurnOffMasteryMode() { SetMasteryMode(false); }
	void OnSave();
	/// Replaces the records of a loadout by the current best copies, as saving does: the old ones may be outdated or consumed.
	static void Renew(CombatSetting &loadout);

	void OnSkillSectionButton() { InvalidateSkill(); }
	void OnRelicSectionButton() { InvalidateRelic(); }
	void OnClickMasteryButton();
	void OnClickDisabledMasteryButton();
	void OnClickPresetButton();
	void OnClickAttributeInfoButton();
	void OnClickHelpButton();
	void OnClickSkillSlotHelpButton();
	void OnClickFirstSkillItem() { OnSkillTouch(0); }
	void OnClickFirstRelicItem() { OnRelicTouch(0); }

	Ref<Object> SkillListSection, RelicListSection, BaseTitleSection, SkillSlotTitleSection;
	Ref<TavroText> GuideText, MasteryButtonCaption, GoldText, MythrilText;
	Ref<Tavro::SkillChangeSection> SkillChangeSection;
	Ref<Tavro::RelicChangeSection> RelicChangeSection;
	/// The first child of each list is the template of its rows.
	Ref<ReorderableList> ListController, RelicListController;
	Ref<SkillReorderItem> SkillPrefab, RelicPrefab;
	Ref<UI::SkillSlot> RelicIconPrefab, SkillIconPrefab;
	Ref<ClipPlayer> SkillListToggleAnimation;
	Ref<TavroButton> MasteryButton;
	/// The currency for mastery upgrades: mithril, then gold.
	Ref<TavroToggleGroup> SkillSlotCurrencyToggle;
	/// The sprite of an empty relic slot.
	std::string EmptyRelicIcon;

	std::shared_ptr<CombatSetting> CurrentCombatSetting;
	/// Called when the skills have changed.
	Callback<> OnSkillChangeCallback;

private:
	bool IsReadOnly() const { return _combatSettingType == CombatSettingType::UserCharacterInfo; }
	void TakeLoadout();
	/// False when there is no loadout to fill it with.
	bool OpenList(bool relicMode);
	void ShowSkillList();
	void ShowRelicList();
	void InvalidateIcons();
	void InvalidateResourceChanges();
	void SetMasteryMode(bool on);
	void OnSkillSlotCurrencyChanged(int index);
	void InvalidateOrder(int dragged, int dropped);
	void OnSkillTouch(int index);
	void OnRelicTouch(int index);
	void ExplainSkill(int index);
	void ExplainRelic(int index);
	void OnSkillChanged(int index, const Record<DBSkill> &newSkill);
	void OnRelicChanged(int index, const Record<DBRelic> &relic);
	template <class Request> void Save(Request request, Key toast);
	void OnSaveSkillRelicComplete(CombatSettingType type, Key toast);

	Rows<SkillReorderItem> _skillItemList, _relicItemList;
	Rows<UI::SkillSlot> _relicIconList, _skillIconList;
	std::shared_ptr<Protocol::UserCharacterInfo> _userCharacterInfo;
	std::string _characterId;
	CombatSettingType _combatSettingType = CombatSettingType::MyOwn;
	bool _relicMode = false;
	/// 0 when off, or the mode for `SkillSlotMasteryElem::SetSlotMasteryMode`.
	int _masteryMode = 0;
	Errand _saving;
};

} // namespace Tavro
