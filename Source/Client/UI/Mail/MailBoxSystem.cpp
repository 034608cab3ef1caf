#include "MailBoxSystem.h"

#include "Client/Managers/RedDotManager.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Social/SocialHelper.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroTime.h"

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(MailBoxElem, Component, MailSealed, MailUnsealed, Cover, Content, Title, RemainTime, Prefab, OnClick)
DESCRIBE(MailBoxSystem, Component, NoMainMessage, ScrollList, ReceiveAll, DeleteAll, OnReceiveAll, OnDeleteAll,
         OnReceiveAllDisabled, OnDeleteAllDisabled)
DESCRIBE(MailDetailPopup, TavroPopup, Sender, ReceiveTime, Message, ExpireTime, Content, Attachments, Prefab, ReceiveButton,
         DeleteButton, OnReceiveButton, OnDeleteButton)

/// Mails with paid goods never expire.
static uint64_t ExpiryOf(const DBMail &mail)
{
	return mail.IsProductMail() ? 0 : mail.DeleteTimestamp();
}

static void ShowAttachments(const DBMail &mail, Rows<RewardSlot> &slots, const Ref<RewardSlot> &prefab, const Ref<Object> &parent)
{
	const auto fill = [&mail](RewardSlot &slot, const GameData::MailRewardType &reward) {
		slot.Invalidate(&reward, mail.Reward());
		slot.SetCheck(mail.Reward());
	};
	slots.Rebuild(prefab, mail.RewardItems(), fill, parent);
}

// ---- The list

void MailBoxElem::Invalidate(const DBMail &mail, OnMailChanged callback)
{
	_mail = mail;
	_callback = std::move(callback);
	SetText(Title, mail.Title());
	SetActive(MailSealed, !mail.Read());
	SetActive(MailUnsealed, mail.Read());
	SetActive(Cover, IsDone(mail));
	Fill(RemainTime, ExpiryOf(mail));
	ShowAttachments(mail, _rewardItems, Prefab, Content);
}

void MailBoxElem::OnClick()
{
	// Changes are reported to the list, not to this row, which may show another mail by then.
	PopUp<MailDetailPopup>(_mail, _callback);
}

void MailBoxSystem::OnCreate()
{
	if(!ScrollList)
		return;
	ScrollList->FillRow = {this, [this](int index, Object &row) {
		                       if(index >= _mails.size())
			                       return TavroLog::LogError("[MailBox Fill] Invalid index {0}", index);
		                       const auto elem = row.Get<MailBoxElem>();
		                       if(!elem)
			                       return TavroLog::LogError("[MailBox Fill] Invalid gameobject {0}", row.Name);
		                       elem->Invalidate(_mails[index], {this, [this](const DBMail &mail) { MailUpdated(mail); }});
	                       }};
}

void MailBoxSystem::OnEnable()
{
	InvokeRepeating(&MailBoxSystem::WatchTime, 1, 1);
}

void MailBoxSystem::OnDisable()
{
	CancelInvoke(&MailBoxSystem::WatchTime);
}

