#include "Client/Game/User/UserManager/UserManager.h"
#include "Engine/Device/Device.h"
#include "Utils/Find.h"
#include "Utils/ReadNumber.h"
#include "Utils/TavroLog.h"

// What was said in the chat, and what the player has read of it.

namespace Tavro {

static constexpr std::array Channels = {ChattingType::General, ChattingType::League, ChattingType::Party};
/// The cap of the unread count on a badge.
static constexpr uint32_t MostUnread = 99;

void UserManager::InitChattingChannels()
{
	_chattingChannels.clear();
	_lastChattingAccessTimeStamps.clear();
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
	const ChattingChannel *channel = FindIn(_chattingChannels, type);
	return channel ? &channel->Messages() : nullptr;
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
	const auto unread =
	    std::ranges::count_if(*messages, [=](const ChattingMessage &message) { return message.TimeStamp > seen; });
	return std::min(uint32_t(unread), MostUnread);
}

uint64_t UserManager::GetLastChattingAccessTimeStamp(ChattingType type) const
{
	const uint64_t *seen = FindIn(_lastChattingAccessTimeStamps, type);
	return seen ? *seen : 0;
}

ChattingType UserManager::GetCurChattingType(int index) const
{
	if(index == 0)
		return CurrentLeague ? ChattingType::League : ChattingType::General;
	return index == 1 ? ChattingType::Party : ChattingType::None;
}

std::string UserManager::GetLastChattingKey(ChattingType type) const
{
	return TavroString::Format("{0}_LastChatTimestamp_{1}", CharacterId, type);
}

uint64_t UserManager::LoadLastChattingAccessTimeStamp(ChattingType type) const
{
	return type == ChattingType::None ? 0 : LoadPlayerPrefTimeStamp(GetLastChattingKey(type));
}

void UserManager::SaveLastChattingAccessTimeStamp(ChattingType type, uint64_t timeStamp)
{
	_lastChattingAccessTimeStamps[type] = timeStamp;
	SavePlayerPrefTimeStamp(GetLastChattingKey(type), timeStamp);
}

void UserManager::SavePlayerPrefTimeStamp(std::string_view redDotKey, uint64_t timestamp)
{
	if(!redDotKey.empty())
		Device::Get().Preferences.SetText(redDotKey, std::to_string(timestamp));
}

uint64_t UserManager::LoadPlayerPrefTimeStamp(std::string_view redDotKey)
{
	return redDotKey.empty() ? 0 : ReadNumber<uint64_t>(Device::Get().Preferences.Text(redDotKey)).value_or(0);
}

std::optional<std::string> UserManager::GetReportContent(std::string_view characterId, ChattingType type) const
{
	const ChattingChannel *channel = FindIn(_chattingChannels, type);
	if(!channel || channel->Messages().empty())
		return std::nullopt;
	const auto &messages = channel->Messages();
	std::string content;
	int count = 0;
	for(auto message = messages.rbegin(); message != messages.rend() && count < 20; ++message)
		if(message->CharacterId == characterId) {
			content += message->Message + "\n\n";
			++count;
		}
	return content;
}

} // namespace Tavro
