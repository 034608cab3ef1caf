/*
 * Fills the rows of the friends' lists and turns their buttons into actions. UpdateData tags each
 * row with the type of its list, and UpdateContent goes by that tag to choose what a reused cell
 * shows. Answers to a request go to the page through the shared OnCellAction, while notes and new
 * friend requests are sent from the cell itself. The shared set Asked keeps the button disabled
 * for people who were already asked from this list.
 */
#include "FriendScrollView.h"

#include "Client/Managers/UIManager.h"
#include "Client/UI/Social/SocialHelper.h"

namespace Tavro {

DESCRIBE(FriendListCell, Component, Portrait, Name, CombatPoint, PartyName, SentGift, ReceivedGift, Online, AdventureProgress,
         PresentButton, NoteButton, AcceptButton, RejectButton, ButtonColumn, OnClickPresentButton, OnClickNoteButton,
         OnClickAcceptButton, OnClickDisabledAcceptButton, OnClickRejectButton)
DESCRIBE(FriendScrollView, RecyclingList)

const std::string &FriendData::CharacterId() const
{
	// The default instance lives as long as the program, so the returned reference stays valid
	// even for a row without FriendInfo.
	return (FriendInfo ? FriendInfo->Character() : DBCharacter::default_instance()).Dbid();
}

void FriendListCell::UpdateContent(const FriendData &data)
{
	// Kept as a member because the click handlers run later and read the row from here.
	_friendData = data;
	// FriendInfo must be set here. UpdateData sees to that by leaving out infos that are null or
	// have no character.
	const Protocol::FriendInfo &info = *data.FriendInfo;
	const DBCharacter &character = info.Character();
	// The cell is reused, and both are hidden for characters that the data doesn't know.
	SetActive(Portrait, true);
	AdventureProgress.If([](PartyAdventureProgress &progress) { SetActive(progress.Progress, true); });
	Fill(Portrait, &character);
	SetText(Name, character.Nickname());
	SetText(CombatPoint, std::to_string(character.CombatPoint()));
	Fill(AdventureProgress, info.MaxChapterUid(), info.MaxDungeonUid(), info.MaxStageUid());
	SetText(PartyName, "");
	Fill(Online, character);

	const bool isFriend = data.FriendDataType == FriendDataType::List;
	const bool isRequest = data.FriendDataType == FriendDataType::Request;
	SetActive(PresentButton, false);
	SetActive(NoteButton, isFriend);
	SetActive(SentGift, isFriend);
	SetActive(ReceivedGift, isFriend && GotPresent(info.Friend()));
	// Requests and search results share this button; OnClickAcceptButton tells them apart by the
	// row's type.
	SetActive(AcceptButton, !isFriend);
	SetActive(RejectButton, isRequest);
	// Only a request has two buttons, accept and reject, and gets the wider column. A friend shows
	// just the note button and a search result just the accept button.
	ButtonColumn.If([=](Object &column) { column.Width = isRequest ? 280.f : 160.f; });
	SetInteractable(AcceptButton, !IsOwn() && !Shared->Asked.contains(character.Dbid()));
	if(isFriend)
		ShowGifts(info.Friend());
}

void FriendListCell::ShowGifts(const DBFriend &record)
{
	SetSprite(SentGift, CanSendPresent(record) ? "icon_friendGiftSend" : "icon_friendGiftInactive");
	SetSprite(ReceivedGift, HasPresent(record) ? "icon_friendGiftReceive" : "icon_friendGiftInactive");
}

bool FriendListCell::IsOwn() const
{
	const auto me = UserManager::Instance()->CurrentCharacter();
	const DBCharacter &other = _friendData.FriendInfo->Character();
	// Comparing the account as well catches the player's other characters. Without a current
	// character nobody counts as own.
	return me && (me->Dbid() == other.Dbid() || me->UserId() == other.UserId());
}

void FriendListCell::OnClickNoteButton()
{
	UIManager::Instance()->ShowNoteWritePopup(_friendData.CharacterId());
}

void FriendListCell::OnClickAcceptButton()
{
	if(_friendData.FriendDataType == FriendDataType::Search)
		RequestFriendRequest();
	else
		Act(FriendActionType::AcceptFriendRequest);
}

void FriendListCell::RequestFriendRequest()
{
	// The id is copied now because the cell may show another person when the answer comes; reading
	// _friendData then could put the wrong one into Asked.
	const auto remember = [this, id = _friendData.CharacterId()](const auto &) {
		Shared->Asked.insert(id);
		List->Refresh();
	};
	if(const auto reply = _request.Begin<Protocol::ResFriendRequest>(remember))
		UserManager::Instance()->RequestFriendRequest(_friendData.CharacterId(), *reply);
}

void FriendListCell::OnClickDisabledAcceptButton()
{
	// In a search the button is disabled either for an own character or for somebody already
	// asked, so whatever is not own must be the latter.
	if(_friendData.FriendDataType == FriendDataType::Search)
		Toast(IsOwn() ? Key("lang.toast.friend.request.self") : Key("lang.toast.friend.request.already"));
}

void FriendScrollView::UpdateData(const RecordList<Protocol::FriendInfo> &infos, FriendDataType type)
{
	std::vector<FriendData> rows;
	// The index is the number of rows kept so far, so infos that are left out make no gaps: if the
	// second of three has no character, the others get 0 and 1.
	for(const auto &info : infos)
		if(info && info->HasCharacter())
			rows.push_back({int(rows.size()), type, info});
	UpdateContents(std::move(rows));
}

std::vector<std::string> FriendScrollView::GetCharacterIds() const
{
	std::vector<std::string> ids;
	for(const FriendData &row : Entries())
		if(!row.CharacterId().empty())
			ids.push_back(row.CharacterId());
	return ids;
}

} // namespace Tavro
