#pragma once

#include "GameLogic/Enums.h"
#include "GameLogic/Log/Record.h"

#include <optional>

namespace Tavro {

/// The kinds of chat; the values are bits, since a view may show several.
NAMED_ENUM(ChattingType, None = 0, General = 1, League = 2, Party = 4)

struct ChattingMessage : TavroSerializable {
	/// Epoch milliseconds.
	uint64_t TimeStamp = 0;
	Tavro::ChattingType ChattingType = Tavro::ChattingType::None;
	std::string CharacterId;
	/// The sender's character in the game data.
	uint64_t Uid = 0;
	std::string Nickname;
	int32_t CharacterGrade = 0;
	std::string Message;

	void Fields(auto &a)
	{
		FIELD(TimeStamp);
		FIELD(ChattingType);
		FIELD(CharacterId);
		FIELD(Uid);
		a.Utf8(Nickname, "Nickname");
		FIELD(CharacterGrade);
		a.Utf8(Message, "Message");
	}
	std::string SerializeJson() const;
	/// None when the text can't be read.
	static std::optional<ChattingMessage> DeserializeJson(std::string_view json);
};

/// A chat channel with its latest messages.
class ChattingChannel : public TavroSerializable {
public:
	void Initialize(Tavro::ChattingType type, std::string channelKey, int32_t index, int32_t maxCount);
	void AddUser() { ++_userCount; }
	void RemoveUser() { _userCount -= _userCount > 0; }
	int32_t CurrentUser() const { return _userCount; }
	void AddChatting(ChattingMessage message);
	size_t MessageCount() const { return _messageList.size(); }
	/// A channel with only the messages since a member joined.
	ChattingChannel GetPartyChatting(uint64_t joinTimestamp) const;

	/// Oldest first.
	const TavroList<ChattingMessage> &Messages() const { return _messageList; }
	Tavro::ChattingType ChattingType() const { return _channelType; }
	const std::string &ChannelKey() const { return _channelKey; }
	int32_t Index() const { return _index; }
	uint64_t LastMessageTimestamp = 0;

	void Fields(auto &a)
	{
		a(_channelKey);
		a(_index);
		a(_userCount);
		a(_maxMessageCount);
		a(_messageList);
	}

private:
	Tavro::ChattingType _channelType = Tavro::ChattingType::None;
	std::string _channelKey;
	int32_t _index = 0, _userCount = 0, _maxMessageCount = 1000;
	TavroList<ChattingMessage> _messageList;
};

/// The channels of one kind.
class ChattingChannelList : public TavroSerializable {
public:
	/// Makes `maxChannelCount` general channels, or a league's only channel; `maxChannelCount` is then the league's number.
	bool Initialize(ChattingType channelType, int32_t maxChannelCount, int32_t maxUserCountPerChannel, int32_t maxMessageCount);
	/// The first channel that isn't full.
	ChattingChannel *FindInitialChannel();
	ChattingChannel *GetChannel(int32_t channelIndex);
	const TavroList<ChattingChannel> &Channels() const { return _channels; }

	void Fields(auto &a)
	{
		a(_channelType);
		a(_channels);
	}

private:
	/// -1 for no limit.
	int32_t _maxUserCountPerChannel = 0;
	ChattingType _channelType = ChattingType::None;
	TavroList<ChattingChannel> _channels;
};

} // namespace Tavro
