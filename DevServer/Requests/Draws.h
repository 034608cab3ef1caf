#pragma once

#include "DevServer/Requests/Requests.h"
#include "Rules/Prices.h"
#include "Rules/Rewards.h"

namespace Tavro::StandIn {

/// Gacha requests: single and tenfold draws, paid with tickets or money, and the reward for repeated draws.
template <class Milestones, class F>
void DrawSome(Context &context, const auto &request, const char *ticket, const std::string &price, const char *mileage, F drawOne)
{
	const int count = request.Serial() ? 10 : 1;
	if(request.UseItem())
		PayMaterials(context, {{UidOf(ticket), uint64_t(count)}});
	else if(const PriceList *list = GetConfigPrice(Key(price + (count > 1 ? "10" : ""))))
		Pay(context, *list);
	for(int i = 0; i < count; ++i)
		drawOne();
	DBSchema::DBCharacter &character = context.Character();
	const auto *field = character.GetDescriptor()->FindFieldByName(mileage);
	const int32_t before = character.GetReflection()->GetInt32(character, field);
	int32_t after = before + count;
	const auto milestones = GetMilestones<Milestones>();
	for(const Milestone &milestone : milestones)
		if(before < int32_t(milestone.Count) && after >= int32_t(milestone.Count))
			context.Server.Gifts.AddReward(*context.Hero, milestone.RewardItemUid);
	if(!milestones.empty() && after >= int32_t(milestones.back().Count))
		after -= int32_t(milestones.back().Count);
	character.GetReflection()->SetInt32(&character, field, after);
}

} // namespace Tavro::StandIn
