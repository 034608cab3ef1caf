#include "Client/Game/User/UserManager.h"
#include "Engine/Device/Device.h"
#include "Utils/Find.h"

#include <charconv>

// What the player has read of the chat, and what was said there.

namespace Tavro {

const std::string &UserManager::RoomId() const
{
	static const std::string none;
	return _combatServerInitialized && _combatServerInfo ? _combatServerInfo->RoomId() : none;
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
	const std::string text = redDotKey.empty() ? "" : Device::Get().Preferences.Text(redDotKey);
	uint64_t timestamp = 0;
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), timestamp);
	return error == std::errc() && end == text.data() + text.size() ? timestamp : 0;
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
