#include "ResearchSection.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/ThingInfo.h"

namespace Tavro {

DESCRIBE(AntiqueItem, Component, GradeBG, Icon, NewBadge, Count, OnTouch)
DESCRIBE(ResearchPopup, Component, Name, Description, Grade, AntiqueIcon, OnClose, OnResearch)
DESCRIBE(ResearchSection, Component, Content, NoAntiqueMessage, FilterPopup, Prefab, ResearchButton, ResearchPopup, OnFilter,
         OnFilterAll, OnFilterUncommon, OnFilterRare, OnFilterEpic, OnFilterLegendary, OnResearchAll, OnResearchDisabled)

static const GameData::AntiqueInfoSpec *FindSpec(const DBAntique &antique)
{
	const auto *spec = GameDataManager::GetData<GameData::AntiqueInfoSpec>(antique.Uid());
	if(!spec)
		TavroLog::LogError("Fail to get antique spec for uid {0}", antique.Uid());
	return spec;
}

void AntiqueItem::Invalidate(Record<DBAntique> antique, AntiqueCallback callback)
{
	_antique = std::move(antique);
	_callback = std::move(callback);
	const auto *spec = FindSpec(*_antique);
	if(!spec)
		return;
	SetSprite(GradeBG, TavroString::Format("slot_itemT{0:00}", GradeTier(spec->AntiqueGrade())));
	SetIcon(Icon, spec->IconName());
	SetActive(NewBadge, _antique->CountDelta() > 0);
	SetText(Count, TavroString::NumberFormat(_antique->Count()));
	_antique->SetCountDelta(0);
}

void ResearchPopup::Invalidate(Record<DBAntique> antique, AntiqueCallback callback)
{
	_antique = std::move(antique);
	_callback = std::move(callback);
	const auto *spec = FindSpec(*_antique);
	if(!spec)
		return OnClose();
	Fill(AntiqueIcon, _antique);
	SetText(Name, spec->Name());
	SetText(Description, spec->Desc());
	Fill(Grade, spec->AntiqueGrade());
}

void ResearchSection::Invalidate()
{
	SetActive(ResearchPopup, false);
	SetActive(FilterPopup, false);
	SetFilter(GameData::EGT_None);
}

void ResearchSection::SetFilter(GameData::EquipGradeType grade)
{
	_filter = grade;
	RefreshList();
}

void ResearchSection::RefreshList()
{
	const auto isListed = [this](const DBAntique &antique) {
		const auto *spec = GameDataManager::GetData<GameData::AntiqueInfoSpec>(antique.Uid());
		return antique.Count() > 0 && (!_filter || (spec && spec->AntiqueGrade() == _filter));
	};
	_items.Clear(Prefab);
	for(const auto &antique : UserManager::Instance()->Antiques)
		if(isListed(*antique))
			_items.Add(Prefab, Content).If([&](AntiqueItem &item) {
				item.Owner().PlaceFirst();
				item.Invalidate(antique, {this, [this](Record<DBAntique> chosen) { OnAntiqueSelect(std::move(chosen)); }});
			});
	SetActive(NoAntiqueMessage, _items.empty());
	SetInteractable(ResearchButton, !_items.empty());
}

void ResearchSection::OnFilter()
{
	SetActive(FilterPopup, FilterPopup && !FilterPopup->IsActive());
}

void ResearchSection::OnAntiqueSelect(Record<DBAntique> antique)
{
	SetActive(ResearchPopup, true);
	Fill(ResearchPopup, std::move(antique), AntiqueCallback(this, [this](const Record<DBAntique> &one) { OnResearch(one); }));
}

template <class Request> void ResearchSection::Research(Request request)
{
	request.SetCharacterId(UserManager::Instance()->CharacterId);
	_research.Send(request, [this](const auto &answer) {
		Invalidate();
		ShowResult(answer.Relics());
	});
}

void ResearchSection::OnResearch(const Record<DBAntique> &antique)
{
	SetActive(ResearchPopup, false);
	Protocol::ReqRelicResearch request;
	request.SetAntiqueUid(antique->Uid());
	Research(request);
}

void ResearchSection::OnResearchAll()
{
	Research(Protocol::ReqRelicResearchAll());
}

void ResearchSection::OnResearchDisabled()
{
	Toast("lang.toast.archeology.study.antique.lack");
}

void ResearchSection::ShowResult(const google::protobuf::RepeatedPtrField<DBRelic> &relics)
{
	PopUp<ItemAcquirementPopup>(Gains(relics)).If([](ItemAcquirementPopup &popup) {
		popup.SetTitleText(Lang("lang.archeology.upgrade.antique.complete"));
	});
}

} // namespace Tavro
