#include "FriendListPage.h"

#include "Client/UI/Social/SocialHelper.h"
#include "GameDataManager/Tables/GameDataManager.h"

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(FriendListPage, TavroView, ScrollView, NoFriendGuide, PresentCountText, BatchProcessButton, OnClickBatchProcessButton,
         OnClickDisabledBatchProcessButton)

void FriendListPage::Invalidate()
{
	const auto character = UserManager::Instance()->CurrentCharacter();
	GenerateCells();
	SetLang(PresentCountText, "lang.friend.present.daily.limit", character ? character->PresentReceiveCount() : 0,
	        GameDataManager::GetConfigNumber("config.friend.present.max", 0));
}

void FriendListPage::GenerateCells()
{
	const auto friends = UserManager::Instance()->FriendList();
	const bool isGiftable = std::ranges::any_of(
	    friends, [](const auto &info) { return CanSendPresent(info->Friend()) || HasPresent(info->Friend()); });
	SetInteractable(BatchProcessButton, isGiftable);
	BatchProcessButton.If([=](TavroButton &button) { button.ShowRedDot(isGiftable); });
	SetActive(NoFriendGuide, friends.empty());
	ScrollView.If([&](FriendScrollView &list) { list.UpdateData(friends, FriendDataType::List); });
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
