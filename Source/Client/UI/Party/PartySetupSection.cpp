/*
 * Loads the party's settings into a form, follows the edits and sends the changed parts on saving.
 * Invalidate fills the controls without notifying, so that the change flags stay clear until the
 * player touches something. The edit handlers set these flags, and OnSave uses them to decide what
 * to check and put into the request. The public and private flags stand for groups of settings:
 * the first covers the way of joining, the second the password. JoinCondition links the entries of
 * the drop-down list to the protocol's values.
 */
#include "PartySetupSection.h"

#include "Client/UI/Party/PartyDetailPopup.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Social/SocialHelper.h"
#include "Rules/Parties.h"
#include "Utils/PlatformLog.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(PartySetupSection, Component, PartyName, PartyDescription, Password, PublicParty, PrivateParty, NeedAccept,
         PublicCondition, PublicSelect, PublicCover, PrivateSelect, PrivateCover, SaveButton, OnSave, OnPublicParty,
         OnPrivateParty, OnNeedAccept, OnAcceptAutoEdit, NameEdit, DescEdit, PasswordChanged)

static constexpr std::array JoinConditions = {PPATA_CombatPower30, PPATA_SameChapter, PPATA_Anybody};

void JoinCondition::Offer(const Ref<DropDown> &list, std::string_view chosen)
{
	if(!list)
		return;
	// These texts must keep the order of JoinConditions, because Chosen turns the list's index
	// straight back into a condition.
	list->SetTexts({Lang("lang.party.joincondition.combatpower", 30), Lang("lang.party.joincondition.chapter"),
	                Lang("lang.party.joincondition.everyone")});
	// The search leaves out the last entry, so a failed search ends on it: PPATA_SameChapter gives
	// index 1, and an unknown name gives 2, which is PPATA_Anybody.
	const auto found = std::find_if(JoinConditions.begin(), JoinConditions.end() - 1,
	                                [=](auto condition) { return PartyPublicAcceptAutoType_Name(condition) == chosen; });
	list->SetValueWithoutNotify(int(found - JoinConditions.begin()));
}

PartyPublicAcceptAutoType JoinCondition::Chosen(const Ref<DropDown> &list)
{
	// The cast turns a negative index into a huge number, so one comparison rejects both -1 and 3.
	// These, like a missing list, mean anybody.
	return list && size_t(list->Value()) < JoinConditions.size() ? JoinConditions[list->Value()] : PPATA_Anybody;
}

// With a notification, filling the form would run the edit handlers and mark settings as changed.
static void Put(const Ref<TextInput> &line, const std::string &text)
{
	line.If([&](TextInput &present) { present.SetTextWithoutNotify(text); });
}

static void Put(const Ref<Toggle> &toggle, bool on)
{
	toggle.If([=](Toggle &present) { present.SetIsOnWithoutNotify(on); });
}

/// Reverts an edit that makes the text too long, and returns false then.
static bool KeepWithin(const Ref<TextInput> &line, int longest, std::string &accepted)
{
	// An overlong text is refused just when it has also grown. With a limit of 12 and a stored
	// text of 15 letters, cutting it to 14 passes, so the player can shorten it step by step.
	if(MultiByteStringLength(line->Text()) > longest && line->Text().size() > accepted.size()) {
		Put(line, accepted);
		return false;
	}
	accepted = line->Text();
	return true;
}

static bool IsBetween(const std::string &text, int shortest, int longest)
{
	const int length = MultiByteStringLength(text);
	return length >= shortest && length <= longest;
}

void PartySetupSection::Invalidate(Callback<> callback)
{
	const UserManager &user = *UserManager::Instance();
	_callback = std::move(callback);
	if(!user.Party)
		return TavroLog::LogError("Fail to get Party Info");
	const DBParty &party = *user.Party;
	// Abandoned edits are no longer in the form, and must not be sent with the next change.
	_nameChanged = _descChanged = _publicChanged = _privateChanged = false;
	// The stored text becomes the one that KeepWithin falls back to if the first edit is refused.
	Put(PartyName, _prevName = GetName(party));
	Put(PartyDescription, _prevDesc = GetDesc(party));
	const bool isPublic = party.ExposeType() != "PET_Private";
	Select(isPublic);
	// A public party starts with an empty field, so making it private requires typing a password
	// before OnSave accepts it.
	Put(Password, isPublic ? "" : party.PrivatePassword());
	Put(NeedAccept, party.AcceptType() == "PPAT_Manual");
	JoinCondition::Offer(PublicCondition, party.AcceptAutoType());
	// Must come after NeedAccept is set, because its state decides whether the condition list is
	// usable.
	AllowChanges(user.IsPartyLeader);
}

