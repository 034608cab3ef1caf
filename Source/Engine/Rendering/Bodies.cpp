/*
 * Turns stage bodies into shapes for the StagePainter: backdrops, pictures, particles, lights and
 * meshes. OnEnable looks up theme styles and builds the particle systems, OnFrame advances them,
 * and Show reads the object's current pose and submits what is to be drawn. Device quality decides
 * on the extras: the particles of a place need level 1, lights need level 2.
 */
#include "Engine/Rendering/Bodies.h"

#include "Engine/Device/Device.h"
#include "Engine/Rendering/Drawing.h"

namespace Tavro {

DESCRIBE(PlaceBody, StageBody, Place, Brightness)
DESCRIBE(PictureBody, StageBody, Icon, Color, Lies, IsLight)
DESCRIBE(ParticleBody, StageBody, Style, Stop)
DESCRIBE(LightBody, StageBody, Color, Reach)
DESCRIBE(LineBody, StageBody, Width, From, To, IsLight)
DESCRIBE(MeshBody, StageBody, IsLight)

void PlaceBody::OnEnable()
{
	StageBody::OnEnable();
	const Theme &theme = Drawing::Get().Theme;
	// Show dereferences this pointer unchecked, so OnEnable must have run first. A new value of
	// `Place` takes effect at the next activation.
	_style = &theme.Place(Place);
	_air = _style->Air.empty() ? nullptr : std::make_unique<Particles>(theme.Particles(_style->Air));
	// Prewarm the particles.
	for(float time = 0; _air && time < 4; time += .1f)
		_air->Update(.1f);
}

void PlaceBody::OnFrame(float seconds)
{
	if(_air)
		_air->Update(seconds);
}

void PlaceBody::Show(StagePainter &stage)
{
	stage.Place = _style;
	stage.Scroll = -Owner().Position();
	stage.Brightness = Brightness;
	if(_air && Device::Get().QualityLevel > 0)
		stage.Add(*_air);

	// Roadside scenery wraps around, fading in from the mist.
	constexpr float nearest = -20, farthest = 7, length = 56;
	const Pose pose = Owner().WorldPose();
	const Vec3 ahead = pose.rotation * Vec3(0, 0, 1);
	for(const PlaceStyle::Prop &prop : _style->Roadside) {
		const Vec3 from = pose.Out(prop.At);
		// Wraps the distance along `ahead` into a loop of 56 units that starts at -20. A prop at
		// 40 has passed 60, so `now` is 4 and it is drawn at -16. One at 10 has `now` 30, lands at
		// 10, beyond `farthest`, and is skipped. Using floor keeps `now` positive for negative
		// distances too.
		const float way = from.Dot(ahead), passed = way - nearest, now = passed - std::floor(passed / length) * length;
		if(nearest + now >= farthest)
			continue;
		const Vec3 at = from + ahead * (now - passed);
		// Fades over 3 units at the near end and 5 at the far end, so that props don't pop when
		// they wrap; `now` 1.5 gives half the opacity.
		const float alpha = Clamp(std::min(now / 3, (farthest - nearest - now) / 5));
		stage.AddScenery(prop.Icon, at, prop.Height, prop.Tint.Fade(alpha));
		if(prop.Light.a && Device::Get().QualityLevel > 1)
			stage.AddLight(at + Vec3(0, prop.Height * .8f, 0), prop.Height * 2.4f, prop.Light.Fade(alpha));
	}
}

void PictureBody::Show(StagePainter &stage)
{
	const Pose pose = Owner().WorldPose();
	const bool isRing = Icon == "ring";
	// A sprite set by code wins over the icon. With neither, a lying picture gets the soft glow,
	// and an upright one passes on an empty sprite.
	const Tavro::Sprite shown =
	    Sprite ? Sprite
	    : isRing || Icon.empty()
	        ? (isRing ? stage.Ring()
	           : Lies ? stage.Glow()
	                  : Tavro::Sprite())
	        : Drawing::Get().Pictures.Icon(Icon, IsLight || Lies ? PictureStore::Distant : PictureStore::Raised);
	const Tavro::Color color = Color.Fade(Owner().Alpha);
	// A lying picture takes its depth from the z scale and turns about y; an upright one takes its
	// height from the y scale and rolls about z.
	if(Lies)
		stage.AddDecal(shown, pose.position, {pose.scale.x, pose.scale.z}, color, IsLight, pose.rotation.ToEuler().y);
	else if(IsLight)
		stage.AddGlowingBillboard(shown, pose.position, {pose.scale.x, pose.scale.y}, color, pose.rotation.ToEuler().z);
	else
		stage.AddBillboard(shown, pose.position, {pose.scale.x, pose.scale.y}, color, pose.rotation.ToEuler().z);
}

void LightBody::Show(StagePainter &stage)
{
	if(Device::Get().QualityLevel < 2)
		return;
	const Pose pose = Owner().WorldPose();
	stage.AddLight(pose.position, Reach * pose.scale.x, Color.Fade(Owner().Alpha));
}

void ParticleBody::OnEnable()
{
	StageBody::OnEnable();
	// Dropping the old cloud first means that an empty style leaves none, and IsOver then reports
	// true.
	_cloud = nullptr;
	if(Style.empty())
		return;
	// This is a copy, so the scaling below leaves the theme's own style untouched and does not add
	// up over activations.
	ParticleStyle style = Drawing::Get().Theme.Particles(Style);
	const Pose pose = Owner().WorldPose();
	// Single lengths can follow only one axis and use the x scale, while the box is scaled on each
	// axis.
	for(float *length : {&style.SizeFrom, &style.SizeTo, &style.Speed, &style.Gravity})
		*length *= pose.scale.x;
	style.Box = style.Box * pose.scale;
	style.Direction = pose.rotation * style.Direction;
	_cloud = std::make_unique<Particles>(style, pose.position);
}

void ParticleBody::OnFrame(float seconds)
{
	if(!_cloud)
		return;
	// Only the position follows the object; rotation and scale were built into the style by
	// OnEnable.
	_cloud->At = Owner().Position();
	_cloud->Update(seconds);
}

void ParticleBody::Show(StagePainter &stage)
{
	if(_cloud)
		stage.Add(*_cloud);
}

void ParticleBody::Stop()
{
	if(_cloud)
		_cloud->Stop();
}

void MeshBody::Show(StagePainter &stage)
{
	const Pose pose = Owner().WorldPose();
	// Transforms a copy, since `Points` must stay in local space; changed in place, the pose would
	// be applied again on each Show.
	std::vector<StagePainter::Point> points = Points;
	for(StagePainter::Point &point : points)
		point.At = pose.Out(point.At);
	stage.AddMesh(Sprite ? Sprite : Drawing::Get().Painter.White(), std::move(points), Triangles, IsLight);
}

} // namespace Tavro
