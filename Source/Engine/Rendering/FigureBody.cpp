#include "Engine/Rendering/FigureBody.h"

#include "Engine/Assets/Assets.h"
#include "Engine/Rendering/BoxCollider.h"
#include "Engine/Rendering/Drawing.h"

namespace Tavro {

DESCRIBE(FigureBody, StageBody, Model, FacesLeft, Dress)

void FigureBody::Dress()
{
	const FigureLook look = Assets::Get().Catalogue.Figure(Model.empty() ? Owner().Name : Model);
	PictureStore &pictures = Drawing::Get().Pictures;
	const Color tint = ReadColor(look.Tint).value_or(Color());
	Look.Body = pictures.Body(look.Icon, tint.Mix(ReadColor(look.Element).value_or(tint), .25f));
	Look.Surrounding = pictures.Icon(look.Icon, PictureStore::Outline);
	Look.Height = look.Height;
	Look.Wings = look.Wings;
	if(FacesLeft)
		Look.Facing = -1;
	Owner().Get<BoxCollider>().If([&](BoxCollider &box) {
		box.Center = {0, look.Height / 2, 0};
		box.Size = {look.Height * .6f, look.Height, look.Height * .6f};
	});
}

Figure FigureBody::Standing() const
{
	const Pose pose = Owner().WorldPose();
	Figure figure = Look;
	figure.At = pose.position;
	figure.Height *= pose.scale.y;
	figure.Alpha *= Owner().Alpha;
	return figure;
}

} // namespace Tavro
