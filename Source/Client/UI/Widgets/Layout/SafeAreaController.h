#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Keeps its object clear of camera holes and home bars. An outermost canvas always covers the screen: there it keeps
/// what lies on the canvas clear of them.
class SafeAreaController : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override { Refresh(); }
	void OnFrame(float) override { Refresh(); }

	/// The part of the screen on which nothing of the device lies.
	static Rect GetSafeArea();

private:
	void Refresh();

	Rect _lastSafeArea;
};

} // namespace Tavro
