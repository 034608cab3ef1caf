#pragma once

#include "Client/UI/Popup/UILayer.h"
#include "Client/UI/Slots/CommonItem.h"
#include "Client/UI/Tooltip/TooltipSmall.h"

namespace Tavro {

class BindingStoneSlot;
class GradeTag;
class ItemSlot;
class RiftStoneSlot;
class TavroButton;

/// Explains an item, an amount of money, an antique or a stone, and stays until it is closed. Items of the player that can
/// be used have buttons for that. With nothing to explain it goes again at once.
class ItemTooltip : public TooltipSmall {
public:
	void Describe(Description &d) override;
	bool AutoHide() const override { return false; }

	/// Absent for an empty entry, and for one that the data does not know.
	static Ref<ItemTooltip> Open(const CommonItem &thing, UILayer layer = UILayer::ModalLayer);

	/// Whether it is shown.
	bool Invalidate(const CommonItem &thing);
	void Invalidate(uint64_t uid, int64_t count = 1) { Invalidate({SlotDataType::Item, uid, count}); }
	void Invalidate(const Record<DBItem> &dbItem, bool showButtonSection);
	void InvalidateGold(uint64_t amount) { InvalidateCurrency(SlotDataType::Gold, amount); }
	void InvalidateBlueGem(uint64_t amount) { InvalidateCurrency(SlotDataType::BlueGem, amount); }
	void InvalidateRedGem(uint64_t amount) { InvalidateCurrency(SlotDataType::RedGem, amount); }
	void InvalidateAncientCoin(uint64_t amount) { InvalidateCurrency(SlotDataType::AncientCoin, amount); }
	void InvalidateMythril(uint64_t amount) { InvalidateCurrency(SlotDataType::Mythril, amount); }
	void InvalidateSoulStone(uint64_t amount) { InvalidateCurrency(SlotDataType::SoulStone, amount); }
	void InvalidateExp(uint64_t amount) { InvalidateCurrency(SlotDataType::Exp, amount); }
	void InvalidateAntique(uint64_t uid, uint64_t amount) { Invalidate({SlotDataType::Antique, uid, int64_t(amount)}); }
	void InvalidateAntique(const Record<DBAntique> &antique);
	void Invalidate(const Record<DBBindingStone> &bindingStone, bool) { Invalidate(CommonItem(bindingStone)); }
	void Invalidate(const Record<DBRiftStone> &rift, bool useDelta);
	void InvalidateRiftStone(uint64_t uid, int64_t count) { Invalidate({SlotDataType::RiftStone, uid, count}); }
	void Close();

	/// The player uses the item: its uid, whether the whole stack, and what was chosen where there is a choice.
	using ItemUse = Callback<uint64_t, bool, uint64_t, GameData::SkillAttributeType, GameData::EquipType>;
	ItemUse OnItemUse;

	Ref<Tavro::ItemSlot> ItemSlot;
	Ref<RiftStoneSlot> RiftSlot;
	Ref<Tavro::BindingStoneSlot> BindingStoneSlot;
	Ref<GradeTag> Grade;
	Ref<TavroText> NameText, ItemTypeText;
	Ref<Object> ButtonSection;
	/// For one, and for all.
	std::vector<Ref<TavroButton>> TooltipButtons;

private:
	void InvalidateCurrency(SlotDataType type, uint64_t amount) { Invalidate({type, 0, int64_t(amount)}); }
	void ShowSlot(const CommonItem &thing);
	void ShowButtonSection(const GameData::ItemSpec &spec, int64_t owned);
	void UseItem() { Use(false); }
	void UseItemAll() { Use(true); }
	void UseItemLack();
	void Use(bool all);

	uint64_t _itemUid = 0;
	GameData::ItemType _itemType{};
};

} // namespace Tavro
