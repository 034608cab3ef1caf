#include "WarehousePopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GlobalEventManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Grids/ItemGridView.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/ItemSlot.h"
#include "Client/UI/Tooltip/ItemTooltip.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(WarehouseItemPage, TavroView, GridView, CountText, NoItemMessage)
DESCRIBE(WarehousePopup, TavroPopup, ItemPage, OnCloseButton, OnClickHelpButton)

void WarehouseItemPage::Invalidate()
{
	GridView->OnCellClicked({this, [this](int index, BaseSlot &slot) { SelectCell(index, slot); }});
	GridView->Clear();
	SetActive(NoItemMessage, false);
	// Filling the cells before the answer would already use up the "new" marks, which show only once.
	if(const auto reply =
	       _list.Begin<Protocol::ResItemList>([this](const auto &) { GenerateCells(); }, [this] { GenerateCells(); }))
		UserManager::Instance()->RequestItemList(UserManager::Instance()->CharacterId, *reply);
}

int WarehouseItemPage::CompareWarehouseOrder(const ItemData &x, const ItemData &y)
{
	for(const ItemType type : {Item_RewardItems, Item_StageReward, Item_Ticket, Item_Fragment, Item_SkillAttributeChoice,
	                           Item_EquipSetChoice, Item_AncientCoin, Item_Stone, Item_Scroll})
		if(const int order = ItemData::SortingIsItemType(x, y, type))
			return order;
	return ItemData::CompareItemBase(x, y);
}

void WarehouseItemPage::GenerateCells()
{
	std::vector<ItemGridView::Entry> entries;
	for(const DBItem *item : Records<DBItem>(UserManager::Instance()->Items))
		if(item->Count() > 0) {
			entries.push_back(std::make_shared<ItemData>(int(entries.size()), item->Dbid(), item->Uid()));
			entries.back()->ShortCutKey = "warehouse_slot";
		}
	std::ranges::sort(entries, [](const auto &x, const auto &y) { return CompareWarehouseOrder(*x, *y) < 0; });
	if(!entries.empty())
		entries.front()->SortIndex = 0;
	SetActive(NoItemMessage, entries.empty());
	SetText(CountText, TavroString::Format("{0} / {1}", entries.size(), entries.size()));
	GridView->UpdateContents(std::move(entries));
}

void WarehouseItemPage::SelectCell(int index, BaseSlot &slot)
{
	const auto entry = GridView->GetItemData(index);
	if(!entry || !entry->Item() || !GridView->AddSelection(entry->ItemId))
		return;
	dynamic_cast<ItemSlot &>(slot).OpenTooltip().If([this](ItemTooltip &tooltip) {
		tooltip.OnItemUse = {this, [this](auto... choice) { UseItem(choice...); }};
	});
	GridView->ScrollTo(index, .4f, Ease::InOutQuint);
}

void WarehouseItemPage::UseItem(uint64_t uid, bool useAll, uint64_t equipSetUid, SkillAttributeType skillAttributeType,
                                EquipType equipType)
{
	UserManager &user = *UserManager::Instance();
	const auto reply = _use.Begin<Protocol::ResItemUse>([this](const Protocol::ResItemUse &answer) {
		ShowAcquiredIfReward(answer);
		GenerateCells();
	});
	if(reply)
		user.RequestItemUse(user.CharacterId, uid, useAll, equipSetUid, skillAttributeType, equipType, *reply);
}

void WarehousePopup::OnCreate()
{
	TavroPopup::OnCreate();
	SetTitleLangKey("lang.territory.warehouse");
	SoundManager::Instance().PlaySound("Snd_UI_List_Item");
}

void WarehousePopup::Invalidate()
{
	Fill(ItemPage);
}

void WarehousePopup::Close()
{
	GlobalEventManager::TriggerEvent(ShortEventType::ModalPopupCleared);
	TavroPopup::Close();
}

void WarehousePopup::OnClickHelpButton()
{
	ShowHelp("lang.warehouse.desc.info");
}

} // namespace Tavro
