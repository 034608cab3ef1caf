#include "CombatServerTester.h"

#include "SocketConnection/TavroClientConnection.h"
#include "Utils/PlatformLog.h"

namespace Tavro {

DESCRIBE(CombatServerTester, Component, Address, Port, OnClickConnectButton, OnClickPingButton, OnClickCloseButton)

void CombatServerTester::OnClickConnectButton()
{
	WritePlatformLog(LogChannel::Info, "OnClickConnectButton");
	_conn = TavroClientConnection::Make();
	_conn->Connect(Address, Port, {});
}

void CombatServerTester::OnClickPingButton()
{
	WritePlatformLog(LogChannel::Info, "OnClickPingButton");
	if(_conn)
		_conn->CS_PING(0, "test message by ping");
}

void CombatServerTester::OnClickCloseButton()
{
	WritePlatformLog(LogChannel::Info, "OnClickCloseButton");
}

} // namespace Tavro
