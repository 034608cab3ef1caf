/*
 * Visits everything that involves other players: the hero's own party, foreign parties, the chat,
 * friends and letters. The other side is played by the server's neighbours, whom Arrive moves in,
 * and some steps depend on their answers or on the exact words they use. Each visit arrives anew
 * and shares nothing with the others.
 */
#include "Players/Visits/Town.h"

#include "Client/Game/User/UserManager/UserManager.h"

namespace Tavro {

VISIT(OwnParty)
{
	player.Arrive();
	player.Tap("PartyButton");
	player.Look("alone");
	player.Tap("InviteElem");
	player.Look("recruits", 1);
	// One invitation here and one accepted applicant below make three members together with the
	// hero.
	player.Tap("InviteButton");
	player.Tap("ApplicantTab");
	player.Look("applicants", 2.5f);
	player.Tap("AcceptButton", 1);
	// Waits for the client's own list of members, since accepting takes effect only when the
	// answer has come.
	player.WaitUntil("a party of three", [] { return UserManager::Instance()->MemberInfos.size() == 3; });
	player.PressBackKey();
	player.Look("three", 2.5f);
	player.Tap("MemberInfo", 1);
	player.Look("menu");
	player.Tap("ManagerButton");
	player.Tap("BtnDualYes");
	player.Tap("Progress");
	player.Look("activity", 2.5f);
	player.PressBackKey();
	player.Tap("SetupTab");
	player.Look("settings");
}

VISIT(OtherParties)
{
	player.Arrive();
	player.Tap("PartyButton");
	player.Tap("InvitationButton");
	player.Look("invitations");
	player.PressBackKey();
	player.Tap("PartyListTab");
	player.Look("list");
	// Found by its words, so the server must have a party of this name in the list. It asks for
	// the password that is typed below.
	player.TapWords("Night Shift");
	player.Look("details");
	player.Tap("ApplyButton");
	player.Write("Password", "moth");
	player.Look("password");
	player.Tap("OkButton");
	player.Look("together", 6);
}

VISIT(Chat)
{
	player.Arrive();
	player.Write("ChatInput", "Good evening, everybody!");
	player.Tap("SendButton");
	player.Look("in-the-fight", 3);
	player.Tap("ExpandToggleButton");
	player.Look("large");
	// The line must match what a neighbour says in the chat; a changed text there breaks this
	// step.
	player.TapWords("Anybody need a rogue? I bring my own bandages.");
	player.Look("menu");
	player.Tap("BlockButton");
	player.Tap("BtnDualYes");
	player.Run(2.5f);
	player.TapAt({900, 1500});
	player.Tap("ChannelsButton");
	player.Look("channels");
	player.Tap("BlockListButton");
	player.Look("blocked");
	player.ClosePopups();
	// The chat is opened a second time from the town, where it has a button of its own instead of
	// the input line used above.
	GoHome(player);
	player.Tap("ChatButton");
	player.Tap("ExpandToggleButton");
	player.Look("at-home");
}

VISIT(Friends)
{
	player.Arrive();
	EnterFacility(player, "FriendButton");
	player.Look("friends");
	player.Tap("RequestTab");
	player.Look("requests");
	player.Tap("SearchTab");
	player.Look("search");
	player.Tap("ListTab");
	player.Tap("Face", 1);
	player.Look("profile", 1);
	player.Tap("CombatSettingTab");
	player.Look("skills");
	player.Tap("PartyTab");
	player.Look("party");
}

VISIT(Mailbox)
{
	player.Arrive();
	EnterFacility(player, "MailBoxButton");
	player.Tap("Letter", 2);
	player.Run(.5f);
	player.PressBackKey();
	player.Look("letters");
	player.Tap("Letter");
	player.Look("letter");
	player.PressBackKey();
	player.Tap("NotesTab");
	player.Look("notes");
	// Picks the conversation by the other person's name, so that the order of the notes does not
	// matter.
	player.TapWords("Maren");
	player.Write("TextInput", "Thank you! I will think about it on the way.");
	player.Tap("SendButton");
	player.Look("conversation");
	player.PressBackKey();
	player.Tap("NewNoteButton");
	player.Look("to-whom");
	player.PressBackKey();
	player.Tap("DeleteNote");
	player.Tap("ButtonSection");
	player.Look("delete");
}

} // namespace Tavro
