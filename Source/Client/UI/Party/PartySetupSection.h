#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Engine/UI/DropDown.h"
#include "Engine/UI/TextInput.h"

namespace Tavro {

/// What a party may ask of those who join it, as the choices of a list.
namespace JoinCondition {
/// Fills the list. An unknown `chosen` selects the last choice: everybody.
void Offer(const Ref<DropDown> &list, std::string_view chosen = {});
GameData::PartyPublicAcceptAutoType Chosen(const Ref<DropDown> &list);
} // namespace JoinCondition

/// What a party is called and who may join. All members see it; the captain changes it, and only what was changed is sent.
class PartySetupSection : public Component {
public:
	void Describe(Description &d) override;

	/// `callback` runs after saving.
	void Invalidate(Callback<> callback);
	void OnSave();

	void OnPublicParty(bool set);
	void OnPrivateParty(bool set);
	void OnNeedAccept(bool set);
	void OnAcceptAutoEdit() { _publicChanged = true; }
	void NameEdit();
	void DescEdit();
	void PasswordChanged() { _privateChanged = true; }

	Ref<TextInput> PartyName, PartyDescription, Password;
	Ref<Toggle> PublicParty, PrivateParty, NeedAccept;
	Ref<DropDown> PublicCondition;
	Ref<Object> PublicSelect, PublicCover, PrivateSelect, PrivateCover;
	Ref<TavroButton> SaveButton;

private:
	void Select(bool isPublic);
	void AllowChanges(bool allow);

	/// The texts of the two fields before the last keystroke.
	std::string _prevName, _prevDesc;
	bool _nameChanged = false, _descChanged = false, _publicChanged = false, _privateChanged = false;
	Callback<> _callback;
	Errand _errand;
};

} // namespace Tavro
