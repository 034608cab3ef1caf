/*
 * Shows a stack of rift stones, owned or known only by uid. The record overload passes through the
 * uid overload, which clears the slot and draws count, grade, attribute and boss portrait from the
 * game data, and then adds what only a record can tell. A click reports the record and selection
 * to the optional callback.
 */
#include "RiftStoneSlot.h"

#include "Client/UI/Models/MonsterPortrait.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Tooltip/ItemTooltip.h"
#include "GameDataManager/Tables/GameDataManager.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(RiftStoneSlot, BaseSlot, GradeBG, AttributeCover, Portrait, SelectFrame, NewTag, Count)

void RiftStoneSlot::Clear()
{
	BaseSlot::Clear();
	_riftStone = nullptr;
	_uid = 0;
	_count = 0;
	// Each Invalidate with a callback adds a listener, so the old one has to go, or one click
	// would report several times. The token is zeroed along with it.
	RemoveClickListener(std::exchange(_callback, 0));
	Select(false);
	SetActive(Portrait, false);
	SetActive(NewTag, false);
	SetText(Count, "");
	SetAttribute(SAT_None);
	Tavro::SetSprite(GradeBG, "slot_itemT00");
}

void RiftStoneSlot::Invalidate(const Record<DBRiftStone> &stone, bool useDelta, OnPick callback)
{
	if(!stone)
		return Invalidate(uint64_t(0), 0, std::move(callback));
	Invalidate(stone->Uid(), useDelta ? stone->CountDelta() : stone->Count(), std::move(callback));
	// The call above clears _riftStone, so the record is stored after it.
	_riftStone = stone;
	SetActive(NewTag, !useDelta && stone->CountDelta() > 0);
}

void RiftStoneSlot::Invalidate(uint64_t uid, int64_t count, OnPick callback)
{
	Clear();
	_uid = uid;
	SetNumber(Count, _count = count);
	// The record and the selection are read at the click, not now. Without a record the id is
	// empty and the flag is false, even if the slot is selected.
	if(callback)
		_callback = AddClickListener(
		    {this, [this, callback](BaseSlot &) { callback(_riftStone ? _riftStone->Dbid() : "", _riftStone && _selected); }});
	// For an unknown uid the count and the click listener remain, without grade, attribute or
	// portrait.
	const auto *spec = GameDataManager::GetData<RiftStoneInfoSpec>(uid);
	if(!spec)
		return;
	DataType = SlotDataType::RiftStone;
	SetGrade(spec->RiftGrade());
	SetAttribute(spec->RiftAttribute());
	if(const auto *rift = GameDataManager::GetData<InstanceRiftInfoSpec>(spec->StageUid()); rift && !rift->BossUids().empty()) {
		SetActive(Portrait, true);
		Fill(Portrait, rift->BossUids()[0]);
	}
}

void RiftStoneSlot::Select(bool set)
{
	SetActive(SelectFrame, _selected = set);
}

void RiftStoneSlot::SetGrade(RiftGradeType grade)
{
	// Grades below 1 use frame 01, those above the highest use 00, the same frame as a cleared
	// slot.
	Tavro::SetSprite(GradeBG,
	                 TavroString::Format("slot_itemT{0:00}", grade > RiftGrade_Transcendence ? 0 : std::max<int>(grade, 1)));
}

void RiftStoneSlot::SetAttribute(SkillAttributeType attribute)
{
	// Attributes outside this range, such as the one Clear passes, remove the icon.
	const bool hasIcon = attribute >= SAT_Fire && attribute <= SAT_Shadow;
	Tavro::SetIcon(AttributeCover, hasIcon ? TavroString::Format("icon_riftStone{0:00}", int(attribute)) : "");
}

void RiftStoneSlot::ShowTooltip()
{
	ItemTooltip::Open(Shown(), Layer);
}

} // namespace Tavro
