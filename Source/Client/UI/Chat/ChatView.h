#pragma once

#include "Client/SceneManagement/SceneType.h"
#include "Client/UI/Chat/ChatCell.h"
#include "Client/UI/Social/SelectingList.h"
#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"

#include <deque>
#include <map>

namespace Tavro {

namespace DBSchema {
class DBParty;
}
class ChatRedDot;
class ChatUserMenu;
class TextInput;

/// The chat over the fight and the lobby: the channel or the party, opened or folded away as the player left it in that scene.
/// The player's state keeps what was said; this shows it, marks it as read, and sends what the player writes.
class ChatView : public TavroView {
public:
	static constexpr const char *ChatCellPath = "UI/Chat/ChatCell";
	static inline Ref<ChatView> Instance;

	void Describe(Description &d) override;
	void OnCreate() override;

	void Open();
	void Close();
	/// Restores the state in which the player left the chat in the current scene.
	void InvalidateOpenState();
	bool IsOpened() const { return _isOpened; }
	bool IsFullScreen() const { return _isFullScreen; }
	void SetFullScreen(bool isFullScreen);
	/// None while it is folded away.
	ChattingType CurrentChattingType() const;
	Ref<TavroToggle> ChannelTabButton() const { return ChannelTabBar ? ChannelTabBar->GetToggle(0) : nullptr; }
	Ref<TavroToggle> PartyTabButton() const { return ChannelTabBar ? ChannelTabBar->GetToggle(1) : nullptr; }

	/// Rebuilds all lines of the selected tab.
	void Invalidate() override;
	void SendChatMessage(const std::string &message);

	void OnClickOpenToggleButton();
	void OnClickExpandToggleButton() { SetFullScreen(!_isFullScreen); }
	void OnClickSendButton();
	void OnChannelToggle(int index);
	void OnClickChannelSelectPopupButton();

	/// Behind the lines while the chat is large. Where there are none yet, the scene stays visible.
	Ref<Object> FullScreenBg;
	Ref<Object> BackCoverButton, ViewBody, ChatOpenedView, MessageSectionBg, SendButton, OpenButton, ExpandToggleButton;
	Ref<TavroToggleGroup> ChannelTabBar;
	Ref<ChatRedDot> EntireRedDot, PartyRedDot;
	Ref<Tavro::ChatUserMenu> ChatUserMenu;
	Ref<TextInput> ChatInput;
	Ref<ScrollArea> ChatScrollRect;
	/// The upward offset while the chat is small, to clear the scenes' bottom controls.
	float Lift = 0, LobbyLift = 0;

private:
	static constexpr size_t MostCells = 100;

	void Listen();
	void SetOpened(bool isOpened);
	void LoadOpenStates();
	void SaveOpenState(SceneType scene, bool isOpened, bool saveSettingItem);
	void OnSceneChanged(SceneType scene);
	void OnPartyUpdate(const DBSchema::DBParty *party);
	void OnRecvChattingMessage(const ChattingMessage &message);
	void OnChattingChannelChanged(int channelIndex);
	void OnChattingChannelListUpdate(int channelIndex, const ChattingChannelList &list);
	void OnClickUnitMessage(const ChattingMessage &message, Object &row);

	void InvalidateChannel();
	/// Channel numbers count from 1.
	void InvalidateChannelTabText(int number);
	void AddChattingMessage(const ChattingMessage &message);
	Ref<ChatCell> AddChatCell();
	void ClearChatCells();
	void JumpToBottom();
	void JumpToBottomNow();
	/// Makes the panel as high as the lines are.
	void FitFullScreenBg();

	std::map<SceneType, bool> _chatViewOpenState{
	    {SceneType::Lobby, false}, {SceneType::Character, false}, {SceneType::World, false}, {SceneType::Combat, true}};
	/// Ordered from the oldest to the newest.
	std::deque<Ref<ChatCell>> _chatCells;
	bool _isFullScreen = false, _isOpened = false, _requestChannelList = false;
	int _chatTypeIndex = 0;
	/// The body's placement while the chat is small.
	Placement _smallBody;
	/// The panel covers at least the scenes' bottom controls.
	float _leastPanelHeight = 0;
	uint64_t _lastChatSendingTimestamp = 0;
};

/// The lines of a chat as a recycling list, for a history too long for a cell each.
class ChatScrollView : public SelectingList<ChattingMessage> {
public:
	void Describe(Description &d) override;

	void JumpToToLast();
};

} // namespace Tavro
