/*
 * Shows relics in slots and provides the comparisons that order them. Without a record, an entry
 * takes its grade and base uid from `RelicInfo`, so it can still be sorted, but its cell is
 * cleared. The loadout set on the grid reaches the cells through the shared context, where they
 * read it to mark equipped relics.
 */
#include "RelicGridView.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/UI/Slots/SkillSlot.h"

namespace Tavro {

DESCRIBE(RelicGridCell, Component, RelicSlot)
DESCRIBE(RelicGridView, RecyclingList, GridCellTemplate)

Record<DBRelic> RelicData::Relic() const
{
	return CombatSettingManager::Instance().GetRelic(RelicId);
}

uint32_t RelicData::Grade() const
{
	const auto relic = Relic();
	return relic ? relic->Grade() : RelicInfo ? uint32_t(RelicInfo->RelicGrade()) : 0;
}

uint64_t RelicData::BaseUid() const
{
	const auto relic = Relic();
	return relic ? relic->BaseUid() : RelicInfo ? RelicInfo->BaseUid() : 0;
}

std::string RelicData::Dbid() const
{
	return Relic() ? RelicId : "";
}

int RelicData::SortingRelicGradeDesc(const RelicData &x, const RelicData &y)
{
	// Grade 5 against grade 3 gives 0 - 1 = -1, so the higher grade comes first. The grades are
	// unsigned, so a plain difference could wrap.
	return (x.Grade() < y.Grade()) - (x.Grade() > y.Grade());
}

int RelicData::SortingRelicBase(const RelicData &x, const RelicData &y)
{
	// The id only breaks ties between equal uids. It is empty without a record, so such an entry
	// comes before a relic of the same uid that has one.
	return x.BaseUid() == y.BaseUid() ? x.Dbid().compare(y.Dbid()) : x.BaseUid() < y.BaseUid() ? -1 : 1;
}

int RelicData::SortingRelicCollection(const RelicData &x, const RelicData &y)
{
	const int byGrade = SortingRelicGradeDesc(x, y);
	return byGrade ? byGrade : SortingRelicBase(x, y);
}

void RelicGridCell::Initialize()
{
	HearClicks(RelicSlot);
}

void RelicGridCell::UpdateContent(const std::shared_ptr<RelicData> &entry)
{
	const auto relic = entry ? entry->Relic() : nullptr;
	if(!relic)
		return Clear();
	RelicSlot.If([&](UI::SkillSlot &slot) {
		slot.SetDbRelic(relic, CombatSettingManager::Instance().IsEquippedRelic(relic->Dbid(), Shared->CombatSettingType,
		                                                                        Shared->CharacterId));
		slot.SetSelected(Shared->IsSelected(entry->RelicId));
	});
	Tag(entry->ShortCutKey, entry->Index);
	relic->SetCheck(true);
}

void RelicGridCell::Trigger()
{
	TellClick(RelicSlot);
}

void RelicGridCell::Clear()
{
	RelicSlot.If([](BaseSlot &slot) { slot.Clear(); });
}

void RelicGridView::SetCombatSettingType(CombatSettingType type, const std::string &characterId)
{
	// Nothing is redrawn here; cells use the new loadout when they are next filled.
	Shared.CombatSettingType = type;
	Shared.CharacterId = characterId;
}

} // namespace Tavro
