#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

/// What the player can do with a member of a party, beside that member's card.
class ContextMenuPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnDestroy() override { _closeCallback(); }

	using TavroPopup::Invalidate;
	/// `leader`: the player leads that party. `callback` runs when the party has changed, `closeCallback` when the menu is gone.
	void Invalidate(Vec3 pickPosition, const DBParty &party, Record<Protocol::MemberInfo> member, bool leader,
	                Callback<> callback, Callback<> closeCallback);

	void OnButtonInfo();
	void OnButtonNote();
	void OnButtonLeader();
	void OnButtonManager();
	void OnButtonRedrawManager();
	void OnExile();

	Ref<Object> Frame, InfoButton, NoteButton, LeaderButton, ManagerButton, RedrawManagerButton, ExileButton;

private:
	/// As near as the screen allows.
	void MoveTo(Vec2 point);
	/// Asks the player, then the server; both texts may name the member.
	template <class Request> void Ask(Key question, const Request &request, Key success);
	const DBCharacter &Character() const;

	Record<Protocol::MemberInfo> _memberInfo;
	Callback<> _callback, _closeCallback;
	Errand _errand;
};

} // namespace Tavro
