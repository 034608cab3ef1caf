#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

class BaseSlot;
class ItemData;
class ItemGridView;

/// The character's items, usable ones first. Items are used from their tooltips.
class WarehouseItemPage : public TavroView {
public:
	void Describe(Description &d) override;

	/// Requests the items from the server. If that fails, the known ones are shown.
	void Invalidate() override;
	void GenerateCells();
	void SelectCell(int index, BaseSlot &slot);
	void UseItem(uint64_t uid, bool useAll, uint64_t equipSetUid, GameData::SkillAttributeType skillAttributeType,
	             GameData::EquipType equipType);
	/// Negative: x comes first.
	static int CompareWarehouseOrder(const ItemData &x, const ItemData &y);

	Ref<ItemGridView> GridView;
	Ref<TavroText> CountText;
	Ref<Object> NoItemMessage;

private:
	Errand _list, _use;
};

/// The warehouse popup, which holds the item page.
///
///     PopUp<WarehousePopup>();
class WarehousePopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	void Invalidate() override;
	void Close() override;
	void OnCloseButton() { Close(); }
	void OnClickHelpButton();

	Ref<WarehouseItemPage> ItemPage;
};

} // namespace Tavro
