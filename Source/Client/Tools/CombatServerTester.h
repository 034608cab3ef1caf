#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

class TavroClientConnection;

/// Three buttons that show, in the log, whether a combat server takes a connection and answers a ping.
class CombatServerTester : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	void OnClickConnectButton();
	void OnClickPingButton();
	void OnClickCloseButton();

	std::string Address = "127.0.0.1";
	int Port = 4000;

private:
	std::shared_ptr<TavroClientConnection> _conn;
};

} // namespace Tavro
