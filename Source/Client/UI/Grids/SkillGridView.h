#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Grids/SlotGridView.h"

namespace Tavro {

namespace UI {
class SkillSlot;
}

/// A skill of the party by its id. Its record is looked up at each access, so it is always current.
struct SkillData {
	SkillData(int index, std::string skillId) : Index(index), SkillId(std::move(skillId)) {}

	Record<DBSkill> Skill() const;
	uint32_t Level() const;
	uint32_t MaxLevel() const;
	bool IsMaxLevel() const;
	bool CanComposeNow() const;

	int Index;
	std::string SkillId, ShortCutKey;
	bool ShowManaGroup = false, ShowBaseSkillIndicator = false;
};

class SkillGridCell : public SlotGridCell<SkillData, ContextSingleSelection> {
public:
	void Describe(Description &d) override;
	void Initialize() override;
	void UpdateContent(const std::shared_ptr<SkillData> &entry) override;
	/// With `CoverMaxLevelSkill`, a skill at its maximum level is covered and refuses clicks.
	virtual void UpdateCover(const SkillData &entry);
	void Trigger() override;
	void Clear();

	Ref<UI::SkillSlot> SkillSlot;
};

class SkillGridView : public SelectionGridView<SkillData, ContextSingleSelection, &SkillData::SkillId> {
public:
	void Describe(Description &d) override;

	void CoverMaxLevelSkill(bool cover) { Shared.CoverMaxLevelSkill = cover; }
	void SetCombatSettingType(CombatSettingType type, const std::string &characterId);
	Entry GetSkillData(int index) const { return GetData(index); }
	Entry GetSkillData(std::string_view id) const { return GetData(id); }
	Entry SelectedSkillData() const { return SelectedData(); }
	int GetSkillDataIndex(const Entry &entry) const { return IndexOf(entry); }
};

} // namespace Tavro
