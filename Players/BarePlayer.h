#pragma once

#include "DevServer/DevServer.h"
#include "HttpConnection/HttpConnectionHandler.h"
#include "HttpConnection/WebText.h"

namespace Tavro {

/// A player without a client: calls the game server directly and synchronously.
struct BarePlayer {
	/// Signs up, and makes a hero of a class from 1 to 4.
	StandIn::Hero &Begin(const std::string &account, const std::string &hero, int classNumber = 1)
	{
		Protocol::ReqUserSignUp signUp;
		signUp.SetNickname(account);
		Ask(signUp);
		Protocol::ReqUserSignIn signIn;
		signIn.SetNickname(account);
		Token = Ask(signIn).Token();
		Protocol::ReqCharacterNew birth;
		birth.SetUid(UidOf("character.pc.", classNumber));
		birth.SetNickname(hero);
		return Server.Game.Ledger.Heroes.at(Ask(birth).Character().Dbid());
	}

	/// Empty when the server refuses.
	template <class Request> typename Request::Answer Ask(Request request)
	{
		request.MutableReqInfo()->SetToken(Token);
		const std::string path = HttpConnectionHandler::ApiFromPacketName(request.GetDescriptor()->name());
		Protocol::ResMultiItems envelope;
		envelope.ParseFromString(
		    FromWebText(Server.Serve({Server.Address() + "/api" + path, ToWebText(request.SerializeAsString())}).Body)
		        .value_or(""));
		typename Request::Answer answer;
		for(const Protocol::Response &response : envelope.Responses())
			for(int i = 0; i < response.GetDescriptor()->field_count(); ++i)
				if(const auto *field = response.GetDescriptor()->field(i);
				   field->message_type() == answer.GetDescriptor() && response.GetReflection()->HasField(response, field))
					answer.CopyFrom(response.GetReflection()->GetMessage(response, field));
		return answer;
	}

	StandIn::DevServer &Server;
	std::string Token = {};
};

} // namespace Tavro
