/*
 * Promotes relics to their next grade, one at a time or all that are ready. The page lists the
 * relics of the player's party member; a click on one opens the panel, whose callback leads back
 * to the page, and the page sends the request. The popup for all relics sends its own request and
 * hands the answer back. Both ways build the request with Promotion and end in ShowResult, which
 * rebuilds the page and shows the gains.
 */
#include "EnhanceSection.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/Widgets/Layout/TavroUIExtension.h"
#include "Rules/Possessions.h"

namespace Tavro {

using GameData::RelicInfoSpec;
using Protocol::ResRelicPromote;

DESCRIBE(EnhancePopup, Component, RelicFrom, RelicTo, ButtonSection, EnhanceButton, OnClose)
DESCRIBE(RelicAutoEnhancePopup, Component, Content, NoRelicMessage, Prefab, EnhanceButton)
DESCRIBE(EnhanceSection, Component, Content, NoRelicMessage, Prefab, EnhancePopup, AUtoEnhanceButton, OnAutoEnhance,
         OnEnhanceDisabled)

static Protocol::ReqRelicPromote Promotion(const RecordList<DBRelic> &relics)
{
	// Serves one relic as well as many. The tutorial flag is read when the request is built, not
	// when the price was shown.
	auto request = OwnRequest<Protocol::ReqRelicPromote>();
	request.SetFirstAction(RelicAutoEnhancePopup::IsTutorialFirstAction());
	for(const auto &relic : relics)
		request.add_relicuids(relic->Uid());
	return request;
}

// ---- One relic

void EnhancePopup::Invalidate(Record<DBRelic> relic, RelicCallback callback)
{
	// The relic is dereferenced at once for its uid, so it must not be null.
	_relic = std::move(relic);
	_callback = std::move(callback);
	const auto *spec = GameDataManager::GetData<RelicInfoSpec>(_relic->Uid());
	if(!spec)
		TavroLog::LogError("Fail to get relic spec for uid {0}", _relic->Uid());
	const auto *grade = spec ? FindRelicGrade(*spec) : nullptr;
	// Left open, the panel would still show the previous relic but promote this one.
	if(!grade)
		return OnClose();
	Fill(RelicFrom, _relic);
	ShowNextRelic(*spec, *grade);
}

void EnhancePopup::ShowNextRelic(const RelicInfoSpec &spec, const GameData::RelicGradeInfoSpec &grade)
{
	// The grades of a relic share a prefix and differ in the last number: prefix P at grade 2
	// gives the key P.3.
	const std::string nextKey = TavroString::Format("{0}.{1}", spec.BaseUidPrefix(), spec.RelicGrade() + 1);
	const bool hasNext = GameDataManager::GetData<RelicInfoSpec>(UidOf(nextKey));
	// At the last grade the panel stays open with the current relic alone, without a target or the
	// button section.
	SetActive(RelicTo, hasNext);
	SetActive(ButtonSection, hasNext);
	if(!hasNext)
		return TavroLog::LogError("Fail to get next relic spec for uid {0}", nextKey);
	Fill(RelicTo, nextKey);

	const bool canPromote = CanPromote(*_relic);
	// The price is left out in one case only: the relic can be promoted and the tutorial's first
	// promotion is due. A relic that can't be promoted shows its price even then.
	std::optional<PriceList> price;
	if(!canPromote || !RelicAutoEnhancePopup::IsTutorialFirstAction())
		price = grade.ConsumeValue().Currencies();
	EnhanceButton.If([&](CurrencyButton &button) {
		// The lambda copies canPromote, so the handler that answers a press is fixed when the
		// panel is filled and agrees with the look of the button.
		button.Invalidate(Lang("lang.archeology.upgrade"), price, {this, [=, this](bool buy) {
			                                                           if(canPromote)
				                                                           OnResearch(buy);
			                                                           else
				                                                           OnResearchNotAllowed(buy);
		                                                           }});
		if(!canPromote)
			button.SetEnabledUI(false);
	});
}

void EnhancePopup::OnResearch(bool buy)
{
	// The panel sends nothing itself. It hands the relic to its owner, which hides the panel and
	// makes the request.
	if(buy)
		_callback(_relic);
}

void EnhancePopup::OnResearchNotAllowed(bool buy)
{
	if(buy)
		Toast("lang.toast.archeology.upgrade.relic.lack");
}

// ---- All at once

bool RelicAutoEnhancePopup::IsTutorialFirstAction()
{
	return UserManager::Instance()->IsTutorialFirstAction("relicPromote");
}

void RelicAutoEnhancePopup::Invalidate(RecordList<DBRelic> relics, OnPromoted callback)
{
	_relics = std::move(relics);
	_callback = std::move(callback);
	_items.Clear(Prefab);
	int64_t gold = 0;
	for(const auto &relic : _relics) {
		const auto *spec = GameDataManager::GetData<RelicInfoSpec>(relic->Uid());
		if(!spec)
			TavroLog::LogError("Fail to get RelicInfoSpec for uid {0}", relic->Uid());
		if(const auto *grade = spec ? FindRelicGrade(*spec) : nullptr) {
			// Only the gold part of each price enters the sum: relics that cost 300 and 500 show
			// 800 on the button.
			gold += int64_t(GetAmount(grade->ConsumeValue(), GameData::Currency_Gold));
			_items.Add(Prefab, Content).If([&](RelicItem &item) {
				// Each new row goes above the earlier ones, so the last relic of the list ends up
				// on top.
				item.Owner().PlaceFirst();
				item.Invalidate(relic);
			});
		}
	}
	SetActive(NoRelicMessage, _items.empty());
	EnhanceButton.If([&](CurrencyButton &button) {
		// The button starts without a price, and the sum is added only when the promotion isn't
		// the tutorial's first.
		button.Invalidate(Lang("lang.archeology.upgrade"), {}, {this, [this](bool use) { OnEnhance(use); }});
		if(!IsTutorialFirstAction())
			button.SetGold(Lang("lang.archeology.upgrade"), gold);
	});
}

void RelicAutoEnhancePopup::OnEnhance(bool use)
{
	// The popup stays open until the answer arrives. The callback is a member of the popup, so it
	// runs before the popup closes.
	if(use)
		_promotion.Send(Promotion(_relics), [this](const ResRelicPromote &answer) {
			_callback(answer);
			ClosePopupOf(*this);
		});
}

// ---- The page

void EnhanceSection::Invalidate()
{
	// The panel may still hold a relic from before the rebuild, so it is hidden first.
	SetActive(EnhancePopup, false);
	_items.Clear(Prefab);
	const auto member = CombatSettingManager::Instance().GetPartyInfo(UserManager::Instance()->CharacterId);
	if(!member)
		return TavroLog::LogError("Cannot get current party info");
	for(const auto &entry : member->Relics)
		_items.Add(Prefab, Content).If([&](RelicItem &item) {
			// Putting each row first makes the last one added the topmost, which is why the
			// shortcut for slot 0 goes to the highest index below.
			item.Owner().PlaceFirst();
			item.Invalidate(entry.second, {this, [this](Record<DBRelic> relic) { OnRelicSelect(std::move(relic)); }});
		});
	_items[_items.size() - 1].If(
	    [](RelicItem &first) { TavroUIExtension::AddShortCut<TavroShortCut>(first.Owner(), "archeology_enhance_relicslot0"); });
	SetActive(NoRelicMessage, _items.empty());
	// GetUpgradable reads the rows, so this has to follow the loop that fills them.
	SetInteractable(AUtoEnhanceButton, !GetUpgradable().empty());
}

RecordList<DBRelic> EnhanceSection::GetUpgradable() const
{
	RecordList<DBRelic> relics;
	for(const Ref<RelicItem> &item : _items)
		if(item && item->Upgradable)
			relics.push_back(item->Relic);
	return relics;
}

void EnhanceSection::OnRelicSelect(Record<DBRelic> relic)
{
	// The panel must be active before it is filled: its Invalidate hides it again when the relic's
	// data is missing, and the reverse order would reopen it with old contents.
	SetActive(EnhancePopup, true);
	Fill(EnhancePopup, std::move(relic), RelicCallback(this, [this](const Record<DBRelic> &chosen) { OnEnhance(chosen); }));
}

void EnhanceSection::OnEnhance(const Record<DBRelic> &relic)
{
	// Hiding the panel before sending keeps the same relic from being confirmed again while the
	// answer is pending.
	SetActive(EnhancePopup, false);
	_promotion.Send(Promotion({relic}), [this](const ResRelicPromote &answer) { ShowResult(answer); });
}

void EnhanceSection::OnAutoEnhance()
{
	const RelicAutoEnhancePopup::OnPromoted show(this, [this](const ResRelicPromote &answer) { ShowResult(answer); });
	// An empty list ends here quietly; the error is logged only when there are relics but the
	// popup doesn't open.
	if(const auto relics = GetUpgradable(); !relics.empty() && !PopUp<RelicAutoEnhancePopup>(relics, show))
		TavroLog::LogError("Fail to open popup RelicAutoEnhancePopup");
}

void EnhanceSection::OnEnhanceDisabled()
{
	Toast("lang.toast.archeology.upgrade.relic.none");
}

void EnhanceSection::ShowResult(const ResRelicPromote &answer)
{
	// The rows still hold the relics as they were before the promotion, so the list is rebuilt
	// before the popup opens over it.
	Invalidate();
	PopUp<ItemAcquirementPopup>(Gains(answer.Relics())).If([](ItemAcquirementPopup &popup) {
		popup.SetTitleText(Lang("lang.archeology.upgrade.relic.complete"));
		popup.SetOneLineGuideText("");
	});
}

} // namespace Tavro
