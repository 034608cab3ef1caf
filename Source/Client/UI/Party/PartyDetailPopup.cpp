/*
 * Shows a party with its members and sends the player's wish to join it. The overloads of
 * Invalidate fill the head, decide whether the apply button shows and let ShowMembers keep a copy
 * of the party, which the later requests read. OnApply then takes one of three ways by the party's
 * entry rule: it asks for a password first, joins directly, or sends a request to be let in. The
 * first two meet in PasswordOk.
 */
#include "PartyDetailPopup.h"

#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Social/SocialHelper.h"
#include "Rules/Parties.h"
#include "Utils/Utf8.h"

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(PartyDetailPopup, TavroPopup, CurrentParty, Content, ButtonSection, MemberInfo, ApplyButton, OnApply, OnCancel)
DESCRIBE(PartyPasswordPopup, TavroPopup, Password, OnOk)

/// In seconds.
static constexpr float ApplyPause = 2;

void PartyDetailPopup::Invalidate(const PartySuggest &suggest)
{
	Fill(CurrentParty, suggest);
	// A suggested party shows the button with one to three members. An empty list or a fourth
	// member hides it.
	SetActive(ApplyButton, !suggest.Members().empty() && suggest.Members().size() < 4);
	ShowMembers(suggest.Party(), suggest.Members());
}

void PartyDetailPopup::Invalidate(const DBParty &party)
{
	const UserManager &user = *UserManager::Instance();
	Fill(CurrentParty, party);
	SetActive(ApplyButton, user.IsSoloParty);
	// Must come before the Rebuild below, whose cards read the _party that is set here.
	ShowMembers(party, {});
	if(user.IsMyParty(party.Dbid()))
		_members.Rebuild(
		    MemberInfo, user.MemberInfos,
		    [this](PartyMemberCard &card, const auto &member) { card.Invalidate(_party, member, {}, _members.size() == 1); },
		    Content);
}

void PartyDetailPopup::Invalidate(const RankerParty &rankerParty)
{
	Fill(CurrentParty, rankerParty.Party());
	SetActive(ApplyButton, UserManager::Instance()->IsSoloParty);
	ShowMembers(rankerParty.Party(), rankerParty.Members());
	SetActive(ButtonSection, false);
}

void PartyDetailPopup::ShowMembers(const DBParty &party, const google::protobuf::RepeatedPtrField<DBCharacter> &members)
{
	_party = std::make_shared<DBParty>(party);
	_members.Rebuild(
	    MemberInfo, members,
	    [this](PartyMemberCard &card, const DBCharacter &member) { card.Invalidate(_party, member, {}, _members.size() == 1); },
	    Content);
}

void PartyDetailPopup::OnApply()
{
	if(!_party)
		return;
	const PartyEntry entry = GetEntry(*_party);
	if(entry == PartyEntry::Password) {
		PopUp<PartyPasswordPopup>(Callback<const std::string &>(this, [this](const std::string &word) { PasswordOk(word); }));
		return;
	}
	// The button comes back after ApplyPause, whether or not an answer has arrived, so quick taps
	// don't send several requests. The password way returns above and leaves the button usable.
	SetInteractable(ApplyButton, false);
	InvokeAfter(&PartyDetailPopup::AllowApply, ApplyPause);
	if(entry == PartyEntry::Free)
		return PasswordOk("");
	auto request = OwnRequest<ReqPartyJoinRequest>();
	request.SetPartyId(_party->Dbid());
	_errand.Send(request, [](const auto &) {
		Toast("lang.toast.party.join.request");
		UserManager::Instance()->SendAnalyticEvent(AnalyticEvent::PartyJoin);
	});
}

void PartyDetailPopup::AllowApply()
{
	SetInteractable(ApplyButton, true);
}

void PartyDetailPopup::PasswordOk(const std::string &password)
{
	// Reads _party without a check: OnApply, which leads here, has already returned if there was
	// none.
	auto request = OwnRequest<ReqPartyJoin>();
	request.SetPartyId(_party->Dbid());
	request.SetPassword(password);
	_errand.Send(request, [](const auto &) { UserManager::Instance()->SendAnalyticEvent(AnalyticEvent::PartyJoin); });
}

bool PartyPasswordPopup::CheckLength(const std::string &password)
{
	if(IsPassword(password))
		return true;
	// Runs only for a password that IsPassword refused. The length counts in UTF-16 units: a
	// refused "abc" has 3 and gets the first message, a refused word of 4 or more gets the second.
	Toast(ToUtf16(password).size() < 4 ? Key("lang.party.desc.password.condition4") : Key("lang.party.desc.password.condition8"));
	return false;
}

void PartyPasswordPopup::OnOk()
{
	if(!Password || !CheckLength(Password->Text()))
		return;
	// The callback leaves the popup before it runs. The join request goes out through the detail
	// popup's errand, so closing this popup doesn't take the request's owner away.
	std::exchange(_callback, {})(Password->Text());
	Close();
}

} // namespace Tavro
