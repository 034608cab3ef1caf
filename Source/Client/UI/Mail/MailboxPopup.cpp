#include "MailboxPopup.h"

#include "Client/UI/Mail/MailBoxSystem.h"
#include "Client/UI/Mail/MailBoxUser.h"
#include "Client/UI/Screens/Popups.h"

namespace Tavro {

DESCRIBE(MailboxPopup, TavroPopup, SystemMail, UserMail, OnSystemMail, OnUserMail, OnInfoButton)

void MailboxPopup::OnSystemMail(bool set)
{
	if(!set)
		return;
	SetTitleText(TextDataManager::GetText("lang.mail.mailbox", "우편함"));
	SetActive(UserMail, false);
	SetActive(SystemMail, true);
	Fill(SystemMail);
}

void MailboxPopup::OnUserMail(bool set)
{
	if(!set)
		return;
	SetTitleText(TextDataManager::GetText("lang.mail.private.mail", "쪽지"));
	SetActive(SystemMail, false);
	SetActive(UserMail, true);
	Fill(UserMail);
}

void MailboxPopup::OnInfoButton()
{
	const bool showsLetters = SystemMail && SystemMail->Owner().IsActiveSelf();
	ShowHelp(showsLetters ? Key("lang.mailbox.desc.system.info") : Key("lang.mailbox.desc.message.info"));
}

} // namespace Tavro
