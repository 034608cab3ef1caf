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
	/// Only the members of the player's own party are known then.
	void Invalidate(const DBParty &party);
	/// Only to be looked at.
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
