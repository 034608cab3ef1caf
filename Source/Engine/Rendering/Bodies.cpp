#include "Engine/Rendering/Bodies.h"

#include "Engine/Rendering/Drawing.h"

namespace Tavro {

DESCRIBE(PictureBody, StageBody, Icon, Size, Color, Lies, IsLight)
DESCRIBE(ParticleBody, StageBody, Style, Stop)
DESCRIBE(LineBody, StageBody, Width, From, To, IsLight)
DESCRIBE(MeshBody, StageBody, IsLight)

void PictureBody::Show(StagePainter &stage)
{
	const Pose pose = Owner().WorldPose();
	const bool isRing = Icon == "ring";
	const Tavro::Sprite shown = Sprite                   ? Sprite
	                            : isRing || Icon.empty() ? (isRing ? stage.Ring()
	                                                        : Lies ? stage.Glow()
	                                                               : Tavro::Sprite())
	                                                     : Drawing::Get().Pictures.Icon(Icon, PictureStore::Distant);
	const Tavro::Color color = Color.Fade(Owner().Alpha);
	if(Lies)
		stage.Lay(shown, pose.position, Size * Vec2{pose.scale.x, pose.scale.z}, color, IsLight, pose.rotation.ToEuler().y);
	else
		stage.Shine(shown, pose.position, Size.x * pose.scale.x, color, pose.rotation.ToEuler().z);
}

void ParticleBody::OnEnable()
{
	StageBody::OnEnable();
	_cloud = Style.empty() ? nullptr : std::make_unique<Particles>(Drawing::Get().Theme.Particles(Style));
}

void ParticleBody::OnFrame(float seconds)
{
	if(!_cloud)
		return;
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
	std::vector<StagePainter::Point> points = Points;
	for(StagePainter::Point &point : points)
		point.At = pose.Out(point.At);
	stage.Mesh(Sprite ? Sprite : Drawing::Get().Painter.White(), std::move(points), Triangles, IsLight);
}

} // namespace Tavro
