#include "RedDotManager.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Engine/Time/GameTime.h"
#include "HttpConnection/NetworkManager.h"
#include "Rules/Shops.h"
#include "Rules/Social.h"
#include "Utils/Find.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(RedDotManager, Component)

TagStatus::TagStatus(bool isSet) : TagStatus(isSet, TavroTime::UtcNowULong()) {}

void RedDotManager::UpdateTags(const Statuses &statuses)
{
	for(const auto &[tag, status] : statuses)
		_tagStatus.insert_or_assign(tag, status);
	OnStatusUpdate(_tagStatus);
}

const TagStatus *RedDotManager::GetStatus(RedDotTag tag) const
{
	return FindIn(_tagStatus, tag);
}

// ---- When it looks

bool RedDotManager::IsBlocked() const
{
	return BlockCheck || !UserManager::Instance()->IsCharacterSelected;
}

void RedDotManager::Listen()
{
	UserManager &user = *UserManager::Instance();
	_user = user;
	_isChecked = false;
	// The party's record comes with every stage: that check neither blocks the player nor puts off the next poll.
	user.OnPartyUpdate.Add({this, [this](const auto &) { CheckParty(true); }});
	user.OnNoteUpdate.Add({this, [this](const auto &notes) { OnNoteCheck(notes); }});
	user.OnFriendInfoUpdate.Add({this, [this] { OnFriendInfoUpdate(); }});
	user.OnAlmanacCollectionUpdate.Add({this, [this] { OnAlmanacCollectionUpdate(); }});
	ListenToRecords();
}

void RedDotManager::OnFixedStep()
{
	if(!_user)
		Listen();
	if(IsBlocked())
		return;
	if(!std::exchange(_isChecked, true))
		StartRoutine(CheckDefaultData());
	_elapse += GameTime::FixedStep;
	_shopElapse += GameTime::FixedStep;
	if(_elapse >= PollingTime) {
		_elapse -= PollingTime;
		PollingMailCheck();
		PollingPartyCheck();
		PollingFriendCheck();
	}
	if(_shopElapse >= _shopRefreshDuration) {
		_shopElapse -= std::exchange(_shopRefreshDuration, PollingTime);
		PollingShopInfo();
	}
}

void RedDotManager::OnFrame(float)
{
	// One at a time, and removed before it runs, since it may schedule itself again.
	if(!_waitList.empty() && _waitList.begin()->first <= TavroTime::UtcNowULong())
		_waitList.extract(_waitList.begin()).mapped()();
}

Routine RedDotManager::CheckDefaultData()
{
	CheckRecords();
	for(const auto poll : {&RedDotManager::PollingMailCheck, &RedDotManager::PollingShopInfo, &RedDotManager::PollingPartyCheck,
	                       &RedDotManager::PollingFriendCheck}) {
		while(NetworkManager::Instance().Busy)
			co_await Seconds(.5f);
		if(IsBlocked())
			co_return;
		(this->*poll)();
	}
}

// ---- Letters

void RedDotManager::PollingMailCheck()
{
	if(UserManager::Instance()->CharacterId.empty())
		return;
	_elapse = 0;
	NetworkManager::Instance().SendRequest(OwnRequest<Protocol::ReqMailList>(),
	                                       {this, [this](const Protocol::ResMailList &answer) { OnMailCheck(answer); }});
}

void RedDotManager::OnMailCheck(const Protocol::ResMailList &answer)
{
	_mails.Dump(answer);
	UpdateTag(RedDotTag::Mail,
	          {std::ranges::any_of(answer.Mails(), [](const auto &mail) { return IsNew(mail); }), _mails.Timestamp});
}

void RedDotManager::OnNoteCheck(const RecordList<DBSchema::DBNote> &notes)
{
	_notes.Dump(notes);
	UpdateTag(RedDotTag::Note,
	          {std::ranges::any_of(notes, [](const auto &note) { return note && IsNew(*note); }), _notes.Timestamp});
}

// ---- The others

void RedDotManager::PollingPartyCheck()
{
	_elapse = 0;
	CheckParty(false);
}

