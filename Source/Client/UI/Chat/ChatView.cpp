#include "ChatView.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/ResourceManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/Tools/TestCommandManager.h"
#include "Client/UI/Chat/ChatChannelPopup.h"
#include "Client/UI/Chat/ChatUserMenu.h"
#include "Client/UI/RedDot/ChatRedDot.h"
#include "Client/UI/Social/SocialHelper.h"
#include "Engine/UI/TextInput.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Parties.h"
#include "Utils/TavroTime.h"

namespace Tavro {

DESCRIBE(ChatView, TavroView, BackCoverButton, FullScreenBg, ViewBody, ChatOpenedView, MessageSectionBg, SendButton, OpenButton,
         ExpandToggleButton, ChannelTabBar, EntireRedDot, PartyRedDot, ChatUserMenu, ChatInput, ChatScrollRect, Lift, LobbyLift,
         OnClickOpenToggleButton, OnClickExpandToggleButton, OnClickSendButton, OnChannelToggle, OnClickChannelSelectPopupButton)
DESCRIBE(ChatScrollView, RecyclingList)

static ChattingMessage Notice(ChattingType type, std::string text)
{
	ChattingMessage notice;
	notice.TimeStamp = TavroTime::UtcNowULong();
	notice.ChattingType = type;
	notice.Message = std::move(text);
	return notice;
}

static std::string OpenStateKey(SceneType scene)
{
	return TavroString::Format("chatOpenState_{0}", scene);
}

void ChatView::OnCreate()
{
	Instance = this;
	ViewBody.If([this](Object &body) { _smallBody = body; });
	FullScreenBg.If([this](Object &panel) { _leastPanelHeight = panel.Height.units; });
	LoadOpenStates();
	Listen();
	ChannelTabBar.If([this](TavroToggleGroup &tabs) { tabs.SetSelectedIndex(_chatTypeIndex); });
	InvalidateChannelTabText(UserManager::Instance()->ChannelIndex() + 1);
	InvalidateOpenState();
}

void ChatView::Listen()
{
	UserManager &user = *UserManager::Instance();
	user.OnRecvChattingMessage.Add({this, [this](const ChattingMessage &message) { OnRecvChattingMessage(message); }});
	user.OnChattingChannelChanged.Add({this, [this](int index) { OnChattingChannelChanged(index); }});
	user.OnPartyUpdate.Add({this, [this](const DBParty &party) { OnPartyUpdate(&party); }});
	user.OnChattingChannelListUpdate.Add(
	    {this, [this](int index, const auto &list) { OnChattingChannelListUpdate(index, list); }});
	TavroSceneManager::Instance().OnCurrentSceneTypeUpdate.Add({this, [this](SceneType scene) { OnSceneChanged(scene); }});
	GuideManager::Instance().OnStoryInCombat.Add({this, [this](bool begins) {
		                                              if(begins)
			                                              Close();
		                                              else
			                                              InvalidateOpenState();
	                                              }});
}

// ---- Opened, or folded away

void ChatView::LoadOpenStates()
{
	for(const SceneType scene : {SceneType::Title, SceneType::Lobby, SceneType::World, SceneType::Combat})
		if(const auto item = UserManager::Instance()->GetSettingItem(OpenStateKey(scene)))
			SaveOpenState(scene, item->Value() == 1, false);
}

void ChatView::SaveOpenState(SceneType scene, bool isOpened, bool saveSettingItem)
{
	_chatViewOpenState[scene] = isOpened;
	if(saveSettingItem)
		UserManager::Instance()->SetSettingItem(OpenStateKey(scene), isOpened, "");
}

void ChatView::InvalidateOpenState()
{
	OnSceneChanged(TavroSceneManager::Instance().CurrentSceneType);
}

void ChatView::OnSceneChanged(SceneType scene)
{
	if(const auto state = _chatViewOpenState.find(scene); state != _chatViewOpenState.end())
		SetOpened(state->second);
}

void ChatView::OnClickOpenToggleButton()
{
	SaveOpenState(TavroSceneManager::Instance().CurrentSceneType, !_isOpened, true);
	SetOpened(!_isOpened);
}

void ChatView::SetOpened(bool isOpened)
{
	if(isOpened)
		Open();
	else
		Close();
}

void ChatView::Open()
{
	_isOpened = true;
	SetActive(ChatOpenedView, true);
	SetActive(EntireRedDot, false);
	SetActive(ChatUserMenu, false);
	OnPartyUpdate(UserManager::Instance()->Party.get());
	SetFullScreen(_isFullScreen);
	Invalidate();
}

void ChatView::Close()
{
	_isOpened = false;
	SetActive(ChatOpenedView, false);
	SetActive(ChatUserMenu, false);
	SetActive(BackCoverButton, false);
	EntireRedDot.If([](ChatRedDot &dot) { dot.Show(); });
}

void ChatView::SetFullScreen(bool isFullScreen)
{
	_isFullScreen = isFullScreen;
	SetActive(MessageSectionBg, !isFullScreen);
	SetActive(BackCoverButton, isFullScreen && _isOpened);
	JumpToBottom();
	if(!ViewBody)
		return;
	Placement &body = *ViewBody;
	body = _smallBody;
	if(isFullScreen) {
		body.At = {{0, 0}, {1, .9f}};
		body.Width = body.Height = {};
	}
	else
		body.Margin.bottom += TavroSceneManager::Instance().CurrentSceneType == SceneType::Lobby ? LobbyLift : Lift;
}

// ---- The two tabs

ChattingType ChatView::CurrentChattingType() const
{
	return _isOpened && ChannelTabBar ? UserManager::Instance()->GetCurChattingType(_chatTypeIndex) : ChattingType::None;
}

void ChatView::OnChannelToggle(int index)
{
	_chatTypeIndex = index;
	Invalidate();
}

void ChatView::OnPartyUpdate(const DBParty *party)
{
	const auto isTaken = [](const PartySlot &slot) { return !slot.CharacterId.empty(); };
	const bool hasCompany =
	    party && IsMember(*party, UserManager::Instance()->CharacterId) && std::ranges::count_if(GetSlots(*party), isTaken) > 1;
	SetActive(PartyTabButton(), hasCompany);
	if(!hasCompany && _chatTypeIndex != 0) {
		// What was written for the party is not for everybody.
		SetText(ChatInput, "");
		ChannelTabBar->SetSelectedIndex(0);
	}
}

void ChatView::InvalidateChannel()
{
	if(!PartyRedDot)
		return;
	if(_chatTypeIndex == 0)
		PartyRedDot->Show();
	else
		PartyRedDot->Hide();
}

void ChatView::InvalidateChannelTabText(int number)
{
	ChannelTabButton().If([=](TavroToggle &tab) { tab.SetLabelText(ChatChannelPopup::GetChannelText(number - 1)); });
}

void ChatView::OnChattingChannelChanged(int channelIndex)
{
	InvalidateChannelTabText(channelIndex + 1);
	UserManager::Instance()->OnUpdateChattingMessage(
	    Notice(ChattingType::General, Lang("lang.chat.desc.channel.enter", int64_t(channelIndex) + 1)));
}

void ChatView::OnClickChannelSelectPopupButton()
{
	_requestChannelList = true;
	DungeonManager::Instance().GetChattingChannelList();
}

void ChatView::OnChattingChannelListUpdate(int channelIndex, const ChattingChannelList &list)
{
	if(std::exchange(_requestChannelList, false))
		PopUp<ChatChannelPopup>(channelIndex, list);
}

// ---- What was said

void ChatView::Invalidate()
{
	UserManager &user = *UserManager::Instance();
	const ChattingType type = CurrentChattingType();
	InvalidateChannel();
	ClearChatCells();
	if(type == ChattingType::General || type == ChattingType::League)
		AddChattingMessage(Notice(type, Lang("lang.chat.desc.welcome.message")));
	if(const auto *messages = user.GetChattingMessages(type); messages && !messages->empty()) {
		for(const ChattingMessage &message : *messages)
			AddChattingMessage(message);
		user.SaveLastChattingAccessTimeStamp(type, messages->back().TimeStamp);
	}
	JumpToBottom();
}

void ChatView::OnRecvChattingMessage(const ChattingMessage &message)
{
	AddChattingMessage(message);
	if(message.ChattingType == CurrentChattingType()) {
		JumpToBottom();
		UserManager::Instance()->SaveLastChattingAccessTimeStamp(message.ChattingType, message.TimeStamp);
	}
	for(const auto &dot : {EntireRedDot, PartyRedDot})
		dot.If([&](ChatRedDot &present) { present.OnRecvChattingMessage(message); });
}

void ChatView::AddChattingMessage(const ChattingMessage &message)
{
	const UserManager &user = *UserManager::Instance();
	if(!user.CurrentCharacter() || message.ChattingType != CurrentChattingType() || user.IsBlocked(message.CharacterId))
		return;
	if(_chatCells.size() >= MostCells) {
		_chatCells.front().If([](ChatCell &oldest) { ResourceManager::Destroy(oldest.Owner()); });
		_chatCells.pop_front();
	}
	AddChatCell().If([&](ChatCell &cell) { cell.UpdateContent(message); });
}

Ref<ChatCell> ChatView::AddChatCell()
{
	const auto cell =
	    ChatScrollRect ? ResourceManager::Instance()->Instantiate<ChatCell>(ChatCellPath, true, ChatScrollRect->Owner().Child(0))
	                   : nullptr;
	if(!cell)
		return {};
	cell->OnClick = {this, [this](const ChattingMessage &message, Object &row) { OnClickUnitMessage(message, row); }};
	return _chatCells.emplace_back(cell);
}

void ChatView::ClearChatCells()
{
	for(const auto &cell : std::exchange(_chatCells, {}))
		cell.If([](ChatCell &present) { ResourceManager::Destroy(present.Owner()); });
}

void ChatView::JumpToBottom()
{
	if(IsInvoking(&ChatView::JumpToBottomNow))
		return;
	JumpToBottomNow();
	InvokeAfter(&ChatView::JumpToBottomNow, .1f);
}

void ChatView::JumpToBottomNow()
{
	ChatScrollRect.If([](ScrollArea &list) { list.SetVerticalPosition(0); });
	FitFullScreenBg();
}

void ChatView::FitFullScreenBg()
{
	if(!FullScreenBg || !ChatScrollRect || !ViewBody)
		return;
	constexpr float margin = 16;
	Object &list = ChatScrollRect->Owner();
	const float lines = Layout::Measure(list, list.Area.w).y, most = ViewBody->Area.h;
	FullScreenBg->Height = std::max(_leastPanelHeight, std::min(lines + margin + most - list.Area.h, most));
}

void ChatView::OnClickUnitMessage(const ChattingMessage &message, Object &row)
{
	if(message.CharacterId.empty() || !ChatUserMenu)
		return;
	ChatUserMenu->Show();
	ChatUserMenu->Invalidate(message);
	if(row.Position().y <= Layout::Screen.h * .67f)
		ChatUserMenu->SetMenuPosition(row, AnchorPresets::TopLeft, PivotPresets::BottomLeft, 0, 0);
	else
		ChatUserMenu->SetMenuPosition(row, AnchorPresets::BottomLeft, PivotPresets::TopLeft, 0, -10);
}

// ---- What the player says

void ChatView::OnClickSendButton()
{
	if(!ChatInput)
		return;
	SendChatMessage(ChatInput->Text());
	ChatInput->Focus();
}

void ChatView::SendChatMessage(const std::string &message)
{
	constexpr uint64_t Day = 24 * 3600 * 1000;
	const UserManager &user = *UserManager::Instance();
	const uint64_t now = TavroTime::UtcNowULong();
	if(user.IsBanned && now < user.BanEndTimestamp)
		return Toast("lang.toast.declaration.chat.prohibition", std::max<uint64_t>((user.BanEndTimestamp - now) / Day, 1));
	if(message.starts_with("//"))
		TestCommandManager::ExecuteTestCommand(message);
	else if(now - _lastChatSendingTimestamp < uint64_t(GameDataManager::GetConfigNumber("config.chat.spam.time ", 3000)))
		return Toast("lang.toast.chat.spam.info");
	else if(message.empty())
		return Toast("lang.toast.chat.text.none");
	else {
		DungeonManager::Instance().SendChattingMessage(CurrentChattingType(), message);
		_lastChatSendingTimestamp = now;
	}
	SetText(ChatInput, "");
}

void ChatScrollView::JumpToToLast()
{
	if(DataCount())
		JumpTo(DataCount() - 1);
}

} // namespace Tavro
