#include "DevServer/Requests/Requests.h"

#include "DevServer/Requests/Draws.h"
#include "Rules/Growth.h"
#include "Rules/Possessions.h"

namespace Tavro::StandIn {

using namespace Protocol;
using namespace GameData;

void AddBindingStoneRequests(GameServer &server)
{
	server.Show<ReqBindingstoneInfo>();
	server.On<ReqBindingstoneGacha>([](Visit &visit, const ReqBindingstoneGacha &request, auto &) {
		DrawSome<BindingStoneMileageInfoSpec>(
		    visit, request, "item.ticket.binding_stone", "config.binding_stone.gacha", "mileageBindingStone", [&] {
			    const auto *stone = visit.Server.Gifts.Draw<BindingStoneInfoSpec>([](const BindingStoneInfoSpec &spec) {
				    const auto *grade = GetBindingStoneGrade(spec.Grade());
				    return double(spec.ResearchWeight()) * (grade ? grade->ResearchWeight() : 1);
			    });
			    visit.Server.Gifts.AddBindingStone(*visit.Hero, stone ? stone->Uid() : 0, 1);
		    });
	});
	server.On<ReqBindingstonePromote>([](Visit &visit, const ReqBindingstonePromote &request, auto &) {
		for(const uint64_t uid : request.BindingStoneUids())
			for(DBSchema::DBBindingStone &stone : *visit.State().MutableBindingStones()) {
				const auto *spec = stone.Uid() == uid ? GameDataManager::GetData<BindingStoneInfoSpec>(uid) : nullptr;
				const auto count = spec ? GetBindingStoneCount(*spec, uint32_t(stone.Level())) : std::nullopt;
				if(!count || stone.Count() < *count)
					continue;
				const auto *grade = GetBindingStoneGrade(stone.Grade());
				const int64_t gold = grade ? grade->EnhanceGoldCount() : 0;
				if(visit.Character().Gold() < gold)
					throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
				AddMoney(visit.Character(), Currency_Gold, -gold);
				stone.SetCount(stone.Count() - *count);
				stone.SetCountDelta(-int64_t(*count));
				stone.SetLevel(stone.Level() + 1);
			}
	});
	server.On<ReqBindingstoneReward>([](Visit &visit, const auto &, auto &) {
		DBSchema::DBCharacter &character = visit.Character();
		const Domination domination = GetDomination(visit.State().BindingStones(), character);
		if(!domination.HasReward())
			throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		character.SetDominationRewardLevel(character.DominationRewardLevel() + uint32_t(domination.Needed));
		visit.Server.Gifts.AddReward(*visit.Hero, GameDataManager::GetConfigUid("config.binding_stone.domination.rewardUid", 0));
	});
}

} // namespace Tavro::StandIn
