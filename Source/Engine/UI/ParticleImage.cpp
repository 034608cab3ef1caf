#include "Engine/UI/ParticleImage.h"

#include "Engine/Rendering/Drawing.h"

namespace Tavro {

DESCRIBE(ParticleImage, Widget, Style)

void ParticleImage::OnEnable()
{
	_cloud = Style.empty() ? nullptr : std::make_unique<Particles>(Drawing::Get().Theme.Particles(Style));
}

void ParticleImage::OnFrame(float seconds)
{
	if(!_cloud)
		return;
	_cloud->At = Owner().Area.Center();
	_cloud->Update(seconds);
}

void ParticleImage::Draw(Painter &painter)
{
	if(_cloud)
		_cloud->Draw(painter, Drawing::Get().Pictures.Icon(_cloud->Style().Icon, PictureStore::Distant));
}

} // namespace Tavro
