/*
 * Declares the relic grid, its cell and its entries, which are of two kinds. An entry made from an
 * id has its record looked up at each access; one made from a spec starts with an empty `RelicId`
 * and draws on the spec instead. The grid finds and selects by `RelicId`, so only the first kind
 * has an id of its own there.
 */
#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Grids/SlotGridView.h"

namespace Tavro {

namespace UI {
class SkillSlot;
}

/// A relic of the party, by its id, or one that only the data knows.
struct RelicData {
	RelicData(int index, std::string relicId) : Index(index), RelicId(std::move(relicId)) {}
	RelicData(int index, const GameData::RelicInfoSpec *relicInfo) : Index(index), RelicInfo(relicInfo) {}

	Record<DBRelic> Relic() const;
	uint32_t Grade() const;
	uint64_t BaseUid() const;
	// Empty when no record is found, even if `RelicId` is set.
	std::string Dbid() const;

	// Comparisons: negative when x comes first.
	static int SortingRelicGradeDesc(const RelicData &x, const RelicData &y);
	static int SortingRelicBase(const RelicData &x, const RelicData &y);
	// Orders by higher grade, then lower base uid, then id.
	static int SortingRelicCollection(const RelicData &x, const RelicData &y);

	int Index;
	std::string RelicId;
	// Borrowed: the entry does not free it, so the spec must outlive the entry.
	const GameData::RelicInfoSpec *RelicInfo = nullptr;
	std::string ShortCutKey;
};

class RelicGridCell : public SlotGridCell<RelicData, ContextSingleSelection> {
public:
	void Describe(Description &d) override;
	void Initialize() override;
	void UpdateContent(const std::shared_ptr<RelicData> &entry) override;
	void Trigger() override;
	void Clear();

	Ref<UI::SkillSlot> RelicSlot;
};

class RelicGridView : public SelectionGridView<RelicData, ContextSingleSelection, &RelicData::RelicId> {
public:
	void Describe(Description &d) override;

	/// Whose relics are marked as equipped.
	void SetCombatSettingType(CombatSettingType type, const std::string &characterId);
	Entry GetRelicData(int index) const { return GetData(index); }
	Entry GetRelicData(std::string_view id) const { return GetData(id); }
	Entry SelectedRelicData() const { return SelectedData(); }
};

} // namespace Tavro
