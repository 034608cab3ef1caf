#pragma once

#include "DevServer/Requests/Requests.h"
#include "Rules/Prices.h"
#include "Rules/Rewards.h"

namespace Tavro::StandIn {

/// Draws, as the forge, the tower and the Hall of Binding do, with the rewards for repeated draws.
void DrawEquips(Context &context, int count);
void DrawSkills(Context &context, int count);
void DrawBindingStones(Context &context, int count);

/// Takes tickets or money for a single or a tenfold draw, and returns the number of draws.
int PayDraws(Context &context, const auto &request, const char *ticket, const std::string &price)
{
	const int count = request.Serial() ? 10 : 1;
	if(request.UseItem())
		PayMaterials(context, {{UidOf(ticket), uint64_t(count)}});
	else if(const PriceList *list = GetConfigPrice(Key(price + (count > 1 ? "10" : ""))))
		Pay(context, *list);
	return count;
}

template <class Milestones, class F> void DrawSome(Context &context, int count, const char *mileage, F drawOne)
{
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
