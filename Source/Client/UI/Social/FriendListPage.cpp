/*
 * Shows the friends with the state of the day's presents, and handles all presents with one
 * button. Invalidate draws everything from the user's records, by way of GenerateCells, which also
 * notes the next moment at which a present resets. While the page is enabled, WatchTime compares
 * that moment with the clock and redraws once it has passed.
 */
#include "FriendListPage.h"

#include "Client/UI/Social/SocialHelper.h"
#include "GameDataManager/Tables/GameDataManager.h"

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(FriendListPage, TavroView, ScrollView, NoFriendGuide, PresentCountText, BatchProcessButton, OnClickBatchProcessButton,
         OnClickDisabledBatchProcessButton)

void FriendListPage::OnEnable()
{
	InvokeRepeating(&FriendListPage::WatchTime, 1, 1);
}

void FriendListPage::OnDisable()
{
	CancelInvoke(&FriendListPage::WatchTime);
}

/// A new day may begin while the list is open.
void FriendListPage::WatchTime()
{
	// 0 means that no reset is awaited. The redraw replaces a moment that has passed with a later
	// one or 0, so it isn't repeated every second.
	if(_renewal && _renewal <= int64_t(TavroTime::UtcNowULong()))
		Invalidate();
}

void FriendListPage::Invalidate()
{
	const UserManager &user = *UserManager::Instance();
	const auto character = user.CurrentCharacter();
	GenerateCells();
	// On a new day the character still has yesterday's count, until his record comes anew.
	const bool hasReceived = std::ranges::any_of(
	    user.FriendList(), [](const auto &info) { return GotPresent(info->Friend()) && !HasPresent(info->Friend()); });
	SetLang(PresentCountText, "lang.friend.present.daily.limit", character && hasReceived ? character->PresentReceiveCount() : 0,
	        GameDataManager::GetConfigNumber("config.friend.present.max", 0));
}

void FriendListPage::GenerateCells()
{
	const auto friends = UserManager::Instance()->FriendList();
	// One friend to give to or one present to collect is enough to enable the button.
	const bool isGiftable = std::ranges::any_of(
	    friends, [](const auto &info) { return CanSendPresent(info->Friend()) || HasPresent(info->Friend()); });
	SetInteractable(BatchProcessButton, isGiftable);
	BatchProcessButton.If([=](TavroButton &button) { button.ShowRedDot(isGiftable); });
	SetActive(NoFriendGuide, friends.empty());
	ScrollView.If([&](FriendScrollView &list) { list.UpdateData(friends, FriendDataType::List); });
	_renewal = 0;
	// Keeps the earliest reset still to come. With the clock at 1000, resets at 900, 1500 and 1200
	// leave 1200. As 0 stands for none, the first one found is taken as it is; min would keep the
	// 0.
	for(const auto &info : friends)
		if(const int64_t reset = info->Friend().PresentResetTimestamp(); reset > int64_t(TavroTime::UtcNowULong()))
			_renewal = _renewal ? std::min(_renewal, reset) : reset;
}

void FriendListPage::OnClickBatchProcessButton()
{
	// The character's count comes with the same answer, before or after the friends.
	if(const auto reply = _present.Begin<ResFriendPresent>([this](const auto &) { Invalidate(); }))
		UserManager::Instance()->RequestFriendPresent(*reply);
}

void FriendListPage::OnClickDisabledBatchProcessButton()
{
	Toast("lang.toast.friend.gift.fail");
}

} // namespace Tavro
