/*
 * Runs a particle cloud at the object's centre and holds back a style's burst until the first
 * frame after enabling.
 */
#include "Engine/UI/ParticleImage.h"

#include "Engine/Rendering/Drawing.h"

namespace Tavro {

DESCRIBE(ParticleImage, Widget, Style)

void ParticleImage::OnEnable()
{
	_cloud = Style.empty() ? nullptr : std::make_unique<Particles>(Drawing::Get().Theme.Particles(Style));
	_isWaiting = _cloud && _cloud->Style().Burst > 0;
}

void ParticleImage::OnFrame(float seconds)
{
	if(!_cloud)
		return;
	if(_isWaiting)
		Layout::Now(Owner());
	// Set before Restart, after the layout above has run, so that the burst begins at the object's
	// current centre.
	_cloud->At = Owner().Area.Center();
	if(std::exchange(_isWaiting, false))
		_cloud->Restart();
	_cloud->Update(seconds);
}

void ParticleImage::Draw(Painter &painter)
{
	if(_cloud && !_isWaiting)
		_cloud->Draw(painter, Drawing::Get().Pictures.Icon(_cloud->Style().Icon, PictureStore::Distant));
}

} // namespace Tavro
