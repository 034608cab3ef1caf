#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

class BaseSlot;
class ItemData;
class ItemGridView;

/// All items of the character, first those that can be opened. They are used from their tooltips.
class WarehouseItemPage : public TavroView {
public:
	void Describe(Description &d) override;

	/// Asks the server for the list; without an answer it shows what is known.
	void Invalidate() override;
	void GenerateCells();
	void SelectCell(int index, BaseSlot &slot);
	void UseItem(uint64_t uid, bool useAll, uint64_t equipSetUid, GameData::SkillAttributeType skillAttributeType,
	             GameData::EquipType equipType);
	/// Below 0: x comes first.
	static int CompareWarehouseOrder(const ItemData &x, const ItemData &y);

	Ref<ItemGridView> GridView;
	Ref<TavroText> CountText;
	Ref<Object> NoItemMessage;

private:
	Errand _list, _use;
};

/// The window around that.
///   Open<WarehousePopup>();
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
