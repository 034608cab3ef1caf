/*
 * Shows a binding stone, either from a player's record or as a uid with a count. The fills go
 * through ShowStone, which empties the slot, looks the stone up and hooks the callback; ShowOwned
 * then adds the record and its level, and InvalidateCube the gauge towards the next level. When
 * the lookup fails, the slot stays empty and the fill stops there.
 */
#include "BindingStoneSlot.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "Client/UI/Tooltip/ItemTooltip.h"
#include "Engine/Animation/ClipPlayer.h"
#include "Engine/UI/Slider.h"
#include "Rules/Growth.h"
#include "Rules/Possessions.h"

namespace Tavro {

DESCRIBE(BindingStoneSlot, BaseSlot, GradeBG, LevelGroup, CountGauge, LevelUpEffect, Level, ItemCountLabel, Count, CountProgress,
         ProgressFill, UpgradeTag, NewTag, LevelUpAnimation)
DESCRIBE(StoneScrollItem, Component, EquipButton, Icon, Caption, OnEquipButton, OnBGButton)

bool BindingStoneSlot::IsMaxLevel(const DBBindingStone &stone)
{
	return stone.Level() >= GameDataManager::GetConfigNumber("config.binding_stone.level.max", 99);
}

void BindingStoneSlot::Clear()
{
	BaseSlot::Clear();
	_stone = nullptr;
	_uid = 0;
	_count = 0;
	Upgradable = false;
	// The exchange zeroes the token, so a second Clear does not remove the same listener twice.
	// Only the fill's own callback goes; listeners added by others stay.
	RemoveClickListener(std::exchange(_callback, 0));
	for(const Ref<Object> &part : {LevelGroup, CountGauge, LevelUpEffect})
		SetActive(part, false);
	SetActive(UpgradeTag, false);
	SetNewTag(false);
	SetText(ItemCountLabel, "");
	Tavro::SetSprite(GradeBG, "slot_itemT00");
}

bool BindingStoneSlot::ShowStone(uint64_t uid, std::string_view frames, OnPick callback)
{
	Clear();
	const auto thing = ThingInfo::Find(SlotDataType::BindingStone, uid);
	if(!thing)
		return false;
	DataType = thing->DataType;
	_uid = uid;
	SetIcon(thing->Icon);
	// Tier 3 with the frames slot_itemT gives slot_itemT03. Higher grades keep the frame that
	// Clear has set.
	if(thing->Grade <= GameData::BindingStoneGrade_Mythology)
		Tavro::SetSprite(GradeBG, TavroString::Format("{0}{1:00}", frames, GetFrameTier(*thing)));
	// _stone is read at the click, not here, because ShowOwned sets it only after this returns.
	if(callback)
		_callback = AddClickListener({this, [this, callback](BaseSlot &) { callback(Record<DBBindingStone>(_stone)); }});
	return true;
}

bool BindingStoneSlot::ShowOwned(const Record<DBBindingStone> &stone, std::string_view frames, OnPick callback)
{
	// A null record asks for uid 0 and relies on that finding nothing, since the record is
	// dereferenced below.
	if(!ShowStone(stone ? stone->Uid() : 0, frames, std::move(callback)))
		return false;
	_stone = stone;
	SetActive(LevelGroup, true);
	SetText(Level, IsMaxLevel(*stone) ? Lang("lang.common.max") : std::to_string(stone->Level()));
	SetNewTag(IsNew(*stone));
	return true;
}

void BindingStoneSlot::Invalidate(const Record<DBBindingStone> &stone, OnPick callback)
{
	ShowOwned(stone, "slot_itemT", std::move(callback));
}

void BindingStoneSlot::InvalidateCube(const Record<DBBindingStone> &stone, OnPick callback)
{
	if(!ShowOwned(stone, "stone_itemT", std::move(callback)))
		return;
	const auto needed =
	    GetBindingStoneCount(*GameDataManager::GetData<GameData::BindingStoneInfoSpec>(_uid), uint32_t(stone->Level()));
	Upgradable = needed && stone->Count() >= *needed;
	SetActive(CountGauge, true);
	SetActive(UpgradeTag, Upgradable);
	if(!needed)
		SetLang(Level, "lang.common.max");
	SetText(Count, needed ? TavroString::Format("{0}/{1}", stone->Count(), *needed) : "--");
	SetColor(ProgressFill, needed ? Color{226, 185, 91} : Color{101, 226, 91});
	// With 3 of 4 copies the bar stands at 0.75; with 5 of 4 it is full rather than 1.25, and it
	// is also full when there is no needed count.
	CountProgress.If([&](Slider &gauge) { gauge.SetValue(needed && !Upgradable ? float(stone->Count()) / float(*needed) : 1); });
}

void BindingStoneSlot::Invalidate(uint64_t uid, int64_t count, OnPick callback)
{
	if(ShowStone(uid, "slot_itemT", std::move(callback)))
		SetText(ItemCountLabel, std::to_string(_count = count));
}

void BindingStoneSlot::SetNewTag(bool set)
{
	SetActive(NewTag, set);
}

void BindingStoneSlot::ShowUpgradeEffect()
{
	SetActive(LevelUpEffect, true);
	LevelUpAnimation.If([](ClipPlayer &player) { player.Play(); });
}

void BindingStoneSlot::HideLevel()
{
	SetActive(LevelGroup, false);
}

CommonItem BindingStoneSlot::Shown() const
{
	return _stone ? CommonItem(_stone) : CommonItem(DataType, _uid, _count);
}

void BindingStoneSlot::ShowTooltip()
{
	ItemTooltip::Open(Shown(), Layer);
}

} // namespace Tavro
