#include "DevServer/Requests/Requests.h"

#include "DevServer/Deeds.h"
#include "Rules/Archeology.h"
#include "Utils/Find.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using namespace Protocol;
using namespace GameData;

namespace {

/// Updates the explorations to the current time, and replaces the finished ones.
void Refresh(Context &context)
{
	ResCharacterSelect &state = context.State();
	DBSchema::DBArcheology &lab = *state.MutableArcheology();
	if(lab.Dbid().empty()) {
		lab.SetProc("load");
		lab.SetDbid(context.Ledger.NewId("V"));
		lab.SetCharacterId(context.Hero->Id());
		lab.SetLevel(1);
	}
	auto &explorations = *state.MutableExplorations();
	RemoveIf(explorations, [](const DBSchema::DBExploration &one) { return GetState(one) == ExplorationState::Done; });
	for(DBSchema::DBExploration &one : explorations)
		if(GetState(one) == ExplorationState::UnderWay && one.EndTimestamp() <= TavroTime::UtcNowULong())
			one.SetProcess("finish");
	const auto *level = GameDataManager::GetData<ArcheologyInfoSpec>(UidOf("archeology.level.", lab.Level()));
	while(level && explorations.size() < int(level->ExplorationCount())) {
		const auto *place = context.Server.Gifts.Draw<ExplorationInfoSpec>([](const ExplorationInfoSpec &) { return 1.; });
		const auto *grade = context.Server.Gifts.Draw<ExplorationGradeInfoSpec>([level](const ExplorationGradeInfoSpec &spec) {
			return double(At(level->ExplorationGradeWeights(), size_t(spec.exploregrade()) - 1));
		});
		if(!place || !grade)
			return;
		DBSchema::DBExploration &one = *explorations.Add();
		one.SetProc("load");
		one.SetDbid(context.Ledger.NewId("X"));
		one.SetCharacterId(context.Hero->Id());
		one.SetUid(place->Uid());
		one.SetGrade(uint32_t(grade->exploregrade()));
		one.SetChapterUid(state.Adventure().MaxChapterUid());
		one.SetProcess("none");
	}
}

void Collect(Context &context, DBSchema::DBExploration &one)
{
	if(GetState(one) != ExplorationState::ToCollect)
		return;
	one.SetProcess("done");
	CountDeed(context.State(), Achieve_ExplorationDone);
	context.Server.Gifts.AddReward(*context.Hero, GetRewardItem(one));
	DBSchema::DBArcheology &lab = *context.State().MutableArcheology();
	if(const auto *grade = GetGrade(one))
		lab.SetExp(lab.Exp() + grade->AcquireExp());
	for(auto progress = GetProgress(lab); progress && progress->Exp >= progress->Needed; progress = GetProgress(lab))
		lab.SetLevel(lab.Level() + 1);
}

} // namespace

void AddArcheologyRequests(GameServer &server)
{
	server.On<ReqArcheologyExplorationList>([](Context &context, const auto &, ResArcheologyExplorationList &answer) {
		Refresh(context);
		TellAll(*answer.MutableExplorations(), context.State().Explorations(), context.Hero->Told.Explorations());
	});
	server.On<ReqArcheologyExplorationStart>([](Context &context, const ReqArcheologyExplorationStart &request, auto &) {
		// Explorations cost nothing, so this only records the first one.
		IsFirst(context, request.FirstAction(), "exploration");
		for(const std::string &id : request.ExplorationIds()) {
			DBSchema::DBExploration &one = Find(*context.State().MutableExplorations(), id);
			if(GetState(one) != ExplorationState::Ready)
				continue;
			const auto *grade = GetGrade(one);
			one.SetProcess("process");
			one.SetStartTimestamp(TavroTime::UtcNowULong());
			one.SetEndTimestamp(one.StartTimestamp() + (grade ? grade->ExploreMinuteTime() * uint64_t(60'000) : 0));
		}
	});
	server.On<ReqArcheologyExplorationInstant>([](Context &context, const ReqArcheologyExplorationInstant &request, auto &) {
		DBSchema::DBExploration &one = Find(*context.State().MutableExplorations(), request.ExplorationId());
		Pay(context, GetInstantPrice(one));
		one.SetEndTimestamp(TavroTime::UtcNowULong());
		one.SetProcess("finish");
	});
	server.On<ReqArcheologyExplorationDone>([](Context &context, const ReqArcheologyExplorationDone &request, auto &) {
		Refresh(context);
		for(DBSchema::DBExploration &one : *context.State().MutableExplorations())
			if(std::find(request.ExplorationIds().begin(), request.ExplorationIds().end(), one.Dbid()) !=
			   request.ExplorationIds().end())
				Collect(context, one);
		// The next places are offered at once: the client asks for them only when the lab is opened.
		Refresh(context);
	});
}

} // namespace Tavro::StandIn
