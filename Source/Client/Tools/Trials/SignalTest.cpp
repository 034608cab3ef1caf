/*
 * Writes a warning that names the handler for each signal, with the index where one is given, so
 * that the log shows which arrived.
 */
#include "SignalTest.h"

#include "Utils/PlatformLog.h"

namespace Tavro {

DESCRIBE(SignalTest, Component, ReceiveSignal, ReceiveSignal2, ReceiveSignalPrivate)

void SignalTest::ReceiveSignal(int index)
{
	WritePlatformLog(LogChannel::Warning, "ReceiveSignal : " + std::to_string(index));
}

void SignalTest::ReceiveSignal2()
{
	WritePlatformLog(LogChannel::Warning, "ReceiveSignal2");
}

void SignalTest::ReceiveSignalPrivate()
{
	WritePlatformLog(LogChannel::Warning, "ReceiveSignalPrivate");
}

} // namespace Tavro
