#pragma once

#include "Engine/UI/Widget.h"

namespace Tavro {

/// The sheet that a part of the interface lies on. The outermost one covers the whole virtual screen, at scale 1; one
/// within another lies where the layout puts it. Disabled, it hides all on it, while that lives on.
class Canvas : public Widget {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;
	bool IsHiding() const override { return !IsEnabled(); }

	/// The outermost ones that are enabled, as they are to be drawn: the last on top.
	static std::vector<Canvas *> Shown();

	/// Higher ones lie on top; equal ones in the order of the tree.
	int Order = 0;
};

} // namespace Tavro
