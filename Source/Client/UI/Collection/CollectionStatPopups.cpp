/*
 * Fills two stat popups of the collection book. One takes a single group and sets its members'
 * bonus beside its set bonus; the other takes a collection type, sums the bonuses of the user's
 * records per stat and spreads the sums over its rows. Both raise ModalPopupCleared before the
 * base class hides them.
 */
#include "CollectionStatPopups.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GlobalEventManager.h"
#include "Client/UI/Character/StatHelper.h"
#include "Client/UI/Collection/CollectionPages.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "Client/UI/Widgets/Text/StatValueUI.h"
#include "Rules/Collections.h"

namespace Tavro {

DESCRIBE(CollectionSetStatPopup, TavroPopup, PartsStat, CollectionStat, CollectionGradeTag, GuideText)
DESCRIBE(CollectionTotalStatPopup, TavroPopup, CollectionStats)

void CollectionSetStatPopup::Invalidate(const CollectionGroup &group)
{
	const bool isSkill = group.Type == SkillCollection;
	const int64_t bonus = group.SetBonus();
	SetTitleText(Lang("lang.collectionbook.collection.set.stat", group.Name));
	// Members is passed and not Places, so the sum doesn't depend on which members the row has
	// room for.
	if(PartsStat)
		PartsStat->SetValue(
		    Lang(isSkill ? "lang.collectionbook.collection.attribute.stat" : "lang.collectionbook.collection.slot.stat"),
		    group.Describe(group.PartsBonus(group.Members)));
	if(CollectionStat)
		CollectionStat->SetValue(Lang("lang.collectionbook.collection.stat"), group.Describe(bonus));

	// The group holds no grade of its own; it is derived from the bonus and the list of bonuses
	// per grade.
	const uint32_t grade = GetSetLevel(group.Type, group.SetBonuses, bonus);
	Fill(CollectionGradeTag, grade);
	SetLang(GuideText, bonus <= 0                                  ? "lang.collectionbook.desc.collection.info"
	                   : grade && group.SetBonuses.back() == bonus ? "lang.collectionbook.desc.collection.complete"
	                                                               : "lang.collectionbook.desc.collection.upgrade");
}

void CollectionSetStatPopup::OnHide(const TavroType::FunctionNoParam &callback)
{
	GlobalEventManager::TriggerEvent(ShortEventType::ModalPopupCleared);
	TavroPopup::OnHide(callback);
}

void CollectionTotalStatPopup::Invalidate(const std::string &collectionType)
{
	// A type that is neither skill nor equipment gets the relic title.
	SetTitleLangKey(collectionType == SkillCollection   ? Key("lang.collectionbook.skill.stat")
	                : collectionType == EquipCollection ? Key("lang.collectionbook.equip.stat")
	                                                    : Key("lang.collectionbook.relic.stat"));
	// A stat starts at 0 when first used, and records with the same stat add up: a set bonus of 10
	// with 6 from its members, and another of 4 with 2, make 22.
	std::map<int, int64_t> totals;
	for(const auto &record : UserManager::Instance()->GetAlmanacCollections(collectionType))
		totals[record->CollectionStatType()] += record->CollectionStatValue() + GetMembersBonus(*record);
	// The rows carry no stat themselves: the counter is raised before use, so the first row shows
	// stat 1, the second stat 2. Reordering CollectionStats would put sums under the wrong stat.
	for(int stat = 0; const Ref<StatValueUI> &row : CollectionStats) {
		const auto type = GameData::StatType(++stat);
		// Looking up a stat without a record adds it as 0, so its row reads "+0" and is dimmed
		// below.
		row->SetValue(TextDataManager::StatToString(type), TavroString::Format("+{0}", totals[type]));
		row->Owner().Alpha = totals[type] ? 1 : .5f;
		SetIcon(row->Owner().Below<TavroImage>(), StatHelper::GetIcon(type));
	}
}

void CollectionTotalStatPopup::OnHide(const TavroType::FunctionNoParam &callback)
{
	GlobalEventManager::TriggerEvent(ShortEventType::ModalPopupCleared);
	TavroPopup::OnHide(callback);
}

} // namespace Tavro
