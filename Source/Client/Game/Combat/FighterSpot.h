#pragma once

#include "Engine/Objects/Object.h"
#include "GameLogic/ObjectId.h"

namespace Tavro {

class UnitModelView;

/// The parent of one fighter's view. The view stands where the simulation says; moving the spot shifts the figure, with its
/// bar and its effects, to where it can be seen. `FightArea` decides where that is.
class FighterSpot : public Component {
public:
	void Describe(Description &d) override;

	/// Where the fighter would stand if nobody were in his way, in the world.
	Vec3 Home(const UnitModelView &view) const;
	/// Glides towards a point of the world. A new fighter is there at once.
	void Approach(const UnitModelView &view, Vec3 point, float seconds);
	void Put(const UnitModelView &view, Vec3 point);

	/// Distance from the middle of the field beyond this is foreshortened, so that a long approach happens in view.
	float OpenDepth = INFINITY;

private:
	ObjectId _unitId;
};

} // namespace Tavro
