#include "DevServer/Requests/Requests.h"

#include "DevServer/Deeds.h"
#include "Rules/Growth.h"

namespace Tavro::StandIn {

using namespace Protocol;
using namespace GameData;

void AddRelicRequests(GameServer &server)
{
	const auto research = [](Context &context, DBSchema::DBAntique &antique, int64_t count) {
		const auto *spec = GameDataManager::GetData<AntiqueInfoSpec>(antique.Uid());
		if(!spec || spec->Relics().empty() || antique.Count() < count)
			throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		antique.SetCount(antique.Count() - count);
		antique.SetCountDelta(-count);
		const auto isInside = [spec](const RelicInfoSpec &relic) {
			return double(std::ranges::count(spec->Relics(), relic.Uid()));
		};
		for(int64_t i = 0; i < count; ++i)
			if(const auto *relic = context.Server.Gifts.Draw<RelicInfoSpec>(isInside))
				context.Server.Gifts.AddRelic(*context.Hero, relic->Uid(), 1);
	};
	server.On<ReqRelicResearch>([=](Context &context, const ReqRelicResearch &request, auto &) {
		for(DBSchema::DBAntique &antique : *context.State().MutableAntiques())
			if(antique.Uid() == request.AntiqueUid())
				return research(context, antique, 1);
		throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
	});
	server.On<ReqRelicResearchAll>([=](Context &context, const auto &, auto &) {
		for(DBSchema::DBAntique &antique : *context.State().MutableAntiques())
			research(context, antique, antique.Count());
	});
	server.On<ReqRelicPromote>([](Context &context, const ReqRelicPromote &request, auto &) {
		const bool isFirst = IsFirst(context, request.FirstAction(), "relicPromote");
		for(const uint64_t uid : request.RelicUids())
			for(DBSchema::DBRelic &relic : *context.State().MutableRelics()) {
				const auto *spec = relic.Uid() == uid ? GameDataManager::GetData<RelicInfoSpec>(uid) : nullptr;
				const auto *next = spec ? GetSibling<RelicInfoSpec>(uid, NumberOf(uid) + 1) : nullptr;
				if(!next)
					continue;
				const int64_t count = isFirst ? 0 : GetPromotionCount(*spec);
				if(relic.Count() < count)
					throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
				const auto *grade = GameDataManager::GetData<RelicGradeInfoSpec>(UidOf("relic_grade.", int{spec->RelicGrade()}));
				if(grade && !isFirst)
					Pay(context, grade->ConsumeValue().Currencies());
				relic.SetCount(relic.Count() - count);
				relic.SetCountDelta(-count);
				relic.SetUid(next->Uid());
				relic.SetGrade(uint32_t(next->relicgrade()));
				CountDeed(context.State(), Achieve_RelicPromote);
				break;
			}
	});
}

} // namespace Tavro::StandIn
