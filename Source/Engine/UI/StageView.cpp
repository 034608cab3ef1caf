#include "Engine/UI/StageView.h"

namespace Tavro {

DESCRIBE(StageView, Widget, Camera, Reach)

void StageView::Draw(Painter &)
{
	if(Camera)
		return Camera->Draw(Owner().Area);
	Tavro::Camera view;
	view.Screen = Owner().Area;
	view.FieldOfView = 20;
	const float middle = Reach * .42f, away = Reach / 2 / std::tan(.1745f);
	view.LookAt({0, middle + away * .12f, -away}, {0, middle, 0});
	StageCamera::Draw(view, &Owner());
}

} // namespace Tavro
