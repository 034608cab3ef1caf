#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Marks where toasts hide nothing: in a scene, and on the top bar for the time when something lies over the scene.
class ToastPlace : public Component {
public:
	void Describe(Description &d) override;
};

/// Beside a `ToastPopup`: puts it at the top of the `ToastPlace`, below the toasts that were opened before it, and slides
/// it up when they close.
class ToastLane : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	/// Finds the place. Not at creation: the popup that opens a toast often closes right after.
	void OnStart() override;
	void OnFrame(float elapsed) override;

	/// For toasts of one size that come in bursts: a new one covers the former, and the lane doesn't grow.
	bool Overlaps = false;

private:
	uint64_t _serial = 0;
};

} // namespace Tavro
