#pragma once

#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Skills/Lab/SkillLabPage.h"
#include "Client/UI/Tooltip/TooltipSmall.h"

namespace Tavro {

class CurrencyButton;
struct GenericItemData;
class GenericItemSlot;
class SkillComposeGridView;
class SkillTooltip;
class TavroButton;
class TavroImage;

/// The confirmation of a composition: the skill before and after, and the pay button.
class SkillComposeTooltip : public TooltipSmall {
public:
	void Describe(Description &d) override;
	bool AutoHide() const override { return false; }

	/// The source is a skill of the player's, or one that the lesson pretends he has.
	void Invalidate(const GenericItemData &source, uint64_t targetUid, TavroType::FunctionNoParam callback);
	void OnClickComposeButton(bool use);
	void Close();

	Ref<SkillTooltip> SourceSkillTooltip, TargetSkillTooltip;
	Ref<CurrencyButton> ComposeButton;

private:
	TavroType::FunctionNoParam _callback;
};

/// Makes a skill one grade better by using up others. The first one that is picked gets better; the following ones are
/// what it takes. In its lesson it works on two skills that exist only here.
class TrainingCampComposePage : public SkillLabPage {
public:
	void Describe(Description &d) override;
	void OnFixedStep() override;

	void Invalidate() override;
	void ClickCell(int index);
	void ClickCellByDbid(const std::string &itemDbid);
	void OnClickComposeButton(bool use);
	void OnClickAutoComposeButton();

	static bool IsTutorialFirstAction();
	/// `SCT_None`: in whatever way.
	static bool HasAnyComposableSkill(GameData::SkillComposeType composeType, bool useChromaticScroll);

	// One of each for a place; a sample stands in a place until something is chosen for it.
	std::vector<Ref<GenericItemSlot>> Materials;
	std::vector<Ref<UI::SkillSlot>> MaterialSamples;
	std::vector<Ref<TavroImage>> MaterialEleImages;
	/// The target's frame, then those of the places.
	std::vector<Ref<Object>> MaterialSlotSets;
	Ref<Object> MaterialBg;
	Ref<UI::SkillSlot> ComposedSkill;
	Ref<TavroButton> AutoComposeButton;
	Ref<SkillComposeGridView> GridView;
	Ref<Animator> ComposeAnimator;
	Ref<CurrencyButton> ComposeButton;

private:
	void ResetGrid() override;
	void GenerateCells() override;
	void ClearSection() override;

	/// `SCT_None` when nothing can be composed.
	static GameData::SkillComposeType GetAutoComposeType();
	/// Chooses an entry or takes it back. False when it can't be chosen now.
	bool Select(const GenericItemData &entry);
	void SetComposeSection(const GenericItemData &target);
	void SetMaterialCount(size_t count);
	void SetMaterial(size_t place, const GenericItemData &target, const GameData::SkillGradeSpec &gradeSpec);
	void RequestSkillCompose(const Protocol::ComposeSkill &composeSkill);

	Errand _compose;
	bool _showsLesson = false;
};

} // namespace Tavro
