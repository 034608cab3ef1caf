#pragma once

#include "DevServer/DevServer.h"
#include "Engine/Net/LoopbackNetwork.h"
#include "HttpConnection/NetworkManager.h"
#include "HttpConnection/NetworkSystem.h"
#include "Players/BuildFolder.h"
#include "SocketConnection/MainThreadDispatcher.h"
#include "SocketConnection/TavroClientConnection.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroLogClient.h"
#include "Utils/Uid.h"

#include <gmock/gmock.h>

namespace Tavro {

/// The client's network layer, without screens, against the stand-in servers in the same process. The clock advances by a frame
/// at a time, so an hour of fights takes seconds.
struct HeadlessTest : testing::Test, INetworkUIHandler, Mortal {
	HeadlessTest()
	{
		TavroLog::Initialize(std::make_shared<TavroLogClient>());
		DeviceClock::Stop(DateTime(2026, 5, 1, 12));
		Server.Join(Net);
		NetworkSystem::Instance().RefreshServerUrl(Server.Address());
		NetworkManager::Instance().RefreshServerUrl();
		NetworkManager::Instance().RegisterUIHandler(this);
	}
	~HeadlessTest() override
	{
		DeviceClock::Resume();
		Network::Drop();
	}
	void OnTavroError(const PacketInfo &, ErrorCode code) override { Refused = code; }

	void Frame()
	{
		DeviceClock::Advance(std::chrono::milliseconds(50));
		Server.Update();
		Net.Update(0.05);
		MainThreadDispatcher::Instance().Update();
	}
	bool RunUntil(const auto &isReached, int seconds)
	{
		for(int frame = 0; frame < seconds * 20 && !isReached(); ++frame)
			Frame();
		return isReached();
	}
	/// The server's answer; if it refuses, an empty one, and `Refused` has the error code.
	template <class Request> typename Request::Answer Ask(const Request &request, bool needAuth = true)
	{
		typename Request::Answer answer;
		bool isOver = false;
		Refused = {};
		NetworkManager::Instance().SendRequest(request, {this, [&](const typename Request::Answer &given) { answer = given; }},
		                                       {.NeedAuth = needAuth, .OnEnded = {this, [&](bool) { isOver = true; }}});
		EXPECT_TRUE(RunUntil([&] { return isOver; }, 40));
		return answer;
	}

	/// Signs up a new player, and creates and selects a character.
	Protocol::ResCharacterSelect Begin(const std::string &name)
	{
		Protocol::ReqUserSignUp signUp;
		signUp.SetNickname(name);
		Ask(signUp, false);
		Protocol::ReqUserSignIn signIn;
		signIn.SetNickname(name);
		Ask(signIn, false);
		Protocol::ReqCharacterNew birth;
		birth.SetUid(UidOf("character.pc.1"));
		birth.SetNickname(name);
		Protocol::ReqCharacterSelect select;
		select.SetCharacterId(Ask(birth).Character().Dbid());
		return Ask(select);
	}
	/// Connects to the combat server and joins the party's adventure.
	std::shared_ptr<TavroClientConnection> Join(const std::string &characterId, TavroErrorCode expected = TavroErrorCode::Success)
	{
		Protocol::ReqAdventureStart start;
		start.SetCharacterId(characterId);
		const Protocol::ResAdventureStart road = Ask(start);
		const Protocol::CombatServerInfo &info = road.CombatServerInfo();
		const auto link = TavroClientConnection::Make();
		bool hasJoined = false;
		link->OnJoinAdventure = {
		    this, [&](TavroErrorCode code, const std::string &, const std::string &, auto, auto, auto chat, auto dungeon) {
			    hasJoined = true;
			    EXPECT_EQ(code, expected);
			    ChatOnJoining = chat ? chat->MessageCount() : 0;
			    Road = dungeon;
		    }};
		link->Connect(info.Host(), int(info.Port()), {this, [&](bool isConnected) {
			                                              EXPECT_TRUE(isConnected);
			                                              link->CS_JOIN_ADVENTURE(info.RoomId(), characterId, 1,
			                                                                      road.JoinExistRoom());
		                                              }});
		EXPECT_TRUE(RunUntil([&] { return hasJoined; }, 5));
		return link;
	}

	std::shared_ptr<SharedDungeon> Road;
	/// The number of party messages that came with the last join.
	size_t ChatOnJoining = 0;
	LoopbackNetwork &Net = Network::Use<LoopbackNetwork>();
	StandIn::DevServer Server{PackedWorld()};
	ErrorCode Refused{};
};

} // namespace Tavro
