#include "ChatCell.h"

#include "Client/UI/Social/SocialHelper.h"
#include "Utils/TavroTime.h"

using namespace std::chrono_literals;

namespace Tavro {

DESCRIBE(ChatCell, Component, Icon, Title, NoticeMessage, Message, MessageTimeText, MessageTime, Button)

std::string ColoredNickname(const ChattingMessage &message, bool isCompanion)
{
	const char *color = UserManager::Instance()->IsMe(message.CharacterId) ? "FFE243" : isCompanion ? "A8FF91" : "FFFAC2";
	return TavroString::Format("<color=#{0}>{1}</color>", color, Letters::Plain(message.Nickname));
}

void ChatCell::Initialize()
{
	Button.If([this](Tavro::Button &row) { row.Click.Add({this, [this] { OnClick(_chatMessage, Button->Owner()); }}); });
}

void ChatCell::UpdateContent(const ChattingMessage &message)
{
	_chatMessage = message;
	const bool isNotice = message.Nickname.empty();
	const bool isCompanion =
	    message.ChattingType == ChattingType::Party && UserManager::Instance()->IsMyPartyMember(message.CharacterId);
	SetText(Title, isNotice ? "" : ColoredNickname(message, isCompanion));
	// Only the game's own notices may use colour markup.
	SetText(isNotice ? NoticeMessage : Message,
	        isNotice && !message.CharacterId.empty() ? Letters::Plain(message.Message) : message.Message);
	SetActive(NoticeMessage, isNotice);
	for(const auto &label : {Title, Message})
		SetActive(label, !isNotice);
	SetActive(Icon, !isNotice);
	SetActive(MessageTime, !isNotice);
	SetText(MessageTimeText, "");
	CancelInvoke();
	if(isNotice)
		return;
	Icon.If([&](TavroImage &icon) { icon.SetSprite(GetClassEmblem(message.Uid, message.CharacterGrade)); });
	UpdateMessageTime();
	InvokeRepeating(&ChatCell::UpdateMessageTime, 60, 60);
}

void ChatCell::UpdateMessageTime()
{
	const TimeSpan age = AgeOf(_chatMessage.TimeStamp);
	SetText(MessageTimeText, age >= LongAgo ? TavroTime::ToDateTime(_chatMessage.TimeStamp).ToString("yyyy-MM-dd")
	                                        : AgeText(std::max<TimeSpan>(age, 1min)));
}

} // namespace Tavro
