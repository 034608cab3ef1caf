#include "DevServer/Requests/Requests.h"

#include "Rules/Growth.h"

namespace Tavro::StandIn {

using namespace Protocol;
using namespace GameData;

void AddRelicRequests(GameServer &server)
{
	const auto research = [](Visit &visit, DBSchema::DBAntique &antique, int64_t count) {
		const auto *spec = GameDataManager::GetData<AntiqueInfoSpec>(antique.Uid());
		if(!spec || spec->Relics().empty() || antique.Count() < count)
			throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		antique.SetCount(antique.Count() - count);
		antique.SetCountDelta(-count);
		for(int64_t i = 0; i < count; ++i)
			visit.Server.Gifts.AddRelic(*visit.Hero, spec->Relics()[int(i) % spec->Relics().size()], 1);
	};
	server.On<ReqRelicResearch>([=](Visit &visit, const ReqRelicResearch &request, auto &) {
		for(DBSchema::DBAntique &antique : *visit.State().MutableAntiques())
			if(antique.Uid() == request.AntiqueUid())
				return research(visit, antique, 1);
		throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
	});
	server.On<ReqRelicResearchAll>([=](Visit &visit, const auto &, auto &) {
		for(DBSchema::DBAntique &antique : *visit.State().MutableAntiques())
			research(visit, antique, antique.Count());
	});
	server.On<ReqRelicPromote>([](Visit &visit, const ReqRelicPromote &request, auto &) {
		const bool isFirst = IsFirst(visit, request.FirstAction(), "relicPromote");
		for(const uint64_t uid : request.RelicUids())
			for(DBSchema::DBRelic &relic : *visit.State().MutableRelics()) {
				const auto *spec = relic.Uid() == uid ? GameDataManager::GetData<RelicInfoSpec>(uid) : nullptr;
				const auto *next = spec ? GetSibling<RelicInfoSpec>(uid, NumberOf(uid) + 1) : nullptr;
				if(!next)
					continue;
				const int64_t count = isFirst ? 0 : GetPromotionCount(*spec);
				if(relic.Count() < count)
					throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
				const auto *grade = GameDataManager::GetData<RelicGradeInfoSpec>(UidOf("relic_grade.", int{spec->RelicGrade()}));
				if(grade && !isFirst)
					Pay(visit, grade->ConsumeValue().Currencies());
				relic.SetCount(relic.Count() - count);
				relic.SetCountDelta(-count);
				relic.SetUid(next->Uid());
				relic.SetGrade(uint32_t(next->relicgrade()));
				break;
			}
	});
}

} // namespace Tavro::StandIn
