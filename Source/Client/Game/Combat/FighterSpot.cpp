#include "FighterSpot.h"

#include "Client/Game/Combat/UnitModelView.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(FighterSpot, Component, OpenDepth)

Vec3 FighterSpot::Home(const UnitModelView &view) const
{
	constexpr float foreshortening = .1f;
	Vec3 place = view.Owner().LocalPosition();
	const float open = std::clamp(place.z, -OpenDepth, OpenDepth);
	place.z = open + (place.z - open) * foreshortening;
	return Owner().Parent()->ToWorld(place);
}

void FighterSpot::Approach(const UnitModelView &view, Vec3 point, float seconds)
{
	constexpr float pace = 7;
	const bool isNew = std::exchange(_unitId, view.UnitId()) != view.UnitId();
	const Vec3 now = view.Owner().Position();
	Put(view, isNew ? point : point + (now - point) * std::exp(-pace * seconds));
}

void FighterSpot::Put(const UnitModelView &view, Vec3 point)
{
	Owner().SetPosition(Owner().Position() + point - view.Owner().Position());
}

} // namespace Tavro
