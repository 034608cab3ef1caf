#pragma once

#include "Client/Game/User/Loadouts/CombatSetting.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"

namespace Tavro {

namespace UI {
class SkillSlot;
}
class Animator;
class AttributeFilterPage;
class GradeTag;
class RelicGridView;
class SkillGridView;
class SkillTooltip;
class SkillTypeTag;

/// The base of the overlays that change one slot of a loadout. They show the slot's skill or relic with its neighbours, and below
/// them a grid of the character's others. A pick is reported to the owner, which changes the loadout.
class LoadoutChangeSection : public Component {
public:
	void Describe(Tavro::Description &d) override;

	void OnLeftButton() { Turn(-1, "left"); }
	void OnRightButton() { Turn(1, "right"); }
	/// Called at the end of the turn animation; until then the step buttons are ignored.
	void OnTurned();
	virtual void OnExit();

	Ref<TavroText> Title, ItemName, Description, EmptyListDescription;
	Ref<Animator> SkillRotationAnimator;
	Ref<TavroButton> EnhanceButton;

protected:
	void Begin(int index, CombatSettingType settingType, const std::string &characterId);
	/// Fills the section and its grid.
	template <class Grid> void Show(const Ref<Grid> &grid);
	virtual void UpdateCurrent() = 0;
	virtual void GenerateCells() = 0;
	virtual void ShowTooltip(int index) = 0;
	/// An empty loadout when the character has none.
	std::shared_ptr<CombatSetting> CurrentCombatSetting() const;
	std::shared_ptr<Managers::PartyMemberInfo> CurrentPartyInfo() const;
	/// The slots wrap around.
	int Beside(int step) const { return (_index + step + CombatSetting::SkillCount) % CombatSetting::SkillCount; }
	/// Selects a cell and opens its tooltip. Null when the cell can't be selected.
	template <class Grid> Ref<SkillTooltip> SelectCell(Grid &grid, int index, const std::string &id);

	void CloseTooltip();

	int _index = 0;
	CombatSettingType _combatSettingType = CombatSettingType::MyOwn;
	std::string _characterId;

private:
	void Turn(int step, const char *trigger);

	Ref<SkillTooltip> _tooltip;
};

class SkillChangeSection : public LoadoutChangeSection {
public:
	/// Receives a slot and its new skill, or -1 after a visit to the skill lab.
	using OnChanged = Callback<int, const Record<DBSkill> &>;

	void Describe(Tavro::Description &d) override;
	/// Reads the skills again after a visit to the lab, from where the player may have gone on to the tower to draw others.
	void OnEnable() override;

	void Invalidate(int skillIndex, CombatSettingType settingType, const std::string &characterId, OnChanged callback);
	void Invalidate();
	void OnEnhanceButton();
	/// Reports the skill that was picked last.
	void OnChangeButton();
	void OnFilterButton();
	void OnExit() override;
	/// The base uid of the skill in a slot; 0 for an empty slot.
	uint64_t GetLearnedBaseUid(int index) const;

	Ref<UI::SkillSlot> CurrentSkill, PrevSkill, NextSkill;
	Ref<GradeTag> CurrentSkillGrade;
	Ref<Tavro::SkillTypeTag> SkillTypeTag;
	Ref<TavroImage> SkillAttribute;
	Ref<SkillGridView> GridView;
	Ref<AttributeFilterPage> AttributeFilter;
	Ref<TavroText> SkillMasteryDesc, LevelText;
	Ref<Object> LevelLimitObject;

private:
	void UpdateCurrent() override;
	void UpdateSkillMasteryInfo(const DBSkillSlot *slot, const DBSkill *skill);
	void GenerateCells() override;
	void OnAttributeChanged(int index);
	void ShowTooltip(int index) override;
	void OnSkillChange(const std::string &skillId);
	void OpenSkillLab(const std::string &skillId);

	OnChanged _callback;
	std::string _selectedSkill;
	int _attributeFilter = 0;
	bool _isAtLab = false;
};

class RelicChangeSection : public LoadoutChangeSection {
public:
	using OnChanged = Callback<int, const Record<DBRelic> &>;

	void Describe(Tavro::Description &d) override;
	void OnCreate() override;

	void Invalidate(int relicIndex, CombatSettingType settingType, const std::string &characterId, OnChanged callback);
	void Invalidate();
	void OnEnhanceButton();

	void OnExitRelicInfo() { CloseTooltip(); }
	/// The id of the character's best relic with this base uid; empty without one.
	std::string GetRelicId(uint64_t baseUid) const;

	Ref<UI::SkillSlot> CurrentRelic, PrevRelic, NextRelic;
	Ref<GradeTag> CurrentRelicGrade;
	Ref<RelicGridView> GridView;

private:
	void UpdateCurrent() override;
	void GenerateCells() override;
	void ShowTooltip(int index) override;
	void OnRelicChange(const std::string &relicId);

	OnChanged _callback;
};

} // namespace Tavro
