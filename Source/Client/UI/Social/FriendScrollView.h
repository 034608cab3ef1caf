#pragma once

#include "Client/UI/Party/PartyAdventureProgress.h"
#include "Client/UI/Party/PartyMemberPortrait.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Engine/UI/CellList.h"

#include <set>

namespace Tavro {

/// Which page a row stands on.
enum class FriendDataType { List = 0, Request = 1, Search = 2 };
enum class FriendActionType { SendPresent = 0, SendNote = 1, AcceptFriendRequest = 2, RejectFriendRequest = 3, AddFriend = 4 };

struct FriendData {
	int Index = 0;
	Tavro::FriendDataType FriendDataType = Tavro::FriendDataType::List;
	Record<Protocol::FriendInfo> FriendInfo;

	/// Empty for a row that shows nobody.
	const std::string &CharacterId() const;
};

struct FriendContext {
	Callback<FriendActionType, const FriendData &> OnCellAction;
	/// Whom the player has asked from this list.
	std::set<std::string> Asked;
};

/// A friend, somebody who wants to be one, or somebody who could be asked.
class FriendListCell : public Cell<FriendData, FriendContext> {
public:
	void Describe(Description &d) override;

	void UpdateContent(const FriendData &data) override;
	void OnClickPresentButton() { Act(FriendActionType::SendPresent); }
	void OnClickNoteButton();
	void OnClickAcceptButton();
	void OnClickDisabledAcceptButton();
	void OnClickRejectButton() { Act(FriendActionType::RejectFriendRequest); }

	Ref<PartyMemberPortrait> Portrait;
	Ref<TavroText> Name, CombatPoint, PartyName;
	Ref<TavroImage> SentGift, ReceivedGift;
	Ref<OnlineIndicator> Online;
	Ref<PartyAdventureProgress> AdventureProgress;
	Ref<TavroButton> PresentButton, NoteButton, AcceptButton, RejectButton;
	/// The first of the row's two columns; the texts get the rest.
	Ref<Object> ButtonColumn;

private:
	void Act(FriendActionType action) { Shared->OnCellAction(action, FriendData(_friendData)); }
	void ShowGifts(const DBFriend &record);
	void RequestFriendRequest();
	/// The player, or another character of the same account.
	bool IsOwn() const;

	FriendData _friendData;
	Errand _request;
};

/// The list on each page of the friends' screen.
class FriendScrollView : public CellList<FriendData, FriendContext> {
public:
	void Describe(Description &d) override;

	void UpdateData(const RecordList<Protocol::FriendInfo> &infos, FriendDataType type);
	void SetContextCallback(Callback<FriendActionType, const FriendData &> callback)
	{
		Shared.OnCellAction = std::move(callback);
	}
	std::vector<std::string> GetCharacterIds() const;
};

} // namespace Tavro
