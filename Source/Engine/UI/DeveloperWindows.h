#pragma once

#include "Engine/UI/Widget.h"

struct ImDrawData;

namespace Tavro {

/// Windows for developers, drawn anew in each frame with Dear ImGui's calls: an object with this widget, on the topmost
/// canvas, shows what everybody who listens to `Show` says. Touches on them end there.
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
