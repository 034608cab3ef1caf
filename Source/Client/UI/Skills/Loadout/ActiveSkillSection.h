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

/// What one character takes into one kind of fight: a list of its four skills or of its four relics, with the other four
/// as icons below. Rows are dragged into another order and touched to be changed; all that stays in the client until
/// it is saved. Another player's loadout can only be looked at.
class ActiveSkillSection : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	/// Both forget what wasn't saved.
	void OnEnter();
	void OnExit();

	/// Without arguments: the same loadout again, at first the player's own for the adventure.
	void InvalidateSkill();
	void InvalidateSkill(CombatSettingType settingType, const std::string &characterId);
	void InvalidateSkill(const std::shared_ptr<Protocol::UserCharacterInfo> &info);
	void InvalidateRelic();
	void InvalidateRelic(CombatSettingType settingType, const std::string &characterId);
	void InvalidateRelic(const std::shared_ptr<Protocol::UserCharacterInfo> &info);
	/// Lets the rows flash whose skill has a relic beside it.
	void InvalidateBindings();
	bool IsMasteryMode() const { return _masteryMode > 0; }
	void TurnOffMasteryMode() { SetMasteryMode(false); }
	void OnSave();
	/// What it names may have been raised, joined or used up since. It becomes what a save would make of it: the best copies.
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
	/// Each has the template of its rows as its first child.
	Ref<ReorderableList> ListController, RelicListController;
	Ref<SkillReorderItem> SkillPrefab, RelicPrefab;
	Ref<UI::SkillSlot> RelicIconPrefab, SkillIconPrefab;
	Ref<ClipPlayer> SkillListToggleAnimation;
	Ref<TavroButton> MasteryButton;
	/// Mithril, gold.
	Ref<TavroToggleGroup> SkillSlotCurrencyToggle;
	/// What stands where there is no relic.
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
	/// 0: off; else what it is paid with, as `SkillSlotMasteryElem` counts.
	int _masteryMode = 0;
	Errand _saving;
};

} // namespace Tavro