void PartySetupSection::Select(bool isPublic)
{
	Put(PublicParty, isPublic);
	Put(PrivateParty, !isPublic);
	SetActive(PublicSelect, isPublic);
	SetActive(PublicCover, !isPublic);
	SetActive(PrivateSelect, !isPublic);
	SetActive(PrivateCover, isPublic);
}

void PartySetupSection::AllowChanges(bool allow)
{
	for(const auto &control : std::initializer_list<Ref<Selectable>>{PartyName, PartyDescription, Password, PublicParty,
	                                                                 PrivateParty, NeedAccept, SaveButton})
		SetInteractable(control, allow);
	// Automatic conditions have no use while the captain approves each request by hand.
	SetInteractable(PublicCondition, allow && !(NeedAccept && NeedAccept->IsOn()));
}

void PartySetupSection::OnPublicParty(bool set)
{
	// The toggle that is switched off reports too; just the one switched on changes the form.
	if(!set)
		return;
	Select(true);
	_publicChanged = true;
	_privateChanged = false;
}

void PartySetupSection::OnPrivateParty(bool set)
{
	if(!set)
		return;
	Select(false);
	_publicChanged = false;
	_privateChanged = true;
}

void PartySetupSection::OnNeedAccept(bool set)
{
	_publicChanged = true;
	SetInteractable(PublicCondition, !set);
}

void PartySetupSection::NameEdit()
{
	// The operator keeps the flag from an earlier accepted edit when this one is refused.
	_nameChanged |= KeepWithin(PartyName, LongestPartyName, _prevName);
}

void PartySetupSection::DescEdit()
{
	_descChanged |= KeepWithin(PartyDescription, LongestPartyDesc, _prevDesc);
}

void PartySetupSection::OnSave()
{
	if(!_nameChanged && !_descChanged && !_publicChanged && !_privateChanged)
		return;
	auto request = OwnRequest<Protocol::ReqPartyEdit>();
	if(_nameChanged) {
		// _prevName holds the last accepted text, which is what the field shows. The lower limit
		// is checked here and not during typing, where a text may be short for a while; the upper
		// one still matters for a stored text that was too long.
		if(!IsBetween(_prevName, ShortestPartyName, LongestPartyName))
			return Toast("lang.toast.party.name.save.fail");
		request.SetName(_prevName);
	}
	if(_descChanged) {
		if(!IsBetween(_prevDesc, ShortestPartyDesc, LongestPartyDesc))
			return Toast("lang.toast.party.desc.save.fail");
		request.SetDesc(_prevDesc);
	}
	// These three settings travel together, even if one of them was touched.
	if(_publicChanged) {
		request.set_exposetype(PET_Public);
		request.set_accepttype(NeedAccept && NeedAccept->IsOn() ? PPAT_Manual : PPAT_Auto);
		request.set_acceptautotype(JoinCondition::Chosen(PublicCondition));
	}
	if(_privateChanged) {
		// Leaving here, as with the failed checks above, sends nothing and keeps the flags, so the
		// player can correct the form and save again.
		if(!Password || Password->Text().empty())
			return Toast("lang.party.desc.password");
		if(!PartyPasswordPopup::CheckLength(Password->Text()))
			return;
		request.set_exposetype(PET_Private);
		request.SetPrivatePassword(Password->Text());
	}
	WritePlatformLog(LogChannel::Info, "ReqPartyEdit : " + request.CharacterId());
	_errand.Send(request, [this](const auto &) {
		Toast("lang.toast.party.partysetting.save");
		_callback();
	});
}

} // namespace Tavro
