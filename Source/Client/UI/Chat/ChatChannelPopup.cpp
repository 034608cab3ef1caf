#include "ChatChannelPopup.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Social/BlockListPopup.h"
#include "Client/UI/Widgets/Images/TavroImageLabel.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/ReadNumber.h"

namespace Tavro {

DESCRIBE(ChatChannelPopup, TavroPopup, ChannelButtonGroup, OnClickOkButton, OnClickCancelButton, OnClickBlockListButton)

std::string ChatChannelPopup::GetChannelText(int index)
{
	const auto &league = UserManager::Instance()->CurrentLeague;
	if(!league)
		return Lang("lang.chat.channel", int64_t(index) + 1);
	const auto *schedule = GameDataManager::GetData<GameData::LeagueScheduleInfoSpec>(league->Uid());
	return Lang("lang.chat.channel.league", schedule ? int64_t(schedule->Index()) : int64_t(league->LeagueSerial()));
}

void ChatChannelPopup::Invalidate(int channelIndex, const ChattingChannelList &list)
{
	if(!ChannelButtonGroup)
		return;
	ChannelButtonGroup->Init();
	_yellowCount = GameDataManager::GetConfigNumber("config.chat.channel.yellow", 0);
	_redCount = GameDataManager::GetConfigNumber("config.chat.channel.red", 0);
	SetChannelList(GetActiveChannelList(channelIndex, list));
	ChannelButtonGroup->SetSelectedId(std::to_string(channelIndex));
}

void ChatChannelPopup::SetChannelList(const std::vector<const ChattingChannel *> &channels)
{
	for(int i = 0; i < ChannelButtonGroup->Count(); ++i) {
		const Ref<TavroToggle> button = ChannelButtonGroup->GetToggle(i);
		SetActive(button, size_t(i) < channels.size());
		if(size_t(i) < channels.size())
			ShowChannel(*button, *channels[i]);
	}
}

std::vector<const ChattingChannel *> ChatChannelPopup::GetActiveChannelList(int channelIndex,
                                                                            const ChattingChannelList &list) const
{
	std::vector<const ChattingChannel *> channels;
	for(const ChattingChannel &channel : list.Channels())
		if(channel.Index() == channelIndex)
			channels.insert(channels.begin(), &channel);
		else if(channel.CurrentUser() < _redCount)
			channels.push_back(&channel);
	return channels;
}

void ChatChannelPopup::ShowChannel(TavroToggle &button, const ChattingChannel &channel) const
{
	constexpr Color green{0, 255, 0}, yellow{255, 235, 4}, red{255, 0, 0};
	const int users = channel.CurrentUser();
	button.Id = std::to_string(channel.Index());
	button.SetLabelText(GetChannelText(channel.Index()));
	button.Interactable = users < _redCount;
	if(const auto label = button.Owner().Get<TavroImageLabel>())
		label->SetSubSpriteColor(users >= _redCount ? red : users >= _yellowCount ? yellow : green);
}

int ChatChannelPopup::SelectedChannelIndex() const
{
	return ChannelButtonGroup ? ReadNumber<int>(ChannelButtonGroup->SelectedId()).value_or(-1) : -1;
}

void ChatChannelPopup::OnClickOkButton()
{
	const int current = UserManager::Instance()->ChannelIndex(), chosen = SelectedChannelIndex();
	TavroLog::LogError("Change Channel : {0} -> {1}", current, chosen);
	if(chosen != current && chosen >= 0) {
		DungeonManager::Instance().ChangeChattingChannel(chosen);
		Toast("lang.toast.chat.channel.change", int64_t(chosen) + 1);
	}
	Close();
}

void ChatChannelPopup::OnClickBlockListButton()
{
	PopUp<BlockListPopup>();
}

} // namespace Tavro