void RedDotManager::CheckParty(bool withoutBlock)
{
	const UserManager &user = *UserManager::Instance();
	if(!user.IsPartyLeader && !user.IsPartyManager && !user.IsSoloParty)
		return UpdateTags({{RedDotTag::PartyInactiveUser, TagStatus(false)},
		                   {RedDotTag::PartyApplicant, TagStatus(false)},
		                   {RedDotTag::PartyInvite, TagStatus(false)}});
	_members.Dump(user.MemberInfos);
	const bool isAnyAway =
	    std::ranges::any_of(user.MemberInfos, [](const auto &member) { return member && !member->Character().Active(); });
	UpdateTag(RedDotTag::PartyInactiveUser, {isAnyAway, _members.Timestamp});
	NetworkManager::Instance().SendRequest(
	    OwnRequest<Protocol::ReqPartyRequestInvite>(),
	    {this, [this](const Protocol::ResPartyRequestInvite &answer) { OnPartyCheck(answer); }}, {.WithoutBlock = withoutBlock});
}

void RedDotManager::OnPartyCheck(const Protocol::ResPartyRequestInvite &answer)
{
	const UserManager &user = *UserManager::Instance();
	_partyRequests.Dump(answer);
	UpdateTags({{RedDotTag::PartyApplicant,
	             {(user.IsPartyLeader || user.IsPartyManager) && answer.RequestCount(), _partyRequests.Timestamp}},
	            {RedDotTag::PartyInvite, {answer.InviteCount() != 0, _partyRequests.Timestamp}}});
}

void RedDotManager::PollingFriendCheck()
{
	_elapse = 0;
	UserManager::Instance()->RequestFriendList();
}

/// Checks once for all lists of an answer: a second look at the same friends would find none new. Before the character is
/// selected, the friends are not known yet.
void RedDotManager::OnFriendInfoUpdate()
{
	if(UserManager::Instance()->IsCharacterSelected && !IsInvoking(&RedDotManager::OnFriendCheck))
		InvokeAfter(&RedDotManager::OnFriendCheck, 0);
}

void RedDotManager::OnFriendCheck()
{
	const UserManager &user = *UserManager::Instance();
	CharacterSetting *setting = SettingManager::Instance().CharacterData();
	const auto friends = user.FriendList();
	_friends.Dump(friends);
	if(!setting)
		return;
	const auto count = int32_t(friends.size());
	const bool isAnyDue = std::ranges::any_of(friends, [](const auto &one) {
		return one->HasFriend() && (CanSendPresent(one->Friend()) || HasPresent(one->Friend()));
	});
	UpdateTags({{RedDotTag::FriendList, {isAnyDue && count > setting->GetIntValue("friendCount"), _friends.Timestamp}},
	            {RedDotTag::FriendRequested, TagStatus(!user.FriendRequestList().empty())}});
	setting->SetValue("friendCount", count);
}

// ---- The shop and the collection book

void RedDotManager::PollingShopInfo()
{
	NetworkManager::Instance().SendRequest(OwnRequest<Protocol::ReqShopItemList>(),
	                                       {this, [this](const Protocol::ResShopItemList &answer) { OnShopCheck(answer); }});
}

void RedDotManager::OnShopCheck(const Protocol::ResShopItemList &answer)
{
	RecordList<DBSchema::DBShopItem> items;
	for(const DBSchema::DBShopItem &item : answer.ShopItems())
		items.push_back(std::make_shared<DBSchema::DBShopItem>(item));
	_shop.Dump(items);
	UpdateTag(RedDotTag::FreeShop, {HasFreeItem(answer.ShopItems()), _shop.Timestamp});
	_shopElapse = 0;
	_shopRefreshDuration = double(GetNextPoll(answer.ShopInfo()));
}

void RedDotManager::OnAlmanacCollectionUpdate()
{
	const UserManager &user = *UserManager::Instance();
	UpdateTags({{RedDotTag::CollectionSkill, TagStatus(user.HasAlmanacCollectionReward("skillItemInfo"))},
	            {RedDotTag::CollectionEquip, TagStatus(user.HasAlmanacCollectionReward("equipInfo"))},
	            {RedDotTag::CollectionRelic, TagStatus(user.HasAlmanacCollectionReward("relicInfo"))}});
}

void RedDotManager::UpdateAlmanac()
{
	const uint64_t pause = 1000ull * std::max(GameDataManager::GetConfigNumber("config.collection.update.time", 60), 0);
	if(!IsInvoking(&RedDotManager::PollingAlmanacCheck) &&
	   (!_lastUpdateAlmanacTimestamp || ElapsedMs(TavroTime::UtcNowULong(), _lastUpdateAlmanacTimestamp) > pause))
		InvokeAfter(&RedDotManager::PollingAlmanacCheck, .1f);
}

void RedDotManager::PollingAlmanacCheck()
{
	if(!UserManager::Instance()->IsCharacterSelected)
		return;
	_lastUpdateAlmanacTimestamp = TavroTime::UtcNowULong();
	UserManager::Instance()->AlmanacInfo();
}

} // namespace Tavro
