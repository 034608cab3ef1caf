/*
 * Turns one party log message into a line of text with its age, and renews the age once a minute.
 * The element hands itself to the message as the data bridge through which texts and table records
 * are looked up.
 */
#include "PartyLogElem.h"

#include "Client/UI/Social/SocialHelper.h"
#include "Engine/Time/GameTime.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(PartyLogElem, Component, LogMessage, TimeText)

bool PartyLogElem::Invalidate(PartyLogMessage message)
{
	_timeStamp = message.Timestamp;
	_elapse = 0;
	if(AgeOf(_timeStamp) >= LongAgo)
		return false;
	// The name is escaped before GetLogStr builds it into the text.
	message.UserName = Letters::Plain(message.UserName);
	const std::string text = message.GetLogStr(*this).value_or("");
	SetText(LogMessage, text);
	SetText(TimeText, text.empty() ? "" : GetTimestampString(_timeStamp));
	return !text.empty();
}

std::string PartyLogElem::GetTimestampString(uint64_t timestamp)
{
	return timestamp ? AgeText(AgeOf(timestamp)) : "";
}

void PartyLogElem::OnFixedStep()
{
	if((_elapse += GameTime::FixedStep) < 60)
		return;
	// Subtracting instead of zeroing keeps the overshoot: at 60.01 the next minute starts from
	// 0.01, so the updates do not drift.
	_elapse -= 60;
	SetText(TimeText, GetTimestampString(_timeStamp));
}

std::string PartyLogElem::GetString(std::string_view key) const
{
	return TextDataManager::GetText(Key(key));
}

const google::protobuf::Message *PartyLogElem::FindSpec(const google::protobuf::Descriptor &type, uint64_t uid) const
{
	return GameDataManager::FindData(type, uid);
}

const google::protobuf::Message *PartyLogElem::FindSpec(const google::protobuf::Descriptor &type, std::string_view key) const
{
	return GameDataManager::FindData(type, UidOf(key));
}

} // namespace Tavro
