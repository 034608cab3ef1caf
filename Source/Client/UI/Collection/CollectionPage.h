#pragma once

#include "Client/UI/Widgets/TavroView.h"
#include "Engine/UI/CellList.h"

#include <messages.h>

namespace Tavro {

class GenericItemSlot;
class TavroText;

/// A set of equipment, a group of skills or a relic, as the book lists it.
struct CollectionGroup {
	CollectionGroup() = default;
	explicit CollectionGroup(const GameData::SkillItemGroupSpec &group);
	explicit CollectionGroup(const GameData::EquipSetSpec &set);
	explicit CollectionGroup(const GameData::RelicInfoSpec &relic);

	/// What these members give together; of equipment, all that the record has.
	int64_t PartsBonus(const std::vector<uint64_t> &baseUids) const;
	/// What it gives on top once it is whole.
	int64_t SetBonus() const;
	/// "Attack +12".
	std::string Describe(int64_t bonus) const;

	std::string Type, Name;
	uint64_t Uid = 0;
	/// The base uids of all its members, and of those in its row: 0 for an empty place.
	std::vector<uint64_t> Members, Places;
	GameData::StatType Stat{};
	/// The bonus of the whole at each grade.
	std::vector<uint32_t> SetBonuses;
};

/// One thing in the book: faint until it is found, then with the reward that waits for it, or with what it gives.
class CollectionSlot : public Component {
public:
	void Describe(Description &d) override;

	void SetMember(const CollectionGroup &group, uint64_t baseUid);
	/// A place for which there is nothing yet.
	void SetEmpty();
	/// The outline of a piece, without a tooltip.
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

/// A group with all of its members, and what it is worth by now.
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

/// The groups of one type that the hero's class can collect.
class CollectionPage : public TavroView {
public:
	void Describe(Description &d) override;
	void Invalidate() override;

	/// Chooses a row and brings it to the middle.
	void ClickCell(int index);

	/// As records call it.
	std::string Type;
	Ref<CollectionScrollView> GridView;

private:
	std::vector<CollectionGroup> GenerateCells() const;
};

} // namespace Tavro
