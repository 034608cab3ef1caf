#pragma once

#include "Client/UI/Grids/SlotGridView.h"
#include "Client/UI/Slots/GenericItemData.h"

namespace Tavro {

class GenericItemSlot;
class Image;

/// The selection for a composition: first the skill to upgrade, then its materials.
class ContextSkillCompose {
public:
	void Clear();
	/// Chooses it, or takes it back; with the target goes everything. When all places are taken, it gets the last one.
	void UpdateSelection(const std::string &dbId);
	bool IsTargetSelection(const std::string &dbId) const { return !dbId.empty() && dbId == _targetSelection; }
	bool IsMaterialSelection(const std::string &dbId) const;
	bool IsSelected(const std::string &dbId) const { return IsTargetSelection(dbId) || IsMaterialSelection(dbId); }
	/// Empty while there is none.
	const std::string &TargetId() const { return _targetSelection; }
	const std::vector<std::string> &MaterialIds() const { return _materialSelections; }

	bool CanBeComposeMaterial(const GenericItemData &itemData) const;
	/// It would do, if it weren't the best copy of its skill.
	bool IsBaseSkillMaterial(const GenericItemData &itemData) const;

	Callback<int, BaseSlot &> OnCellClicked;
	size_t MaxMaterialSelection = 2;

private:
	bool Matches(const GenericItemData &itemData) const;

	std::string _targetSelection;
	std::vector<std::string> _materialSelections;
};

/// A skill, or a scroll that stands in for one. What can't be chosen now is covered.
class SkillComposeGridCell : public SlotGridCell<GenericItemData, ContextSkillCompose> {
public:
	void Describe(Description &d) override;
	void Initialize() override;
	void UpdateContent(const std::shared_ptr<GenericItemData> &itemData) override;
	void Trigger() override;

	Ref<GenericItemSlot> Slot;
	/// On what is to be used up.
	Ref<Image> CheckImage;

private:
	void UpdateCover(const GenericItemData &itemData);
};

class SkillComposeGridView : public SlotGridView<GenericItemData, ContextSkillCompose> {
public:
	void Describe(Description &d) override;

	std::shared_ptr<GenericItemData> GetItemData(const std::string &dbId) const;
};

} // namespace Tavro
