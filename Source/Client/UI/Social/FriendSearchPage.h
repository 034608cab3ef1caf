#pragma once

#include "Client/UI/Social/FriendScrollView.h"
#include "Client/UI/Widgets/TavroView.h"
#include "Engine/UI/TextInput.h"

namespace Tavro {

/// Players whom the server suggests, or finds by their name.
class FriendSearchPage : public TavroView {
public:
	void Describe(Description &d) override;

	void Invalidate() override;
	void RequestFriendSuggest();
	void RequestSearchFriend(const std::string &nickname);
	void GenerateCells(const google::protobuf::RepeatedPtrField<Protocol::FriendInfo> &list, bool suggest);
	/// Once a second, until the suggestions may be asked for again.
	void RefreshCountDown();

	void OnClickSearchButton();
	void OnClickSearchTextRemoveButton();
	void OnClickRefreshButton();
	void OnClickDisabledRefreshButton();
	void OnInputSearchText() { CheckSearchTextInput(); }

	Ref<TextInput> FriendNickInput;
	Ref<FriendScrollView> ScrollView;
	Ref<TavroButton> SearchTextRemoveButton, RefreshButton;
	Ref<Object> NoSearchResultGuide;
	Ref<TavroText> NoSearchResultGuideText, RefreshGuideText;

private:
	void CheckSearchTextInput();
	void SetRefreshDelayText(uint64_t milliseconds);
	/// In milliseconds, as the delay is.
	uint64_t TimeToWait() const;

	uint64_t _lastRefreshTimestamp = 0;
	int _refreshDelay = 3000;
	Errand _suggest, _search;
};

} // namespace Tavro
