#pragma once

#include "Utils/TavroLog.h"

namespace Tavro {

/// The client's log: each message is a line "[UnitCombat] invalid equipInfo (7)" on the device's own log.
class TavroLogClient : public ITavroLog {
public:
	void Debug(const LogMessage &message) override;
	void Info(const LogMessage &message) override;
	void Warn(const LogMessage &message) override;
	void Error(const LogMessage &message) override;
	void Fatal(const LogMessage &message) override;
};

} // namespace Tavro
