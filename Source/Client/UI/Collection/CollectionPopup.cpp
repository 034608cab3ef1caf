/*
 * Runs the collection book: one tab per collection type, a title and a claim button that follow
 * the selected tab, and the reward claims sent to the server. The selected tab index picks a row
 * of TABS, which gives both the type and the title, so the rows must stand in the order of the
 * tabs in TabBar. Opening draws what the client already holds and then asks for the book; the
 * update event draws it again.
 */
#include "CollectionPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GlobalEventManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Collection/CollectionTotalStatPopup.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"
#include "Rules/Collections.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(CollectionPopup, TavroPopup, TitleBar, TabBar, RewardButton, RedDotGo, SetCommonView, OnClickRewardButton,
         OnClickDisabledRewardButton, OnClickStatBonusButton, OnClickHelpButton, OnCloseButton)

static constexpr struct {
	const char *type, *title;
} TABS[] = {{SkillCollection, "lang.collectionbook.skill"},
            {EquipCollection, "lang.collectionbook.equip"},
            {RelicCollection, "lang.collectionbook.relic"}};

void CollectionPopup::OnCreate()
{
	TavroPopup::OnCreate();
	// Calls InvalidateView and not Invalidate, which would send a new request on each update and
	// could so go round in a loop.
	UserManager::Instance()->OnAlmanacCollectionUpdate.Add({this, [this] { InvalidateView(); }});
}

void CollectionPopup::Invalidate()
{
	InvalidateView();
	// This needs no `Errand`: the pages are redrawn by the event, not by this answer.
	UserManager::Instance()->AlmanacInfo();
}

void CollectionPopup::OnHide(const TavroType::FunctionNoParam &callback)
{
	GlobalEventManager::TriggerEvent(ShortEventType::ModalPopupCleared);
	TavroPopup::OnHide(callback);
}

int CollectionPopup::TabBarIndex() const
{
	// The result indexes TABS without a further check, hence the clamp: with three rows, -1
	// becomes 0 and 5 becomes 2. Without a tab bar the first row counts.
	return TabBar ? std::clamp(TabBar->SelectedIndex(), 0, int(std::size(TABS)) - 1) : 0;
}

std::string CollectionPopup::GetCollectionType() const
{
	return TABS[TabBarIndex()].type;
}

void CollectionPopup::InvalidateView()
{
	// Selecting the selected tab again redraws its page.
	TabBar.If([this](TavroToggleGroup &tabs) { tabs.SetSelectedIndex(TabBarIndex()); });
	// Called directly too, so that title and reward button are updated even when there is no tab
	// bar.
	SetCommonView();
}

void CollectionPopup::SetCommonView()
{
	const bool hasReward = UserManager::Instance()->HasAlmanacCollectionReward(GetCollectionType());
	SetLang(TitleBar, TABS[TabBarIndex()].title);
	SetInteractable(RewardButton, hasReward);
	SetActive(RedDotGo, hasReward);
}

void CollectionPopup::RequestAlmanacReward(bool rewardAll, const std::string &almanacType, uint64_t collectionUid,
                                           uint64_t collectionItemBaseUid)
{
	// The claim button passes rewardAll with both uids 0, so the type alone says what to claim.
	auto request = OwnRequest<Protocol::ReqAlmanacReward>();
	request.SetRewardAll(rewardAll);
	request.SetType(almanacType);
	request.SetCollectionUid(collectionUid);
	request.SetCollectionItemBaseUid(collectionItemBaseUid);
	// The answer only feeds the toast; redrawing the tab and its red dot is left to
	// OnAlmanacCollectionUpdate.
	_claim.Send(request,
	            [](const Protocol::ResAlmanacReward &answer) { UIManager::Instance()->ShowToastPopup(answer.ResourceChange()); });
}

void CollectionPopup::OnClickDisabledRewardButton()
{
	Toast("lang.toast.achievement.reward.get.none");
}

void CollectionPopup::OnClickStatBonusButton()
{
	PopUp<CollectionTotalStatPopup>(GetCollectionType());
}

void CollectionPopup::OnClickHelpButton()
{
	ShowHelp("lang.collectionbook.desc.info");
}

} // namespace Tavro
