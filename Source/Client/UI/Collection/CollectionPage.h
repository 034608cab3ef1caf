#pragma once

#include "Client/UI/Widgets/TavroView.h"
#include "Engine/UI/CellList.h"

#include <messages.h>

namespace Tavro {

class GenericItemSlot;
class TavroText;

/// An entry of the collection book: an equipment set, a skill group or a relic.
struct CollectionGroup {
	CollectionGroup() = default;
	explicit CollectionGroup(const GameData::SkillItemGroupSpec &group);
	explicit CollectionGroup(const GameData::EquipSetSpec &set);
	explicit CollectionGroup(const GameData::RelicInfoSpec &relic);

	/// The sum of the bonuses of these members. An equipment set always counts all of its members.
	int64_t PartsBonus(const std::vector<uint64_t> &baseUids) const;
	/// The bonus of the set as a whole.
	int64_t SetBonus() const;
	/// A bonus with the name of the stat, as in "Attack +12".
	std::string Describe(int64_t bonus) const;

	std::string Type, Name;
	uint64_t Uid = 0;
	/// The base uids of all members, and of those shown in the row, where 0 is an empty place.
	std::vector<uint64_t> Members, Places;
	GameData::StatType Stat{};
	/// The set bonus of each grade.
	std::vector<uint32_t> SetBonuses;
};

/// A member of a group: dimmed until it is collected; then with its unclaimed reward, or with its bonus.
class CollectionSlot : public Component {
public:
	void Describe(Description &d) override;

	void SetMember(const CollectionGroup &group, uint64_t baseUid);
	/// Shows a place without a member.
	void SetEmpty();
	/// Shows the outline of an equipment type, without a tooltip.
	void SetEquipSilhouette(GameData::EquipType equipType);
	void OnClickBonusButton();

	Ref<GenericItemSlot> Slot;
	Ref<TavroText> BonusStatText, RewardText, UpdateText;
	Ref<Object> DecoFrame, RewardSection;

private:
	void Clear();
	void SetCollected(bool isCollected);

	uint64_t _collectionUid = 0, _collectionItemBaseUid = 0;
};

/// The row of a group, with its members and its total bonus.
class CollectionCell : public Cell<CollectionGroup> {
public:
	void Describe(Description &d) override;
	void UpdateContent(const CollectionGroup &group) override;
	void OnClick() { Shared->OnCellClicked(Index); }
	void OnClickStatInfoButton();

	std::vector<Ref<CollectionSlot>> Slots;
	Ref<TavroText> GroupName, StatBonus;

private:
	CollectionGroup _group;
};

class CollectionScrollView : public CellList<CollectionGroup> {
public:
	void Describe(Description &d) override;
};

/// A tab of the book: the groups of one type that the character's class can collect.
class CollectionPage : public TavroView {
public:
	void Describe(Description &d) override;
	void Invalidate() override;

	/// Selects a row and scrolls it to the middle.
	void ClickCell(int index);

	/// The collection type, as in `DBAlmanacCollection`.
	std::string Type;
	Ref<CollectionScrollView> GridView;

private:
	std::vector<CollectionGroup> GenerateCells() const;
};

} // namespace Tavro
