#include "Engine/Rendering/FigureBody.h"

#include "Engine/Assets/Assets.h"
#include "Engine/Rendering/Drawing.h"

namespace Tavro {

DESCRIBE(FigureBody, Component, Model, Dress)

void FigureBody::Dress()
{
	const FigureLook look = Assets::Get().Catalogue.Figure(Model.empty() ? Owner().Name : Model);
	PictureStore &pictures = Drawing::Get().Pictures;
	Look.Body = pictures.Icon(look.Icon, PictureStore::Figure);
	const Sprite painted = pictures.Make({.Icon = look.Icon, .Tint = look.Tint}, look.Icon);
	Look.Light = painted.Top;
	Look.Deep = painted.Bottom;
	Look.Height = look.Height;
	Look.Wings = look.Wings;
}

Figure FigureBody::Standing() const
{
	const Pose pose = Owner().WorldPose();
	Figure figure = Look;
	figure.At = pose.position;
	figure.Height *= pose.scale.y;
	return figure;
}

} // namespace Tavro
