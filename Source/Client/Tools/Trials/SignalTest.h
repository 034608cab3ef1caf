#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Logs the signals of a timeline.
class SignalTest : public Component {
public:
	void Describe(Description &d) override;

	void ReceiveSignal(int index);
	void ReceiveSignal2();

private:
	void ReceiveSignalPrivate();
};

} // namespace Tavro
