#include "DevServer/Requests/Requests.h"

#include "DevServer/Requests/Draws.h"
#include "Rules/Growth.h"
#include "Rules/Possessions.h"

namespace Tavro::StandIn {

using namespace Protocol;
using namespace GameData;

void DrawBindingStones(Context &context, int count)
{
	DrawSome<BindingStoneMileageInfoSpec>(context, count, "mileageBindingStone", [&] {
		const auto *stone = context.Server.Gifts.Draw<BindingStoneInfoSpec>([](const BindingStoneInfoSpec &spec) {
			const auto *grade = GetBindingStoneGrade(spec.Grade());
			return double(spec.ResearchWeight()) * (grade ? grade->ResearchWeight() : 1);
		});
		context.Server.Gifts.AddBindingStone(*context.Hero, stone ? stone->Uid() : 0, 1);
	});
}

void AddBindingStoneRequests(GameServer &server)
{
	server.Show<ReqBindingstoneInfo>();
	server.On<ReqBindingstoneGacha>([](Context &context, const ReqBindingstoneGacha &request, auto &) {
		DrawBindingStones(context, PayDraws(context, request, "item.ticket.binding_stone", "config.binding_stone.gacha"));
	});
	server.On<ReqBindingstonePromote>([](Context &context, const ReqBindingstonePromote &request, auto &) {
		for(const uint64_t uid : request.BindingStoneUids())
			for(DBSchema::DBBindingStone &stone : *context.State().MutableBindingStones()) {
				const auto *spec = stone.Uid() == uid ? GameDataManager::GetData<BindingStoneInfoSpec>(uid) : nullptr;
				const auto count = spec ? GetBindingStoneCount(*spec, uint32_t(stone.Level())) : std::nullopt;
				if(!count || stone.Count() < *count)
					continue;
				const auto *grade = GetBindingStoneGrade(stone.Grade());
				const int64_t gold = grade ? grade->EnhanceGoldCount() : 0;
				if(context.Character().Gold() < gold)
					throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
				AddMoney(context.Character(), Currency_Gold, -gold);
				stone.SetCount(stone.Count() - *count);
				stone.SetCountDelta(-int64_t(*count));
				stone.SetLevel(stone.Level() + 1);
			}
	});
	server.On<ReqBindingstoneReward>([](Context &context, const auto &, auto &) {
		DBSchema::DBCharacter &character = context.Character();
		const Domination domination = GetDomination(context.State().BindingStones(), character);
		if(!domination.HasReward())
			throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		character.SetDominationRewardLevel(character.DominationRewardLevel() + uint32_t(domination.Needed));
		context.Server.Gifts.AddReward(*context.Hero,
		                               GameDataManager::GetConfigUid("config.binding_stone.domination.rewardUid", 0));
	});
}

} // namespace Tavro::StandIn
