#include "GameLogic/Log/Chatting.h"

#include "GameLogic/Log/RecordJson.h"
#include "Utils/TavroCombatLog.h"

#include <algorithm>

namespace Tavro {

std::string ChattingMessage::SerializeJson() const
{
	return ToJson(*this).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

std::optional<ChattingMessage> ChattingMessage::DeserializeJson(std::string_view json)
{
	try {
		return FromJson<ChattingMessage>(nlohmann::json::parse(json));
	}
	catch(const std::exception &error) {
		TavroCombatLog::LogError(CombatLogCategory::None, "Occur exception : {0}", error.what());
		return std::nullopt;
	}
}

void ChattingChannel::Initialize(Tavro::ChattingType type, std::string channelKey, int32_t index, int32_t maxCount)
{
	_channelType = type;
	_channelKey = std::move(channelKey);
	_index = index;
	_maxMessageCount = maxCount;
	_userCount = 0;
}

void ChattingChannel::AddChatting(ChattingMessage message)
{
	// A peer may name any limit, 0 and less too.
	if(!_messageList.empty() && int64_t(_messageList.size()) >= _maxMessageCount)
		_messageList.erase(_messageList.begin());
	LastMessageTimestamp = message.TimeStamp;
	_messageList.push_back(std::move(message));
}

ChattingChannel ChattingChannel::GetPartyChatting(uint64_t joinTimestamp) const
{
	ChattingChannel channel;
	for(const ChattingMessage &message : _messageList)
		if(message.TimeStamp > joinTimestamp)
			channel.AddChatting(message);
	return channel;
}

bool ChattingChannelList::Initialize(Tavro::ChattingType channelType, int32_t maxChannelCount, int32_t maxUserCountPerChannel,
                                     int32_t maxMessageCount)
{
	_maxUserCountPerChannel = maxUserCountPerChannel;
	_channelType = channelType;
	if(channelType == ChattingType::General)
		for(int32_t i = 0; i < maxChannelCount; ++i)
			_channels.emplace_back().Initialize(channelType, "channel_general_" + std::to_string(i), i, maxMessageCount);
	else
		_channels.emplace_back().Initialize(channelType, "channel_league_" + std::to_string(maxChannelCount), maxChannelCount,
		                                    maxMessageCount);
	return !_channels.empty();
}

ChattingChannel *ChattingChannelList::FindInitialChannel()
{
	for(ChattingChannel &channel : _channels)
		if(_maxUserCountPerChannel == -1 || channel.CurrentUser() < _maxUserCountPerChannel)
			return &channel;
	return nullptr;
}

ChattingChannel *ChattingChannelList::GetChannel(int32_t channelIndex)
{
	for(ChattingChannel &channel : _channels)
		if(channel.Index() == channelIndex)
			return &channel;
	return nullptr;
}

} // namespace Tavro
