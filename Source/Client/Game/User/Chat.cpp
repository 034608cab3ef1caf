#include "Client/Game/User/UserManager.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Engine/Device/Device.h"
#include "Utils/TavroLog.h"

#include <charconv>

namespace Tavro {

static constexpr std::array Channels = {ChattingType::General, ChattingType::League, ChattingType::Party};
/// Nobody reads on a badge how many hundreds there are.
static constexpr uint32_t MostUnread = 99;

void UserManager::InitChattingChannels()
{
	_chattingChannels.clear(), _lastChattingAccessTimeStamps.clear();
	for(ChattingType type : Channels) {
		_chattingChannels[type];
		_lastChattingAccessTimeStamps[type] = LoadLastChattingAccessTimeStamp(type);
	}
}

void UserManager::OnLoadChattingMessage(const ChattingChannel *partyChatting)
{
	InitChattingChannels();
	if(partyChatting)
		for(const ChattingMessage &message : partyChatting->Messages())
			if(const auto channel = _chattingChannels.find(message.ChattingType); channel != _chattingChannels.end())
				channel->second.AddChatting(message);
}

void UserManager::OnUpdateChattingMessage(const ChattingMessage &message)
{
	const auto channel = _chattingChannels.find(message.ChattingType);
	if(channel == _chattingChannels.end())
		return;
	// Kept all the same: the chat leaves it out for as long as the sender is blocked.
	if(IsBlocked(message.CharacterId))
		TavroLog::LogError("{0} is blocked.", message.Nickname);
	channel->second.AddChatting(message);
	OnRecvChattingMessage(message);
}

void UserManager::OnChangeChattingChannel(int channel)
{
	_channel = channel;
	OnChattingChannelChanged(channel);
}

void UserManager::OnChattingChannelList(int ownChannel, const Tavro::ChattingChannelList &list)
{
	if(ownChannel != _channel)
		OnChangeChattingChannel(ownChannel);
	ChattingChannelList = list;
	OnChattingChannelListUpdate(ownChannel, list);
}

const TavroList<ChattingMessage> *UserManager::GetChattingMessages(ChattingType type) const
{
	const auto channel = _chattingChannels.find(type);
	return channel == _chattingChannels.end() ? nullptr : &channel->second.Messages();
}

uint32_t UserManager::GetChattingMessageCount(int mask) const
{
	uint32_t count = 0;
	for(ChattingType type : Channels)
		if(mask & int(type))
			count += GetChannelChattingMessageCount(type);
	return count;
}

uint32_t UserManager::GetChannelChattingMessageCount(ChattingType type) const
{
	const auto *messages = GetChattingMessages(type);
	if(!messages)
		return 0;
	const uint64_t seen = GetLastChattingAccessTimeStamp(type);
	const auto unread = std::ranges::count_if(*messages, [=](const ChattingMessage &message) { return message.TimeStamp > seen; });
	return std::min(uint32_t(unread), MostUnread);
}

uint64_t UserManager::GetLastChattingAccessTimeStamp(ChattingType type) const
{
	const auto seen = _lastChattingAccessTimeStamps.find(type);
	return seen == _lastChattingAccessTimeStamps.end() ? 0 : seen->second;
}

} // namespace Tavro
