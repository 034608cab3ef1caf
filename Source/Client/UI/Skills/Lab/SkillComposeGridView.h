#pragma once

#include "Client/UI/Grids/SlotGridView.h"
#include "Client/UI/Slots/GenericItemData.h"

namespace Tavro {

class GenericItemSlot;
class Image;

/// The selection for a composition: the skill to upgrade and its materials.
class ContextSkillCompose {
public:
	void Clear();
	/// Selects or deselects an entry. Deselecting the target clears everything. When all material places are taken, a new
	/// material replaces the last one.
	void UpdateSelection(const std::string &dbId);
	bool IsTargetSelection(const std::string &dbId) const { return !dbId.empty() && dbId == _targetSelection; }
	bool IsMaterialSelection(const std::string &dbId) const;
	bool IsSelected(const std::string &dbId) const { return IsTargetSelection(dbId) || IsMaterialSelection(dbId); }
	/// Empty without a target.
	const std::string &TargetId() const { return _targetSelection; }
	const std::vector<std::string> &MaterialIds() const { return _materialSelections; }

	bool CanBeComposeMaterial(const GenericItemData &itemData) const;
	/// True for an entry that is excluded only because it is the best copy of its skill.
	bool IsBaseSkillMaterial(const GenericItemData &itemData) const;

	Callback<int, BaseSlot &> OnCellClicked;
	size_t MaxMaterialSelection = 2;

private:
	bool Matches(const GenericItemData &itemData) const;

	std::string _targetSelection;
	std::vector<std::string> _materialSelections;
};

/// A skill, or a chromatic scroll that replaces copies of one. Entries that can't be selected now are covered.
class SkillComposeGridCell : public SlotGridCell<GenericItemData, ContextSkillCompose> {
public:
	void Describe(Description &d) override;
	void Initialize() override;
	void UpdateContent(const std::shared_ptr<GenericItemData> &itemData) override;
	void Trigger() override;

	Ref<GenericItemSlot> Slot;
	/// The mark of a selected material.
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
