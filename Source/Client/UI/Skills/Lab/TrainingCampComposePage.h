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

	/// The source is one of the player's skills, or one of the tutorial.
	void Invalidate(const GenericItemData &source, uint64_t targetUid, TavroType::FunctionNoParam callback);
	void OnClickComposeButton(bool use);
	void Close();

	Ref<SkillTooltip> SourceSkillTooltip, TargetSkillTooltip;
	Ref<CurrencyButton> ComposeButton;

private:
	TavroType::FunctionNoParam _callback;
};

/// Composition: raises a skill to the next grade and consumes others. The first selected skill is the target, the following ones
/// are its materials. During the tutorial the page lists two skills that the player does not own.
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
	/// `SCT_None` checks every compose type.
	static bool HasAnyComposableSkill(GameData::SkillComposeType composeType, bool useChromaticScroll);

	// One of each per material place. The sample is shown until a material is selected.
	std::vector<Ref<GenericItemSlot>> Materials;
	std::vector<Ref<UI::SkillSlot>> MaterialSamples;
	std::vector<Ref<TavroImage>> MaterialEleImages;
	/// The frame of the target, then those of the material places.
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
	/// Selects or deselects an entry. False when it can't be selected now.
	bool Select(const GenericItemData &entry);
	void SetComposeSection(const GenericItemData &target);
	void SetMaterialCount(size_t count);
	void SetMaterial(size_t place, const GenericItemData &target, const GameData::SkillGradeSpec &gradeSpec);
	void RequestSkillCompose(const Protocol::ComposeSkill &composeSkill);

	Errand _compose;
	bool _showsTutorial = false;
};

} // namespace Tavro
