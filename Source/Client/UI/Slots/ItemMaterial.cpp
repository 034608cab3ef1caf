/*
 * Shows an icon with an amount, or with owned against needed. The overloads lead to the plain one,
 * which sets _shown and the icon; the longer ones then overwrite the text. OnClick explains
 * whatever _shown holds.
 */
#include "ItemMaterial.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "Client/UI/Tooltip/ItemTooltip.h"
#include "Utils/Utf8.h"

namespace Tavro {

DESCRIBE(ItemMaterial, Component, Icon, Grade, GradePlus, Count, OnClick)

void ItemMaterial::Invalidate(uint64_t itemUid, uint64_t count)
{
	// A uid of 0 stands for mythril.
	_shown = {itemUid ? SlotDataType::Item : SlotDataType::Mythril, itemUid, int64_t(count)};
	const auto thing = ThingInfo::Find(_shown.DataType, itemUid);
	SetIcon(Icon, thing ? thing->Icon : "");
	Tavro::SetEnabled(Grade, false);
	Tavro::SetEnabled(GradePlus, false);
	SetNumber(Count, count);
}

void ItemMaterial::Invalidate(uint64_t itemUid, uint64_t count, uint64_t maxCount)
{
	Invalidate(itemUid, count);
	// Characters are counted, not bytes: "12" and "300" make 5 and stay on one line, more than 8
	// in total are split over two.
	const std::string owned = TavroString::NumberFormat(count), needed = TavroString::NumberFormat(maxCount);
	// French digits are grouped by a blank that takes three bytes.
	const std::string text = owned + (ToUtf16(owned + needed).size() > 8 ? "\n/" : "/") + needed;
	SetText(Count, count < maxCount ? "<color=#ff0000>" + text + "</color>" : text);
}

void ItemMaterial::Invalidate(const Record<DBItem> &item, uint64_t maxCount)
{
	// A negative count would turn into a huge unsigned number, so it is raised to 0.
	if(item)
		return Invalidate(item->Uid(), uint64_t(std::max<int64_t>(item->Count(), 0)), maxCount);
	_shown = {};
	for(const Ref<TavroImage> &image : {Icon, Grade, GradePlus})
		Tavro::SetEnabled(image, false);
	SetText(Count, "");
}

void ItemMaterial::OnClick()
{
	ItemTooltip::Open(_shown);
}

} // namespace Tavro