void MailBoxSystem::WatchTime()
{
	// A second later, since the server's clock may differ a little.
	if(_renewal && _renewal + 1'000 < TavroTime::UtcNowULong())
		Invalidate({.WithoutMessage = true});
}

/// A letter may expire while the list is open, and a new day brings others.
static uint64_t GetRenewal(const google::protobuf::RepeatedPtrField<DBMail> &mails)
{
	constexpr uint64_t day = 24 * 3600 * 1000;
	const uint64_t now = TavroTime::UtcNowULong();
	uint64_t renewal = (now / day + 1) * day;
	for(const DBMail &mail : mails)
		if(const uint64_t expiry = ExpiryOf(mail); expiry > now)
			renewal = std::min(renewal, expiry);
	return renewal;
}

void MailBoxSystem::Invalidate(RequestOptions options)
{
	// Without an answer, the list is asked for again in ten minutes.
	_renewal = TavroTime::UtcNowULong() + 600'000;
	if(!options.WithoutMessage)
		SetActive(NoMainMessage, false);
	_errand.Send(
	    OwnRequest<ReqMailList>(),
	    [this](const ResMailList &answer) {
		    _mails.Clear();
		    for(const DBMail &mail : answer.Mails())
			    if(!mail.Delete())
				    *_mails.Add() = mail;
		    _renewal = GetRenewal(_mails);
		    ShowMails();
	    },
	    LogFailure("Invalid ResMailList response"), std::move(options));
}

void MailBoxSystem::ShowMails()
{
	SetInteractable(ReceiveAll, std::ranges::any_of(_mails, [](const DBMail &mail) { return HasReward(mail); }));
	SetInteractable(DeleteAll, std::ranges::any_of(_mails, [](const DBMail &mail) { return IsDone(mail); }));
	SetActive(NoMainMessage, _mails.empty());
	ScrollList.If([this](RecyclingList &list) { list.Show(_mails.size()); });
	ResMailList shown;
	*shown.MutableMails() = _mails;
	RedDotManager::Instance()->OnMailCheck(shown);
}

void MailBoxSystem::MailUpdated(const DBMail &mail)
{
	const auto held = std::ranges::find(_mails, mail.Dbid(), &DBMail::Dbid);
	if(held == _mails.end() || mail.Delete() || HasProc(mail, "delete"))
		return Invalidate();
	*held = mail;
	ShowMails();
}

void MailBoxSystem::OnReceiveAll()
{
	auto request = OwnRequest<ReqMailReward>();
	request.SetRewardAll(true);
	_errand.Send(
	    request,
	    [this](const ResMailReward &answer) {
		    ShowAcquired(answer);
		    Invalidate();
	    },
	    LogFailure("Invalid Packet"));
}

void MailBoxSystem::OnDeleteAll()
{
	auto request = OwnRequest<ReqMailDelete>();
	request.SetDeleteAll(true);
	_errand.Send(
	    request,
	    [this](const auto &) {
		    Toast("lang.character.delete.read.mail.all.success");
		    Invalidate();
	    },
	    LogFailure("Invalid Packet"));
}

void MailBoxSystem::OnReceiveAllDisabled()
{
	Toast("lang.toast.mail.get.none");
}

void MailBoxSystem::OnDeleteAllDisabled()
{
	Toast("lang.toast.mail.delete.none");
}

// ---- One letter

static std::string WithLineBreaks(std::string text)
{
	for(size_t at = 0; (at = text.find("\\n", at)) != text.npos;)
		text.replace(at, 2, "\n");
	return text;
}

/// Formatted in the player's local time; empty for 0.
static std::string ReceiveTimeText(uint64_t timestamp)
{
	const DateTime then = DeviceClock::ToLocal(TavroTime::ToDateTime(timestamp));
	return timestamp ? Lang("lang.mail.receive.date", then.ToString("yyyy-MM-dd HH:mm:ss")) : "";
}

void MailDetailPopup::Invalidate(const DBMail &mail, OnMailChanged callback)
{
	_callback = std::move(callback);
	UpdateMail(mail);
	if(mail.Read())
		return;
	auto request = OwnRequest<ReqMailRead>();
	request.SetMailId(mail.Dbid());
	_errand.Send(
	    request,
	    [this](const ResMailRead &answer) {
		    if(answer.HasMail())
			    UpdateMail(answer.Mail());
		    _callback(answer.Mail());
	    },
	    LogFailure("Invalid Packet"));
}

void MailDetailPopup::UpdateMail(const DBMail &mail)
{
	_mail = mail;
	SetTitleText(mail.Title());
	SetLang(Sender, "lang.mail.sender", mail.Sender());
	SetText(Message, WithLineBreaks(mail.Message()));
	SetText(ReceiveTime, ReceiveTimeText(mail.ReceiveTimestamp()));
	Fill(ExpireTime, ExpiryOf(mail));
	SetActive(ReceiveButton, HasReward(mail));
	SetActive(DeleteButton, !HasReward(mail));
	SetActive(Attachments, !mail.RewardItems().empty());
	ShowAttachments(mail, _rewardItems, Prefab, Content);
}

void MailDetailPopup::OnReceiveButton()
{
	auto request = OwnRequest<ReqMailReward>();
	request.SetMailId(_mail.Dbid());
	_errand.Send(
	    request,
	    [this](const ResMailReward &answer) {
		    // Without a letter in the answer the list is asked for anew.
		    if(!answer.Mails().empty())
			    UpdateMail(answer.Mails()[0]);
		    _callback(answer.Mails().empty() ? DBMail() : _mail);
		    Gains gains(answer);
		    gains.TitleKey = "lang.popup.receive.item";
		    ShowAcquired(gains);
	    },
	    LogFailure("Invalid Packet"));
}

void MailDetailPopup::OnDeleteButton()
{
	auto request = OwnRequest<ReqMailDelete>();
	request.SetMailId(_mail.Dbid());
	_errand.Send(
	    request,
	    [this](const ResMailDelete &answer) {
		    _callback(answer.Mails().empty() ? DBMail() : answer.Mails()[0]);
		    Toast("lang.character.delete.mail.success");
		    Close();
	    },
	    LogFailure("Invalid Packet"));
}

} // namespace Tavro
