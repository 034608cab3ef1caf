#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Beside a `ToastPopup` whose message lies at the top of the screen: keeps it below the toasts that were opened before
/// it, and slides it up when they close.
class ToastLane : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	/// Finds the lane's upper end. Not at creation: the popup that opens a toast often closes right after.
	void OnStart() override;
	void OnFrame(float elapsed) override;

	/// For toasts of one size that come in bursts: a new one covers the former, and the lane doesn't grow.
	bool Overlaps = false;

private:
	uint64_t _serial = 0;
	/// The lane's upper end, below the top of the screen.
	float _highest = 0;
};

} // namespace Tavro
