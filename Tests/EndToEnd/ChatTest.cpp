#include "EndToEnd/SocialTest.h"
#include "Players/Visits/Contests.h"
#include "Players/Visits/Town.h"

#include "Client/UI/Chat/ChatView.h"
#include "Client/UI/RedDot/ChatRedDot.h"
#include "DevServer/Requests/Company.h"
#include "Engine/Objects/World.h"
#include "Engine/UI/TextInput.h"
#include "Utils/TavroTime.h"

namespace Tavro {
namespace {

using namespace Protocol;
using testing::HasSubstr, testing::Not;

struct ChatTest : SocialTest {
	void Say(const std::string &text)
	{
		Player.Write("ChatInput", text);
		Press("SendButton");
	}
};

TEST_F(ChatTest, TheChatStartsAsItWasLeftAndHasATabForTheParty)
{
	Player.Arrive([](StandIn::Hero &hero) {
		SettingItem &state = *hero.State.AddSettingItems();
		state.SetKey(TavroString::Format("chatOpenState_{0}", SceneType::Combat));
		state.SetValue(0);
	});
	ChatView &chat = *ChatView::Instance;
	EXPECT_FALSE(chat.IsOpened());
	Press({"ChatButton"});
	EXPECT_FALSE(Player.CanTap("PartyChatTab"));
	GatherParty(Player);
	Press({"PartyChatTab"});
	Player.Write("ChatInput", "between us");
	Press({"SendButton"});
	EXPECT_THAT(Player.Words(), HasSubstr("between us"));
	Press({"ChannelTab"});
	EXPECT_THAT(Player.Words(), Not(HasSubstr("between us")));

	ChattingMessage message = User().GetChattingMessages(ChattingType::Party)->back();
	message.CharacterId = User().Party->Character1Id();
	for(int i = 0; i < 2; ++i) {
		message.TimeStamp += 1000;
		User().OnUpdateChattingMessage(message);
	}
	const auto count = Player.Find("PartyChatTab")->Below<ChatRedDot>()->NewMessageCountLabel;
	EXPECT_TRUE(count->IsActiveAndEnabled());
	EXPECT_EQ(count->Text(), "2");
}

TEST_F(ChatTest, WhatPlayersWriteIsNeverMarkupAndMayBeEndless)
{
	const std::string trick = "<size=300>x", endless = trick + std::string(10'000, 'W');
	Player.Arrive();
	StandIn::Hero &rogue = Other("Bryony");
	rogue.State.MutableCharacter()->SetNickname(trick);
	rogue.State.MutableParty()->SetName(endless);
	rogue.State.MutableParty()->SetDesc(endless);
	StandIn::SendNote(Player.Server.Game.Ledger, rogue, Player.Hero(), endless);
	const auto isShownAsWritten = [&] {
		int count = 0;
		for(const auto &label : World::FindAll<Label>()) {
			EXPECT_FALSE(label->Rich && label->Text().find(trick) != std::string::npos) << label->Owner().Name;
			count += label->Text().find("size=300") != std::string::npos;
		}
		return count;
	};
	Player.Server.Game.Combat->Say(rogue, trick);
	Player.Run(.5f);
	Player.TapWords(trick);
	Press("BlockButton");
	EXPECT_EQ(isShownAsWritten(), 4);
	Press("BtnDualNo");
	Press("InfoButton");
	EXPECT_GT(isShownAsWritten(), 2);
	Player.ClosePopups();

	Player.Server.Game.Combat->Log(Player.Hero().PartyId(), {PartyLogType::PartyJoin, trick});
	Press("PartyButton");
	EXPECT_EQ(isShownAsWritten(), 3);
	Press("PartyListTab");
	EXPECT_EQ(isShownAsWritten(), 4);
	EnterFacility(Player, "MailBoxButton");
	Press("NotesTab");
	Player.TapWords(trick);
	Player.Run(.5f);
	EXPECT_GE(isShownAsWritten(), 5);
	// A stranger's notes can be read, but not answered.
	EXPECT_FALSE(Player.CanTap("TextInput"));
	Player.ClosePopups();
}

TEST_F(ChatTest, TheChatKeepsItsManners)
{
	Player.Arrive();
	const auto said = [&] { return User().GetReportContent(User().CharacterId, ChattingType::General).value_or(""); };
	Say("one");
	Say("too fast");
	Player.Run(1);
	Say("//command");
	Say("two");
	User().IsBanned = true;
	User().BanEndTimestamp = TavroTime::UtcNowULong() + 3 * 3'600'000;
	Player.Run(1);
	Say("banned");
	EXPECT_EQ(said(), "two\n\none\n\n");
	EXPECT_THAT(Player.Words(), HasSubstr("speak again: 1"));

	Player.Server.Game.Combat->Say(Other("Pimm"), "rude");
	Player.TapWords("rude");
	Player.PressBackKey();
	EXPECT_FALSE(Player.CanTap("BlockButton"));
	Player.TapWords("rude");
	Press("BlockButton");
	Press("BtnDualYes");
	Player.TapAt({900, 1500});
	Player.Server.Game.Combat->Say(Other("Pimm"), "ruder");
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), Not(HasSubstr("ruder")));
	Press("ChannelsButton");
	Press("BlockListButton");
	Press("UnblockButton");
	Press("BtnDualYes");
	EXPECT_FALSE(Player.CanTap("UnblockButton"));
	Player.PressBackKey();
	Press("Channel", 1);
	Press("OkButton");
	EXPECT_EQ(User().ChannelIndex(), 1);

