#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Tells in the log what the signals of a timeline call.
class SignalTest : public Component {
public:
	void Describe(Description &d) override;

	void ReceiveSignal(int index);
	void ReceiveSignal2();

private:
	void ReceiveSignalPrivate();
};

} // namespace Tavro
