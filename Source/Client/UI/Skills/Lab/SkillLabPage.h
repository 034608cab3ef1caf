#pragma once

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/UI/Widgets/TavroView.h"
#include "Client/UI/Widgets/Text/TavroText.h"
#include "Engine/Animation/Animator.h"

namespace Tavro {

namespace UI {
class SkillSlot;
}
class AttributeFilterPage;
class Gains;
class ItemAcquirementPopup;
class SkillGridView;

/// The base of the skill lab's pages: a grid of the character's skills with an attribute filter, and above it a section for the
/// selected skill.
class SkillLabPage : public TavroView {
public:
	void Describe(Description &d) override;

	/// Rebuilds the page and clears the selection.
	void Invalidate() override;
	void OnFilterButton();
	void OnAttributeChanged(int selectedIndex);

	/// Opens the popup with the resulting skills and items of an answer.
	static Ref<ItemAcquirementPopup> ShowResult(const Gains &gains, Key title);
	/// Shows an owned skill, with the equipped mark and its slot's mastery for the tooltip.
	static void ShowOwned(const Ref<UI::SkillSlot> &slot, const Record<DBSkill> &skill);
	/// Shows a skill that the player does not own yet.
	static void ShowOutcome(const Ref<UI::SkillSlot> &slot, uint64_t uid, uint32_t level);

	Ref<UI::SkillSlot> SelectedSkill;
	Ref<AttributeFilterPage> AttributeFilter;
	Ref<TavroText> SkillCountText, GuideText;
	Ref<Object> NoDataGuide;

protected:
	/// Sets up the grid and clears its selection.
	virtual void ResetGrid() = 0;
	virtual void GenerateCells() = 0;
	virtual void ClearSection() = 0;

	/// The character's skills that match the attribute filter.
	RecordList<DBSkill> ListSkills(TavroSkillHelper::SortingRule rule) const;
	static void Play(const Ref<Animator> &animator, const char *trigger);

private:
	int _attributeFilter = 0;
};

/// A page with a single selection.
class SingleSkillLabPage : public SkillLabPage {
public:
	void Describe(Description &d) override;

	/// Selects a skill; the second click deselects it.
	void ClickCell(int index);
	void ClickCellByDbid(const std::string &dbid);

	Ref<SkillGridView> GridView;

protected:
	void ResetGrid() override;
	/// Fills the grid.
	void List(const RecordList<DBSkill> &skills, const std::string &shortCutKey = "");
	/// The current record of the selected skill. Null without a selection.
	Record<DBSkill> Chosen() const;
	static void LogMaxLevel(const DBSkill &skill);
	virtual void OnChosen(const Record<DBSkill> &skill) = 0;
	/// Whether skills at their maximum level are covered and can't be selected.
	virtual bool CoversMaxLevel() const { return true; }
};

} // namespace Tavro
