#include "DevServer/Deeds.h"
#include "DevServer/Requests/Rankings.h"
#include "DevServer/Requests/Requests.h"
#include "Rules/Prices.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using DBSchema::DBAdventure;

static void OpenHunts(Context &context)
{
	DBAdventure &adventure = *context.State().MutableAdventure();
	const uint64_t now = TavroTime::UtcNowULong();
	if(IsUnderWay(adventure.AutoHuntingResetTimestamp(), Day))
		return;
	adventure.SetAutoHuntingResetTimestamp((now / Day + 1) * Day);
	adventure.SetAutoHuntingPersonalUseCount(0);
	// The next sign-in shows the calendar, also to whoever has played on past midnight.
	context.State().SetIsTodayNewConnect(true);
	CountDeed(context.State(), GameData::Achieve_ConnectionStack);
}

void CountPartyHunts(Ledger &ledger, Hero &hero)
{
	google::protobuf::RepeatedPtrField<GameData::AutoHuntingPartyInfo> tiers;
	for(const Hero *member : ledger.PartyOf(hero)) {
		const DBAdventure &adventure = member->State.Adventure();
		// Whoever has not played today still has yesterday's count.
		const bool isOfToday = IsUnderWay(adventure.AutoHuntingResetTimestamp(), Day);
		for(int place = 0;
		    const HuntingRow &row : GetHuntingRows(isOfToday ? uint32_t(adventure.AutoHuntingPersonalUseCount()) : 0, {})) {
			GameData::AutoHuntingPartyInfo &tier = place < tiers.size() ? tiers[place] : *tiers.Add();
			tier.SetUid(row.Tier->Uid());
			tier.SetCount(tier.Count() + row.Max - row.Left);
			++place;
		}
	}
	*hero.State.MutableAdventure()->MutableAutoHuntingPartyUseCountInfo() = tiers;
}

void OpenDay(Context &context)
{
	OpenPlaces(context);
	OpenTown(context);
	// Counts the visit for the missions of the new day.
	OpenHunts(context);
	OpenStore(context);
	OpenArena(context);
	OpenLeague(context);
}

} // namespace Tavro::StandIn
