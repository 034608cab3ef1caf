/*
 * Splits the stat bonus of one group into the sum of its members' bonuses and the bonus of the set
 * as a whole, and adds a grade tag and a guide text for the latter. All of it is worked out from
 * the group passed to Invalidate, and the popup keeps no copy, so a changed group has to be passed
 * again.
 */
#include "CollectionSetStatPopup.h"

#include "Client/Managers/GlobalEventManager.h"
#include "Client/UI/Collection/CollectionPage.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "Client/UI/Widgets/Text/StatValueUI.h"
#include "Rules/Collections.h"

namespace Tavro {

DESCRIBE(CollectionSetStatPopup, TavroPopup, PartsStat, CollectionStat, CollectionGradeTag, GuideText)

void CollectionSetStatPopup::Invalidate(const CollectionGroup &group)
{
	const bool isSkill = group.Type == SkillCollection;
	const int64_t bonus = group.SetBonus();
	SetTitleText(Lang("lang.collectionbook.collection.set.stat", group.Name));
	if(PartsStat)
		PartsStat->SetValue(
		    Lang(isSkill ? "lang.collectionbook.collection.attribute.stat" : "lang.collectionbook.collection.slot.stat"),
		    group.Describe(group.PartsBonus(group.Members)));
	if(CollectionStat)
		CollectionStat->SetValue(Lang("lang.collectionbook.collection.stat"), group.Describe(bonus));

	const uint32_t grade = GetSetLevel(group.Type, group.SetBonuses, bonus);
	Fill(CollectionGradeTag, grade);
	// With SetBonuses of 5 and 10, a bonus of 0 gives the info text, 5 the upgrade text and 10 the
	// complete text. The grade is tested first, so back() is not reached at grade 0.
	SetLang(GuideText, bonus <= 0                                  ? "lang.collectionbook.desc.collection.info"
	                   : grade && group.SetBonuses.back() == bonus ? "lang.collectionbook.desc.collection.complete"
	                                                               : "lang.collectionbook.desc.collection.upgrade");
}

void CollectionSetStatPopup::OnHide(const TavroType::FunctionNoParam &callback)
{
	GlobalEventManager::TriggerEvent(ShortEventType::ModalPopupCleared);
	TavroPopup::OnHide(callback);
}

} // namespace Tavro
