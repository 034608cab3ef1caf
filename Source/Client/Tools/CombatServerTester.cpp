#include "CombatServerTester.h"

#include "SocketConnection/TavroClientConnection.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroLogClient.h"

namespace Tavro {

DESCRIBE(CombatServerTester, Component, Address, Port, OnClickConnectButton, OnClickPingButton, OnClickCloseButton)

void CombatServerTester::OnCreate()
{
	// The socket layer reports through this log, and no title screen has set it up for this scene.
	TavroLog::Initialize(std::make_shared<TavroLogClient>());
}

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
