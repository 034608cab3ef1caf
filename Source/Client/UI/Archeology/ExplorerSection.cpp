#include "ExplorerSection.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/Widgets/Layout/TavroUIExtension.h"
#include "Rules/Archeology.h"
#include "Utils/TavroTime.h"

namespace Tavro {

DESCRIBE(ExplorerSection, Component, LevelText, ExploreText, ExploreExp, ExpSlider, Prefab, Context, NoExploreMessage, ReceiveAll,
         ExploreAll, OnReceiveAll, OnExploreAll, OnReceiveAllDisabled, OnExploreAllDisabled)

static std::vector<std::string> IdsOf(const RecordList<DBExploration> &explorations)
{
	std::vector<std::string> ids;
	for(const auto &exploration : explorations)
		ids.push_back(exploration->Dbid());
	return ids;
}

template <class Request> void ExplorerSection::Ask(Request request)
{
	request.SetCharacterId(UserManager::Instance()->CharacterId);
	_errand.Send(request, [this](const auto &) { OnResponse(); });
}

void ExplorerSection::Invalidate()
{
	SetActive(Prefab, false);
	_askedAt = TavroTime::UtcNowULong();
	Ask(Protocol::ReqArcheologyExplorationList());
}

void ExplorerSection::OnResponse()
{
	const UserManager &user = *UserManager::Instance();
	if(!user.Archeology)
		return TavroLog::LogError("There is no archeology info");
	const DBArcheology &lab = *user.Archeology;
	if(!GameDataManager::GetData<GameData::ArcheologyInfoSpec>(UidOf("archeology.level.", lab.Level())))
		return TavroLog::LogError("Cannot get spec archeology.level.{0}", lab.Level());
	ShowLevel(lab);

	_list.Clear(Prefab);
	int away = 0;
	for(const auto &exploration : user.Explorations) {
		const ExplorationState state = GetState(*exploration);
		if(exploration->Process().empty() || state == ExplorationState::Done)
			continue;
		away += state == ExplorationState::UnderWay || state == ExplorationState::ToCollect;
		const Ref<ExploreElem> row = _list.Add(Prefab, Context);
		if(!row)
			TavroLog::LogError("Fail to instantiate ExploreElem");
		Fill(row, exploration,
		     ExploreElem::OnEvent(this, [this](const std::string &id, ExploreEvent type) { OnExploreButton(id, type); }));
	}
	_list[0].If([](ExploreElem &first) {
		const std::string tag = "archeologylabpopup_exploreelem0";
		TavroUIExtension::AddShortCut<TavroShortCut>(first.Owner(), tag);
		first.AddChildShortcutTag(tag);
	});
	SetInteractable(ReceiveAll, !Those(&ExploreElem::CanReceive).empty());
	SetInteractable(ExploreAll, !Those(&ExploreElem::CanExplore).empty());
	SetLang(ExploreText, "lang.archeology.exploring", TavroString::Format("{0}/{1}", away, GetExplorationLimit(lab)));
	SetActive(NoExploreMessage, _list.empty());
}

void ExplorerSection::ShowLevel(const DBArcheology &lab)
{
	const auto progress = GetProgress(lab);
	SetLang(LevelText, "lang.expbar.level", lab.Level());
	SetText(ExploreExp, progress ? TavroString::Format("{0}/{1}", progress->Exp, progress->Needed) : Lang("lang.common.max"));
	if(ExpSlider)
		ExpSlider->SetValue(progress && progress->Needed > 0 ? float(progress->Exp) / float(progress->Needed) : 1);
}

RecordList<DBExploration> ExplorerSection::Those(bool (ExploreElem::*can)() const) const
{
	RecordList<DBExploration> explorations;
	for(const Ref<ExploreElem> &row : _list)
		if(row && (*row.*can)())
			explorations.push_back(row->Exploration);
	return explorations;
}

void ExplorerSection::OnExploreButton(const std::string &exploreId, ExploreEvent type)
{
	switch(type) {
	case ExploreEvent::Explore:
		return Start({exploreId}, IsTutorialFirstAction());
	case ExploreEvent::ReceiveReward:
		return Receive({exploreId}, Lang("lang.archeology.upgrade.antique.complete"));
	case ExploreEvent::InstantComplete: {
		Protocol::ReqArcheologyExplorationInstant request;
		request.SetExplorationId(exploreId);
		return Ask(request);
	}
	case ExploreEvent::ItemFinished:
		if(ElapsedMs(TavroTime::UtcNowULong(), _askedAt) >= PatienceTime)
			Invalidate();
	}
}

bool ExplorerSection::IsTutorialFirstAction()
{
	return UserManager::Instance()->IsTutorialFirstAction("exploration");
}

void ExplorerSection::Start(const std::vector<std::string> &ids, bool firstAction)
{
	Protocol::ReqArcheologyExplorationStart request;
	request.MutableExplorationIds()->Add(ids.begin(), ids.end());
	request.SetFirstAction(firstAction);
	Ask(request);
}

void ExplorerSection::Receive(const std::vector<std::string> &ids, const std::string &title)
{
	auto request = OwnRequest<Protocol::ReqArcheologyExplorationDone>();
	request.MutableExplorationIds()->Add(ids.begin(), ids.end());
	const auto onResReceiveDone = [this, title](const Protocol::ResArcheologyExplorationDone &answer) {
		PopUp<ItemAcquirementPopup>(Gains(answer)).If([&](ItemAcquirementPopup &popup) { popup.SetTitleText(title); });
		OnResponse();
	};
	_errand.Send(request, onResReceiveDone,
	             [] { TavroLog::LogError("Response is not ResArcheologyExplorationDone : {0}", "null"); });
}

void ExplorerSection::OnReceiveAll()
{
	const auto ids = IdsOf(Those(&ExploreElem::CanReceive));
	if(ids.empty())
		OnReceiveAllDisabled();
	else
		Receive(ids, Lang("lang.popup.receive.reward"));
}

void ExplorerSection::OnExploreAll()
{
	PopUp<ExploreExploreAllPopup>(Those(&ExploreElem::CanExplore), Callback<>(this, [this] { DoExploreAll(); }));
}

void ExplorerSection::DoExploreAll()
{
	if(const auto ids = IdsOf(Those(&ExploreElem::CanExplore)); !ids.empty())
		Start(ids, false);
}

void ExplorerSection::OnReceiveAllDisabled()
{
	Toast("lang.toast.archeology.getreward.all.none");
}

void ExplorerSection::OnExploreAllDisabled()
{
	Toast("lang.toast.archeology.startexplore.all.none");
}

} // namespace Tavro
