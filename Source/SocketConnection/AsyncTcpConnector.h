#pragma once

#include "SocketConnection/AsyncTcpSocketFactory.h"

#include <string>
#include <utility>

namespace Tavro {

/// Holds one connection to one address. It reconnects on request, never by itself.
template <class Connection> class AsyncTcpConnector {
public:
	AsyncTcpConnector(ITcpSocketFactory<Connection> &factory, bool isReconnect) : _factory(factory), _isReconnect(isReconnect) {}

	bool Connect(std::string address, int port)
	{
		_address = std::move(address);
		_port = port;
		_connection = _factory.CreateConnection();
		Reconenct();
		return true;
	}
	/// Without `isReconnect` only the first call connects.
	bool Reconenct()
	{
		if(!_connection || (!std::exchange(_isFirstTry, false) && !_isReconnect))
			return false;
		_connection->Connect(_address, _port, {});
		return true;
	}
	/// False when there was no connection.
	bool Close()
	{
		_isReconnect = false;
		if(!_connection)
			return false;
		std::exchange(_connection, nullptr)->Disconnect();
		return true;
	}

private:
	ITcpSocketFactory<Connection> &_factory;
	bool _isReconnect, _isFirstTry = true;
	std::string _address;
	int _port = 0;
	std::shared_ptr<Connection> _connection;
};

} // namespace Tavro
