#include "DevServer/Requests/Requests.h"

#include "Rules/Archeology.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using namespace Protocol;
using namespace GameData;

namespace {

/// Updates the explorations to the current time, and replaces the finished ones.
void Refresh(Visit &visit)
{
	ResCharacterSelect &state = visit.State();
	DBSchema::DBArcheology &lab = *state.MutableArcheology();
	if(lab.Dbid().empty()) {
		lab.SetProc("load");
		lab.SetDbid(visit.Ledger.NewId("V"));
		lab.SetCharacterId(visit.Hero->Id());
		lab.SetLevel(1);
	}
	auto &explorations = *state.MutableExplorations();
	RemoveIf(explorations, [](const DBSchema::DBExploration &one) { return GetState(one) == ExplorationState::Done; });
	for(DBSchema::DBExploration &one : explorations)
		if(GetState(one) == ExplorationState::UnderWay && one.EndTimestamp() <= TavroTime::UtcNowULong())
			one.SetProcess("finish");
	while(explorations.size() < int(GetExplorationLimit(lab))) {
		const auto *place = visit.Server.Gifts.Draw<ExplorationInfoSpec>([](const ExplorationInfoSpec &) { return 1.; });
		const auto *grade = visit.Server.Gifts.Draw<ExplorationGradeInfoSpec>(
		    [](const ExplorationGradeInfoSpec &spec) { return 1. / int(spec.exploregrade()); });
		if(!place || !grade)
			return;
		DBSchema::DBExploration &one = *explorations.Add();
		one.SetProc("load");
		one.SetDbid(visit.Ledger.NewId("X"));
		one.SetCharacterId(visit.Hero->Id());
		one.SetUid(place->Uid());
		one.SetGrade(uint32_t(grade->exploregrade()));
		one.SetChapterUid(state.Adventure().MaxChapterUid());
		one.SetProcess("none");
	}
}

void Collect(Visit &visit, DBSchema::DBExploration &one)
{
	if(GetState(one) != ExplorationState::ToCollect)
		return;
	one.SetProcess("done");
	visit.Server.Gifts.AddReward(*visit.Hero, GetRewardItem(one));
	DBSchema::DBArcheology &lab = *visit.State().MutableArcheology();
	if(const auto *grade = GetGrade(one))
		lab.SetExp(lab.Exp() + grade->AcquireExp());
	for(auto progress = GetProgress(lab); progress && progress->Exp >= progress->Needed; progress = GetProgress(lab))
		lab.SetLevel(lab.Level() + 1);
}

} // namespace

void AddArcheologyRequests(GameServer &server)
{
	server.On<ReqArcheologyExplorationList>([](Visit &visit, const auto &, ResArcheologyExplorationList &answer) {
		Refresh(visit);
		*answer.MutableExplorations() = visit.State().Explorations();
	});
	server.On<ReqArcheologyExplorationStart>([](Visit &visit, const ReqArcheologyExplorationStart &request, auto &) {
		// Explorations cost nothing, so this only records the first one.
		IsFirst(visit, request.FirstAction(), "exploration");
		for(const std::string &id : request.ExplorationIds()) {
			DBSchema::DBExploration &one = Find(*visit.State().MutableExplorations(), id);
			if(GetState(one) != ExplorationState::Ready)
				continue;
			const auto *grade = GetGrade(one);
			one.SetProcess("process");
			one.SetStartTimestamp(TavroTime::UtcNowULong());
			one.SetEndTimestamp(one.StartTimestamp() + (grade ? grade->ExploreMinuteTime() * uint64_t(60'000) : 0));
		}
	});
	server.On<ReqArcheologyExplorationInstant>([](Visit &visit, const ReqArcheologyExplorationInstant &request, auto &) {
		DBSchema::DBExploration &one = Find(*visit.State().MutableExplorations(), request.ExplorationId());
		Pay(visit, GetInstantPrice(one));
		one.SetEndTimestamp(TavroTime::UtcNowULong());
		one.SetProcess("finish");
	});
	server.On<ReqArcheologyExplorationDone>([](Visit &visit, const ReqArcheologyExplorationDone &request, auto &) {
		Refresh(visit);
		for(DBSchema::DBExploration &one : *visit.State().MutableExplorations())
			if(std::find(request.ExplorationIds().begin(), request.ExplorationIds().end(), one.Dbid()) !=
			   request.ExplorationIds().end())
				Collect(visit, one);
	});
}

} // namespace Tavro::StandIn
