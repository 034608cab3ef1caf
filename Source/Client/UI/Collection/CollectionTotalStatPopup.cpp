/*
 * Sums the bonuses of the user's records of one collection type per stat, then writes one sum to
 * each row. The records are read anew on each Invalidate, so the totals change only when it is
 * called again.
 */
#include "CollectionTotalStatPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GlobalEventManager.h"
#include "Client/UI/Character/StatHelper.h"
#include "Client/UI/Collection/CollectionPage.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Text/StatValueUI.h"
#include "Rules/Collections.h"

namespace Tavro {

DESCRIBE(CollectionTotalStatPopup, TavroPopup, CollectionStats)

void CollectionTotalStatPopup::Invalidate(const std::string &collectionType)
{
	SetTitleLangKey(collectionType == SkillCollection   ? Key("lang.collectionbook.skill.stat")
	                : collectionType == EquipCollection ? Key("lang.collectionbook.equip.stat")
	                                                    : Key("lang.collectionbook.relic.stat"));
	std::map<int, int64_t> totals;
	// Each record gives its own bonus plus that of its members, both counted under the record's
	// stat.
	for(const auto &record : UserManager::Instance()->GetAlmanacCollections(collectionType))
		totals[record->CollectionStatType()] += record->CollectionStatValue() + GetMembersBonus(*record);
	// Stat numbers start at 1 here, as the counter is raised before use; the row order alone
	// decides which stat a row shows.
	for(int stat = 0; const Ref<StatValueUI> &row : CollectionStats) {
		const auto type = GameData::StatType(++stat);
		row->SetValue(TextDataManager::StatToString(type), TavroString::Format("+{0}", totals[type]));
		// A stat without any bonus keeps its row, at half opacity.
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
