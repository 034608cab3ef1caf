#include "ItemTooltip.h"

#include "Client/UI/Equipment/EquipSlotChoicePopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SkillAttributeChoicePopup.h"
#include "Client/UI/Slots/BindingStoneSlot.h"
#include "Client/UI/Slots/ItemSlot.h"
#include "Client/UI/Slots/RiftStoneSlot.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "Rules/Rewards.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(ItemTooltip, TooltipSmall, ItemSlot, RiftSlot, BindingStoneSlot, Grade, NameText, ItemTypeText, ButtonSection,
         TooltipButtons, Close, UseItem, UseItemAll, UseItemLack)

Ref<ItemTooltip> ItemTooltip::Open(const CommonItem &thing, UILayer layer)
{
	const Ref<ItemTooltip> tooltip = thing ? UIManager::Instance()->OpenPopup<ItemTooltip>(layer) : nullptr;
	return tooltip && tooltip->Invalidate(thing) ? tooltip : nullptr;
}

/// Empty for antiques, and for items without a type.
static std::string GetTypeLine(const ThingInfo &thing)
{
	if(thing.DataType != SlotDataType::Item)
		return thing.DataType == SlotDataType::Antique ? "" : thing.Kind;
	const ItemType type = GameDataManager::GetData<ItemSpec>(thing.Uid)->ItemType();
	return type == Item_None ? "" : TextDataManager::GetItemTypeText(type);
}

bool ItemTooltip::Invalidate(const CommonItem &thing)
{
	const auto info = ThingInfo::Find(thing.DataType, thing.Uid);
	if(!info) {
		// An invisible tooltip would still take the back key.
		Hide();
		Owner().Get<ModalPopup>().If([](ModalPopup &popup) { popup.HideFinished(); });
		return false;
	}
	Show();
	ShowSlot(thing);
	SetText(NameText, thing.DataType == SlotDataType::Exp ? "EXP" : info->Name);
	SetText(Message, info->Desc.empty() ? Lang("lang.common.desc.none") : info->Desc);
	const std::string type = GetTypeLine(*info);
	SetText(ItemTypeText, type);
	SetActive(ItemTypeText, !type.empty());
	SetActive(Grade, false);
	if(Grade && (thing.DataType == SlotDataType::RiftStone || thing.DataType == SlotDataType::BindingStone))
		info->ShowGrade(*Grade);
	SetActive(ButtonSection, false);
	return true;
}

void ItemTooltip::ShowSlot(const CommonItem &thing)
{
	const bool isRift = thing.DataType == SlotDataType::RiftStone, isBinding = thing.DataType == SlotDataType::BindingStone;
	SetActive(RiftSlot, isRift);
	SetActive(BindingStoneSlot, isBinding);
	SetActive(ItemSlot, !isRift && !isBinding);
	if(const auto stone = thing.As<DBBindingStone>())
		Fill(BindingStoneSlot, std::const_pointer_cast<DBBindingStone>(stone));
	else if(isBinding)
		Fill(BindingStoneSlot, thing.Uid, thing.Count);
	else if(isRift)
		Fill(RiftSlot, thing.Uid, thing.Count);
	else if(ItemSlot)
		ItemSlot->SetThing(thing.DataType, thing.Uid, thing.Count);
}

void ItemTooltip::Invalidate(const Record<DBItem> &dbItem, bool showButtonSection)
{
	if(Invalidate(dbItem ? CommonItem(SlotDataType::Item, dbItem->Uid(), dbItem->Count()) : CommonItem()) && showButtonSection)
		ShowButtonSection(*GameDataManager::GetData<ItemSpec>(dbItem->Uid()), dbItem->Count());
}

void ItemTooltip::InvalidateAntique(const Record<DBAntique> &antique)
{
	InvalidateAntique(antique ? antique->Uid() : 0, antique ? uint64_t(antique->Count()) : 0);
}

void ItemTooltip::Invalidate(const Record<DBRiftStone> &rift, bool useDelta)
{
	InvalidateRiftStone(rift ? rift->Uid() : 0, !rift ? 0 : useDelta ? rift->CountDelta() : rift->Count());
}

void ItemTooltip::ShowButtonSection(const ItemSpec &spec, int64_t owned)
{
	static constexpr struct Way {
		ItemType type;
		std::string_view one, all;
		/// It takes as many as the item says.
		bool counts;
	} WAYS[] = {{Item_Ticket, "lang.warehouse.open", "lang.warehouse.open.all", true},
	            {Item_RewardItems, "lang.warehouse.open", "lang.warehouse.open.all", true},
	            {Item_Equip, "lang.warehouse.open", "lang.warehouse.open.all", true},
	            {Item_Fragment, "lang.skill.compose", "lang.warehouse.compose.all", true},
	            {Item_StageReward, "lang.warehouse.use", "lang.warehouse.use.all", false},
	            {Item_EquipSlotChoice, "lang.warehouse.open", "", false},
	            {Item_SkillAttributeChoice, "lang.warehouse.open", "", false}};
	const Way *way = std::ranges::find(WAYS, spec.ItemType(), &Way::type);
	if(way == std::end(WAYS))
		return;
	_itemUid = spec.Uid();
	_itemType = spec.ItemType();
	const int64_t needed = way->counts ? GetNeededCount(spec) : 0;
	const std::string_view labels[] = {way->one, owned / 2 >= needed ? way->all : ""};
	SetActive(ButtonSection, true);
	for(size_t i = 0; i < std::min(std::size(labels), TooltipButtons.size()); ++i)
		TooltipButtons[i].If([&](TavroButton &button) {
			button.Show(!labels[i].empty());
			button.Interactable = owned >= needed;
			if(!labels[i].empty())
				button.SetLabelLangKey(labels[i]);
		});
}

void ItemTooltip::Use(bool all)
{
	const ItemUse use = OnItemUse;
	Close();
	if(_itemType == Item_EquipSlotChoice)
		PopUp<EquipSlotChoicePopup>(_itemUid, use);
	else if(_itemType == Item_SkillAttributeChoice)
		PopUp<SkillAttributeChoicePopup>(_itemUid, use);
	else
		use(_itemUid, all, 0, SAT_None, ET_None);
}

void ItemTooltip::UseItemLack()
{
	Toast("lang.toast.fragment.lack");
}

void ItemTooltip::Close()
{
	OnItemUse = {};
	UIManager::Instance()->ClosePopup(*this);
}

} // namespace Tavro
