#pragma once

#include "Engine/UI/Widget.h"

struct ImDrawData;

namespace Tavro {

/// Dear ImGui windows for developers. An object with this widget, on the topmost canvas, shows the windows that the listeners of
/// `Show` describe in each frame. The windows block touches to what lies behind them.
///   DeveloperWindows::Show.Add({this, [this] { ImGui::Begin("Memory"); ...; ImGui::End(); }});
class DeveloperWindows : public Widget {
public:
	void Describe(Description &d) override;
	void OnFrame(float seconds) override;
	void Draw(Painter &painter) override;
	bool IsSolid(Vec2) const override;

	static inline Event<> Show;

private:
	void Listen(float seconds) const;
	void Draw(Painter &painter, const ImDrawData &data) const;
};

} // namespace Tavro
