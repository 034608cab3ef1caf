#pragma once

#include "Players/AutoPlayer.h"

namespace Tavro {

/// Stands between the client and the combat server, and may keep to itself what they say.
struct Relay {
	explicit Relay(AutoPlayer &player) : Port(std::exchange(player.Server.Game.CombatPort, 0))
	{
		_door = player.Net.Listen(0, [this, &player](std::shared_ptr<TcpSocket> client) {
			const auto server = player.Net.MakeSocket({.Received = PassTo(client)});
			server->Connect("127.0.0.1", Port);
			server->Receive();
			client->Receive();
			_ends.insert(_ends.end(), {client, server});
			return TcpHandlers{.Received = PassTo(server)};
		});
		player.Server.Game.CombatPort = _door->Port;
	}
	std::function<void(std::string_view)> PassTo(const std::shared_ptr<TcpSocket> &end)
	{
		return [this, weak = std::weak_ptr(end)](std::string_view bytes) {
			if(const auto present = weak.lock(); present && !IsSilent)
				present->Send(std::string(bytes));
		};
	}

	/// The combat server's own.
	const int Port;
	bool IsSilent = false;

private:
	std::vector<std::shared_ptr<TcpSocket>> _ends;
	std::unique_ptr<Network::Listener> _door;
};

} // namespace Tavro
