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

/// What the pages of the skill lab share: the character's skills in a grid, narrowed to an element, and above it a
/// section that shows what is to be done with the chosen one.
class SkillLabPage : public TavroView {
public:
	void Describe(Description &d) override;

	/// Nothing is chosen afterwards.
	void Invalidate() override;
	void OnFilterButton();
	void OnAttributeChanged(int selectedIndex);

	/// Says how an answer has left the skills.
	static Ref<ItemAcquirementPopup> ShowResult(const Gains &gains, Key title);
	/// One of the player's own, marked when it is in use, with the mastery of its place for its card.
	static void ShowOwned(const Ref<UI::SkillSlot> &slot, const Record<DBSkill> &skill);
	/// One that he may come to have.
	static void ShowOutcome(const Ref<UI::SkillSlot> &slot, uint64_t uid, uint32_t level);

	Ref<UI::SkillSlot> SelectedSkill;
	Ref<AttributeFilterPage> AttributeFilter;
	Ref<TavroText> SkillCountText, GuideText;
	Ref<Object> NoDataGuide;

protected:
	/// Makes the grid ready, with nothing chosen.
	virtual void ResetGrid() = 0;
	virtual void GenerateCells() = 0;
	virtual void ClearSection() = 0;

	/// Those that the filter lets through.
	RecordList<DBSkill> ListSkills(TavroSkillHelper::SortingRule rule) const;
	static void Play(const Ref<Animator> &animator, const char *trigger);

private:
	int _attributeFilter = 0;
};

/// A page that works on one skill at a time.
class SingleSkillLabPage : public SkillLabPage {
public:
	void Describe(Description &d) override;

	/// A second time takes it back.
	void ClickCell(int index);
	void ClickCellByDbid(const std::string &dbid);

	Ref<SkillGridView> GridView;

protected:
	void ResetGrid() override;
	/// The grid shows these.
	void List(const RecordList<DBSkill> &skills, const std::string &shortCutKey = "");
	/// As it is now; none while nothing is chosen.
	Record<DBSkill> Chosen() const;
	static void LogMaxLevel(const DBSkill &skill);
	virtual void OnChosen(const Record<DBSkill> &skill) = 0;
	/// Whether a skill at its highest level is covered, and can't be chosen.
	virtual bool CoversMaxLevel() const { return true; }
};

} // namespace Tavro
