#pragma once

#include "HttpConnection/HttpConnectionHandler.h"
#include "HttpConnection/WebText.h"
#include "Players/AutoPlayer.h"

namespace Tavro {

/// Collects the requests of one type from now on. They go straight to the server: the player neither counts nor refuses them.
template <class Request> std::shared_ptr<const std::vector<Request>> Overhear(AutoPlayer &player)
{
	const auto heard = std::make_shared<std::vector<Request>>();
	const std::string address =
	    player.Server.Address() + "/api" + HttpConnectionHandler::ApiFromPacketName(Request::descriptor()->name());
	player.Net.Serve(address, [=, &player](const WebRequest &request) {
		if(request.Address == address)
			heard->emplace_back().ParseFromString(FromWebText(request.Body.value_or("")).value_or(""));
		return player.Server.Serve(request);
	});
	return heard;
}

} // namespace Tavro