	// A collapsed chat counts new messages, and stays collapsed in this scene.
	Press("ChatButton");
	for(int i = 0; i < 120; ++i)
		Player.Server.Game.Combat->Say(Other("Maren"), "la");
	Player.GoTo(SceneType::Lobby);
	Player.GoTo(SceneType::Combat);
	EXPECT_FALSE(ChatView::Instance->IsOpened());
	EXPECT_EQ(User().GetChannelChattingMessageCount(ChattingType::General), 99u);
	Press("ChatButton");
	EXPECT_EQ(Count<ChatCell>(), 100u);
	EXPECT_EQ(User().GetChannelChattingMessageCount(ChattingType::General), 0u);
}

TEST_F(ChatTest, TheLargeChatsTopLineStaysWithinTheFrame)
{
	Player.Arrive();
	Press("ExpandToggleButton");
	ChatView &chat = *ChatView::Instance;
	ChattingMessage message;
	message.ChattingType = ChattingType::General;
	message.Nickname = "Wren";
	message.Message = std::string(60, 'i');
	// At one of these lengths the message gets a second line.
	for(int i = 0; i < 30; ++i, message.Message += " i") {
		User().InitChattingChannels();
		chat.Invalidate();
		for(int count = 0; count < 16; ++count)
			User().OnUpdateChattingMessage(message);
		Player.Run(.2f);
		const Object &top = *chat.ChatScrollRect->Owner().Child(0)->Child(0);
		EXPECT_GT(chat.FullScreenBg->Area.Top(), top.Area.Top() + 10) << message.Message;
	}
}

TEST_F(ChatTest, ALeagueHeroCanReadWhatTheNeighboursSay)
{
	Player.Arrive([](StandIn::Hero &hero) { JoinLeague(hero, 2); });
	Player.Server.Game.Combat->Say(Other("Maren"), "Warm enough?");
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), HasSubstr("Warm enough?"));
	EXPECT_EQ(User().GetChannelChattingMessageCount(ChattingType::General), 0u);
}

TEST_F(ChatTest, TheChatMenuAndTheFriendPagesReachTheServer)
{
	Player.Arrive();
	Player.Server.Game.Combat->Say(Other("Yarrow"), "psst");
	for(const auto &[button, path] : {std::pair("RequestFriendButton", "/friend/request"), {"ReportButton", "/friend/report"}}) {
		if(!Player.CanTap(button))
			Player.TapWords("psst");
		Press(button);
		Press("BtnDualYes");
		EXPECT_EQ(Player.Asked[path], 1) << path;
	}
	Player.TapAt({900, 1500});

	EnterFacility(Player, "FriendButton");
	Press("NoteButton");
	EXPECT_TRUE(Player.CanTap("TextInput"));
	Player.PressBackKey();
	Press("RequestTab");
	Press("RejectAllButton");
	EXPECT_THAT(User().FriendRequestList(), testing::IsEmpty());
	Press("SearchTab");
	Press("RefreshButton");
	Press("RefreshButton");
	EXPECT_EQ(Player.Asked["/friend/suggest"], 2);
}

} // namespace
} // namespace Tavro
