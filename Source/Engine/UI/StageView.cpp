/*
 * Draws through a camera found below the object, or else sets up the shared stage painter for the
 * object's own bodies.
 */
#include "Engine/UI/StageView.h"

#include "Engine/Rendering/Drawing.h"
#include "Engine/Rendering/StageBody.h"

namespace Tavro {

DESCRIBE(StageView, Widget, Reach, Place)

void StageView::Draw(Painter &)
{
	if(const Ref<StageCamera> camera = Owner().Below<StageCamera>())
		return camera->Draw(Owner().Area);
	StagePainter &stage = Drawing::Get().Stage;
	stage.Camera = {};
	stage.Camera.Screen = Owner().Area;
	stage.Camera.FieldOfView = 20;
	// Half the height over the tangent of half the view angle, 10 degrees in radians: a Reach of
	// 2.4 needs about 6.8 units.
	const float middle = Reach * .42f, away = Reach / 2 / std::tan(.1745f);
	stage.Camera.LookAt({0, middle + away * .12f, -away}, {0, middle, 0});
	stage.Place = Place.empty() ? nullptr : &Drawing::Get().Theme.Place(Place);
	stage.Scroll = {};
	stage.Brightness = 1;
	StageBody::ShowAll(stage, &Owner());
	stage.Draw();
}

} // namespace Tavro
