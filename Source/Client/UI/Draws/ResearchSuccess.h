#pragma once

#include "Client/UI/Skills/SkillBookSlot.h"
#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

class Animator;

/// A book that was just drawn. While it lies face down, only the colour of its binding tells what it is worth.
class SkillBookGachaSlot : public SkillBookSlot {
public:
	void Describe(Description &d) override;
	void OnEnable() override { Turn(IsReversed); }

	void Clear() override;
	void SetSkillGrade(GameData::EquipGradeType grade) override;
	void SetNewTag(bool enable) override;
	void ShowBack() { Turn(true); }
	void ShowFront() { Turn(false); }
	void OnClickCoverButton();

	Ref<TavroImage> SkillBookFront, SkillBookBack, SkillBookSide1, SkillBookSide2;
	/// Both hear "IsOpened", "GradeTier" and "action": one turns the book, the other lights it while it is closed.
	Ref<Animator> SlotOpenAnimator, BackCoverAnimator;
	Ref<Object> NewTagEffect;
	/// The player has turned it over.
	Callback<SkillBookGachaSlot &> OnClickCoverCallback;
	bool IsReversed = false;

private:
	void Turn(bool isReversed);
};

/// The books of one draw, to be opened one by one or all at once. It stays until all are open and the player has seen enough.
class ResearchSuccess : public TavroView {
public:
	void Describe(Description &d) override;

	using TavroView::Invalidate;
	/// Both show the view, with the books face down.
	void Invalidate(const Record<DBSkill> &skill, const std::string &message);
	void Invalidate(const RecordList<DBSkill> &skills);
	void OnClickAllOpenButton();
	void OnClickOkButton() { Hide(); }
	/// Opens the books first.
	void OnClickBackKey();

	std::vector<Ref<SkillBookGachaSlot>> ResearchedSkills;
	Ref<SkillBookGachaSlot> ResearchedSingleSkill;
	Ref<TavroText> ResearchSuccessText;
	Ref<Object> AllOpenButton, OkButton;

private:
	void Lay(const RecordList<DBSkill> &skills, const std::vector<Ref<SkillBookGachaSlot>> &places);
	bool IsAllOpened() const;
	void CheckAllOpened();
	void OnOpened(const std::vector<Ref<SkillBookGachaSlot>> &books);

	/// Those of this draw.
	std::vector<Ref<SkillBookGachaSlot>> _books;
};

} // namespace Tavro
