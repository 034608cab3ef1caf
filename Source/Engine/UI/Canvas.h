#pragma once

#include "Engine/UI/Widget.h"

namespace Tavro {

/// The root of a part of the UI. An outermost canvas covers the virtual screen at scale 1; a nested one is placed by the layout.
/// Disabling it hides its content, which stays active.
class Canvas : public Widget {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;
	bool IsHiding() const override { return !IsEnabled(); }

	/// The enabled outermost canvases in draw order, the topmost last.
	static std::vector<Canvas *> Shown();

	/// Higher ones lie on top; equal ones in the order of the tree.
	int Order = 0;
};

} // namespace Tavro
