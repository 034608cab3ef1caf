#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Rows.h"
#include "Client/UI/Widgets/Text/RemainTime.h"
#include "Engine/UI/RecyclingList.h"

namespace Tavro {

/// Called for a mail that was read, claimed or deleted.
using OnMailChanged = Callback<const DBMail &>;

/// One letter of the list.
class MailBoxElem : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(const DBMail &mail, OnMailChanged callback);
	void OnClick();

	Ref<Object> MailSealed, MailUnsealed, Cover, Content;
	Ref<TavroText> Title;
	Ref<Tavro::RemainTime> RemainTime;
	Ref<RewardSlot> Prefab;

private:
	DBMail _mail;
	Rows<RewardSlot> _rewardItems;
	OnMailChanged _callback;
};

/// The mailbox's page of letters from the game. The player's state keeps none of them: they are asked for each time.
class MailBoxSystem : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;
	void OnDisable() override;

	/// Requests the list again.
	void Invalidate(RequestOptions options = {});
	void MailUpdated(const DBMail &mail);
	void OnReceiveAll();
	void OnDeleteAll();
	void OnReceiveAllDisabled();
	void OnDeleteAllDisabled();

	Ref<Object> NoMainMessage;
	Ref<RecyclingList> ScrollList;
	Ref<TavroButton> ReceiveAll, DeleteAll;

private:
	void WatchTime();
	void ShowMails();

	/// When to ask for the list again, in epoch milliseconds; 0 until it was first asked for.
	uint64_t _renewal = 0;
	google::protobuf::RepeatedPtrField<DBMail> _mails;
	Errand _errand;
};

/// A letter, opened.
class MailDetailPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// From now on it counts as read.
	void Invalidate(const DBMail &mail, OnMailChanged callback);
	void OnReceiveButton();
	void OnDeleteButton();

	Ref<TavroText> Sender, ReceiveTime, Message;
	Ref<RemainTime> ExpireTime;
	Ref<Object> Content, Attachments;
	Ref<RewardSlot> Prefab;
	Ref<TavroButton> ReceiveButton, DeleteButton;

private:
	void UpdateMail(const DBMail &mail);

	DBMail _mail;
	Rows<RewardSlot> _rewardItems;
	OnMailChanged _callback;
	Errand _errand;
};

} // namespace Tavro
