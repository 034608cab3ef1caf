#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// The part of a fight's screen that no panel covers: the rectangle of its object. It centres the camera's picture there,
/// and keeps the fighters inside and the living ones apart from each other. The simulation packs them closer than their figures
/// are wide, so they are shifted for the eye only.
class FightArea : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override { _shown = this; }
	void OnFrame(float seconds) override;

	/// The whole screen while there is no fight.
	static Rect Current();
	/// The screen areas that floating texts should leave free: the living fighters' faces and bars.
	static const std::vector<Rect> &Occupied();
	/// The living fighters, from head to foot.
	static const std::vector<Rect> &Figures();
	/// Over whose head a point on the screen seems to be; absent without fighters.
	static const Rect *Nearest(Vec2 point);

	/// The room that a fighter keeps to himself, in shares of his height.
	Vec2 Room{1, 1};

private:
	static inline Ref<FightArea> _shown;
	std::vector<Rect> _occupied, _figures;
};

} // namespace Tavro
