#pragma once

#include "Client/UI/Slots/BaseSlot.h"

namespace Tavro {

class ItemTooltip;

/// An item, an antique, a stone or an amount of some money.
class ItemSlot : public BaseSlot {
public:
	void Describe(Description &d) override;

	void Clear() override;
	CommonItem Shown() const override;
	void ShowTooltip() override { OpenTooltip(); }
	/// That of the player's own stack has the buttons that use it. None when there is nothing to explain.
	Ref<ItemTooltip> OpenTooltip();

	/// For currencies, without a uid, the amount is always written; of other things none when there is none.
	void SetThing(SlotDataType type, uint64_t uid, int64_t amount);
	void SetGold(uint64_t gold, const std::string &prefixText = "", const std::string &postfixText = "");
	void SetExp(uint64_t exp, const std::string &prefixText = "", const std::string &postfixText = "");
	void SetBlueGem(uint64_t gem) { SetThing(SlotDataType::BlueGem, 0, int64_t(gem)); }
	void SetRedGem(uint64_t gem) { SetThing(SlotDataType::RedGem, 0, int64_t(gem)); }
	void SetAncientCoin(uint64_t count) { SetThing(SlotDataType::AncientCoin, 0, int64_t(count)); }
	void SetMythril(uint64_t amount) { SetThing(SlotDataType::Mythril, 0, int64_t(amount)); }
	void SetSoulStone(uint64_t amount) { SetThing(SlotDataType::SoulStone, 0, int64_t(amount)); }
	void SetItem(uint64_t uid, int64_t count) { SetThing(SlotDataType::Item, uid, count); }
	void SetAntique(uint64_t uid, int64_t count) { SetThing(SlotDataType::Antique, uid, count); }
	void SetDbItem(const Record<DBItem> &item);
	void SetDbAntique(const Record<DBAntique> &antique);
	/// Shows how many the player has of those that are needed.
	void SetRequirement(uint64_t uid, uint64_t requirement, uint64_t own);
	void EmptySlot();

	Ref<TavroText> ItemText;
	/// Marks mythril that the character's mining bonus increases.
	Ref<Object> MythrilBonus;
	Ref<Image> Equipped;
	/// Of the player's record, if it is one.
	std::string ItemId;
	uint64_t Uid = 0;

private:
	void AddTexts(const std::string &prefixText, const std::string &postfixText);

	int64_t _amount = 0;
};

} // namespace Tavro
