#pragma once

#include "Client/UI/Party/PartyInfoElem.h"
#include "Client/UI/Party/PartyMemberCard.h"
#include "Client/UI/Screens/Rows.h"
#include "Engine/UI/TextInput.h"

namespace Tavro {

/// Somebody else's party with its members, and the way in.
class PartyDetailPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(const Protocol::PartySuggest &suggest);
	/// Lists members only for the player's own party: the record alone doesn't hold them.
	void Invalidate(const DBParty &party);
	/// Shows a ranked party, without the buttons to join it.
	void Invalidate(const Protocol::RankerParty &rankerParty);
	void OnApply();
	void PasswordOk(const std::string &password);
	void OnCancel() { Close(); }

	Ref<PartyInfoElem> CurrentParty;
	Ref<Object> Content, ButtonSection;
	Ref<PartyMemberCard> MemberInfo;
	Ref<TavroButton> ApplyButton;

private:
	void ShowMembers(const DBParty &party, const google::protobuf::RepeatedPtrField<DBCharacter> &members);
	void AllowApply();

	Record<DBParty> _party;
	Rows<PartyMemberCard> _members;
	Errand _errand;
};

/// Asks for a private party's password; the server checks it.
class PartyPasswordPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(Callback<const std::string &> callback) { _callback = std::move(callback); }
	void OnOk();
	/// Tells the player when it is too short or too long.
	static bool CheckLength(const std::string &password);

	Ref<TextInput> Password;

private:
	Callback<const std::string &> _callback;
};

} // namespace Tavro
