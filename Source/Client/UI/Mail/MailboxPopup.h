#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class MailBoxSystem;
class MailBoxUser;

/// Letters from the game, and notes from other players.
class MailboxPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	void Invalidate() override { OnSystemMail(true); }
	void OnSystemMail(bool set);
	void OnUserMail(bool set);
	void OnInfoButton();

	Ref<MailBoxSystem> SystemMail;
	Ref<MailBoxUser> UserMail;
};

} // namespace Tavro
